using Client.Modules;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Expedition;

/// <summary>A weather to sail in: what lies in the chests on the way and what the voyage takes, or when it opens.</summary>
public sealed partial class WeatherCard : LayoutScript
{
    /// <param name="missing">What the player has to reach first; null if it is open.</param>
    public void SetData(ExpeditionDifficulty difficulty, int cost, EBracket? missing, Action choose)
    {
        chosen.Node.Active = (int)difficulty == ExpeditionData.YuanZhengDifficulty;
        look.Look = missing is null ? Look.Normal : Look.Grey;
        price.Node.Active = missing is null;
        costText.Text = GameCommon.Count(cost);
        opening.Text = missing is { } bracket ? GameCommon.Format("Chart_From", GameCommon.GetPvpBrackeName(bracket)) : "";
        var chests = GameTables.Current.YuanZhengRewards.Where(row => row.Difficulty == (int)difficulty).SelectMany(static row => row.drops);
        found.Fill([.. chests.GroupBy(static item => item.field1, static (id, items) => new Int2(id, items.Sum(static item => item.field2)))], static (place, item) => place.item.SetData(new ItemBase(item.field1) { size = item.field2 }));
        Node.Get<Button>()!.Clicked = choose;
    }
}
