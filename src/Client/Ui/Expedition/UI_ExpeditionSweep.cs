/*
 * Lists the fights of the autopilot row by row with a short pause after each. ShowPanel sets the
 * texts and starts Reveal, which runs on over several frames; ClosePanel reaches it only through
 * isSkipShowEffect, which Reveal reads while it waits. Each row is an ExpeditionSweePrefab that
 * SetItem fills from the point and its rewards.
 */
using Client.Modules;
using Engine.Motion;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Net.Packets;

namespace Client.Ui.Expedition;

/// <summary>What the autopilot has brought home, fight by fight.</summary>
[Panel(UITYPE.UI_ExpeditionSweep, "Game/UI/UI_Sweep/UI_ExpeditionSweep")]
public sealed partial class UI_ExpeditionSweep : UIBase
{
    const float BetweenFights = 0.35f;

    bool isSkipShowEffect, isShowComplete;

    public override void OnInit() => closeButton.Clicked = closeBackButton.Clicked = ClosePanel;

    /// <param name="reason">Why the autopilot came home.</param>
    public void ShowPanel(IReadOnlyList<(int Point, IReadOnlyList<ItemInfo> Rewards)> fights, string reason)
    {
        reasonText.Text = reason;
        notText.Node.Active = fights.Count == 0;
        Run(Reveal(fights));
    }

    /// <summary>The first press shows everything at once, the next one closes.</summary>
    void ClosePanel()
    {
        // The flag is tested before it is set, so a second press closes the panel even while rows
        // are still to come. After the last row one press is enough.
        if (isShowComplete || isSkipShowEffect)
            CloseUI();
        isSkipShowEffect = true;
    }

    IEnumerator<Wait> Reveal(IReadOnlyList<(int Point, IReadOnlyList<ItemInfo> Rewards)> fights)
    {
        foreach (var (point, rewards) in fights)
        {
            var row = sweepPrefab.New();
            scrollView.Show(row.Node); // before it springs up from a smaller size
            row.SetItem(point, rewards);
            // Waiting frame by frame lets a press take effect at once; from then on the loop ends
            // without a yield and all further rows come in the same frame.
            for (var waited = 0f; waited < BetweenFights && !isSkipShowEffect; waited += Stage.Time.Delta)
                yield return Wait.NextFrame;
        }

        isShowComplete = true;
    }
}

/// <summary>One fight of the autopilot.</summary>
public sealed partial class ExpeditionSweePrefab : LayoutScript
{
    public void SetItem(int point, IReadOnlyList<ItemInfo> items)
    {
        // A point between the islands has no row and gets a general title and picture. Islands
        // count from 0, so point 4 is shown as 5.
        var island = ExpeditionRoads.IsIsland(point) ? ExpeditionData.RowOf(point) : null;
        titleText.Text = island is null ? LanguageManager.GetValue("Chart_OnTheWay") : GameCommon.Format("Chart_Leg", point + 1);
        GameCommon.SetSprite(place, island is null ? "ui/chart-point" : $"Game/UIAtlas/Final_ExpeditionBackImage/{island.IconName}");
        good.Fill(items);
        noGoods.Node.Active = !items.Any(static item => item.num > 0);
        Node.Spring(0.9f, 0.2f);
    }
}
