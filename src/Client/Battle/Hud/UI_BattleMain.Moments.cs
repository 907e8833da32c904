using Client.Battle.Flow;
using Client.Battle.View;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.Hud;

/// <summary>The great moments of a fight: its beginning, ultimates and combos, the captain's skill, a boss, the last blow.</summary>
public sealed partial class UI_BattleMain
{
    /// <summary>How long an ultimate is called out where nobody could join it, whatever the battle's speed.</summary>
    const float ShortCall = 0.75f;

    /// <summary>The seconds of the fight that pass meanwhile.</summary>
    const float CallTime = 2.21f;

    const float WipeWay = 1900, WipeTime = 0.45f;

    static readonly Color Wine = new(90, 16, 50);

    (Node Group, Vector3 Home, Vector3 Out)[] edges = [];
    Tween? sliding;
    float reach = 1;
    float captainTime;
    int fallenEnemies;

    /// <summary>The gold of the present wave's enemies, in the order in which they fall.</summary>
    IReadOnlyList<int> purses = [];
    bool isRecordHurtIng, isCalling;

    /// <summary>Ultimates strike in half the light, for so many seconds of the fight.</summary>
    const float StrikeTime = 1.05f;

    /// <summary>An ultimate is being called out, and the fight waits.</summary>
    public bool IsSkillEffectAct => captainTime > 0 || skillRightPanel.IsActing || skillLeftPanel.IsActing;

    /// <summary>The combo that a skill of this side would join now, 0 for none.</summary>
    public int GetSideComboLevelCount(BATTLE_SIDE side) => side switch
    {
        BATTLE_SIDE.A => skillRightPanel.ComboLevel,
        BATTLE_SIDE.B => skillLeftPanel.ComboLevel,
        _ => 0,
    };

    /// <summary>A wave rolls over the field between two matches, and on again when the next one stands ready.</summary>
    public void PlayInterludeAnimation(bool isCovering)
    {
        if (animationBackImage.Active == isCovering)
            return;
        Stage.Tweens.Kill(wave);
        var (from, to) = isCovering ? (-WipeWay, 0f) : (0f, WipeWay);
        wave.Position = new(from, 0, 0);
        animationBackImage.Active = true;
        wave.Animate(WipeTime, t => wave.Position = new(MathHelper.Lerp(from, to, t), 0, 0))
            .Eased(isCovering ? Ease.OutSine : Ease.InSine).Then(() => animationBackImage.Active = isCovering);
    }

    /// <summary>Gives a player who was away three seconds before the fight goes on.</summary>
    public void StartCountDownTime()
    {
        if (UIManager.Instance.IsOpen(UITYPE.UI_BattleSetting) || battle is null)
            return;
        Run(Count());

        IEnumerator<Wait> Count()
        {
            battle.Clock.Hold(this);
            try
            {
                countDownAnima.Active = true;
                for (var left = 3; left > 0; left--)
                {
                    countDownNumber.Text = GameCommon.Count(left);
                    countDownNumber.Node.Scale = new(1.8f);
                    countDownNumber.Node.ScaleTo(1, 0.25f).Eased(Ease.OutBack).InRealTime();
                    yield return Wait.RealSeconds(1);
                }
            }
            finally
            {
                countDownAnima.Active = false;
                battle?.Clock.Release(this);
            }
        }
    }

    void PrepareEdges()
    {
        edges =
        [
            Edge(downTran, 0, -190), Edge(downLeftTran, -380, 0), Edge(downRightTran, 380, 0),
            Edge(topTran, 0, 160), Edge(leftTran, -320, 0), Edge(topRightTran, 320, 0),
        ];
        reach = 0;
        HideEdges();
    }

    static (Node, Vector3, Vector3) Edge(Node group, float x, float y) => (group, group.Position, new(x, y, 0));

    void HideEdges(float seconds = 0) => SlideEdges(1, seconds);

    void ShowEdges()
    {
        if (reach > 0)
            SlideEdges(0, 0.6f);
    }

    void SlideEdges(float to, float seconds)
    {
        sliding?.Kill();
        var from = reach;
        if (seconds <= 0)
            Place(1);
        else
            sliding = Node.Animate(seconds, Place).Eased(to > 0 ? Ease.InCubic : Ease.OutCubic).InRealTime();

        void Place(float progress)
        {
            reach = MathHelper.Lerp(from, to, progress);
            foreach (var (group, home, way) in edges)
                group.Position = home + way * reach;
        }
    }

    void PlayStartBattleEffect()
    {
        ShowEdges();
        if (Offer.Bosses.Contains(fight!.Wave) && fight.Teams.heroBInit is [var boss, ..])
        {
            ShowBoss(boss);
            return;
        }

        CallWave();
        if (fight is { Wave: 0, Team: 0 })
            Flourish(beginWord, 0.8f);
    }

    static void CallWave() => SoundManager.StaticPlaySE("Game/Sound/SE/begin");

    /// <summary>Shows a moment, whose motion starts by itself, and lets it fade.</summary>
    void Flourish(Node moment, float seconds)
    {
        Restart(moment);
        var group = moment.GetOrAdd<Group>();
        group.Alpha = 1;
        moment.Animate(0.15f, t => group.Alpha = 1 - t).Delayed(seconds).InRealTime().Then(() => moment.Active = false);
    }

    void Restart(Node moment)
    {
        Stage.Tweens.Kill(moment);
        moment.Active = false;
        moment.Active = true;
    }

    void CallOut(in BEXScript_ActionSuperSkill.CodeClass cast)
    {
        var side = (BATTLE_SIDE)cast.p;
        if (cast.h == (int)CharacterType.TeamCharacter)
        {
            CallCaptain(cast.i, side);
            return;
        }

        if (field!.GetCharacter(cast.a) is not { } caster)
            return;
        var panel = side == BATTLE_SIDE.B ? skillLeftPanel : skillRightPanel;
        var isOwn = side == Offer.OwnSide;
        if (cast.c < 1)
        {
            if (isOwn)
                isRecordHurtIng = false;
            panel.Open(caster, cast.i);
            MakeWay();
            if (!TakesOrders(side))
                SoundManager.StaticPlaySE(cast.z == 2 ? "Game/Sound/SE/awaken" : "Game/Sound/SE/special");
        }
        else
        {
            panel.Join(caster, cast.i, cast.c, atOnce: curbattleAutoIndex == 0);
            heroitemList.Find(card => card.Hero == caster)?.PlayComBoEffect(cast.c);
            if (isOwn && panel.IsActing)
            {
                isRecordHurtIng = true;
                comboPanel.Extend(cast.c);
            }
        }

        isCalling = true;
        field.Dim(0.62f, 0.15f);
    }

    /// <summary>The player commands this side, and has heard each skill with the order for it.</summary>
    bool TakesOrders(BATTLE_SIDE side) => CommandsBoth || (side == Offer.OwnSide && !fight!.IsAutomatic);

    void CallCaptain(int skill, BATTLE_SIDE side)
    {
        if (GameTables.Current.SkillBase.GetElement(skill) is { } row)
        {
            GameCommon.SetSprite(captainIcon, row._Iconway, row.SkillIcon);
            captainSkillName.Text = LanguageManager.GetValue(row.NameKey);
        }

        captainTime = 1;
        MakeWay();
        isCalling = true;
        field!.Dim(0.6f, 0.12f);
        Flourish(captainCall, 0.5f);
        if (!TakesOrders(side))
            SoundManager.StaticPlaySE("Game/Sound/SE/ultimate");
    }

    /// <summary>The captain's sign leaves the band to the hero who is called out there.</summary>
    void MakeWay()
    {
        const float Above = 150, Below = -205, Small = 0.5f;
        var isBeside = skillRightPanel.IsActing || skillLeftPanel.IsActing;
        captainCall.Position = new(0, !isBeside ? 0 : skillRightPanel.IsActing ? Below : Above, 0);
        captainCall.Scale = new(isBeside ? Small : 1);
    }

    /// <param name="seconds">Of the fight, which waits as long as the calls last.</param>
    void AdvanceCutIns(float seconds)
    {
        if (!isCalling)
            return;
        skillRightPanel.Advance(seconds);
        skillLeftPanel.Advance(seconds);
        captainTime -= seconds;
        var clock = battle!.Clock;
        isCalling = IsSkillEffectAct;
        clock.Tempo = !isCalling || battle.Plan.IsLive || CanJoin() ? 1 : Math.Max(CallTime / (ShortCall * clock.Speed), 1);
        if (!isCalling)
            field!.Dim(0.45f, 0.16f, lasting: StrikeTime / clock.Speed);
    }

    /// <summary>The player could still answer with another hero.</summary>
    bool CanJoin()
    {
        if (fight!.IsAutomatic || GetSideComboLevelCount(Offer.OwnSide) == 0)
            return false;
        foreach (var card in heroitemList)
            if (card.Hero is { IsDead: false, mCharaData: var data } && (data.CanCast(SKILL_TYPE.ACTIVE) || data.CanCast(SKILL_TYPE.AWAKEN)))
                return true;
        return false;
    }

    void StopCutIns()
    {
        skillRightPanel.Stop();
        skillLeftPanel.Stop();
        captainTime = 0;
        if (!isCalling)
            return;
        isCalling = false;
        battle!.Clock.Tempo = 1;
        field!.Dim(0, 0.25f);
    }

    /// <summary>A combo ends with a tremor; one that stands alone does not, and neither does any without sound.</summary>
    void OnCutInEnded(int size)
    {
        lastCombo = size;
        if (size > 1 && SoundManager.Instance.isSoundOn)
            field?.ViewShake(size > 3 ? 0.75f : 0.5f, new(size > 3 ? 12 : 6));
    }

    void OnFallen(in BEXScript_ActionDie.CodeClass fallen)
    {
        if (field!.GetCharacter(fallen.a) is not { } victim)
            return;
        if (victim.Side == Offer.OwnSide)
        {
            if (heroitemList.Find(card => card.Hero == victim) is { Place: var place })
                mGuide.Trigger(UI_BattleGuide.TriggerType.DEAD, place);
            return;
        }

        if (!Offer.ShowsDrops)
            return;

        // Whom they have called carries nothing.
        var enemies = fight!.Teams.heroBInit;
        foreach (var enemy in enemies)
            if (enemy.charid == victim.charId && fallenEnemies < enemies.Count)
                DropFrom(victim, fallenEnemies++, enemies.Count);
    }

    /// <summary>The field shows it; nothing may lie over that.</summary>
    void OnLastBlow(BattleExCharacter victim)
    {
        StopCutIns();
        fighterTip.Show(null, field!);
        HideEdges(0.12f);
        Flourish(cinemaBars, 0.75f);
        SoundManager.StaticPlaySE("Game/Sound/BattleSE/critical");

        // Who stands up again fights on.
        After(1.75f, () =>
        {
            if (phase == BattlePhase.Battle)
                ShowEdges();
        });
    }

    /// <summary>Each wave carries an equal part of the gold, which chance shares out among its enemies, unless they have a price.</summary>
    void DropFrom(BattleExCharacter victim, int before, int count)
    {
        var (plan, wave, waves) = (battle!.Plan, fight!.Wave, Math.Max(fight.Waves, 1));
        if (before == 0)
            purses = GameCommon.SplitNumber(Part(plan.Gold, wave, waves), count);
        var gold = plan.Bounties.Count > wave ? plan.Bounties[wave] : purses[before];
        dropObjec.AddDropGold(gold);
        if (gold > 0)
            field!.SpillGold(victim);
        if (before == count - 1)
            dropObjec.AddTreasure(Part(plan.Rewards.Count, wave, waves));
    }

    /// <summary>The parts of a whole differ by one at most and miss nothing.</summary>
    static int Part(int whole, int index, int count) => (int)((long)whole * (index + 1) / count - (long)whole * index / count);

    void ShowBoss(HeroInfo boss)
    {
        // Gone when the fight begins: its first blow may be an ultimate with a banner and a darkness of its own.
        const float Shown = 0.95f;
        var row = GameTables.Current.HeroBase.GetElement(boss.contentID);
        bossName.Text = LanguageManager.GetValue(row?.NameKey);
        bossTitle.Text = LanguageManager.GetValue(row?.HeroDes);
        Flourish(bossBanner, Shown);
        SoundManager.StaticPlaySE("Game/Sound/BattleSE/heavy");
        if (field!.GetCharacter(boss.charid) is not { } character)
            return;
        field.Effect("heavy", character.Behind, Vector3.Zero, 1.5f);
        field.ViewShake(0.3f, new(10));
        field.LookAt(character, 1.06f, 0.2f);
        field.Dim(0.28f, 0.1f, Wine, Shown);
        After(Shown, () => field?.LookAt(null, 1, 0.3f));
    }
}
