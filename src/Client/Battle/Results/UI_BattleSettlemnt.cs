/*
 * Shows the damage of both teams, one page for each fight. Every ShowData overload hands Show a
 * page count and a function that builds a page; Show stores them, goes to the first page and calls
 * Refresh, which asks that function for the current page. Turn changes the page and refreshes
 * again, so rows are built only when they are looked at.
 */
using Client.Battle.Flow;
using Shared.Battle;
using Shared.Net.Packets;

namespace Client.Battle.Results;

/// <summary>Who did how much, for one fight or page by page for those of a match.</summary>
[Panel(UITYPE.UI_BattleSettlementData, "Game/UI/BattleUI/UI_BattleSettlementData")]
public sealed partial class UI_BattleSettlemnt : UIBase
{
    static readonly string[] Titles = ["BattleSceneTips_One", "BattleSceneTips_Two", "BattleSceneTips_Three"];

    /// <summary>
    /// Fill draws the hero's card, which lets fought teams and arena records share the same rows
    /// though their data differ.
    /// </summary>
    readonly record struct Entry(Action<HeroItem> Fill, int Damage);

    /// <summary>
    /// Gives two empty teams until Show replaces it, so an early Refresh has something to draw.
    /// </summary>
    Func<int, (List<Entry> A, List<Entry> B)> pageOf = static _ => ([], []);
    /// <summary>
    /// A count of 0 means a single fight without tabs, arrows or numbered title; its page is still
    /// read at index 0.
    /// </summary>
    int pages, curSelectIndex;

    public override void OnShow()
    {
        base.OnShow();
        closeButton.Clicked = CloseUI;
        oneStateButton.Clicked = () => Turn(0);
        twoStateButton.Clicked = () => Turn(1);
        threeStateButton.Clicked = () => Turn(2);
        leftButton.Clicked = () => Turn(curSelectIndex - 1);
        rightButton.Clicked = () => Turn(curSelectIndex + 1);
    }

    /// <summary>The battle that was just fought.</summary>
    public void ShowPVE()
    {
        if (SceneManager.Instance.mSceneAI is { Results: [.., var result] } battle)
            ShowData(result, battle.Plan.Hud.OwnSide);
        // Comes after ShowData, and stays, because Refresh leaves the title alone while pages is
        // 0.
        battleSceneText.Text = LanguageManager.GetValue("BattleSceneTips_End");
    }

    public void ShowData(GCPVPBattleResult result, BATTLE_SIDE own) => Show(0, _ => PageOf(result, own));

    /// <summary>The fights of a match.</summary>
    public void ShowData(IReadOnlyList<GCPVPBattleResult> results) => Show(results.Count, page => PageOf(results[page]));

    /// <summary>
    /// The player's own record sets the number of pages; where the target has fewer, its side stays
    /// empty.
    /// </summary>
    public void ShowData(Arena3V3Status my, Arena3V3Status target) => Show(my.status.Count, page => (PageOf(my, page), PageOf(target, page)));

    void Show(int count, Func<int, (List<Entry> A, List<Entry> B)> pageOf)
    {
        (pages, this.pageOf, curSelectIndex) = (count, pageOf, 0);
        Refresh();
    }

    /// <summary>
    /// The arrows ask for a neighbour without checking, so the limits are kept here: of three
    /// pages, -1 and 3 are ignored.
    /// </summary>
    void Turn(int page)
    {
        if (page == curSelectIndex || page < 0 || page >= pages)
            return;
        curSelectIndex = page;
        Refresh();
    }

    public override void Refresh()
    {
        foreach (var (i, button, mark) in new[] { (0, oneStateButton, oneStateImage), (1, twoStateButton, twoStateImage), (2, threeStateButton, threeStateImage) })
            (button.Node.Active, mark.Node.Active) = (i < pages, i == curSelectIndex);
        (leftButton.Node.Active, rightButton.Node.Active) = (curSelectIndex > 0, curSelectIndex < pages - 1);
        // Pages beyond the third keep the third title, as there are no more.
        if (pages > 0)
            battleSceneText.Text = LanguageManager.GetValue(Titles[Math.Min(curSelectIndex, Titles.Length - 1)]);

        var (a, b) = pageOf(curSelectIndex);
        // The highest damage of both teams together, so that all rows are measured alike; 0 when
        // nobody is listed.
        var most = a.Concat(b).Select(static entry => entry.Damage).DefaultIfEmpty().Max();
        heroDataATemplate.Fill(a, Fill);
        heroDataBTemplate.Fill(b, Fill);

        void Fill(UI_DamageRow row, Entry entry)
        {
            entry.Fill(row.Head);
            row.SetDamage(entry.Damage, most);
        }
    }

    static (List<Entry> A, List<Entry> B) PageOf(GCPVPBattleResult result, BATTLE_SIDE? side = null)
    {
        // Without a side, ByOwner has to tell by itself which team is the player's.
        var (own, other) = result.ByOwner(side);
        return (PageOf(own), PageOf(other));
    }

    /// <summary>
    /// Joins the damage at the end to the hero as he began, in the order of After; whoever is
    /// missing from either list gets no row.
    /// </summary>
    static List<Entry> PageOf(FoughtTeam team) =>
        [.. from end in team.After join start in team.Before on end.charid equals start.charid select new Entry(card => card.SetData(start), end.totalOutputDamage)];

    static List<Entry> PageOf(Arena3V3Status status, int page) => page >= status.status.Count ? [] :
        [.. status.status[page].cells.Select(static cell => new Entry(card => card.SetData(cell.heroID, cell.level, cell.quality, cell.star, cell.skinID), cell.dps))];
}
