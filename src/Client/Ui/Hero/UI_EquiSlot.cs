using Client.Modules;
using Engine.Motion;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Util;

namespace Client.Ui.Hero;

/// <summary>What may be done about a piece that a hero's next rank asks for.</summary>
public enum EquipState { None = -1, CanSynthesise = 0, CanInstall = 1, Installed = 2 }

/// <summary>One of the six pieces that a hero's next rank asks for.</summary>
public sealed partial class UI_EquiSlot : LayoutScript
{
    const float EffectSeconds = 2.5f;
    const float BlinkSeconds = 0.8f;

    Group? blink;
    Tween? blinking;
    Routine? hiding;

    public int index { get; private set; }
    public int heroID { get; private set; } = -1;
    public ItemBase? itemBase { get; private set; }
    public EquipState State { get; private set; } = EquipState.None;

    /// <summary>Told when the piece is tapped; without it the slot only shows.</summary>
    public Action<UI_EquiSlot>? Clicked { get; set; }

    protected override void Created() => equip.SetEvent(_ => Clicked?.Invoke(this));

    public void Init(int index, int item, int hero)
    {
        if (!DataManager.Instance.heroTeamData.havaHeroList.TryGetValue(hero, out var info))
        {
            AOutput.LogError($"No hero {hero}");
            return;
        }

        if (hero != heroID)
            EndCelebration();
        (this.index, heroID, itemBase) = (index, hero, new(item) { size = 1 });
        State = StateOf(info, index, itemBase);
        var isWorn = State == EquipState.Installed;
        equip.SetData(itemBase, star: 1, enhance: isWorn ? info.equipEnhances.ElementAtOrDefault(index) : 0);
        equip.itemNumBk.Active = false;
        equip.SetGraycolor(isWorn);
        notInstallImage.Node.Active = !isWorn;
        ShowState();
    }

    public static EquipState StateOf(HeroInfoData hero, int slot, ItemBase piece) =>
        hero.mheroEequipList.ElementAtOrDefault(slot) == piece.mTableId ? EquipState.Installed
        : hero.heroLevel < piece.useLevel ? EquipState.None
        : GameCommon.GetItemNum(piece.mTableId) > 0 ? EquipState.CanInstall
        : GameCommon.CanCompoiste(piece.mTableId) ? EquipState.CanSynthesise
        : EquipState.None;

    void ShowState()
    {
        desText.Text = State switch
        {
            EquipState.Installed => LanguageManager.GetValue("CommonAlreadyInstalled"),
            EquipState.CanInstall => LanguageManager.GetValue("CommonCanInstalled"),
            EquipState.CanSynthesise => LanguageManager.GetValue("CommonCanSynthesis"),
            _ => "",
        };
        desText.Color = State == EquipState.Installed ? new Color(0x2d, 0x7a, 0x27) : new Color(0xa8, 0x5c, 0x00);
        canEquip.Node.Active = State is EquipState.CanInstall or EquipState.CanSynthesise;
        Blink();
    }

    // Blinks only while there is something to do and somebody sees it.
    protected override void Activated() => Blink();

    protected override void Deactivated()
    {
        blinking?.Kill();
        EndCelebration();
    }

    void EndCelebration()
    {
        hiding?.Stop();
        equipSlotEffect1.Node.Active = equipSlotEffect2.Node.Active = false;
    }

    void Blink()
    {
        blinking?.Kill();
        blink ??= canEquip.Node.GetOrAdd<Group>();
        blink.Alpha = 1;
        if (canEquip.Node.ActiveInTree)
            blinking = canEquip.Node.Animate(BlinkSeconds, part => blink.Alpha = 1 - part).Eased(Ease.InOutSine).Repeated(-1, Repeat.BackAndForth);
    }

    /// <summary>Celebrates a piece that was just put on.</summary>
    /// <param name="ended">Runs once the celebration is over.</param>
    public void ShowEffectEvent(Action? ended = null)
    {
        hiding?.Stop();
        foreach (var effect in (ReadOnlySpan<Engine.Scene.Node>)[equipSlotEffect1.Node, equipSlotEffect2.Node])
        {
            effect.Active = false;
            effect.Active = true;
        }

        hiding = After(EffectSeconds, () =>
        {
            equipSlotEffect1.Node.Active = equipSlotEffect2.Node.Active = false;
            ended?.Invoke();
        });
    }
}
