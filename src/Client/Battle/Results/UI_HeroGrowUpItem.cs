using Client.Modules;
using Client.Ui.Formation;
using Client.Ui.Hero;
using Engine.Ui;
using Engine.Ui.Layouts;

namespace Client.Battle.Results;

/// <summary>One way to become stronger. A tap leads there.</summary>
public sealed partial class UI_HeroGrowUpItem : LayoutScript
{
    static readonly Dictionary<GrowUpType, string> Texts = new()
    {
        [GrowUpType.Extract] = "BattleFail_Tips01",
        [GrowUpType.Upgrade] = "GotoUpgrade",
        [GrowUpType.RisingStar] = "GotoRisingStar",
        [GrowUpType.SkillUp] = "GotoSkillUp",
        [GrowUpType.Advanced] = "GotoAdvanced",
        [GrowUpType.Compose] = "GotoComposeHero",
        [GrowUpType.Join] = "GotoTeam",
        [GrowUpType.Dress] = "GotoGear",
    };

    GrowUpType growUpType;
    int heroid;

    public void SetData(int heroid, GrowUpType type)
    {
        (this.heroid, growUpType) = (heroid, type);
        extractImage.Node.Active = type == GrowUpType.Extract;
        heroitemPoint.Active = type != GrowUpType.Extract;
        growUpContent.Text = LanguageManager.GetValue(Texts[type]);
        if (DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(heroid, out var hero))
            head.SetData(hero);
        else
            head.SetData(heroid);
    }

    protected override void Created()
    {
        Node.Get<Button>()!.Clicked = OnGoToGrowUp;
        head.onClickEvent = _ => OnGoToGrowUp();
    }

    void OnGoToGrowUp()
    {
        // Whoever has clicked the word away has not read yet where the next click leads.
        if (UIManager.Instance.IsOpen(UITYPE.UI_HeroUpgrade) || Stage.Pointer.GoesOn)
            return;
        var (type, hero, team) = (growUpType, heroid, SceneManager.Instance.mSceneAI?.Plan.Team);
        if (type != GrowUpType.Extract)
            (DataManager.Instance.heroTeamData.growUpType, DataManager.Instance.heroTeamData.selectHeroid) = (type, hero);
        SceneManager.Instance.LeaveBattleFor(() => Show(type, hero, team));
    }

    static void Show(GrowUpType type, int id, FormationRequest? team)
    {
        if (type == GrowUpType.Join)
            GameCommon.OpenFormation(team!);
        else if (type is GrowUpType.Extract or GrowUpType.Compose)
            UIManager.Instance.OpenUIWindow(type == GrowUpType.Extract ? UITYPE.UI_LuckyDraw : UITYPE.UI_HeroTeam);
        else if (DataManager.Instance.heroTeamData.havaHeroList.ContainsKey(id))
            UIManager.Instance.Open<UI_HeroInfo>(page =>
            {
                page.page = type switch { GrowUpType.RisingStar => HeroPage.StarUp, GrowUpType.SkillUp => HeroPage.Skills, _ => HeroPage.Equipment };
                page.preSelectionId = id;
            });
    }
}
