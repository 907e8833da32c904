using Client.Api;
using Engine.Ui;
using Shared.Model;
using Shared.Net.Packets;
using EResult = Shared.Net.Packets.GCCreateGuildResult.EResult;

namespace Client.Ui.Social;

public enum GuildPanelType { None, Journalism, Activity, Challenge, Member, Administration, Search, GuildTask }

/// <summary>The guild's hall with its pages. Whoever has no guild can look for one, or found their own.</summary>
[Panel(UITYPE.UI_TradeUnion, "Game/UI/TradeUnion/UI_TradeUnion", Back = 2, Bar = PanelBar.Standard)]
public sealed partial class UI_TradeUnionProcessors : UIBase
{
    GuildPanelType curshowType;

    static AAvatarClient Avatar => AClientApis.myAvatar!;

    (GuildPanelType Type, Toggle Tab)[] Tabs =>
    [
        (GuildPanelType.Activity, guildActivityToggle), (GuildPanelType.Challenge, challengeToggle), (GuildPanelType.GuildTask, guildTaskToggle),
        (GuildPanelType.Journalism, guildJournalismToggle), (GuildPanelType.Search, guildSearchToggle), (GuildPanelType.Administration, guildCreaterToggle),
    ];

    UIBase[] Pages => [guildActivityObject, challengeObject, guildTaskObject, guildJournalismObject, guildSearchObject, administrationObject, guildCreaterObejct];

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        foreach (var (type, tab) in Tabs)
            tab.Changed = isOn =>
            {
                if (isOn && type != curshowType)
                    ChangeShowPagType(type);
            };
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<GuildInfoReceivedEvent>(answer => GuildInfoCb(answer.guildInfo));
        Listen<CreatGuildEvent>(answer => CreateGuildCb(answer.eResult));
        if (curshowType == GuildPanelType.None)
            curshowType = Avatar.IsInGuild ? GuildPanelType.Activity : GuildPanelType.Administration;
        Turn(curshowType);
    }

    internal override Action WayBack()
    {
        var page = curshowType;
        return () => UIManager.Instance.Open<UI_TradeUnionProcessors>(hall => hall.curshowType = page);
    }

    /// <summary>Back from a duel.</summary>
    public void OnClickChallengeEvent()
    {
        challengeObject.StartsWithRivals = true;
        if (IsInitialization)
            ChangeShowPagType(GuildPanelType.Challenge);
        else
            curshowType = GuildPanelType.Challenge;
    }

    public void ChangeShowPagType(GuildPanelType type)
    {
        Turn(type);
        Refresh();
    }

    /// <summary>Others may have done something for the guild meanwhile, and its week may be over.</summary>
    public override void Refresh()
    {
        if (Avatar.IsInGuild)
            AClientApis.OnGuildInfo(Avatar.CurGuildID);
        RefreshPage();
    }

    /// <summary>Pages that are shown for the first time fill themselves in.</summary>
    void RefreshPage()
    {
        foreach (var page in Pages)
            if (page.Node.Active && page.IsInitialization)
                page.Refresh();
    }

    void Turn(GuildPanelType type)
    {
        var isMember = Avatar.IsInGuild;
        curshowType = isMember || type is GuildPanelType.Journalism or GuildPanelType.Search ? type : GuildPanelType.Administration;
        SetHasGuildToggleStage(isMember);
        createrOrAdminText.Text = LanguageManager.GetValue(isMember ? "CommonAdministration" : "CommonCreater");
        if (Array.Find(Tabs, entry => entry.Type == curshowType).Tab is { IsOn: false } tab)
            tab.IsOn = true;
        foreach (var (page, isShown) in new (UIBase, bool)[]
                 {
                     (guildActivityObject, curshowType == GuildPanelType.Activity), (challengeObject, curshowType == GuildPanelType.Challenge), (guildTaskObject, curshowType == GuildPanelType.GuildTask),
                     (guildJournalismObject, curshowType == GuildPanelType.Journalism), (guildSearchObject, curshowType == GuildPanelType.Search),
                     (administrationObject, curshowType == GuildPanelType.Administration && isMember), (guildCreaterObejct, curshowType == GuildPanelType.Administration && !isMember),
                 })
            page.Node.Active = isShown;
    }

    void SetHasGuildToggleStage(bool isOn) => guildActivityToggle.Node.Active = challengeToggle.Node.Active = guildTaskToggle.Node.Active = isOn;

    /// <summary>Whoever has just come in sees the hall first, and whoever was sent away the street.</summary>
    void GuildInfoCb(GCGuildInfo? guild)
    {
        var wasOutside = !guildActivityToggle.Node.Active;
        if (guild is not null && wasOutside)
            FaceBookAnalyticsaManager.LogGuild_JoinEvent(guild.guildID, guild.mateCount, guild.guildBracket, guild.guildRank, Avatar.Level);
        if (guild is null && !wasOutside)
            GameCommon.Refuse("Guild_SentAway");
        Turn(guild is not null && wasOutside ? GuildPanelType.Activity : curshowType);
        RefreshPage();
    }

    void CreateGuildCb(EResult result)
    {
        if (result == EResult.Success)
            FaceBookAnalyticsaManager.LogGuild_CreateEvent(Avatar.Level, Avatar.VipLevel, GameCommon.GetPvpBrackeIndex(Avatar.Bracket), Avatar.BracketRank);
        GameCommon.Tell(result switch
        {
            EResult.Success => "CreateGuildSuccess",
            EResult.NotEnoughGold => "CommonDiamondNotEnought",
            EResult.SameGuildName => "Guild_ErrorNameRepeat",
            EResult.LowLevel => "CommonNotEnoughLevel",
            EResult.TooLongWelcome => "Guild_CreateGuildError01",
            EResult.TooLongAnnounce => "Guild_CreateGuildError02",
            EResult.InvalidWelcome => "Guild_CreateGuildError03",
            EResult.InvalidAnnounce => "Guild_CreateGuildError04",
            EResult.InvlidGuildName => "Guild_CreateGuildError05",
            EResult.TooLongGuildName => "Guild_CreateGuildError06",
            EResult.InCold => "Guild_CreateGuildError07",
            _ => "CommonLowVip",
        }, result == EResult.Success ? TipsType.Reward : TipsType.Error);
    }
}
