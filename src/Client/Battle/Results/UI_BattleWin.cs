using System.Globalization;
using Client.Api;
using Client.Battle.Flow;
using Client.Modules;
using Client.Ui.Hero;
using Engine.Motion;
using Engine.Scene;
using Shared.Model;
using Shared.Tables;

namespace Client.Battle.Results;

/// <summary>After a won fight: its hero, then the stars, what everybody has learned, and what was found, one after the other.</summary>
[Panel(UITYPE.UI_BattleWin, "Game/UI/BattleUI/UI_BattleWin")]
public sealed partial class UI_BattleWin : UIBase
{
    const float BeforeButtons = 1.5f;

    SceneAI_BattleAuto? battle;
    Node? figure;

    public override void OnShow()
    {
        base.OnShow();
        battle = SceneManager.Instance.mSceneAI;
        if (battle is not { Outcome: { } outcome })
            return;

        ShowButtons(battle.Plan.Win);
        var (own, _) = outcome.Result.ByOwner(battle.Plan.Hud.OwnSide);
        ShowHero(own);
        ShowTeam(own, battle.Plan.Win);
        ShowGains(battle.Plan.Win);
        Run(ShowStarsAndRewards(outcome, battle.Plan.Win));

        if (GameMain.Instance.isShowPlayerPanel)
        {
            GameMain.Instance.isShowPlayerPanel = false;
            GameCommon.ShowPlayerLevelUp();
        }
        else if (NewPlayerGuideManager.Instance.isGuideOpen)
        {
            NotifyManager.Instance.OnTrigger(NOTIYFY_TYPE.OnTrigerNerPlayerEvent, PlayerGuideType.ExitAppointLevel);
        }
    }

    public override void OnHide()
    {
        CachePoolManager.Instance.Despawn(figure);
        figure = null;
    }

    /// <summary>They come together, so that none moves below the finger.</summary>
    void ShowButtons(WinLook look)
    {
        var next = look.Next?.Invoke();
        nextshutButton.Node.Active = next is not null;
        returnButton.Node.Active = look.Again is not null;
        nextshutButton.Clicked = next;
        returnButton.Clicked = look.Again;
        battleDataButton.Clicked = LostBattle.ShowStatistics;
        buttonClose.Clicked = SceneManager.Instance.EnterCityMain;
        chestDot.Active = look.LeadsToChests;
        buttons.Node.Active = false;
        After(BeforeButtons, () => buttons.Node.Active = true);
    }

    /// <summary>Whoever has done most stands on the podium.</summary>
    void ShowHero(FoughtTeam team)
    {
        var best = team.After.MaxBy(static hero => hero.totalOutputDamage);
        var hero = best is null ? null : team.Before.Find(hero => hero.charid == best.charid);
        mvpPanel.Active = hero is not null;
        if (hero is null)
            return;
        foreach (var sample in mvpFigure.Children.ToArray())
            sample.Destroy();
        figure = GameCommon.RefreshModel(hero.contentID, hero.skinID, mvpFigure);
        figure?.GetBelow<Figure>()?.Play("win", loops: true);
        mvpName.Text = LanguageManager.GetValue(GameTables.Current.HeroBase.GetElement(hero.contentID)?.NameKey ?? "");
        mvpDamage.Text = GameCommon.Count(best!.totalOutputDamage);
    }

    void ShowTeam(FoughtTeam team, WinLook look)
    {
        var owned = DataManager.Instance.heroTeamData.havaHeroList;
        var best = team.After.MaxBy(static hero => hero.totalOutputDamage)?.charid;
        heroCopyTemplate.Fill(team.Before, (card, fighter) =>
        {
            card.Reset();
            card.SetData(fighter);
            if (look.HeroExp is { } gain && owned.GetValueOrDefault(fighter.contentID) is { } hero)
            {
                // The fight may have brought a level. Those who are as far as their captain allows learn nothing more.
                card.SetData(hero);
                card.levelUpEffect.Node.Active = hero.heroLevel > fighter.level;
                var growth = HeroGrowth.Of(hero);
                card.SetHeroExpData(growth.Share, growth.Room > 0 || card.levelUpEffect.Node.Active ? ACommonUtils.Raise(gain, AClientApis.myAvatar!.MultiExp) : 0);
            }

            if (fighter.charid == best)
                After(BeforeButtons, () => (bestLight.Node.WorldPosition, bestLight.Node.Active) = (card.heroHeadFrame.Node.WorldPosition, true));
        });
    }

    void ShowGains(WinLook look)
    {
        var avatar = AClientApis.myAvatar!;
        var exp = ACommonUtils.Raise(look.Exp ?? 0, avatar.MultiExp);
        getgoldtext.Node.Parent!.Active = look.Gold > 0;
        getgoldtext.Text = GameCommon.Count(look.Gold ?? 0);
        playerExpSlider.Node.Active = look.Exp is not null;
        playerExpValue.Node.Parent!.Active = look.Exp > 0;
        playerExpValue.Text = $"{LanguageManager.GetValue("CommonExp")}+{GameCommon.Count(look.ShowsBonus ? look.Exp ?? 0 : exp)}";
        doubleGoldIcon.Text = Bonus(avatar.MultiGold);
        doubleExpIcon.Text = Bonus(avatar.MultiExp);
        playerLevelText.Text = $"{LanguageManager.GetValue("CommonLevel")}{GameCommon.Count(avatar.Level)}";
        GameCommon.ShowExpGain(
            playerExpSlider, avatar.Exp, exp,
            GameTables.Current.ExpData.GetElement(avatar.Level)?.AvatarMaxExp ?? 0, GameTables.Current.ExpData.GetElement(avatar.Level - 1)?.AvatarMaxExp ?? 0);
        exploreInfoText.Text = look.Remark?.Invoke() ?? "";

        // A row that would tell nothing stays away.
        playerExpSlider.Node.Parent!.Active = look.Exp is not null || look.Gold > 0;

        string Bonus(int percent) => look.ShowsBonus && percent > 0 ? string.Create(CultureInfo.InvariantCulture, $"x{percent / 100f + 1}") : "";
    }

    IEnumerator<Wait> ShowStarsAndRewards(Outcome outcome, WinLook look)
    {
        starsPanel.Active = look.ShowsStars;
        settlementObject.Node.Active = !look.ShowsStars;
        notItemText.Node.Active = false;
        for (var i = 0; i < starList.Length; i++)
            starList[i].Node.Active = starEffectList[i].Node.Active = false;
        ShowRank(look.Rank?.Invoke());

        yield return Wait.Seconds(look.ShowsStars ? 0.5f : 0.2f);
        for (var i = 0; look.ShowsStars && i < Math.Min(outcome.Stars, starList.Length); i++)
        {
            var star = starList[i].Node;
            star.Active = true;
            star.Scale = new(4);
            star.ScaleTo(1, 0.3f).Eased(Ease.OutBack);
            yield return Wait.Seconds(0.15f);
            starEffectList[i].Node.Active = true;
            SoundManager.Instance.PlaySE("Game/Sound/SE/PVEstar");
            yield return Wait.Seconds(0.19f);
        }

        var items = battle!.Rewards.Where(static item => item.num > 0).ToList();
        notItemText.Node.Active = items.Count == 0 && !pvpInfoPanel.Active;
        foreach (var item in items)
        {
            var cell = rewardItem.New();
            cell.SetData(new ItemBase(item.contentID) { size = item.num });
            cell.Node.Scale = new(0.3f);
            cell.Node.ScaleTo(1, 0.25f).Eased(Ease.OutBack);
            yield return Wait.Seconds(0.1f);
        }
    }

    void ShowRank(RankChange? change)
    {
        rewardsPanel.Active = change is null || battle!.Rewards.Any(static item => item.num > 0);
        pvpInfoPanel.Active = change is not null;
        if (change is null)
            return;
        pvpBreakImage.Node.Active = pvpNewBreakImage.Node.Active = change.ArePictures;
        (pvpRankText.Text, pvpNewRankText.Text) = change.ArePictures ? ("", "") : (change.Before, change.After);
        if (!change.ArePictures)
            return;
        GameCommon.SetSprite(pvpBreakImage, change.Before);
        GameCommon.SetSprite(pvpNewBreakImage, change.After);
    }
}
