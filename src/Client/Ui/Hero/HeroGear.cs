using Client.Api;
using Client.Modules;
using Engine.Motion;
using Engine.Ui.Layouts;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>The six pieces that make a hero's next rank.</summary>
public sealed partial class HeroGear : LayoutScript
{
    const float FillSeconds = 0.4f;

    HeroInfoData hero = new();
    IReadOnlyList<int> pieces = [];

    /// <summary>Slots whose piece is not worn yet.</summary>
    IEnumerable<int> Missing => Enumerable.Range(0, pieces.Count).Where(slot => hero.mheroEequipList.ElementAtOrDefault(slot) != pieces[slot]);

    bool IsLastRank => GameCommon.GetHeroClassItems(hero.heroId, hero.heroClassLevel + 1) is not { Count: > 0 } next || next.TrueForAll(static piece => piece is int.MaxValue or int.MinValue or 0);

    protected override void Created()
    {
        onekeyEquipButton.Clicked = WearAll;
        levelUpButton.Clicked = OnClickGradUp;
        foreach (var slot in equipSlot)
            slot.Clicked = OpenPiece;
    }

    public void Show(HeroInfoData hero)
    {
        (this.hero, pieces) = (hero, GameCommon.GetHeroClassItems(hero.heroId, hero.heroClassLevel));
        for (var i = 0; i < equipSlot.Length; i++)
        {
            equipSlot[i].Node.Active = i < pieces.Count;
            if (i < pieces.Count)
                equipSlot[i].Init(i, pieces[i], hero.heroId);
        }

        var (worn, before) = (pieces.Count - Missing.Count(), equipProgress.FillAmount);
        var share = (float)worn / Math.Max(pieces.Count, 1);
        if (share > before)
            equipProgress.Node.Animate(FillSeconds, part => equipProgress.FillAmount = before + (share - before) * part);
        else
            equipProgress.FillAmount = share;
        equipComplete.Node.Active = CanRankUp && !IsLastRank;
        onekeyEquipButton.Interactable = Missing.Any(IsWearable);
    }

    bool IsWearable(int slot) => GameCommon.GetItemNum(pieces[slot]) > 0 && new ItemBase(pieces[slot]).useLevel <= hero.heroLevel;

    /// <summary>Everything is worn, or lies ready in the bag.</summary>
    bool CanRankUp => Missing.All(IsWearable) && Missing.CountBy(slot => pieces[slot]).All(static need => GameCommon.GetItemNum(need.Key) >= need.Value);

    void WearAll()
    {
        foreach (var slot in Missing.Where(IsWearable).ToList())
            AClientApis.OnHeroEquip(hero.heroId, slot, pieces[slot]);
    }

    void OnClickGradUp()
    {
        var row = GameTables.Current.HeroUpgrade.GetElement(hero.heroId * 100 + hero.heroClassLevel);
        if (IsLastRank)
            Refuse(LanguageManager.GetValue("HeroInfo_MaxClassLevel"));
        else if (row is not null && hero.heroLevel < row.MinLvl)
            Refuse(GameCommon.Format("HeroInfo_UpgradeClassLevelError01", row.MinLvl));
        else if (!CanRankUp)
            Refuse(LanguageManager.GetValue("HeroInfo_PiecesMissing"));
        else
            GameCommon.OpenSecondUI(LanguageManager.GetValue("Moment_RankAsk"), "", [new("CommonConfirm", RankUp), new("CommonCancel")]);

        static void Refuse(string reason) => UIManager.Instance.PushFunctionTip(reason, TipsType.Error);
    }

    void RankUp()
    {
        WearAll();
        AClientApis.OnHeroUpgrade(hero.heroId);
    }

    void OpenPiece(UI_EquiSlot slot)
    {
        if (UIManager.Instance.OpenUIWindow(UITYPE.UI_CommonEquipInfoPanel))
            UIManager.Instance.GetUIScript<UI_CommonEquipInfoPanel>(UITYPE.UI_CommonEquipInfoPanel)?.SetData(slot.itemBase!, slot.index, slot.State == EquipState.Installed, hero.heroId, hero.heroLevel);
    }

    /// <summary>A piece was put on.</summary>
    public void OnEquipped(HeroEquipEvent answer)
    {
        if (answer is not { eResult: GCHeroEquipResult.EResult.Success, equipSlot: var slot, heroID: var id } || id != hero.heroId)
            return;
        SoundManager.Instance.PlaySE("Game/Sound/SE/zhuangbeiwuqi");
        equipSlot.ElementAtOrDefault(slot)?.ShowEffectEvent();
    }

    /// <summary>The pieces have become part of the hero.</summary>
    public void OnRankedUp(HeroUpgradeEvent answer)
    {
        if (answer is not { eResult: GCHeroUpgradeResult.EResult.Success, HeroContentID: var id } || id != hero.heroId)
            return;
        SoundManager.Instance.PlaySE("Game/Sound/SE/yonghushengjie");
        foreach (var slot in equipSlot)
            slot.ShowEffectEvent();
        upgradStartEffect.Node.Active = true;
        upgradStartEffect.Node.Scale = new(0.3f);
        upgradStartEffect.Node.ScaleTo(1.3f, 1).Then(() => upgradStartEffect.Node.Active = false);
    }
}
