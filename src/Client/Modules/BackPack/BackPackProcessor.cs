/*
 * Turns bag, item and month hero events into stored data, red dots and tips. OnInit ties each
 * event to a static handler, which holds no state of its own and writes to DataManager instead.
 * The handlers store first and refresh afterwards, because the red dots and the listeners of
 * UpdateItemEvent may read what was just stored.
 */
using Shared.Util;

namespace Client.Modules.BackPack;

/// <summary>Keeps the bag up to date and tells the player what they received.</summary>
public sealed class BackPackProcessor(Module module) : BaseProcessor(module)
{
    protected override void OnInit()
    {
        Listen<BagUpdateEvent>(BagUpdateCb);
        Listen<ItemNotifyEvent>(OnItemNotifyEvent);
        Listen<CmdMonthHero>(OnCmdMonthHero);
    }

    static void BagUpdateCb(BagUpdateEvent change)
    {
        // The bag must change before the event goes out, or a screen that redraws on it would read
        // the old counts.
        DataManager.Instance.bagData.InitNormlItemList(change.bags);
        RedTipsManager.Instance.RefreshHeroToCall();
        ModuleEventManager.DispatchEvent(new UpdateItemEvent(change.bags));
    }

    static void OnCmdMonthHero(CmdMonthHero month)
    {
        DataManager.Instance.platerData.monthHeroid = month.heroID;
        RedTipsManager.Instance.RefreshMonthHero();
    }

    /// <summary>Battles, draws and gift codes show their rewards themselves.</summary>
    static void OnItemNotifyEvent(ItemNotifyEvent received)
    {
        if (SceneManager.Instance.IsBattleScene() || UIManager.Instance.IsOpen(UITYPE.UI_LuckyDraw) || UIManager.Instance.IsOpen(UITYPE.UI_ExchangeBagCode))
            return;
        foreach (var gift in received.items.Select(static info => GameCommon.Given(new(info.contentID, info.num))))
        {
            var item = new ItemBase(gift.field1);
            if (string.IsNullOrEmpty(item.itemName))
                AOutput.LogError($"Item {gift.field1} has no name");
            UIManager.Instance.PushFunctionTip(
                $"{LanguageManager.GetValue("CommonLuckyDrawGet")} {LanguageManager.GetValue(item.itemName)} ×{GameCommon.Count(gift.field2)}", TipsType.Reward);
        }

        // Takes the contentID values as they were received, not the IDs that Given returned, and
        // is not reached after the early return above.
        GameCommon.MeetHeroes(received.items.Select(static item => item.contentID));
    }
}
