using Client.Api;
using Client.Ui.Hero;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Shop.Draw;

/// <summary>Somebody new steps out, says a word and is introduced.</summary>
public sealed partial class UI_LuckyDrawProcessors
{
    const float FlashSeconds = 0.08f, AsideSeconds = 1, BurstSeconds = 0.72f, MostLoadingSeconds = 5;

    /// <summary>The hero enters in the middle and makes room for what there is to say about them.</summary>
    static readonly Vector3 Aside = new(123, 0, 0);

    /// <summary>The stage keeps the colour that the card has promised.</summary>
    static readonly Dictionary<HeroGrade, (Color Rays, Color Halo)> Lights = new()
    {
        [HeroGrade.r] = (new(0x4f, 0xb4, 0xff), new(0xc4, 0xe8, 0xff)),
        [HeroGrade.sr] = (new(0xd9, 0x72, 0xff), new(0xf6, 0xcc, 0xff)),
        [HeroGrade.ssr] = (new(0xff, 0xc3, 0x3f), new(0xff, 0xe9, 0xa0)),
    };

    Vector3 stageHome;
    Download? rate;

    /// <summary>Somebody has been introduced and stays on the stage until the player goes on.</summary>
    bool isIntroduced;

    /// <summary>Where nothing else is shown, the panel closes after them.</summary>
    IEnumerator<Wait> ShowGetNewHero()
    {
        yield return Wait.For(Run(Welcome()));
        CloseUI();
    }

    IEnumerator<Wait> Welcome()
    {
        isPlayShowAnimation = true;
        if (showType == LuckDrawShowType.ShowNewHero)
            view.Position = roomHome + new Vector3(RoomWay, 0, 0);
        try
        {
            while (newcomers.TryDequeue(out var hero))
                yield return Wait.For(Run(ShowModelEffect(hero, luckydrawPanel.WorldPosition)));
        }
        finally
        {
            isPlayShowAnimation = false;
        }
    }

    /// <param name="from">Where the light breaks out.</param>
    IEnumerator<Wait> ShowModelEffect(int id, Vector3 from)
    {
        if (GameTables.Current.HeroBase.GetElement(id) is not { } row)
            yield break;
        var (wasSkipping, hasBoats, voice) = (skipButton.Node.Active, itemGoParent.Active, default(Node));
        try
        {
            var drawing = UIManager.Instance.Assets.Load(GameCommon.GetModelDrawResource(id)).Task;
            var limit = After(MostLoadingSeconds, static () => { });
            luckyExplosionImage.WorldPosition = from;
            luckyExplosionImage.Active = true;
            yield return patience.Rest(BurstSeconds);
            yield return Wait.Until(() => drawing.IsCompleted || !limit.IsRunning);

            // The stage is set behind the light.
            itemGoParent.Active = skipButton.Node.Active = showEffectObject.Active = clickExit.Node.Active = false;
            heroDrawPos.Position = stageHome + Aside;
            showEffectObject.Position = Aside;
            Light(GameCommon.GetHeroRarityType(row.InitHero_star_lv, row.InitHero_star_lv, row.MaxStar));
            showModelPanel.Active = showEffectObject.Active = true;
            if (!ResourcesManager.Instance.HeroIsExistence(id))
            {
                loadHeroTip.Node.Active = showLoadEffectObject.Active = true;
                BackgroundDownloaManager.Instance.DownLoadAllAssets();
                yield return Wait.Until(static () => !BackgroundDownloaManager.Instance.isDownLoading);
                loadHeroTip.Node.Active = showLoadEffectObject.Active = false;
            }

            newHero.Show(id, drawing: true, arrived: Enter);
            yield return Wait.Until(() => !newHero.IsLoading || !limit.IsRunning);
            limit.Stop();
            if (!string.IsNullOrEmpty(row.BirthSound))
                voice = SoundManager.Instance.PlaySE(row.BirthSound);
            yield return patience.Rest(1);

            // Another talk that is under way is not cut short.
            if (!TABLE.IsInvalid(row.OpeningDialogue) && !UIManager.Instance.IsOpen(UITYPE.UI_Story))
            {
                Greet(row.OpeningDialogue);
                yield return Wait.Until(static () => !UIManager.Instance.IsOpen(UITYPE.UI_Story));
            }

            ShowHeroInfoPanel(row);
            heroDrawPos.MoveTo(stageHome, AsideSeconds).Eased(Ease.InOutCubic);
            showEffectObject.MoveTo(Vector3.Zero, AsideSeconds).Eased(Ease.InOutCubic);
            yield return patience.Rest(1.5f);
            isIntroduced = clickExit.Node.Active = true;
            yield return Wait.Until(() => !isIntroduced);
        }
        finally
        {
            isIntroduced = false;
            voice?.Destroy();
            rate?.Destroy();
            newHero.Clear();
            luckyExplosionImage.Active = showModelPanel.Active = heroInfoPanel.Active = false;
            itemGoParent.Active = hasBoats;
            skipButton.Node.Active = wasSkipping && !openFocusState;
        }
    }

    void Light(HeroGrade grade)
    {
        var (rays, halo) = Lights.GetValueOrDefault(grade, Lights[HeroGrade.ssr]);
        foreach (var image in stageRays)
            image.Color = rays;
        stageHalo.Color = halo;
    }

    /// <summary>White for a moment, then in full colour.</summary>
    void Enter(Figure hero)
    {
        hero.Play("show", loops: false);
        hero.Queue("idle", loops: true);
        hero.Fill = Color.White;
        After(FlashSeconds, () => hero.Fill = Color.Transparent);
    }

    /// <summary>The first words. They are heard on the stage, so its lights stay on, and a tap anywhere leads on.</summary>
    static void Greet(int story)
    {
        UIManager.Instance.Open<UI_Story>(panel =>
        {
            (panel.isPveStory, panel.dusk.Node.Active) = (false, false);
            panel.SetStoryData(story);
            panel.ShowNextButton();
        });
    }

    void GoOn()
    {
        if (isIntroduced)
            isIntroduced = false;
        else
            Hurry();
    }

    void ShowHeroInfoPanel(ZOR_Data_HeroBase hero)
    {
        heroInfoPanel.Active = true;
        HeroBadge.Show(heroInfoPanel, hero);
        GameCommon.SetHeroRarityIcon(rarityIcon, hero.InitHero_star_lv, hero.InitHero_star_lv, hero.MaxStar);
        heroNameText.Text = LanguageManager.GetValue(hero.NameKey);
        foreach (var (icon, skill) in skillIcons.Zip(hero.SkillList))
            icon.SetData(skill);
        var ranks = new AHeroRankManager(Avatar.Rules.Items);
        baseRankingText.Text = GameCommon.Count(ranks.OnGetHeroBasicRank(hero.Id));
        potentialRankingText.Text = GameCommon.Count(ranks.OnGetHeroLevel90Rank(hero.Id));

        combatExpertiseText.Text = LanguageManager.GetValue(hero.HeroDes);
        AClientApis.OnHeroSpecialityStat(hero.Id);
        acquisitionRateText.Node.Parent!.Active = false;
        rate?.Destroy();
        rate = HeroService.AskShare(hero.Id, share =>
        {
            acquisitionRateText.Text = share;
            acquisitionRateText.Node.Parent!.Active = true;
        });
    }

    void OnHeroSpecialityStatEvent(HeroSpecialityStatEvent answer)
    {
        var mode = GameCommon.GetHeroMode(answer.heroSpeciality);
        var tag = LanguageManager.GetValue(string.IsNullOrEmpty(answer.heroSpecialityTag) ? GameTables.Current.HeroBase.GetElement(answer.heroContentID)?.HeroDes : answer.heroSpecialityTag);
        combatExpertiseText.Text = mode == "" ? tag : $"{tag}\n{GameCommon.Format("NewHero_BestAt", mode)}";
    }
}
