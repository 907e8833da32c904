using Client.Api;
using Client.Modules;
using Engine.Motion;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>The six pieces that make a hero's next rank.</summary>
public sealed partial class HeroGear : LayoutScript
{
    const float FillSeconds = 0.4f;
    const float FlightSeconds = 0.8f;

    HeroInfoData hero = new();
    IReadOnlyList<int> pieces = [];
    Tween? filling;

    /// <summary>Slots whose piece is not worn yet.</summary>
    IEnumerable<int> Missing => MissingOf(hero, pieces);

    static IEnumerable<int> MissingOf(HeroInfoData hero, IReadOnlyList<int> pieces) =>
        Enumerable.Range(0, pieces.Count).Where(slot => hero.mheroEequipList.ElementAtOrDefault(slot) != pieces[slot]);

    public static bool IsLastRank(HeroInfoData hero) =>
        GameCommon.GetHeroClassItems(hero.heroId, hero.heroClassLevel + 1) is not { Count: > 0 } next || next.TrueForAll(static piece => piece is int.MaxValue or int.MinValue or 0);

    /// <summary>Below this level no piece helps a hero to the next rank.</summary>
    public static int LevelOfNextRank(HeroInfoData hero) => GameTables.Current.HeroUpgrade.GetElement(hero.heroId * 100 + hero.heroClassLevel)?.MinLvl ?? 0;

    /// <summary>Whether a piece can be put on or made, or all are worn and the next rank waits.</summary>
    public static bool HasDot(HeroInfoData hero)
    {
        var states = GameCommon.GetHeroClassItems(hero.heroId, hero.heroClassLevel).Select((piece, slot) => UI_EquiSlot.StateOf(hero, slot, new(piece))).ToList();
        return states.Exists(static state => state is EquipState.CanInstall or EquipState.CanSynthesise)
            || states.Count > 0 && states.TrueForAll(static state => state == EquipState.Installed) && !IsLastRank(hero)
            && hero.heroLevel >= LevelOfNextRank(hero);
    }

    /// <summary>What the hero wears once all is put on that lies in the bag or can be made; 0 for a slot that stays empty.</summary>
    public static List<int> Within(HeroInfoData hero) =>
        [.. GameCommon.GetHeroClassItems(hero.heroId, hero.heroClassLevel).Select((piece, slot) => UI_EquiSlot.StateOf(hero, slot, new(piece)) == EquipState.None ? 0 : piece)];

    protected override void Created()
    {
        onekeyEquipButton.Clicked = () => WearAll(hero);
        levelUpButton.Clicked = OnClickGradUp;
        foreach (var slot in equipSlot)
            slot.Clicked = OpenPiece;
    }

    public void Show(HeroInfoData hero)
    {
        if (hero.heroId != this.hero.heroId)
            EndCelebration();
        (this.hero, pieces) = (hero, GameCommon.GetHeroClassItems(hero.heroId, hero.heroClassLevel));
        for (var i = 0; i < equipSlot.Length; i++)
        {
            equipSlot[i].Node.Active = i < pieces.Count;
            if (i < pieces.Count)
                equipSlot[i].Init(i, pieces[i], hero.heroId);
        }

        var (worn, before) = (pieces.Count - Missing.Count(), equipProgress.FillAmount);
        var share = (float)worn / Math.Max(pieces.Count, 1);
        filling?.Kill();
        if (share > before)
            filling = equipProgress.Node.Animate(FillSeconds, part => equipProgress.FillAmount = before + (share - before) * part);
        else
            equipProgress.FillAmount = share;
        var isLast = IsLastRank(hero);
        rankTitle.Text = isLast ? LanguageManager.GetValue("HeroInfo_MaxClassLevel")
            : hero.heroLevel < LevelOfNextRank(hero) ? GameCommon.Format("Hero_NextRankFromLevel", LevelOfNextRank(hero))
            : LanguageManager.GetValue("Hero_NextRank");
        var isReady = CanRankUp && !isLast && hero.heroLevel >= LevelOfNextRank(hero);
        equipComplete.Node.Active = isReady;
        onekeyEquipButton.Interactable = Missing.Any(IsWearable);
        levelUpButton.Node.IsGrey = !isReady;
    }

    bool IsWearable(int slot) => IsWearable(hero, pieces[slot]);

    static bool IsWearable(HeroInfoData hero, int piece) => GameCommon.GetItemNum(piece) > 0 && new ItemBase(piece).useLevel <= hero.heroLevel;

    /// <summary>Everything is worn, or lies ready in the bag.</summary>
    bool CanRankUp => Missing.All(IsWearable) && Missing.CountBy(slot => pieces[slot]).All(static need => GameCommon.GetItemNum(need.Key) >= need.Value);

    /// <summary>All are worn, so that only the player's word is missing.</summary>
    bool IsComplete => !Missing.Any() && !IsLastRank(hero) && hero.heroLevel >= LevelOfNextRank(hero);

    /// <summary>Puts on whatever of the next rank lies ready in the bag.</summary>
    public static void WearAll(HeroInfoData hero)
    {
        var pieces = GameCommon.GetHeroClassItems(hero.heroId, hero.heroClassLevel);
        foreach (var slot in MissingOf(hero, pieces).Where(slot => IsWearable(hero, pieces[slot])).ToList())
            AClientApis.OnHeroEquip(hero.heroId, slot, pieces[slot]);
    }

    void OnClickGradUp()
    {
        if (IsLastRank(hero))
            GameCommon.Refuse("HeroInfo_MaxClassLevel");
        else if (hero.heroLevel < LevelOfNextRank(hero))
            GameCommon.Refuse("HeroInfo_UpgradeClassLevelError01", LevelOfNextRank(hero));
        else if (!CanRankUp)
            GameCommon.Refuse("HeroInfo_PiecesMissing");
        else
            GameCommon.OpenHeroUpgradePanel(UpgradeOccasion.AskForRank, hero.heroId);
    }

    void OpenPiece(UI_EquiSlot slot)
    {
        if (IsComplete)
        {
            OnClickGradUp();
            return;
        }

        NewPlayerGuideManager.Instance.Tell(PlayerGuideType.AutoGuideWearEquipmentComplete);
        UIManager.Instance.Open<UI_CommonEquipInfoPanel>(panel => panel.SetData(slot.itemBase!, slot.index, slot.State == EquipState.Installed, hero.heroId));
    }

    /// <summary>A piece was put on, and the player may have turned to another page since.</summary>
    public void OnEquipped(HeroEquipEvent answer)
    {
        if (!Node.ActiveInTree || answer is not { eResult: GCHeroEquipResult.EResult.Success, equipSlot: var slot, heroID: var id } || id != hero.heroId)
            return;
        SoundManager.Instance.PlaySE("Game/Sound/SE/zhuangbeiwuqi");

        // The last piece leads on to the next rank, unless the player has turned to somebody else meanwhile.
        equipSlot.ElementAtOrDefault(slot)?.ShowEffectEvent(!IsComplete ? null : () =>
        {
            if (IsComplete)
                OnClickGradUp();
        });
    }

    /// <summary>The pieces have become part of the hero.</summary>
    public void OnRankedUp(HeroUpgradeEvent answer)
    {
        if (answer is not { eResult: GCHeroUpgradeResult.EResult.Success, HeroContentID: var id } || id != hero.heroId)
            return;
        SoundManager.Instance.PlaySE("Game/Sound/SE/yonghushengjie");
        foreach (var slot in equipSlot)
            slot.ShowEffectEvent();

        // By now the slots show what the next rank asks for.
        foreach (var (slot, piece) in equipSlot.Zip(GameCommon.GetHeroClassItems(id, hero.heroClassLevel - 1)))
            Fly(piece, slot.equip.Node.WorldPosition);
        upgradStartEffect.Node.Active = true;
        upgradStartEffect.Node.Scale = new(0.3f);
        upgradStartEffect.Node.ScaleTo(1.3f, 1).Then(() =>
        {
            upgradStartEffect.Node.Active = false;
            GameCommon.OpenHeroUpgradePanel(UpgradeOccasion.Rank, id);
        });
    }

    /// <summary>A piece disappears in the middle.</summary>
    void Fly(int piece, Vector3 from)
    {
        var cell = GameCommon.AddCommonItem(flights);
        cell.SetData(new ItemBase(piece));
        cell.itemNumBk.Active = false;
        cell.Node.WorldPosition = from;
        cell.Node.ScaleTo(0.3f, FlightSeconds).Eased(Ease.InQuad);
        cell.Node.MoveWorldTo(rankIcon.Node.WorldPosition, FlightSeconds).Eased(Ease.InQuad).Then(cell.Node.Destroy);
    }

    protected override void Deactivated() => EndCelebration();

    void EndCelebration()
    {
        flights.DestroyChildren();
        upgradStartEffect.Node.Active = false;
    }
}
