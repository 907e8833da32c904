/*
 * Shows a hero's skills with the player's training points, and handles the answers to training,
 * buying points and choosing skills. Show fills the list and then calls ShowPoints, which hands
 * itself to the countdown as the follow-up. BuyPoint checks the limits before it asks for payment,
 * and OnBought speaks up only when the server refuses. Points belong to the avatar and not to the
 * hero, so they look the same whichever hero is shown.
 */
using Client.Api;
using Client.Modules;
using Engine.Ui.Layouts;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>What a hero can do in a fight. Skills are trained for coins and points, and taken along as far as there is room.</summary>
public sealed partial class HeroSkills : LayoutScript
{
    protected override void Created() => buySkillPointBn.Clicked = BuyPoint;

    public void Show(HeroInfoData hero, ZOR_Data_HeroBase row)
    {
        // Ids without a table row drop out before the places are given, so places run from 1
        // without gaps in order of hero_Quality_lv. Skills of equal quality keep their order from
        // the row.
        var skills = row.SkillList.Select(static id => GameTables.Current.SkillBase.GetElement(id)).OfType<ZOR_Data_SkillBase>()
            .OrderBy(static skill => skill.hero_Quality_lv).Select(static (skill, index) => (skill.ID, Place: index + 1)).ToList();
        skill.Fill(skills, (entry, known) => entry.SetData(known.ID, hero.heroId, known.Place));
        jiliCostText.Text = $"{hero.SkillTotalCost}/{hero.ValidSkillCost}";
        equipSKillCountText.Text = GameCommon.Count(hero.equipedSkills.Count);
        ShowPoints();
    }

    void ShowPoints()
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        // Both numbers are captured here, so the countdown text repeats them until ShowPoints runs
        // again; only the time is read afresh.
        var (points, most) = (avatar.SkillPoint, avatar.MaxSkillPoint);

        // Right after the first point was spent the server has not said yet since when one is missing.
        if (points < most && avatar.SkillPointRestoreTime > 0)
            Countdown.Start(buySkillPointRecoverTime, () => avatar.SkillPointRestoreTime, time => $"{points}/{most}  {GameCommon.Format("SkillPointRestoreTime", time)}", ShowPoints);
        else
        {
            // A countdown started earlier must end first, or it could write over the plain
            // figures.
            Countdown.Stop(buySkillPointRecoverTime);
            buySkillPointRecoverTime.Text = $"{points}/{most}";
        }
    }

    /// <summary>Whether some skill can be trained right now.</summary>
    public static bool HasDot(HeroInfoData hero, ZOR_Data_HeroBase row) => AClientApis.myAvatar is { SkillPoint: > 0 } && row.SkillList.Any(id =>
        hero.mSkillList.GetValueOrDefault(id) is > 0 and var level && level < hero.heroLevel && GameTables.Current.SkillBase.GetElement(id) is { Type: not (int)Shared.Battle.SKILL_TYPE.NORMAL }
        && GameTables.Current.SkillCostConfig.GetElement(level) is { } cost && GameCommon.IsMaterialEnough(ResourceType.Money, cost.goldCost, autoBuy: false));

    /// <summary>Another point for a ticket, for those whose rank allows it.</summary>
    public static void BuyPoint()
    {
        if (AClientApis.myAvatar is not { } avatar)
            return;
        // A full stock is refused before rank is looked at, so nobody is sent to raise their rank
        // for a point they could not hold.
        if (avatar.SkillPoint >= avatar.MaxSkillPoint)
            GameCommon.Refuse("MaxSkillPoint");
        else if (avatar.vipData.enableHeroPointRefresh != 1)
            GameCommon.Confirm(LanguageManager.GetValue("NotEnoughSkillPoint"), GameCommon.CommonVIPNotLevel);
        else
            GameCommon.AskToPay(GameCommon.Format("SkillPointPurchasePrompt", 1), ResourceType.RefreshTicket, 1, AClientApis.OnBuySkillPoint);
    }

    public void OnTrained(SkillUpEvent answer)
    {
        // The answer may concern a hero who is no longer shown. Both ids must match an entry on
        // display, otherwise nothing happens.
        if (answer.eResult == GCSkillUpResult.EResult.Success)
            skill.Shown.FirstOrDefault(entry => entry.skillId == answer.skillID && entry.heroId == answer.heroID)?.SkillUpComplete();
    }

    public static void OnBought(BuySkillPointEvent answer)
    {
        // Refusals other than a full stock or too low a rank are reported as missing material.
        if (answer.eResult != GCBuySkillPointResult.EResult.Success)
            GameCommon.Refuse(answer.eResult switch
            {
                GCBuySkillPointResult.EResult.SkillPointIsFull => "MaxSkillPoint",
                GCBuySkillPointResult.EResult.LowVipLevel => "CommonLowVip",
                _ => "CommonMaterialNotEnough",
            });
    }

    public static void OnChosen(CmdEquipSkill answer)
    {
        if (answer.eResult == GCEquipSkillResult.EResult.Success)
            GameCommon.Tell(answer.bUnequip ? "HeroInfo_UninstallSkillSuccess" : "HeroInfo_SelectSkillSuccess", TipsType.Reward);
        else
            GameCommon.Refuse("HeroInfo_SelectSkillNotEnoughCost");
    }
}
