using Shared.Net.Packets;
using Shared.Util;

namespace Client.Modules.BackPack;

/// <summary>Keeps the bag up to date and tells the player what they received.</summary>
public sealed class BackPackProcessor(Module module) : BaseProcessor(module)
{
    protected override void OnInit()
    {
        Listen(UEvents.BagUpdateEvent, BagUpdateCb);
        Listen(UEvents.ItemNotifyEvent, OnItemNotifyEvent);
        Listen(UEvents.CmdMonthHero, OnCmdMonthHero);
    }

    static void BagUpdateCb(EventBase data)
    {
        if (data.eventValue is not IEnumerable<BagItemInfo> changed)
            return;
        DataManager.Instance.bagData.InitNormlItemList(changed);
        DispatchEvent(CommonEvent.UpdateItemEvent, new(changed));
    }

    static void OnCmdMonthHero(EventBase data)
    {
        DataManager.Instance.platerData.monthHeroid = data.eventValue as int? ?? -1;
        RedTipsManager.Instance.RefreshMonthHero();
    }

    /// <summary>Battles and draws show their rewards themselves.</summary>
    static void OnItemNotifyEvent(EventBase data)
    {
        if (data.eventValue is not IEnumerable<ItemInfo> received || SceneManager.Instance.IsBattleScene() || UIManager.Instance.IsOpen(UITYPE.UI_LuckyDraw))
            return;
        foreach (var info in received)
        {
            var item = new ItemBase(info.contentID);
            if (string.IsNullOrEmpty(item.itemName))
                AOutput.LogError($"这个物品没有名字！！！！！！    {info.contentID}");
            UIManager.Instance.PushFunctionTip(
                $"{LanguageManager.GetValue("CommonLuckyDrawGet")} {LanguageManager.GetValue(item.itemName)} ×{GameCommon.Count(info.num)}", TipsType.Reward);
        }
    }
}
