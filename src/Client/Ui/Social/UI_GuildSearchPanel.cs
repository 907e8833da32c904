/*
 * Lists guilds to join, either all of them or those that match a searched name, and sends the
 * request to join. Refresh asks for the player's open applications and for the guilds, and the
 * answers arrive as events in whichever order. Both lead to ShowGuilds, which fills the rows and
 * marks those in lJointGuildList. Each row decides for itself from guild and avatar whether its
 * button may be used.
 */
using Client.Api;
using Engine.Ui.Layouts;
using Shared.Net.Packets;

namespace Client.Ui.Social;

/// <summary>Guilds that one may join.</summary>
public sealed partial class UI_GuildSearchPanel : UIBase
{
    /// <summary>
    /// Ids of the guilds with an open application, replaced as a whole by each
    /// JoiningGuildListEvent.
    /// </summary>
    List<string> lJointGuildList = [];

    /// <summary>The name that the player has looked for; empty for all guilds. What is still being written does not count.</summary>
    string sought = "";

    public override void OnInit()
    {
        searchButton.Clicked = OnSearchGuild;
        input.Submitted = _ => OnSearchGuild();
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<GuildListEvent>(answer => ShowGuilds(answer.lGuildInfo));
        Listen<GuildSearchEvent>(answer =>
        {
            // A search without a match is forgotten, so the next Refresh asks for all guilds, and
            // until then the rows stay as they are.
            if (answer.lResult.Count > 0)
                ShowGuilds(answer.lResult);
            else
            {
                sought = "";
                GameCommon.Refuse("NotSearchToGuild");
            }
        });
        Listen<JoiningGuildListEvent>(answer =>
        {
            lJointGuildList = answer.lJoiningGuilds;
            // The guilds may have come before this list, so the shown rows are filled again with
            // what they hold, to bring their marks up to date.
            ShowGuilds([.. applyItemPrefab.Shown.Select(static row => row.guildInfo!)]);
        });
        Listen<JoinGuildEvent>(answer =>
        {
            if (answer.eResult == GCJoinGuildResult.EResult.Success)
                return;
            GameCommon.Refuse(answer.eResult switch
            {
                GCJoinGuildResult.EResult.InCold => "Guild_QuitFailError01",
                GCJoinGuildResult.EResult.JoinTooMany => "Guild_JoinTooMany",
                GCJoinGuildResult.EResult.LowLevel => "CommonNotEnoughLevel",
                GCJoinGuildResult.EResult.GuildTooManyRequest => "Guild_Full",
                _ => "Guild_JoinRefused",
            });

            // The guild may be gone by now, or its door closed.
            Refresh();
        });
    }

    public override void Refresh()
    {
        // Some may have refused meanwhile, and can be asked again.
        AClientApis.OnJoiningGuildList();
        if (sought.Length > 0)
            AClientApis.OnGuildSearch("", sought);
        else
            AClientApis.OnGuildList();
    }

    void OnSearchGuild()
    {
        sought = input.Text.Trim();
        Refresh();
    }

    void ShowGuilds(List<GCGuildInfo> guilds)
    {
        // An answer can arrive while the panel is not visible. Its guilds are then dropped, not
        // kept for later.
        if (!Node.ActiveInTree)
            return;
        applyItemPrefab.Fill(guilds, (row, guild) =>
        {
            // SetData writes text and button anew, so the mark for an application has to come
            // after it.
            row.SetData(guild);
            if (lJointGuildList.Contains(guild.guildID))
                row.SetHaveApplied();
        });
    }
}

public sealed partial class UI_GuildSearchItem : LayoutScript
{
    public GCGuildInfo? guildInfo { get; private set; }

    /// <summary>
    /// The handler is set once, but reads guildInfo at the click, so a row filled with another
    /// guild joins that one. Membership is asked again because it may have changed since the row
    /// was drawn.
    /// </summary>
    protected override void Created() => joinButton.Clicked = () =>
    {
        if (!AClientApis.myAvatar!.IsInGuild)
            AClientApis.OnJoinGuild(guildInfo!.guildID);
    };

    public void SetData(GCGuildInfo guild)
    {
        guildInfo = guild;
        GuildBadgeItem.Show(guildIcon, guild.guildSignID);
        (guildName.Text, guildId.Text, guildNotion.Text) = (guild.guildName, "", guild.welcomeContent);
        (guildLevel.Text, guildnumber.Text) = (GameCommon.Count(guild.guildLevel), GameCommon.Count(guild.mateCount));
        (guildActive.Text, minLevel.Text) = ($"{GameCommon.Count(guild.guildActivity)}%", GameCommon.Count(guild.minLevel));

        var avatar = AClientApis.myAvatar!;
        joinButton.Node.Active = !avatar.IsInGuild;
        // The level is tested before the join style: at level 20, a guild that asks for 24 shows
        // the level text and a locked button even if it takes others directly. A style other than
        // the two named counts as closed.
        var (key, mayJoin) = avatar.Level < guild.minLevel ? ("GuildJoinMineLevel", false) : (EGuildJoinStyle)guild.joinStyle switch
        {
            EGuildJoinStyle.Directly => ("GuildJoinDirectly", true),
            EGuildJoinStyle.Request => ("GuildJoinRequest", true),
            _ => ("GuildJoinStyle_Closed", false),
        };
        guildJoinType.Text = LanguageManager.GetValue(key);
        joinButton.Interactable = mayJoin;
    }

    public void SetHaveApplied()
    {
        guildJoinType.Text = LanguageManager.GetValue("GuildHaveApplied");
        joinButton.Interactable = false;
    }
}
