using Shared.Model;
using Shared.Net.Packets;

namespace Server.Model;

/// <summary>An item with values of its own that its owner's client hears about. Kinds of items register theirs.</summary>
public class AItemBase : AGameObj
{
    public ACreatureBase? owner { get; }

    public AItemBase()
    {
    }

    public AItemBase(ACreatureBase rs)
    {
        owner = rs;
        RegistAllParams();
    }

    public override void RegistAllParams()
    {
    }

    /// <summary>Everything that the client knows of the item, changed or not.</summary>
    public virtual List<ParamUpdate> GetParamUpdates() => mParamSet.TakeEverythingForClient();
}
