using Client.Modules;
using Client.Ui.Shop.Draw;
using Shared.Battle;
using Shared.Tables;

namespace Client.Ui.Pvp;

/// <summary>The heroes whom everybody may borrow now, and what they can do.</summary>
public sealed partial class UI_RealTimeBattle
{
    static readonly SKILL_TYPE[] Kinds = [SKILL_TYPE.ACTIVE, SKILL_TYPE.AWAKEN];

    readonly ZOR_Data_SkillBase?[] skills = new ZOR_Data_SkillBase?[Kinds.Length];
    List<HeroLoan> loans = [];
    HeroLoan curSelectHero;
    int shownSkill;

    void PrepareTryOut()
    {
        for (var i = 0; i < heroSkills.Length; i++)
        {
            var index = i;
            heroSkills[i].Clicked = () => SelectShowSkillInfo(index);
        }

        accessWayButton.Clicked = GoToHero;
    }

    void OnClickTryoutHero(bool isActive)
    {
        tryoutHeroPanel.Active = isActive;
        if (!isActive)
            return;
        loans = HeroLoan.OfNow();
        heroHead.Fill(loans, (card, loan) =>
        {
            card.heroItem.SetData(loan.Hero, InitValueDefs.RealtimeHeroLevel, InitValueDefs.RealtimeHeroQuality, InitValueDefs.RealtimeHeroStar, 0);
            card.heroItem.onClickEvent = _ => SelectShowHero(loan);
        });
        if (loans.Count > 0)
            SelectShowHero(loans.Contains(curSelectHero) ? curSelectHero : loans[0]);
    }

    void SelectShowHero(HeroLoan loan)
    {
        if (GameTables.Current.HeroBase.GetElement(loan.Hero) is not { } row)
            return;
        if (curSelectHero != loan)
        {
            tryoutFigure.Node.GetOrAdd<FigurePlace>().Show(loan.Hero);
            shownSkill = 0;
        }

        curSelectHero = loan;
        foreach (var (card, other) in heroHead.Shown.Zip(loans))
            card.heroItem.SetSelectState(other == loan);
        heroNameText.Text = LanguageManager.GetValue(row.NameKey);
        GameCommon.SetHeroOrientationIcon(roleIcon, row.HeroOrientation);
        roleText.Text = GameCommon.GetHeroOrientationTitle(row.HeroOrientation);

        for (var i = 0; i < Kinds.Length; i++)
        {
            var skill = skills[i] = row.SkillList.Select(GameTables.Current.SkillBase.GetElement).FirstOrDefault(skill => skill?.Type == (int)Kinds[i]);
            heroSkills[i].Node.Active = skill is not null;
            GameCommon.SetSprite(skillImage[i], skill?._Iconway, skill?.SkillIcon);
            GameCommon.SetSprite(SkillType[i], $"Game/UIAtlas/CommonImage/{(Kinds[i] == SKILL_TYPE.AWAKEN ? "Skill_A" : "Skill_S")}");
        }

        SelectShowSkillInfo(shownSkill);
    }

    void SelectShowSkillInfo(int index)
    {
        shownSkill = index;
        for (var i = 0; i < SkillSelection.Length; i++)
            SkillSelection[i].Node.Active = i == index;
        if (skills[index] is not { } skill)
            return;

        // Whoever owns the hero sees what it has learned.
        var owned = DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault(curSelectHero.Hero);
        var level = owned?.mSkillList.GetValueOrDefault(skill.ID) is > 0 and var learned ? learned : 1;
        skillNameText.Text = LanguageManager.GetValue(skill.NameKey);
        skillDesText.Text = SkillText.Describe(skill, level, owned);
        skillLevelText.Text = GameCommon.Format("Common_Level", level);
        var rest = SkillText.RestSeconds(skill, level, owned);
        skillCdText.Text = rest > 0 ? GameCommon.Format("HeroInfo_CoolTime", rest.ToString("0.0", System.Globalization.CultureInfo.InvariantCulture)) : "";
    }

    void GoToHero()
    {
        Push();

        // The guest comes with golden boats.
        if (curSelectHero.Way == LoanWay.LuckyDraw)
            UIManager.Instance.Open<UI_LuckyDrawProcessors>(static room => room.curSelecPage = HeroGrade.ssr);
        else
            UIManager.Instance.OpenUIWindow(curSelectHero.Way == LoanWay.DailyTasks ? UITYPE.UI_DailyTask : UITYPE.UI_Recharge);
    }
}
