/*
 * Keeps three choices about a guild, the lowest level for joining, the way of joining and the
 * badge, and shows them in controls that its owner hands in. The constructor wires the arrow
 * buttons, and Show then sets the three values and fills the badge list. From there on clicks pass
 * through SetLevel, SetDoor or Choose, which change value and display together. Nothing is sent
 * from here; the owner reads the choices from the public properties.
 */
using Engine.Motion;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Social;

/// <summary>What founders and officers choose alike: from which level on somebody may come, how, and under which badge.</summary>
sealed class GuildForm
{
    const int HighestLevel = InitValueDefs.HighestGuildMinLevel;

    readonly (Button Down, Button Up, Label Text) level, door;
    readonly Template<GuildBadgeItem> badges;
    readonly Image cloth;

    public GuildForm((Button Down, Button Up, Label Text) level, (Button Left, Button Right, Label Text) door, Template<GuildBadgeItem> badges, Image cloth)
    {
        (this.level, this.door, this.badges, this.cloth) = (level, door, badges, cloth);
        level.Down.Clicked = () => SetLevel(minLevel - 1);
        level.Up.Clicked = () => SetLevel(minLevel + 1);
        // The styles stand in the order Directly, Request, Closed. A step left from Closed gives
        // Request, and from Request gives Directly; the right button walks the same way back.
        door.Left.Clicked = () => SetDoor(joinStyle == EGuildJoinStyle.Closed ? EGuildJoinStyle.Request : EGuildJoinStyle.Directly);
        door.Right.Clicked = () => SetDoor(joinStyle == EGuildJoinStyle.Directly ? EGuildJoinStyle.Request : EGuildJoinStyle.Closed);
    }

    public int minLevel { get; private set; } = 24;
    public EGuildJoinStyle joinStyle { get; private set; } = EGuildJoinStyle.Request;

    /// <summary>The chosen badge.</summary>
    public int curIndex { get; private set; } = 1;

    public void Show(int newLevel, EGuildJoinStyle newDoor, int badge)
    {
        // Goes first, as the rows below compare their ID with curIndex to know which one is on.
        curIndex = badge;
        SetLevel(newLevel);
        SetDoor(newDoor);
        badges.Fill([.. GameTables.Current.GuildBadge], (item, row) => item.SetData(row, row.ID == curIndex, Choose));
        GuildBadgeItem.Show(cloth, curIndex);
    }

    void SetLevel(int wanted)
    {
        // Clamped, so with minLevel at 0 a wish for -1 stays 0. The buttons go dead at either end
        // of the range.
        minLevel = Math.Clamp(wanted, 0, HighestLevel);
        level.Text.Text = GameCommon.Count(minLevel);
        (level.Down.Interactable, level.Up.Interactable) = (minLevel > 0, minLevel < HighestLevel);
    }

    void SetDoor(EGuildJoinStyle wanted)
    {
        joinStyle = wanted;
        door.Text.Text = LanguageManager.GetValue($"GuildJoinStyle_{wanted}");
        (door.Down.Interactable, door.Up.Interactable) = (wanted != EGuildJoinStyle.Directly, wanted != EGuildJoinStyle.Closed);
    }

    /// <summary>The badge hangs over the fire at once.</summary>
    void Choose(int badge)
    {
        // Choosing the badge that already hangs there must not replay the swelling.
        if (badge == curIndex)
            return;
        curIndex = badge;
        GuildBadgeItem.Show(cloth, badge);
        cloth.Node.Scale = new Vector3(1.2f);
        cloth.Node.ScaleTo(1, 0.25f);
    }
}

/// <summary>One badge to choose from.</summary>
public sealed partial class GuildBadgeItem : LayoutScript
{
    public void SetData(ZOR_Data_GuildBadge row, bool isChosen, Action<int> choose)
    {
        GameCommon.SetSprite(badgeImage, row.IconPath);
        var toggle = Node.Get<Toggle>()!;
        toggle.IsOn = isChosen;
        toggle.Changed = isOn =>
        {
            // A toggle going off is no choice; only the one going on passes its ID along.
            if (isOn)
                choose(row.ID);
        };
    }

    /// <summary>A guild's badge, wherever the guild is shown.</summary>
    internal static void Show(Image image, int badge) => GameCommon.SetSprite(image, GameTables.Current.GuildBadge.GetElement(badge)?.IconPath);
}
