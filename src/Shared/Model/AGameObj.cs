namespace Shared.Model;

/// <summary>A thing of the game with named values that server and client keep alike, and components for everything else.</summary>
public abstract class AGameObj
{
    readonly List<ABaseComponent> lComponents = [];

    public ParamSet mParamSet { get; } = new();

    /// <summary>Registers the parameters of this kind of object; its constructor calls it once.</summary>
    public abstract void RegistAllParams();

    /// <summary>The first component of this kind.</summary>
    public T? GetComponent<T>() where T : ABaseComponent => lComponents.OfType<T>().FirstOrDefault();

    public T RegistComponent<T>(T component) where T : ABaseComponent
    {
        lComponents.Add(component);
        return component;
    }

    protected void RegistParam(string name, EParamType type, bool bNeedSyncToClient, bool bDBData) =>
        mParamSet.RegistParam(name, type, bNeedSyncToClient, bDBData);

    public bool IsParamRegisterred(string name) => mParamSet.ParamRegisterred(name);

    public int GetIntParamValue(string name) => mParamSet.GetParam(name)?.getIntValue() ?? 0;

    public long GetInt64ParamValue(string name) => mParamSet.GetParam(name)?.getInt64Value() ?? 0;

    public float GetFloatParamValue(string name) => mParamSet.GetParam(name)?.getFloatValue() ?? 0;

    public double GetDoubleParamValue(string name) => mParamSet.GetParam(name)?.getDoubleValue() ?? 0;

    public string GetStringParamValue(string name) => name.Length == 0 ? "" : GetStringParamValue(ParamNameDefs.GetIndex(name));

    public string GetStringParamValue(int key) => mParamSet.GetParam(key)?.getStringValue() ?? "Invalid Param";

    public void SetParamValue(string name, object? value, bool bSendToClientImmediately)
    {
        if (name.Length > 0)
            SetParamValue(ParamNameDefs.GetIndex(name), value, bSendToClientImmediately);
    }

    public void SetParamValue(int key, object? value, bool bSendToClientImmediately) =>
        mParamSet.SetParamValue(key, value, bSendToClientImmediately);

    /// <summary>
    /// Adds to an amount and returns the new one. At the limits of the parameter's type it stays there instead of turning
    /// negative; with <paramref name="zeroProtect"/> it does not fall below 0. The blank int of a table adds nothing.
    /// </summary>
    public long AddParamValue(string name, long delta, bool zeroProtect)
    {
        if (delta == int.MaxValue)
            return 0;

        var isLong = mParamSet.GetParam(name)?.m_type == EParamType.ParamType_Int64;
        var current = isLong ? GetInt64ParamValue(name) : GetIntParamValue(name);
        var lowest = zeroProtect ? 0 : isLong ? long.MinValue : int.MinValue;
        var sum = (long)Int128.Clamp((Int128)current + delta, lowest, isLong ? long.MaxValue : int.MaxValue);
        SetParamValue(name, sum, false);
        return sum;
    }
}
