using Engine.Motion;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>The chest on the quay: closed until its gifts are the player's, then they rise out of it.</summary>
public sealed partial class GiftChest : LayoutScript
{
    const float Hop = 14, Depth = 120, RiseSeconds = 0.35f, BurstSeconds = 1;

    public void SetData(IReadOnlyList<Int2> gifts, bool isOpen)
    {
        gift.Fill([.. gifts.Where(static item => item.field2 > 0)]);
        Show(isOpen);
    }

    public void Open()
    {
        Show(isOpen: true);
        chest.Node.Hop(Hop, RiseSeconds);
        Stage.PlaySound("lingqujiangli");
        openboxeffect.Node.Active = true;
        After(BurstSeconds, () => openboxeffect.Node.Active = false);
        var place = gifts.Position;
        gifts.Animate(RiseSeconds, t => (gifts.Position, gifts.Scale) = (place - new Vector3(0, Depth * (1 - t), 0), new Vector3(t))).Eased(Ease.OutBack);
    }

    void Show(bool isOpen)
    {
        GameCommon.SetSprite(chest, isOpen ? "stage/chest-open" : "stage/chest");
        gifts.Active = isOpen;
        openboxeffect.Node.Active = false;
    }
}
