using System.Globalization;
using System.Xml.Linq;

namespace Server.Data;

/// <summary>The first table of a spreadsheet that was saved as XML, as a grid of texts.</summary>
public sealed class CExcelReader
{
    static readonly XNamespace excel = "urn:schemas-microsoft-com:office:spreadsheet";

    readonly List<CExcelRow> m_vRows = [];

    public uint RowNum => (uint)m_vRows.Count;

    public uint ColumnNum { get; private set; }

    public CExcelRow RowAt(int iIndex) => m_vRows[iIndex];

    /// <returns>Whether there is a table with at least one column.</returns>
    public bool ReadFromFile(string sFileFullPath)
    {
        var table = XDocument.Load(sFileFullPath).Elements(excel + "Workbook").Elements(excel + "Worksheet").Elements(excel + "Table").FirstOrDefault();
        if (table is null)
            return false;
        var columns = uint.Parse(table.Attribute(excel + "ExpandedColumnCount")?.Value ?? "", CultureInfo.InvariantCulture);
        if (columns == 0)
            return false;

        m_vRows.Clear();
        m_vRows.AddRange(table.Elements(excel + "Row").Select(row => Read(row, (int)columns)));
        ColumnNum = columns;
        return true;
    }

    /// <summary>Cells stand one after the other unless they tell their column.</summary>
    static CExcelRow Read(XElement source, int columns)
    {
        var row = new CExcelRow(columns);
        var column = 0;
        foreach (var cell in source.Elements())
        {
            if (cell.Attribute(excel + "Index") is { } index)
                column = int.Parse(index.Value, CultureInfo.InvariantCulture) - 1;
            if (cell.Element(excel + "Data") is { } data)
                row.SetAt(column, data.Value);
            column++;
        }

        return row;
    }
}

/// <summary>A row of a spreadsheet. Cells that the file does not fill hold nothing.</summary>
public sealed class CExcelRow(int iColumNum)
{
    readonly string?[] m_vCellData = new string?[iColumNum];

    public int CellNum => m_vCellData.Length;

    public string? StringAt(int iIndex) => m_vCellData[iIndex];

    public int Atoi(int iIndex) => int.Parse(Filled(iIndex), CultureInfo.InvariantCulture);

    public float Atof(int iIndex) => float.Parse(Filled(iIndex), CultureInfo.InvariantCulture);

    /// <summary>Ignored outside the row.</summary>
    public void SetAt(int iIndex, string sValue)
    {
        if (iIndex >= 0 && iIndex < m_vCellData.Length)
            m_vCellData[iIndex] = sValue;
    }

    public void SetAt(int iIndex, int iValue) => SetAt(iIndex, iValue.ToString(CultureInfo.InvariantCulture));

    public void SetAt(int iIndex, float fValue) => SetAt(iIndex, fValue.ToString(CultureInfo.InvariantCulture));

    string Filled(int index) => m_vCellData[index] ?? throw new FormatException($"Cell {index} is not filled");
}
