using Client.Api;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Modules.Login;

/// <summary>What the player's own parameters set off.</summary>
public sealed partial class LoginStartProcessor
{
    /// <summary>The day, the level, the patron level, the guild and the post there decide what is open, left or due on many screens.</summary>
    static readonly string[] EverywhereShown =
    [
        ParamNameDefs.ZeroRefreshTime, ParamNameDefs.Level, ParamNameDefs.CurGuildID, ParamNameDefs.CurGuildPriority,
        ParamNameDefs.VipLevel, ParamNameDefs.TempVIP, $"{ParamNameDefs.PayCouponPre}{(int)EPaymentType.MonthlyCard3}",
    ];

    int lastPlayerLevel = -1;

    void ReceiveParamUpdate(List<ParamUpdate> parameters)
    {
        foreach (var parameter in parameters)
        {
            switch (ParamNameDefs.GetDef(parameter.paramHash))
            {
                case ParamNameDefs.NewCommerStatus: Game.newPlayerInitia = true; break;
                case ParamNameDefs.CanSevenDayCheck: Game.loginAwardInitia = true; break;
                case ParamNameDefs.IsAdult: PreventionIndulgeManager.Instance.avatarAge = AClientApis.myAvatar!.AvatarAge; break;
                case ParamNameDefs.Level: OnLevel(AClientApis.myAvatar!.Level); break;
                case ParamNameDefs.SevenDayHero: LuaManager.Instance.OnProtocol("RefreshSevenDayHero", []); break;
            }
        }

        if (SceneManager.Instance.sceneType == SceneType.CityMain && parameters.Exists(static parameter => EverywhereShown.Contains(ParamNameDefs.GetDef(parameter.paramHash))))
            UIManager.Instance.RefreshAll();
    }

    void OnLevel(int level)
    {
        var before = lastPlayerLevel;
        lastPlayerLevel = level;
        if (before < 0 || level == before || level < 2)
            return;

        // One gain may bring several levels, and each has something to say.
        Game.LevelBefore ??= before;
        foreach (var reached in GameTables.Current.ExpData.Datas.Keys.Where(known => known > Math.Min(before, level - 1) && known <= level))
            NewPlayerGuideManager.Instance.SetLevelGuideInfo(reached);
        if (SceneManager.Instance.IsBattleScene())
            Game.isShowPlayerPanel = true;
        else
            GameCommon.ShowPlayerLevelUp();

        NotifyManager.Instance.OnTrigger(NOTIYFY_TYPE.OnPlayerUpgrade);
        ModuleEventManager.DispatchEvent(new PlayerUpgradeEvent());
        AClientApis.OnQueryParam([ParamNameDefs.TotalLoginCount, ParamNameDefs.TotalOnlineTime]);
    }

    /// <summary>Only a new level asks for parameters: the days and the time that the player has played.</summary>
    static void OnQueryParamEvent(List<ParamUpdate> answers)
    {
        int[] values = [.. answers.Select(static answer => typeParser.intParse(answer.paramValue, 0)), 0, 0];
        FaceBookAnalyticsaManager.LogProfile_LevelEvent(new(DataManager.Instance.heroTeamData.havaHeroList.Values), values[0], values[1]);
    }
}
