using System.Collections.Immutable;
using System.Runtime.InteropServices;
using Client.Battle.Flow;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Battle.Skills;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>
/// Plays the casts of all fighters: clip and lights of the caster before the blow, shots on their way, and what the victims show.
/// The blow itself is a record; everything else is timed to meet it.
/// </summary>
sealed class BattleExSkillEffectManager : Component
{
    /// <summary>Every shot rises a little; one that falls faster was thrown higher.</summary>
    const float ShotArc = 22;

    /// <summary>Caster effects of later blows leave out what prepared the first.</summary>
    const float Anticipation = -0.1f;

    /// <summary>Shows nothing itself: so long after it has struck, a curse has sunk in.</summary>
    static readonly Cue Weakening = new("", Spot.Head, 0.18f);

    readonly BattleTables tables = BattleTables.Of(GameTables.Current);
    readonly Dictionary<int, SkillLook?> looks = [];

    /// <summary>Who has cast an effect last and with which skill, since the records of its hits don't tell.</summary>
    readonly Dictionary<int, (BattleExCharacter Who, SkillRow Skill)> casters = [];
    readonly HashSet<int> unknown = [];
    readonly List<Waiting> waiting = new(128);
    readonly List<Held> held = new(64);
    readonly List<Flying> flying = new(32);
    readonly List<Announced> announced = [];
    readonly Standstill standstill = new();
    readonly List<BattleExCharacter> aims = new(16);
    BattleOmens? omens;

    (int Effect, BattleExCharacter? Victim, float Age) lastHit;
    bool stands;

    public required BattleComponent Field { get; init; }

    public required BattleVoices Voices { get; init; }

    /// <summary>The fight waits for an ultimate that is being announced.</summary>
    public bool IsStanding => Field.Simulator is { } maker ? maker.lastWinSide == BATTLE_SIDE.NONE && maker.IsComboSkillEffectAct() : standstill.IsOn;

    public SkillLook? LookOf(int effect)
    {
        if (!looks.TryGetValue(effect, out var look))
            looks.Add(effect, look = tables.FindEffect(effect) is { } row ? SkillLook.Of(row) : null);
        return look;
    }

    /// <summary>An attack or a triggered skill.</summary>
    public void Cast(in BEXScript_ActionNormalSkill.CodeClass code)
    {
        if (Field.GetCharacter(code.a) is not { IsDead: false } caster || FindSkill(code.i) is not { } skill)
            return;
        caster.Combo = 0;
        Voices.Play(skill.Data.SkillSound, Field.Clock.Speed);
        Begin(caster, skill, code.s, (0, 1));
    }

    /// <summary>An ultimate: the caster lights up, and strikes when the fight goes on.</summary>
    public void Cast(in BEXScript_ActionSuperSkill.CodeClass code)
    {
        standstill.Add(code);
        if (code.h == (int)CharacterType.TeamCharacter && FindSkill(code.i) is { } order)
            announced.Add(new(null, order, code.s, (BATTLE_SIDE)code.p));
        if (code.h != (int)CharacterType.HeroCharacter || Field.GetCharacter(code.a) is not { IsDead: false } caster || FindSkill(code.i) is not { } skill)
            return;

        caster.Combo = code.c;
        caster.IsFrozen = false;
        caster.mCharaData.ActSkill(code.i);
        Voices.Play(skill.Data.SkillSound, Field.Clock.Speed, isImportant: true);
        announced.Add(new(caster, skill, code.s, Field.SideOf(caster)));
        if (FirstLook(skill) is { } look)
        {
            caster.Flash(Color.White, 0.1f, 0.8f);
            Show(look.Ultimate, caster);
        }

        caster.Figure?.Play("show", false);
        caster.Figure?.Queue("idle", true);
    }

    /// <summary>What a skill effect lets its caster or its victim be heard with.</summary>
    public void Sound(in BEXScript_ActionSound.CodeClass code)
    {
        if (Field.GetCharacter(code.p) is { } character && tables.FindEffect(code.i) is { Data: var row })
            Voices.Play(code.k == 1 ? row.FromSoundResource : code.k == 2 ? row.ToSoundResource : [], character, Field.Clock.Speed);
    }

    /// <summary>A cast has ended, perhaps before its time. What else its caster has begun goes on.</summary>
    public void Stop(int character, int skill)
    {
        if (Field.GetCharacter(character) is { } caster)
        {
            if (caster.mCharaData.Casting == skill)
                caster.mCharaData.Casting = 0;
            if (caster.LastStrike == skill)
                caster.ConstraintStopSkill();
            omens?.Stop(caster, skill);
        }

        for (var i = waiting.Count - 1; i >= 0; i--)
            if (waiting[i].Skill == skill && waiting[i].Who.charId == character)
                waiting.RemoveAt(i);
        for (var i = 0; i < held.Count; i++)
            if (held[i].Who.charId == character && held[i].Left > 0)
                held[i] = held[i] with { Left = 0.001f };
    }

    /// <summary>Somebody is called to help.</summary>
    public void Summon(in BEXScript_ActionBeckons.CodeClass code) => SummonManager.Summon(Field, code, LookOf(code.i)?.ElementName ?? "steel");

    /// <summary>The caster has leapt at this one, so what comes with his ultimate is meant for him.</summary>
    public void Aim(BattleExCharacter caster, BattleExCharacter victim) => omens?.Redirect(caster, victim);

    /// <summary>Something flies to its target and lands when it strikes.</summary>
    public void Launch(in BEXScript_ActionFlyItem.CodeClass code)
    {
        if (tables.FindEffect(code.i) is not { } row || LookOf(code.i) is not { } look)
            return;
        var shooter = Field.GetCharacter(code.a);
        var target = Field.GetCharacter(code.b);
        if (shooter is not null && target is not null && Field.SideOf(target) == Field.TargetsOf(shooter))
            shooter.Aim = target;
        var from = shooter?.OnField(shooter.Tip) ?? Ground.At(code.s) + new Vector2(0, 80);
        var to = target?.Chest ?? Ground.At(code.e) + new Vector2(0, 60);
        var seconds = row.FlightTime(code.s, code.e);
        if (seconds > 0 && Field.Effect(look.Shot, Field.Over, new(from, 0), 0.66f) is { } node)
        {
            var shot = new Flying(node, look, target, from, to, seconds, ShotArc + Math.Max(row.Data.PassSpeed.field2, 0) * seconds * seconds / 8 * Ground.Unit, casters.GetValueOrDefault(code.i));
            Place(shot);
            flying.Add(shot);
            if (casters.GetValueOrDefault(code.i).Skill is { } skill && Omen.Of(skill) is { Way: Way.Flies } omen)
                (omens ??= new(Field, Voices)).Follow(new(skill, omen, look, shooter, to.X > from.X, IsHostile: true), node, seconds);
        }
        else if (target is not null)
        {
            Strike(look, target, casters.GetValueOrDefault(code.i), isShot: true);
        }
    }

    /// <summary>An effect reaches somebody.</summary>
    public void Hit(in BEXScript_ActionEffect.CodeClass code)
    {
        if (Field.GetCharacter(code.a) is not { } victim || LookOf(code.i) is not { } look)
            return;
        var by = casters.GetValueOrDefault(code.i);
        var caster = by.Who;
        if (look.Ray is { } ray && caster is not null)
        {
            // Lightning goes from one to the next.
            var origin = ray.Jumps && lastHit is { Victim: { } before, Age: < 0.05f } && lastHit.Effect == code.i && before != victim
                ? before.Chest : omens?.SourceOf(caster) ?? caster.OnField(caster.Tip);
            Connect(ray, origin, victim.Chest);
        }

        lastHit = (code.i, victim, 0);
        Strike(look, victim, by);
    }

    /// <summary>What these skills can show.</summary>
    public IEnumerable<string> EffectsOf(IEnumerable<int> skills) => skills.Select(tables.FindSkill).OfType<SkillRow>()
        .SelectMany(skill => skill.Effects.Concat(skill.FirstEffects)).Select(step => step.Effect)
        .SelectMany(effect => LookOf(effect.Id)?.Effects ?? []).Distinct();

    /// <summary>What their ultimates show beyond that: large pictures, and effects of which hardly two play at a time.</summary>
    public (IEnumerable<string> Pictures, IEnumerable<string> Effects) OmensOf(IEnumerable<int> skills)
    {
        var ultimates = skills.Select(tables.FindSkill).OfType<SkillRow>().Where(static skill => Omen.Of(skill) is not null).ToList();
        return (ultimates.Select(Omen.PictureOf).Distinct(), ultimates.SelectMany(static skill => skill.Effects).Select(step => LookOf(step.Effect.Id)).OfType<SkillLook>()
            .SelectMany(static look => new[] { look.Landing.Effect, look.Trail.Effect }).Distinct());
    }

    public IEnumerable<string> SoundsOf(IEnumerable<int> skills) => skills.Select(tables.FindSkill).OfType<SkillRow>()
        .SelectMany(static skill => skill.Effects.SelectMany(static step => step.Effect.Data.FromSoundResource.Concat(step.Effect.Data.ToSoundResource)).Append(skill.Data.SkillSound))
        .Where(static sound => sound != "").Distinct();

    /// <summary>The heroes whom these skills can call.</summary>
    public IEnumerable<int> CalledBy(IEnumerable<int> skills) => skills.Select(tables.FindSkill).OfType<SkillRow>()
        .SelectMany(static skill => skill.Effects).Select(step => tables.Game.SkillSummon.GetElement(step.Effect.Data.Summonid)?.Heroid ?? 0).Where(static hero => hero > 0).Distinct();

    /// <summary>So much time of the fight has passed for buffs and rests. The dead gather no strength.</summary>
    public void Age(float seconds)
    {
        foreach (var character in Field.Fighters)
        {
            character.BuffController.OnUpdate(seconds);
            character.mCharaData.OnUpdate(character.IsDead ? 0 : seconds, standstill.MembersOf(character.Side));
        }
    }

    /// <summary>Drops what is still to come, as between two waves.</summary>
    public void Clear()
    {
        foreach (var effect in held)
            Field.Take(effect.Node);
        foreach (var shot in flying)
            Field.Take(shot.Node);
        omens?.Clear();
        waiting.Clear();
        held.Clear();
        flying.Clear();
        announced.Clear();
        casters.Clear();
        lastHit = default;
        standstill.Clear();
        Freeze(false);
    }

    protected override void Update(Time time)
    {
        standstill.Advance(time.Delta);
        if (IsStanding != stands)
            Freeze(!stands);
        Age(stands || !Field.AgesByFrames ? 0 : time.Delta);
        omens?.Advance(time.Delta, stands);
        if (stands)
            return;

        for (var i = 0; i < announced.Count; i++)
        {
            var next = announced[i];
            if (next.Caster is null)
                Send(next.Skill, next.Skill.Effects, null, next.Side, Math.Max(next.Speed, 0.1f), (i, announced.Count));
            else if (!next.Caster.IsDead)
                Begin(next.Caster, next.Skill, next.Speed, (i, announced.Count));
        }

        announced.Clear();

        lastHit.Age += time.Delta;
        for (var i = 0; i < waiting.Count; i++)
        {
            var cue = waiting[i];
            if ((cue.Left -= time.Delta) > 0)
            {
                waiting[i] = cue;
                continue;
            }

            waiting.RemoveAt(i--);
            if (cue.Cue.Effect == "")
                Field.Weaken(cue.Who);
            else if (cue.Skill == 0 || !cue.Who.IsDead)
                Show(cue.Cue, cue.Who);
        }

        for (var i = flying.Count - 1; i >= 0; i--)
        {
            var shot = flying[i] with { Age = flying[i].Age + time.Delta };
            flying[i] = shot;
            Place(shot);
            if (shot.Age < shot.Length)
                continue;
            flying.RemoveAt(i);
            shot.Node.StopEffects();
            if (shot.Target is { } target)
                Strike(shot.Look, target, shot.By, isShot: true);
        }
    }

    protected override void LateUpdate(Time time)
    {
        for (var i = held.Count - 1; i >= 0; i--)
        {
            var effect = held[i];
            if (!effect.Node.Exists() || !effect.Node.ActiveInTree || effect.Effect.IsFinished)
            {
                held.RemoveAt(i);
                continue;
            }

            if (effect.FollowsWeapon)
                effect.Node.Position = new(effect.Who.Tip, 0);
            if (effect.Left <= 0 || stands)
                continue;
            effect.Left -= time.Delta;
            if (effect.Left <= 0)
                effect.Effect.Stop();
            held[i] = effect;
        }
    }

    /// <param name="turn">Its place among the ultimates that begin with it, and their number.</param>
    void Begin(BattleExCharacter caster, SkillRow skill, float speed, (int Place, int Count) turn)
    {
        var steps = caster.CastBefore.Add(skill.Id) && !skill.FirstEffects.IsEmpty ? skill.FirstEffects : skill.Effects;
        speed = Math.Max(speed, 0.1f);
        var (first, last) = (-1f, -1f);
        var comesDown = Omen.Of(skill) is { Way: not (Way.Rises or Way.Flies) };
        foreach (var (effect, delay) in steps)
        {
            if (LookOf(effect.Id) is not { } look)
                continue;
            casters[effect.Id] = (caster, skill);
            var blow = delay / speed;
            var isFirst = first < 0;
            if (isFirst)
            {
                first = blow;
                caster.Light = look.Color;
                Field.Approach(caster, effect, blow);
                if (look.Cast is { } cast)
                    Show(cast, caster, blow + 0.1f);
            }

            if (effect.DealsDamage)
                last = blow;
            foreach (var cue in look.Caster)
                if (isFirst || cue.At > Anticipation)
                    waiting.Add(new(caster, cue, Math.Max(blow + cue.At, 0), skill.Id));
            if (look.Warning is { } warning && !comesDown)
                foreach (var victim in Field.Fighters)
                    if (IsInReach(victim, caster, effect))
                        waiting.Add(new(victim, warning, Math.Max(blow + warning.At, 0)));
        }

        Send(skill, steps, caster, Field.SideOf(caster), speed, turn);

        // What answers a blow runs beside the skill under way, and does not take the blade out of its hand.
        var answers = skill is { Type: SKILL_TYPE.TRIGGER, Trigger: not SKILL_TRIGGER_TYPE.NORMAL_ATTACK };
        var clip = skill.Data.ActionAnimation;
        var chain = clip == "" ? skill.Data.ActionAnimaList.AsSpan() : [];
        if (!chain.IsEmpty)
        {
            clip = chain[0];
            chain = chain[1..];
        }

        if (clip == "" || first < 0 || answers && caster.IsStriking)
            return;
        caster.LastStrike = skill.Id;
        caster.Strike(clip, clip == "attack2" && last > 0 ? last : first, chain);
    }

    /// <summary>Lets the picture of an ultimate come to those whom it will reach.</summary>
    void Send(SkillRow skill, ImmutableArray<(EffectRow Effect, float Delay)> steps, BattleExCharacter? caster, BATTLE_SIDE side, float speed, (int Place, int Count) turn)
    {
        if (Omen.Of(skill) is not { Way: not Way.Flies } omen)
            return;
        (EffectRow Effect, float Delay)? chosen = null;
        foreach (var step in steps)
            if (LookOf(step.Effect.Id) is not null && (chosen is null || omen.Way is not (Way.Rises or Way.Hangs) && step.Effect.DealsDamage && !chosen.Value.Effect.DealsDamage))
                chosen = step;
        if (chosen is not { } meant || LookOf(meant.Effect.Id) is not { } look)
            return;

        aims.Clear();
        var isHostile = omen.Way != Way.Rises && (meant.Effect.DealsDamage || meant.Effect.Target == SKILL_TARGET_TYPE.Enymy);
        if (caster is not null && meant.Effect.Target == SKILL_TARGET_TYPE.Self)
            aims.Add(caster);
        else if (caster is not null && isHostile && (meant.Effect.Data.ScopeCount == "1" || meant.Effect.Target == SKILL_TARGET_TYPE.Inherit) && Field.OpponentOf(caster, meant.Effect) is { } opponent)
            aims.Add(opponent);
        else if (caster is not null && isHostile)
            foreach (var character in Field.Fighters)
                if (IsInReach(character, caster, meant.Effect))
                    aims.Add(character);

        // Friends, or enemies of whom nobody stands in the row that it seeks.
        if (aims.Count == 0)
            foreach (var character in Field.Fighters)
                if (!character.IsDead && Field.SideOf(character) == side != isHostile)
                    aims.Add(character);
        if (aims.Count == 0)
            return;
        (omens ??= new(Field, Voices)).Send(new(skill, omen, look, caster, side == BATTLE_SIDE.A, isHostile, turn.Place, turn.Count), CollectionsMarshal.AsSpan(aims), meant.Delay / speed);
    }

    SkillRow? FindSkill(int id)
    {
        var row = tables.FindSkill(id);
        if (row is null && unknown.Add(id))
            Stage.Failed(new KeyNotFoundException($"SkillBase.xls does not contain ID = {id}"), nameof(BattleExSkillEffectManager));
        return row;
    }

    void Strike(SkillLook look, BattleExCharacter victim, (BattleExCharacter? Who, SkillRow? Skill) by, bool isShot = false)
    {
        // Of blows that land together only the strongest shows, or their lights would bury the victim.
        var isShown = look.Light is not null || victim.Outshines((int)(by.Skill?.Type ?? SKILL_TYPE.NORMAL));
        foreach (var cue in look.Victim)
        {
            if (!isShown)
                break;
            if (cue.At > 0)
                waiting.Add(new(victim, cue, cue.At));
            else if (Show(cue, victim) is { } node && look.Light is null)
                (victim.Impact, node.Get<Particles>()!.Sign) = (node, by.Who?.Sign);
        }

        victim.Element = look.ElementName;
        if (look.Weakens)
            waiting.Add(new(victim, Weakening, Weakening.At));
        if (look.Light is { } light)
            victim.Flash(light.Color ?? look.Color, light.Seconds, light.Share);
        else if (isShown && !isShot && by.Who is { Combo: > 0 })
            Show(look.Combo, victim);
    }

    /// <param name="seconds">For effects that go on until they are stopped.</param>
    Node? Show(Cue cue, BattleExCharacter who, float seconds = 0)
    {
        var (parent, place) = cue.Spot switch
        {
            Spot.Weapon => (who.Before, new(who.Tip, 0)),
            Spot.Swing => (who.Before, new(-70, 104, 0)),
            Spot.Feet => (who.Behind, Vector3.Zero),
            Spot.Front => (who.Before, Vector3.Zero),
            Spot.Middle => (who.Before, who.Heart + new Vector3(0, 16, 0)),
            Spot.Head => (who.Before, who.Heart + new Vector3(0, 34, 0)),
            _ => (who.Before, who.Heart),
        };
        var node = Field.Effect(cue.Effect, parent, place, cue.Size);
        if (node is not null && (cue.Spot == Spot.Weapon || seconds > 0) && node.Get<Particles>() is { } effect)
            held.Add(new(node, effect, who, seconds, cue.Spot == Spot.Weapon));
        return node;
    }

    void Connect(Ray ray, Vector2 from, Vector2 to)
    {
        var way = to - from;
        if (Field.Effect(ray.Effect, Field.Over, new(from, 0)) is not { } node)
            return;
        node.Rotation = new(0, 0, MathHelper.ToDegrees(MathF.Atan2(way.Y, way.X)));
        node.Scale = new(way.Length() / ray.Length, ray.Width, 1);
    }

    static void Place(in Flying shot)
    {
        // The target may walk on, and a shot that has left still meets it.
        var to = shot.Target is { IsDead: false } target ? target.Chest : shot.To;
        var share = Math.Min(shot.Age / shot.Length, 1);
        var way = to - shot.From;
        var rise = shot.Arc * MathF.PI * MathF.Cos(share * MathF.PI);
        shot.Node.Position = new(shot.From + way * share + new Vector2(0, shot.Arc * MathF.Sin(share * MathF.PI)), 0);
        shot.Node.Rotation = new(0, 0, MathHelper.ToDegrees(MathF.Atan2(way.Y + rise, way.X)));
    }

    /// <summary>While an ultimate is announced everybody else stands still, and what flies hangs in the air.</summary>
    void Freeze(bool on)
    {
        stands = on;
        foreach (var character in Field.Fighters)
            character.IsFrozen = on && !IsAnnounced(character);
    }

    bool IsAnnounced(BattleExCharacter character)
    {
        foreach (var cast in announced)
            if (cast.Caster == character)
                return true;
        return false;
    }

    SkillLook? FirstLook(SkillRow skill)
    {
        foreach (var (effect, _) in skill.Effects)
            if (LookOf(effect.Id) is { } look)
                return look;
        return null;
    }

    static bool IsInReach(BattleExCharacter victim, BattleExCharacter caster, EffectRow effect) =>
        !victim.IsDead && victim.Field.SideOf(victim) == caster.Field.TargetsOf(caster) && (effect.Scope is not (SKILLSCOPE_TYPE.FRONT or SKILLSCOPE_TYPE.BACK)
            || GameTables.Current.HeroBase.GetElement(victim.Hero.contentID)?.StationType == (int)effect.Scope);

    /// <param name="Skill">Of the caster, 0 for what shows on others.</param>
    record struct Waiting(BattleExCharacter Who, Cue Cue, float Left, int Skill = 0);

    record struct Held(Node Node, Particles Effect, BattleExCharacter Who, float Left, bool FollowsWeapon);

    readonly record struct Flying(Node Node, SkillLook Look, BattleExCharacter? Target, Vector2 From, Vector2 To, float Length, float Arc, (BattleExCharacter? Who, SkillRow? Skill) By, float Age = 0);

    /// <param name="Caster">Null for a captain.</param>
    readonly record struct Announced(BattleExCharacter? Caster, SkillRow Skill, float Speed, BATTLE_SIDE Side);
}
