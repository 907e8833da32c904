using Shared.Tables;

namespace Shared.Model;

/// <summary>What the avatar has achieved in one kind of activity, kept as text in a parameter.</summary>
public abstract class AActivityDataBase
{
    public int id { get; set; }

    public abstract void InitFromString(string text);

    public abstract string FormatToString();
}

/// <summary>The named counters of the tower.</summary>
public sealed class AActivityData4 : AActivityDataBase
{
    readonly OrderedDictionary<string, int> dParams = [];

    public AActivityData4() => id = (int)EActivity.Tower;

    public int OnGetParam(string name) => dParams.GetValueOrDefault(name);

    public void OnSetParam(string name, int value) => dParams[name] = value;

    public override void InitFromString(string text)
    {
        foreach (var (name, value) in PackedText.Pairs(text, ':'))
        {
            if (name == "id")
                id = PackedText.Int(value);
            else
                dParams[name] = PackedText.Int(value);
        }
    }

    public override string FormatToString() => PackedText.JoinPairs(dParams, ':');
}
