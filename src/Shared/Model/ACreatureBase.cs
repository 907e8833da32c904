namespace Shared.Model;

/// <summary>A game object that has a level and can be hurt.</summary>
public abstract class ACreatureBase : AGameObj
{
    static int s_instanceID;

    int _instanceID;

    /// <summary>The creature's own id; for an avatar its avatar id.</summary>
    public string stringID { get; set; } = "";

    /// <summary>The id of the owning avatar.</summary>
    public string ownerID { get; set; } = "";

    /// <summary>A number that no other creature of this process has.</summary>
    public int instanceID
    {
        get
        {
            if (_instanceID == 0)
                Interlocked.CompareExchange(ref _instanceID, Interlocked.Increment(ref s_instanceID), 0);
            return _instanceID;
        }
    }

    /// <summary>The avatar that the creature belongs to; an avatar belongs to itself.</summary>
    public AAvatarCommon? masterAvatar { get => field ?? this as AAvatarCommon; set; }

    public virtual bool InPVP => false;

    public int Level
    {
        get => GetIntParamValue(ParamNameDefs.Level);
        set => SetParamValue(ParamNameDefs.Level, value, false);
    }

    public long Exp
    {
        get => GetInt64ParamValue(ParamNameDefs.Exp);
        set => SetParamValue(ParamNameDefs.Exp, value, false);
    }

    public int ContentID
    {
        get => GetIntParamValue(ParamNameDefs.ContentID);
        set => SetParamValue(ParamNameDefs.ContentID, value, false);
    }

    /// <summary>A new maximum also heals.</summary>
    public int MaxHp
    {
        get => GetIntParamValue(ParamNameDefs.MaxHP);
        set
        {
            SetParamValue(ParamNameDefs.MaxHP, value, false);
            CurHp = value;
        }
    }

    public int CurHp
    {
        get => GetIntParamValue(ParamNameDefs.CurHp);
        set => SetParamValue(ParamNameDefs.CurHp, value, false);
    }
}
