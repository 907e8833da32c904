/*
 * Runs the guild's office with three tabs: the settings, the members and the applicants. OnInit
 * ties the tabs and builds the form, OnShow listens for answers, and Refresh renews the pages that
 * are open. Changes to members and applicants go to the server, and each answer leads to a fresh
 * list instead of a local change. The settings are different: RefreshGuildInfoPanel merges new
 * guild data with what the player is writing, and Save sends them all together. Rows decide from
 * the player's post and the member's which buttons they offer.
 */
using System.Globalization;
using Client.Api;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using EOperation = Shared.Net.Packets.CGJoinListOperationRequest.EOperation;

namespace Client.Ui.Social;

/// <summary>What somebody may do in a guild.</summary>
public enum GuildPosition { Ordinary = 0, CEO = 1, ChiefInspector = 2 }

/// <summary>The guild's office: how the hall looks to others, who lives in it, and who knocks.</summary>
public sealed partial class UI_GuildAdminIstrationPanel : UIBase
{
    const int MostMembers = 100;

    /// <summary>
    /// Built in OnInit and needed by RefreshGuildInfoPanel and Save, so neither may run before it.
    /// </summary>
    GuildForm form = null!;
    /// <summary>
    /// The guild as last drawn into the settings. Comparing a field with it tells whether the
    /// player has changed that field since.
    /// </summary>
    GCGuildInfo? shown;

    static AAvatarClient Avatar => AClientApis.myAvatar!;

    public override void OnInit()
    {
        form = new((minLevelLeft, minLevelRight, enterMinLevel), (applyTypeLeft, applyTypeRight, applyTypeText), guildIconPrefab, chosenBadge);
        guildTaskDropDown.Options = [LanguageManager.GetValue("Common_Normal"), LanguageManager.GetValue("Common_Difficulty")];
        updateButton.Clicked = Save;
        // Within this loop, shown is the action of a tab and hides the field of the same name.
        foreach (var (tab, page, shown) in new (Toggle, Node, Action)[]
                 { (updateToggle, updateGuldInfoObject, RefreshGuildInfoPanel), (humanResourcesToggle, humanResourcesObject, AskForMembers), (applyToggle, applyObject, AClientApis.OnViewJoinList) })
            tab.Changed = isOn =>
            {
                page.Active = isOn;
                if (isOn)
                    shown();
            };
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<GuildMateListEvent>(answer =>
        {
            // The limits of all posts added together give the most members a guild can have.
            memberCount.Text = $"{answer.lMateInfo.Count}/{InitValueDefs.MaxGuildPriorityCounts.Sum()}";
            // Counted over the whole list and handed to the rows, since one row can't know how
            // many officers there are.
            var officers = answer.lMateInfo.Count(static mate => mate.priority == (int)GuildPosition.ChiefInspector);
            humanItemPrefab.Fill(answer.lMateInfo, (row, mate) => row.SetData(mate, officers));
        });
        Listen<SetGuildPriorityEvent>(answer => OnAnswered(answer.bSuccess));
        Listen<KickGuildMateEvent>(answer => OnAnswered(answer.bSuccess));
        Listen<ViewJoinListEvent>(answer =>
        {
            noApplicantsText.Node.Active = answer.lMateInfo.Count == 0;
            applyItemPrefab.Fill(answer.lMateInfo, static (row, mate) => row.SetData(mate));
        });
        Listen<JoinListOperationEvent>(answer =>
        {
            if (answer.eResult != GCJoinListOperationResult.EResult.Success)
                GameCommon.Refuse(answer.eResult == GCJoinListOperationResult.EResult.GuildFull ? "Guild_Full" : "Guild_ApplicantGone");
            // Asked for after a refusal, too, so that applicants who are gone or already answered
            // disappear.
            AClientApis.OnViewJoinList();
        });
        Listen<GuildUpdateEvent>(answer => UpdateCb(answer.eResult));
        Listen<ResourcesUpdateEvent>(_ => ShowTabs());
        ShowTabs();
    }

    /// <summary>Only those with a post decide anything.</summary>
    void ShowTabs()
    {
        // Runs again on ResourcesUpdateEvent, so the tabs follow the player's post while the panel
        // is open.
        var hasPost = Avatar.CurGuildPriority != (int)GuildPosition.Ordinary;
        updateToggle.Node.Active = applyToggle.Node.Active = hasPost;
        // Whoever has no post would otherwise be left on a page whose tab has just been hidden.
        if (!hasPost && !humanResourcesToggle.IsOn)
            humanResourcesToggle.IsOn = true;
    }

    /// <summary>
    /// Asks only for the lists on open pages. RefreshGuildInfoPanel makes that check itself.
    /// </summary>
    public override void Refresh()
    {
        RefreshGuildInfoPanel();
        if (humanResourcesObject.Active)
            AskForMembers();
        if (applyObject.Active)
            AClientApis.OnViewJoinList();
    }

    static void AskForMembers() => AClientApis.OnGuildMateList(1, MostMembers);

    void RefreshGuildInfoPanel()
    {
        if (!updateGuldInfoObject.Active || Avatar.myGuildInfo is not { } guild)
            return;

        // Has to be read before shown is replaced, as Choose compares with the older state. Say
        // the minimum level was 10 and is now 20: a field still at 10 is untouched and turns to
        // 20, while a field at 15 is being edited and stays. For the first guild drawn, or another
        // guild, before is null and all fields take the guild's values.
        var before = shown?.guildID == guild.guildID ? shown : null;
        shown = guild;
        // Always taken from the guild, since Save doesn't send the name and no edit can be lost.
        guildCreaterinput.Text = guild.guildName;
        welcomewordsInput.Text = Choose(static info => info.welcomeContent, welcomewordsInput.Text);
        noticeInput.Text = Choose(static info => info.announce, noticeInput.Text);
        guildTaskDropDown.Value = Choose(static info => info.nextWeekDiffculty, guildTaskDropDown.Value);
        form.Show(Choose(static info => info.minLevel, form.minLevel), Choose(static info => (EGuildJoinStyle)info.joinStyle, form.joinStyle), Choose(static info => info.guildSignID, form.curIndex));

        // What is being written stays. The rest follows other officers, whose changes would be undone with the next save.
        T Choose<T>(Func<GCGuildInfo, T> value, T written) => before is null || Equals(value(before), written) ? value(guild) : written;
    }

    /// <summary>A guild keeps its name.</summary>
    void Save() => AClientApis.OnGuildUpdate(
    [
        Wish("gml", form.minLevel), Wish("gjs", (int)form.joinStyle), Wish("gw", welcomewordsInput.Text), Wish("gsid", form.curIndex), Wish("ga", noticeInput.Text), Wish("gtdn", guildTaskDropDown.Value),
    ]);

    /// <summary>
    /// Settings travel as pairs of a name's index and a text. The invariant culture writes numbers
    /// the same way whatever the language of the device, so a level of 30 goes out as 30.
    /// </summary>
    static ParamUpdate Wish(string name, object value) => new() { paramHash = ParamNameDefs.GetIndex(name), paramValue = Convert.ToString(value, CultureInfo.InvariantCulture)! };

    /// <summary>Rows offer only what the player may do, but somebody may have left or got another post since they were drawn.</summary>
    static void OnAnswered(bool isDone)
    {
        if (!isDone)
            GameCommon.Refuse("Guild_CrewChanged");
        // Both outcomes need a new list: a success has changed the members, and a refusal means
        // that the rows are out of date.
        AskForMembers();
    }

    /// <summary>
    /// Only tells the outcome. The fields aren't touched, so a refused text can be corrected and
    /// saved again. Results without a key of their own show Guild_Refused.
    /// </summary>
    static void UpdateCb(GCGuildUpdateResult.EResult result)
    {
        if (result == GCGuildUpdateResult.EResult.Success)
            GameCommon.Tell("GuildUpdateDataSuccess", TipsType.Reward);
        else
            GameCommon.Refuse(result switch
            {
                GCGuildUpdateResult.EResult.TooLongWelcome => "Guild_UpdateInfoError01",
                GCGuildUpdateResult.EResult.TooLongAnnounce => "Guild_UpdateInfoError02",
                GCGuildUpdateResult.EResult.InvalidWelcome => "Guild_UpdateInfoError03",
                GCGuildUpdateResult.EResult.InvalidAnnounce => "Guild_UpdateInfoError04",
                _ => "Guild_Refused",
            });
    }
}

/// <summary>A member, with what the player may do about them.</summary>
public sealed partial class UI_GuildHumanItem : LayoutScript
{
    /// <summary>
    /// The limits are indexed by the number of the post, so the values of GuildPosition must keep
    /// matching that array.
    /// </summary>
    static readonly int MostOfficers = InitValueDefs.MaxGuildPriorityCounts[(int)GuildPosition.ChiefInspector];

    /// <summary>
    /// As counted when the row was last filled. The buttons judge by it, and the server has the
    /// last word.
    /// </summary>
    int officers;

    public GCGuildMateInfo? mateInfo { get; private set; }

    /// <summary>
    /// Handlers are set once and read mateInfo and officers at the click, so SetData only has to
    /// replace those two when the row shows somebody else.
    /// </summary>
    protected override void Created()
    {
        // The question depends on whether an officer's place is free, the request doesn't. With
        // all places taken, an ordinary member brings up GuildAssignmentCEO_NoPost. An officer
        // still brings up the first text, because the change gives up their own place.
        makeCEO.Clicked = () => Appoint(officers < MostOfficers || mateInfo!.priority == (int)GuildPosition.ChiefInspector ? "GuildAssignmentCEO" : "GuildAssignmentCEO_NoPost", GuildPosition.CEO);
        promote.Clicked = () =>
        {
            // A full set of officers is refused here, without a question or a request.
            if (officers < MostOfficers)
                Appoint("GuildPromotePosition", GuildPosition.ChiefInspector);
            else
                GameCommon.Refuse("Guild_OfficersFull", MostOfficers);
        };
        promoteDown.Clicked = () => Appoint("GuildReducePosition", GuildPosition.Ordinary);
        remove.Clicked = () => Ask("GuildRemovePlayer", AClientApis.OnKickGuildMate, destroys: true);
    }

    /// <param name="officers">How many the guild has.</param>
    public void SetData(GCGuildMateInfo mate, int officers)
    {
        (mateInfo, this.officers) = (mate, officers);
        playerHeroitem.SetData(mate.headImage, 1, mate.avatarLevel, mate.avatarName, 1, mate.headImageBorder);
        (playerName.Text, position.Text, lastLoginDay.Text) = (mate.avatarName, GameCommon.GetGuildPosition(mate.priority), GameCommon.GetTimeFormatSeconds(mate.offlineTime));

        var (own, post) = ((GuildPosition)AClientApis.myAvatar!.CurGuildPriority, (GuildPosition)mate.priority);
        // Rules out three cases for all buttons: a player without a post, a member who is the CEO,
        // and the player's own row.
        var hasSay = own != GuildPosition.Ordinary && post != GuildPosition.CEO && mate.avatarID != AClientApis.myAvatar.AvatarID;
        // The CEO may hand over the post and remove anybody else. An officer sees promote and
        // remove on an ordinary member, but only promoteDown on another officer.
        makeCEO.Node.Active = hasSay && own == GuildPosition.CEO;
        promote.Node.Active = hasSay && post == GuildPosition.Ordinary;
        promoteDown.Node.Active = hasSay && post == GuildPosition.ChiefInspector;
        remove.Node.Active = hasSay && (own == GuildPosition.CEO || post == GuildPosition.Ordinary);
    }

    void Appoint(string key, GuildPosition post) => Ask(key, member => AClientApis.OnSetGuildPriority((int)post, member));

    /// <summary>The answer is for the member named in the question: by then this row may show another.</summary>
    void Ask(string key, Action<string> confirmed, bool destroys = false)
    {
        var mate = mateInfo!;
        GameCommon.Confirm(GameCommon.Format(key, GameCommon.Plain(mate.avatarName)), () => confirmed(mate.avatarID), destroys: destroys);
    }
}

/// <summary>Somebody who would like to come in.</summary>
public sealed partial class UI_GuildApplyItem : LayoutScript
{
    /// <summary>
    /// Set by SetData. The buttons read it at the click and need it by then.
    /// </summary>
    GCGuildMateInfo mateInfo = null!;

    protected override void Created()
    {
        acceptbutton.Clicked = () => AClientApis.OnJoinListOperation(EOperation.Accept, mateInfo.avatarID);
        rejectButton.Clicked = () => AClientApis.OnJoinListOperation(EOperation.Refuse, mateInfo.avatarID);
    }

    /// <summary>
    /// Here offlineTime fills daysApplied, while in a member's row the same field fills
    /// lastLoginDay.
    /// </summary>
    public void SetData(GCGuildMateInfo mate)
    {
        mateInfo = mate;
        playeritem.SetData(mate.headImage, 1, mate.avatarLevel, mate.avatarName, 1, mate.headImageBorder);
        (applicantName.Text, daysApplied.Text) = (mate.avatarName, GameCommon.GetTimeFormatSeconds(mate.offlineTime));
        heroPlace.Fill(mate.lHeroInfos, static (place, hero) => place.heroItem.SetData(hero));
    }
}
