using Client.Ui.Formation;
using Engine.Motion;
using Microsoft.Xna.Framework;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Pve;

/// <summary>The noticeboard on the quay: who is making trouble, and what there is for sorting it out.</summary>
[Panel(UITYPE.UI_MapEvent, "Game/UI/PveMap/UI_MapEvent", Back = 2)]
public sealed partial class UI_MapEvent : UIBase
{
    const float FallSeconds = 0.35f;

    PktPVEWorldEventInfo? eventInfo;

    /// <summary>Seconds until the trouble has gone by itself.</summary>
    public static long TimeLeft(PktPVEWorldEventInfo record) => record.StartTime + record.LastHours * InitValueDefs.OneHourSeconds - ApiDateTime.SecondsFromBegin();

    public static ZOR_Data_PVEMonster? BossOf(ZOR_Data_PVEWorldEvent row) =>
        row.SceneOneBoosIds is [var first, ..] ? GameTables.Current.PVEMonster.GetElement(first.field2) : null;

    public override void OnInit()
    {
        cancelButton.Clicked = CloseUI;
        goButton.Clicked = Go;
    }

    public void SetData(PktPVEWorldEventInfo record)
    {
        eventInfo = record;
        if (GameTables.Current.PVEWorldEvent.GetElement(record.eventID) is not { } row)
            return;
        proposalLevelText.Text = GameCommon.Count(Math.Max(row.lvl, 0));
        needStrengthText.Text = GameCommon.Count(row.EnterEnergy + row.WinEnergy);
        if (row.rewardIDs is [.., var reward])
            itemCommon.SetData(reward);
        eventDesText.Text = LanguageManager.GetValue(row.Description);
        eventTitleText.Text = LanguageManager.GetValue(row.EventName);
        heroHeadImage.Node.Active = false;
        if (BossOf(row) is { } boss)
            heroObejct.Node.GetOrAdd<FigurePlace>().Show(boss.HeroId);
    }

    public override void Refresh()
    {
        if (eventInfo is not null)
            SetData(eventInfo);
    }

    void Go()
    {
        if (eventInfo is not { eventID: var id } || GameTables.Current.PVEWorldEvent.GetElement(id) is not { } row)
            return;
        if (TimeLeft(eventInfo) <= 0)
        {
            GameCommon.Refuse("Map_TooLate");
            CloseUI();
            return;
        }

        if (!GameCommon.IsMaterialEnough(ResourceType.Stamina, row.EnterEnergy + row.WinEnergy, autoBuy: true))
            return;

        // The poster is torn off the board.
        goButton.Clicked = null;
        var home = poster.Position;
        poster.Animate(FallSeconds, t => (poster.Position, poster.Rotation) = (home - new Vector3(0, 500 * t, 0), new(0, 0, 20 * t))).Eased(Ease.InQuad).Then(() =>
        {
            CloseUI();
            if (UIManager.Instance.GetUIScript<UI_PveMainMap>() is { } map)
                GameCommon.SetOut(map, new(ForMationType.MapEvent, id));
        });
    }
}
