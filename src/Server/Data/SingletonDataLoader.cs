using Shared.Util;

namespace Server.Data;

/// <summary>A record of a text table; it can take part in weighted picks.</summary>
public abstract class DataBase : RandomObject
{
    public int id { get; init; }
}

/// <summary>
/// The base of a loader for records of one kind. A loader's <see cref="Init"/> loads its file, makes a record of each valid row
/// and adds it, by its id or to a list in which ids may repeat.
/// </summary>
public abstract class SingletonDataLoader<T, DataT> : Singleton<T>
    where T : SingletonDataLoader<T, DataT>, new()
    where DataT : DataBase
{
    readonly OrderedDictionary<int, DataT> dData = [];
    readonly List<DataT> lDataList = [];
    IReadOnlyList<DataT>? _AllData;

    /// <summary>The rows of the file as they stand there.</summary>
    protected List<string[]> m_Datas { get; } = [];

    /// <summary>The column that a row's reader has reached.</summary>
    protected int istart { get; set; }

    /// <summary>The records that have an id of their own, in the order of their adding.</summary>
    public virtual IReadOnlyList<DataT> AllData => _AllData ??= [.. dData.Values];

    public virtual void Init()
    {
    }

    public void Load(string sPath) => CSCSV.OpenCSVFile(m_Datas, sPath);

    /// <summary>Rows that begin with an id hold data; others are headings. Begins the row's reading.</summary>
    public bool IsRowValid(int irow)
    {
        istart = 0;
        return GetIntValue(irow, 0) > 0;
    }

    public string GetStringValue(int line, int pos) => m_Datas[line][pos];

    public int GetIntValue(int line, int pos) => typeParser.intParse(GetStringValue(line, pos));

    public long GetInt64Value(int line, int pos) => typeParser.Int64Parse(GetStringValue(line, pos));

    public float GetFloatValue(int line, int pos) => typeParser.floatParse(GetStringValue(line, pos));

    public double GetDoubleValue(int line, int pos) => typeParser.doubleParse(GetStringValue(line, pos));

    /// <exception cref="ArgumentException">There is a record with that id.</exception>
    public virtual void OnAddData(DataT data)
    {
        dData.Add(data.id, data);
        _AllData = null;
    }

    public virtual void OnAddDataToList(DataT data) => lDataList.Add(data);

    public virtual DataT? OnGetData(int id) => dData.GetValueOrDefault(id);

    public virtual List<DataT> OnGetDataList(int id) => lDataList.FindAll(data => data.id == id);

    public virtual void OnClear()
    {
        dData.Clear();
        lDataList.Clear();
        m_Datas.Clear();
        _AllData = null;
    }
}
