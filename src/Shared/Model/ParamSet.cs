using Shared.Net.Packets;

namespace Shared.Model;

/// <summary>The parameters of one object, by key. They are registered with the object and only change their values afterwards.</summary>
public sealed class ParamSet
{
    /// <summary>Asked to save the parameter with this key.</summary>
    public delegate void DSave(int key);

    readonly OrderedDictionary<int, CParamBase> m_ParamSet = [];

    // Most commands leave an object as it is; then nobody looks through its hundreds of parameters.
    bool hasUnsent;
    bool hasUnsaved;

    DSave? m_saveFunction;

    /// <summary>All parameters in the order of their registration.</summary>
    public IReadOnlyCollection<CParamBase> Parameters => m_ParamSet.Values;

    public void RegistParam(string name, EParamType type, bool bNeedSyncToClient, bool bDBData)
    {
        var parameter = new CParamBase(name, type, bNeedSyncToClient, bDBData);
        if (!m_ParamSet.TryAdd(parameter.nameHash, parameter))
            throw new InvalidOperationException($"Parameter {name} has the key of {m_ParamSet[parameter.nameHash].m_name}");
    }

    public bool ParamRegisterred(string name) => m_ParamSet.ContainsKey(ParamNameDefs.GetIndex(name));

    public CParamBase? GetParam(string name) => GetParam(ParamNameDefs.GetIndex(name));

    public CParamBase? GetParam(int key) => m_ParamSet.GetValueOrDefault(key);

    public CParamBase? SetParamValue(string name, object? value, bool bSendToClientImmediately = true) =>
        SetParamValue(ParamNameDefs.GetIndex(name), value, bSendToClientImmediately);

    /// <summary>Keys that this object does not know are ignored: the other side may be newer.</summary>
    public CParamBase? SetParamValue(int key, object? value, bool bSendToClientImmediately = true)
    {
        if (GetParam(key) is not { } parameter)
            return null;

        parameter.setValue(value, bSendToClientImmediately);
        hasUnsent |= parameter.dirty;
        hasUnsaved |= parameter.dbdirty;
        if (parameter.dbdirty)
            m_saveFunction?.Invoke(key);
        return parameter;
    }

    public void RegistSaveFunc(DSave? save) => m_saveFunction = save;

    /// <summary>Fills in stored values by name. Names that no longer exist are skipped.</summary>
    public void Load(IEnumerable<KeyValuePair<string, string>> stored)
    {
        foreach (var (name, value) in stored)
            GetParam(name)?.setValue(value, false, bFirstLoad: true);
        hasUnsent = true;
    }

    /// <summary>What has changed for the client since the last call.</summary>
    public List<ParamUpdate> TakeClientUpdates()
    {
        if (!hasUnsent)
            return [];
        hasUnsent = false;
        return TakeClientUpdates(parameter => parameter.dirty);
    }

    /// <summary>Everything that a client with a new object must be told.</summary>
    public List<ParamUpdate> TakeAllForClient() => TakeClientUpdates(parameter => parameter.HasValue);

    /// <summary>The same with blank texts for what has no value yet.</summary>
    public List<ParamUpdate> TakeEverythingForClient() => TakeClientUpdates(_ => true);

    /// <summary>What has changed for the database since the last call.</summary>
    public List<KeyValuePair<string, string>> TakeUnsaved()
    {
        if (!hasUnsaved)
            return [];
        hasUnsaved = false;
        var unsaved = new List<KeyValuePair<string, string>>();
        foreach (var parameter in Parameters.Where(parameter => parameter.dbdirty))
        {
            parameter.ClearDbDirty();
            unsaved.Add(new(parameter.m_name, parameter.getStringValue()));
        }

        return unsaved;
    }

    List<ParamUpdate> TakeClientUpdates(Func<CParamBase, bool> wanted)
    {
        var updates = new List<ParamUpdate>();
        foreach (var parameter in Parameters.Where(parameter => parameter.m_bNeedSyncToClient && wanted(parameter)))
        {
            parameter.ClearDirty();
            updates.Add(new() { paramHash = parameter.nameHash, paramValue = parameter.getStringValue() });
        }

        return updates;
    }
}
