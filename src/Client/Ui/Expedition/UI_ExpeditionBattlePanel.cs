/*
 * Shows the opponents on an island with the health they have left, and lets the player pick start
 * skills before choosing a team. SetData has to hand over the island before Refresh can draw it.
 * Fight stores the picks and passes them to Team, which builds the request for the formation
 * window and serves the autopilot too.
 */
using Client.Modules;
using Client.Ui.Formation;
using Microsoft.Xna.Framework;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Expedition;

/// <summary>Who stands in the way of the voyage, how worn out they are, and what to take along.</summary>
[Panel(UITYPE.UI_ExpeditionBattlePanel, "Game/UI/Expedition/UI_ExpeditionBattlePanel")]
public sealed partial class UI_ExpeditionBattlePanel : UIBase
{
    /// <summary>
    /// The background shrinks to the smaller height when the island offers no skills.
    /// </summary>
    const float Width = 718, Height = 610, HeightWithoutSkills = 410;

    SkillPair songs = null!, mischief = null!;
    /// <summary>
    /// Null until SetData; Refresh draws nothing before that.
    /// </summary>
    YuanZhengInfo? expeditionData;

    public override void OnInit()
    {
        (songs, mischief) = (new("A", skillGroupA1, skillGroupA2), new("B", skillGroupB1, skillGroupB2));
        closebutton.Clicked = CloseUI;
        battleButton.Clicked = Fight;
    }

    public void SetData(YuanZhengInfo info) => expeditionData = info;

    public override void Refresh()
    {
        if (expeditionData is not { } info)
            return;
        playerGuildName.Text = string.IsNullOrEmpty(info.guildName) ? LanguageManager.GetValue("Chart_Guard") : info.guildName;
        playerItem.SetData(info.headImage, 1, info.level, info.name, 1, info.headImageBorder);
        GameCommon.SetSprite(breakImage, GameCommon.GetPvpBrackeIamge((EBracket)info.bracket));
        foreach (var (place, card) in heroItems.Index())
        {
            var hero = info.lHeroes.ElementAtOrDefault(place);
            // Cards and heroes are matched by position; a card without a hero is hidden together
            // with its parent.
            card.Node.Parent!.Active = hero is not null;
            if (hero is null)
                continue;
            card.SetData(hero);
            card.SetHeroAcitve(hero.lastHp < 1);
            // The cast keeps the fraction: 30 of 120 gives 0.25, where whole numbers would give 0.
            // A maximum of 0 shows an empty bar.
            heroHpSliders[place].Value = hero.maxHp > 0 ? (float)hero.lastHp / hero.maxHp : 0;
        }

        var (own, others) = (StartSkills.SongsOf(info.slot), StartSkills.MischiefOf(info.slot));
        // Show also settles Chosen, so Fight has a valid pick even if the player taps nothing.
        songs.Show(own);
        mischief.Show(others);
        skillGroupBObj.Active = others.Length > 0;
        skillGroup.Active = own.Length + others.Length > 0;
        backImageTrans.Rect!.SizeDelta = new Vector2(Width, skillGroup.Active ? Height : HeightWithoutSkills);
    }

    void Fight()
    {
        // Stored before the formation opens. The autopilot later reads the choice kept under "B"
        // on the hardest difficulty.
        songs.Keep();
        mischief.Keep();
        GameCommon.OpenFormation(Team(expeditionData!, songs.Chosen, mischief.Chosen));
    }

    /// <summary>Lets the player choose who fights. Nobody who has fallen may come, and everybody else brings their wounds.</summary>
    internal static FormationRequest Team(YuanZhengInfo against, int song, int mischief, Action? confirmed = null)
    {
        // Fallen opponents are left out of the request, and the wounds of the player's heroes come
        // from battleHeroHpList.
        var data = DataManager.Instance.expeditionData;
        return new(ForMationType.Expedition)
        {
            Excluded = data.GetDeathHeroIds(),
            Health = data.battleHeroHpList.ToDictionary(static hero => hero.Key, static hero => (long)hero.Value),
            Opponents = against.lHeroes.FindAll(static hero => hero.lastHp > 0),
            SkillGroupA = song,
            SkillGroupB = mischief,
            Confirmed = confirmed,
        };
    }
}
