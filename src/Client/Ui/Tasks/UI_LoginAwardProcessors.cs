using Client.Api;
using Client.Modules;
using Microsoft.Xna.Framework;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Tasks;

/// <summary>Seven evenings, seven gifts. Today's is claimed by coming here, and the chest opens once it is the player's.</summary>
[Panel(UITYPE.UI_LoginAward, "Game/UI/LoginAward/UI_LoginAward", Back = 2)]
public sealed partial class UI_LoginAwardProcessors : UIBase
{
    static readonly Color Quiet = new(190, 180, 220);

    int lastSevenDayCheckCount;
    int todayShowDay = -1;
    int curSelectDay = -1;
    IReadOnlyList<Int2> gifts = [];

    static int LastDay => GameTables.Current.SevenDayCheck.Count - 1;

    public override void OnInit()
    {
        closeButton.Clicked = Close;
        enterLuckDrawButton.Clicked = Summon;
        for (var day = 0; day < daysButtons.Length; day++)
        {
            var index = day;
            daysButtons[day].Clicked = () => Choose(index);
            if (GameTables.Current.SevenDayCheck.GetElement(day + 1) is { } row && new ItemBase(row.reward1.field1) is { atlasPath: not "" } item)
                GameCommon.SetSprite(dayIcons[day], item.atlasPath, item.iconName);
        }
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<SevenDayCheckEvent>(OnChecked);
    }

    public override void Refresh()
    {
        if (AClientApis.myAvatar is not { } avatar)
        {
            CloseUI();
            return;
        }

        lastSevenDayCheckCount = avatar.SevenDayCheckCount;
        enterLuckDrawButton.Node.Active = lastSevenDayCheckCount > 0;
        var isOpen = avatar.CanSevenDayCheck;
        todayShowDay = Math.Clamp(isOpen ? lastSevenDayCheckCount : lastSevenDayCheckCount - 1, 0, LastDay);
        if (GameTables.Current.SevenDayCheck.GetElement(todayShowDay + 1) is { } today)
            sameDayReceiveItem.SetData(gifts = [GameCommon.Given(today.reward1), GameCommon.Given(today.reward2)], isOpen: !isOpen);
        ChangeDayToggle(curSelectDay > todayShowDay ? curSelectDay : LastDay);
        if (isOpen)
            AClientApis.OnSevenDayCheck();
    }

    void OnChecked(SevenDayCheckEvent answer)
    {
        if (answer.eResult == GCSevenDayCheckResult.EResult.Success)
            sameDayReceiveItem.Open();
        else
            GameCommon.Refuse("ReceiveFail");
    }

    void Choose(int day)
    {
        if (todayShowDay < day)
            ChangeDayToggle(day);
        else
            GameCommon.Refuse("LoginAward_HaveReceived");
    }

    void ChangeDayToggle(int day)
    {
        curSelectDay = day;
        for (var i = 0; i < daysButtons.Length; i++)
        {
            Complete[i].Node.Active = todayShowDay >= i;
            Text[i].Color = i == day ? Color.White : Quiet;
            Effect[i].Node.Active = Arrow[i].Node.Active = i == day;
        }

        // There is nothing to look forward to about the first day.
        for (var i = 0; i < previewItems.Length; i++)
            previewItems[i].Active = i == curSelectDay - 1;
    }

    void Summon()
    {
        Push();
        GameCommon.OpenScreen(UITYPE.UI_LuckyDraw);
    }

    void Close()
    {
        CloseUI();
        var windows = UIManager.Instance;
        if (!windows.IsOpen(UITYPE.UI_NewPlayerGuide) && windows.OpenUIWindow(UITYPE.UI_NewPlayerGuide))
            NewPlayerGuideManager.Instance.SetGuideInfo();
        GameCommon.MeetHeroes(gifts.Select(static gift => gift.field1));
    }
}
