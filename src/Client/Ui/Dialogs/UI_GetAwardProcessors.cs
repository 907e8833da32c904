using Client.Ui.Hero;
using Engine.Scene;
using Shared.Net.Packets;

namespace Client.Ui.Dialogs;

/// <summary>Celebrates what the player has won.</summary>
[Panel(UITYPE.UI_GetAward, "Game/UI/GetAward/UI_GetAwardPanel", Layer = UI_PRIORITY.SYSTEMPROMPT, IsKept = true)]
public sealed partial class UI_GetAwardProcessors : UIBase
{
    const float FirstDelay = 0.3f;
    const float DelayPerItem = 0.08f;

    Node? fanfare;

    public override void OnShow()
    {
        base.OnShow();
        UI_HeroUpgradeProcessors.Await();
    }

    public override void OnHide()
    {
        fanfare = null;
        UI_HeroUpgradeProcessors.Await();
    }

    public void ShowPanel(IReadOnlyList<ItemInfo> items)
    {
        DestroyItemPrefab();

        // What joins the rest one answer after the other joins the fanfare, too.
        if (!fanfare.Exists())
            fanfare = SoundManager.Instance.PlaySE("Game/Sound/SE/lingqujiangli");
        for (var i = 0; i < items.Count; i++)
            CreateItemPrefab(items[i], i, items.Count);
    }

    public void DestroyItemPrefab() => grid.DestroyChildren();

    void CreateItemPrefab(ItemInfo info, int index, int count)
    {
        var cell = getAwardPrefab.New(grid);
        cell.SetItemInfo(info.contentID, info.num);
        cell.Node.Position = UI_GetAwardPrefab.PlaceOf(index, count);
        cell.Node.Add(new Entrance { Scale = 0, Overshoot = 2.2f, Delay = FirstDelay + DelayPerItem * index });
    }

    void Close()
    {
        GameCommon.MeetHeroes();
        CloseUI();
    }
}
