using System.Globalization;
using Client.Api;
using Client.Modules;
using Client.Ui.Pve;
using Client.Ui.Shop.Draw;
using Engine.Motion;
using Engine.Scene;
using Shared.Battle;
using Shared.Model;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Hero;

/// <summary>What heroes and their captain celebrate, or are asked about.</summary>
public enum UpgradeOccasion { None = 0, Star = 1, Rank = 2, AskForRank = 3, PlayerLevel = 4 }

/// <summary>Celebrates what heroes and their captain have reached, and asks before a hero's next rank.</summary>
[Panel(UITYPE.UI_HeroUpgrade, "Game/UI/HeroUpgrade/UI_HeroUpgrade")]
public sealed partial class UI_HeroUpgradeProcessors : UIBase
{
    const float CountSeconds = 0.4f;
    const float CountDelay = 0.08f;
    const int MostTickets = 3;

    /// <summary>Row of the battle settings: how much spirit a step of the captain's is worth.</summary>
    const int SpiritPerStep = 10;

    /// <summary>What is celebrated, and whose it is; handed over before the panel is shown.</summary>
    public UpgradeOccasion What { get; private set; }
    public int heroId { get; private set; } = -1;

    /// <summary>What else has been reached while this was shown.</summary>
    readonly Queue<(UpgradeOccasion What, int Hero)> next = [];

    /// <summary>Values that are counting up so far.</summary>
    int counting;
    Routine? growing;

    /// <summary>The celebration is on show, and does not begin again with every refresh.</summary>
    bool hasBegun;

    /// <summary>The player has tapped before everything was there.</summary>
    bool isHurried;

    /// <summary>Celebrates the player's own level.</summary>
    public void ShowPlayerLevelUpPanel() => ShowPanel(UpgradeOccasion.PlayerLevel, -1);

    /// <summary>One occasion comes after the other; each is shown as it is by then.</summary>
    public void ShowPanel(UpgradeOccasion what, int hero)
    {
        if (What != UpgradeOccasion.None && (What, heroId) != (what, hero))
        {
            if (!next.Contains((what, hero)))
                next.Enqueue((what, hero));
            return;
        }

        (What, heroId, hasBegun) = (what, hero, false);
        if (IsInitialization)
            Refresh();
    }

    /// <summary>
    /// Rewards are shown above all screens, and this light would shine through them; new heroes want the stage for themselves, and a
    /// sweep tells first what it has brought. So it begins when nothing of that stands before it any more.
    /// </summary>
    internal static void Await() => UIManager.Instance.GetUIScript<UI_HeroUpgradeProcessors>()?.Refresh();

    bool IsBehind<T>() where T : UIBase => UIManager.Instance.GetShown<T>()?.Node.Get<Canvas>()!.Depth > Node.Get<Canvas>()!.Depth;

    public override void Refresh()
    {
        if (UIManager.Instance.IsOpen(UITYPE.UI_GetAward) || IsBehind<UI_LoadingProcessors>() || IsBehind<UI_LuckyDrawProcessors>() || IsBehind<UI_SweepProcessors>())
        {
            growing?.Stop();
            hasBegun = hero.Active = classUpTip.Active = levelUp.Active = false;
            return;
        }

        if (hasBegun)
            return;
        hasBegun = true;
        growing?.Stop();

        hero.Active = What is UpgradeOccasion.Star or UpgradeOccasion.Rank;
        starUp.Active = What == UpgradeOccasion.Star;
        classUp.Active = What == UpgradeOccasion.Rank;
        classUpTip.Active = What == UpgradeOccasion.AskForRank;
        levelUp.Active = What == UpgradeOccasion.PlayerLevel;
        counting = 0;
        if (What == UpgradeOccasion.PlayerLevel)
        {
            SoundManager.Instance.PlaySE("Game/Sound/SE/yingxiongshengji");
            growing = Run(SetLevelInfo());
        }
        else if (DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(heroId, out var info) && GameTables.Current.HeroBase.GetElement(heroId) is { } row)
            (What switch { UpgradeOccasion.Star => SetStarUp, UpgradeOccasion.Rank => SetClassUp, _ => (Action<HeroInfoData, ZOR_Data_HeroBase>)SetClassUpTip })(info, row);
    }

    public override void OnHide()
    {
        if (What == UpgradeOccasion.PlayerLevel)
            GameMain.Instance.LevelBefore = null;
    }

    void ShowNext()
    {
        if (!next.TryDequeue(out var occasion))
        {
            CloseUI();
            return;
        }

        OnHide();
        (What, heroId) = occasion;
        hasBegun = false;
        Refresh();
    }

    void SetHero(HeroInfoData info, int stars, int ranks)
    {
        oldHeroItem.SetData(info.heroId, info.heroLevel, info.heroClassLevel - ranks, info.heroStar - stars, info.skinId);
        newHeroItem.SetData(info);
    }

    void SetStarUp(HeroInfoData info, ZOR_Data_HeroBase row)
    {
        SetHero(info, stars: 1, ranks: 0);
        Compare(oldPower, newPower, HeroAttr.MaxHp);
        Compare(oldAtk, newAtk, HeroAttr.PhyAtk);
        Compare(oldMatk, newMatk, HeroAttr.MagicAttack);
        Compare(oldDef, newDef, HeroAttr.PhyDef);
        Compare(oldMdef, newMdef, HeroAttr.MagicDef);
        var room = info.ValidSkillCost - info.LastValidSkillCost;
        jiliNewFunciton.Node.Active = room > 0;
        jiliValueText.Text = GameCommon.Format("JiLiMaxCount", room);
    }

    void SetClassUp(HeroInfoData info, ZOR_Data_HeroBase row)
    {
        SetHero(info, stars: 0, ranks: 1);
        Compare(oldHP, newHP, HeroAttr.MaxHp);
        Count(oldBP, newBP, info.heroBaseBattleBeforeValue, info.heroBaseBattleValue);
        Count(curoldBP, newcuroldBP, info.heroBattleBeforeValue, info.heroBattleValue);

        // The six pieces that became part of the hero often leave the sum as it was.
        newcuroldBP.Node.Parent!.Active = info.heroBattleValue != info.heroBattleBeforeValue;

        var learned = row.SkillList.Select(static id => GameTables.Current.SkillBase.GetElement(id)).LastOrDefault(skill => skill?.hero_Quality_lv == info.heroClassLevel);
        unlockSkill.Active = learned is not null;
        if (learned is null)
            return;
        GameCommon.SetSprite(skillIcon, learned._Iconway, learned.SkillIcon);
        skillName.Text = GameCommon.Format("UnlockSkill", LanguageManager.GetValue(learned.NameKey));
        skillDes.Text = SkillText.Describe(learned, 1, info, isOnDark: true);
    }

    void SetClassUpTip(HeroInfoData info, ZOR_Data_HeroBase row)
    {
        classUpHeroName.Text = GameCommon.Format("AdvanceHeroName", LanguageManager.GetValue(row.NameKey));
        costNum.Text = GameCommon.Count(CostOf(info));
        foreach (var (cell, piece) in equipList.Zip(GameCommon.GetHeroClassItems(info.heroId, info.heroClassLevel)))
        {
            cell.SetData(new ItemBase(piece) { size = 1 });
            cell.itemNumBk.Active = false;
            cell.itemNameText.Node.Active = true;
            cell.itemNameText.Text = LanguageManager.GetValue(new ItemBase(piece).itemName);
        }

        var materials = GameCommon.Sum(GameCommon.RewardsOf(info.mheroEequipList.Zip(info.equipEnhances).Where(static worn => worn.First > 0).SelectMany(static worn => MaterialsIn(new(worn.First), worn.Second))));
        forgedText.Node.Active = materials.Count > 0;
        forgedText.Text = GameCommon.Format("HeroInfo_FromForge", string.Join(LanguageManager.GetValue("Common_Comma"),
            materials.Select(static item => $"{LanguageManager.GetValue(new ItemBase(item.contentID).itemName)} ×{GameCommon.Count(item.num)}")));
    }

    /// <summary>What comes back of a forged piece when it becomes part of its hero.</summary>
    static IEnumerable<Int2> MaterialsIn(ItemBase piece, int points) => piece.returnMaterialList.Select(material => new Int2(material.field1, material.field2 * piece.GetForgingLevel(points)));

    static int CostOf(HeroInfoData info) => GameTables.Current.HeroUpgrade.GetElement(info.heroId * 100 + info.heroClassLevel) is { } step
        ? (int)new AHeroUpgradeDataManager(GameTables.Current).GetClassUpCost(step)
        : 0;

    void Confirm()
    {
        if (!DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(heroId, out var info) || !GameCommon.IsMaterialEnough(ResourceType.Money, CostOf(info), autoBuy: true))
            return;
        HeroGear.WearAll(info);
        AClientApis.OnHeroUpgrade(heroId);
        ShowNext();
    }

    /// <summary>A tap brings what is still to come; nothing closes unread.</summary>
    void GoOn()
    {
        if (growing is { IsRunning: true })
            isHurried = true;
        else
            OnCloseUI();
    }

    void OnCloseUI()
    {
        if (What == UpgradeOccasion.PlayerLevel && NewPlayerGuideManager.Instance.isGuideOpen)
        {
            PlayerGuideType[] moments = SceneManager.Instance.IsBattleScene()
                ? [PlayerGuideType.ExitAppointLevel, PlayerGuideType.PlayerUpLevelToCityMain]
                : [PlayerGuideType.PlayerUpLevelCloseUI];
            foreach (var moment in moments)
                NotifyManager.Instance.OnTrigger(NOTIYFY_TYPE.OnTrigerNerPlayerEvent, moment);
        }

        ShowNext();
    }

    void Compare(Label before, Label after, HeroAttr attribute) =>
        Count(before, after, GameCommon.GetHeroAttrValue(heroId, attribute, old: true), GameCommon.GetHeroAttrValue(heroId, attribute, old: false));

    /// <summary>One value after the other runs from what it was to what it is.</summary>
    void Count(Label before, Label after, float from, float to)
    {
        before.Text = after.Text = Number(from);
        after.Node.Animate(CountSeconds, part => after.Text = Number(from + (to - from) * part)).Delayed(++counting * CountDelay + CountSeconds);

        static string Number(float value) => MathF.Round(value).ToString("N0", CultureInfo.InvariantCulture);
    }

    /// <summary>From the level that was celebrated last: everything that came since, and the ways to what has opened.</summary>
    IEnumerator<Wait> SetLevelInfo()
    {
        var (level, levels) = (AClientApis.myAvatar?.Level ?? 1, GameTables.Current.ExpData);
        var plates = new[] { level1, pwoer1, strengthPower1, mpPower1 }.Select(static text => text.Node.Parent!).ToList();
        foreach (var part in (IEnumerable<Node>)[.. plates, newFunctonImage.Node, newFunctionEffect.Node, additionalIntroduce.Node])
            part.Active = false;
        opening.Fill<ZOR_Data_ExpData>([], static (_, _) => { });
        var known = Math.Min(GameMain.Instance.LevelBefore ?? level, level - 1);
        if (levels.GetElement(level) is not { } now || levels.GetElement(known) is not { } before)
            yield break;

        var steps = Enumerable.Range(known + 1, level - known).Select(levels.GetElement).OfType<ZOR_Data_ExpData>().ToList();
        var gift = steps.Sum(static step => step.EnergyPerLevel);
        (level1.Text, level2.Text) = (GameCommon.Count(known), GameCommon.Count(level));

        // Patrons have had their share of the lamp before as well.
        var lamp = AClientApis.myAvatar?.MaxEnergy ?? now.MaxEnergy;
        (pwoer1.Text, pwoer2.Text) = (GameCommon.Count(lamp - (now.MaxEnergy - before.MaxEnergy)), GameCommon.Count(lamp));
        strengthPower1.Text = $"+{GameCommon.Count(gift)}";
        var spirit = (int)(Math.Max(now.MpMaxCount - before.MpMaxCount, 0) * BattleTables.Of(GameTables.Current).Float(SpiritPerStep));
        mpPower1.Text = $"+{GameCommon.Count(spirit)}";

        // Each has its place in the row from the start, so that none moves aside for the next.
        var seen = plates.Zip([true, true, gift > 0, spirit > 0]).Where(static plate => plate.Second).Select(static plate => plate.First).ToList();
        foreach (var plate in seen)
            (plate.Active, plate.Scale) = (true, default);
        isHurried = false;
        yield return Pause(0.3f);
        foreach (var plate in seen)
        {
            Grow(plate, 0.2f);
            yield return Pause(0.25f);
        }

        // What has opened is seen large where its ticket then comes, unless it would only flash up.
        var tickets = new List<LevelOpening>();
        opening.Fill(steps.Where(static step => !string.IsNullOrEmpty(step.AtlasName)).TakeLast(MostTickets).ToList(), (ticket, step) =>
        {
            ticket.Show(step, OnCloseUI);
            ticket.Node.Scale = default;
            tickets.Add(ticket);
        });

        // Their row finds its places at the end of the frame.
        yield return Wait.NextFrame;
        foreach (var ticket in tickets)
        {
            if (!isHurried)
            {
                GameCommon.SetSprite(newFunctonImage, ticket.Row!.AtlasName);
                newFunctonImage.Node.WorldPosition = newFunctionEffect.Node.WorldPosition = ticket.Node.WorldPosition;
                Grow(newFunctonImage.Node, 0.3f);
                newFunctionEffect.Node.Active = true;
                yield return Pause(0.75f);
                newFunctonImage.Node.ScaleTo(0, 0.16f).Eased(Ease.InBack);
                newFunctionEffect.Node.Active = false;
                yield return Pause(0.18f);
                newFunctonImage.Node.Active = false;
            }

            Grow(ticket.Node, 0.3f);
        }

        if (steps.FindLast(static step => !string.IsNullOrEmpty(step.AdditionalIntroduce)) is { } more)
        {
            additionalIntroduce.Text = LanguageManager.GetValue(more.AdditionalIntroduce);
            Grow(additionalIntroduce.Node, 0.3f);
        }

        // Time to see it, however fast somebody taps.
        yield return Wait.Seconds(0.6f);
    }

    Wait Pause(float seconds)
    {
        var end = Stage.Time.Total + seconds;
        return Wait.Until(() => isHurried || Stage.Time.Total >= end);
    }

    static void Grow(Node part, float seconds)
    {
        part.Active = true;
        part.Scale = default;
        part.ScaleTo(1, seconds).Eased(Ease.OutBack);
    }
}
