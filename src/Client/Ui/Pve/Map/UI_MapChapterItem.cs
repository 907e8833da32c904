using Client.Api;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Pve.Map;

/// <summary>The name of a chapter above its islands, and the way into it.</summary>
public sealed partial class UI_MapChapterItem : LayoutScript
{
    public ZOR_Data_PVEMap? Row { get; private set; }

    public Action<ZOR_Data_PVEMap>? Tapped { get; set; }

    protected override void Created() => Node.Get<Button>()!.Clicked = () =>
    {
        if (Row is { } row && Refusal(row) is { } reason)
            UIManager.Instance.PushFunctionTip(reason, TipsType.Error);
        else if (Row is not null)
            Tapped?.Invoke(Row);
    };

    public void SetData(ZOR_Data_PVEMap row)
    {
        Row = row;
        var isOpen = Refusal(row) is null;
        ItemName.Text = GameCommon.GetTaleText(row.Name);
        HeroHeadImage.Node.Active = isOpen;
        CounteritemGrey.Node.Active = !isOpen;
        boxDot.Node.Active = AClientApis.myAvatar!.HasFullBox(row.ID);
        if (isOpen && row.EnemyIds is [var first, ..] && GameTables.Current.PVEMonster.GetElement(first.field2) is { } boss && GameTables.Current.HeroBase.GetElement(boss.HeroId) is { } hero)
            GameCommon.SetSprite(HeroHeadImage, $"faces/{hero.HeadResource}-calm");
        if (isOpen)
            GameCommon.SetImageNormal(ImageBack, on: false);
        else
            GameCommon.SetImageGray(ImageBack, off: false);

        var guide = Node.GetOrAdd<UIPlayerGuideObjectEvent>();
        (guide.objectId, guide.eventId) = (row.ID, row.ID);
        guide.Reset();
    }

    /// <summary>Why the player may not go there yet; null when they may.</summary>
    public static string? Refusal(ZOR_Data_PVEMap row) =>
        row.enable == 0 ? LanguageManager.GetValue("PveMap_ComingSoon")
        : AClientApis.myAvatar!.IsOpen(row) ? null
        : AClientApis.myAvatar!.IsReached(row) ? GameCommon.Format("CommonPlayerLevelOpen", row.OpenLevel)
        : LanguageManager.GetValue("PveMap_NotOpened");
}
