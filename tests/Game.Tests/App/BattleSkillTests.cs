using System.Runtime.InteropServices;
using Client.Battle.Flow;
using Client.Battle.View;
using Engine.Motion;
using Engine.Scene;
using Engine.Sound;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Net.Packets;
using Shared.Tables;
using Testing;
using Xunit;

namespace Game.Tests.App;

public sealed class BattleSkillTests : IDisposable
{
    const float Frame = 1 / 60f;
    const int Archer = 10139, Knight = 10106;

    readonly TestGame game = new TestGame().Start();
    readonly BattleComponent field;

    public BattleSkillTests() => field = new Node("BattleComponent", game.Stage.Root).Add(new BattleComponent());

    public void Dispose() => game.Dispose();

    [Fact]
    public void Arrows_land_when_they_hurt_and_nothing_is_left_flying()
    {
        var units = new BattleUnits(GameTables.Current);
        var fight = new OwnFight(new(new() { teamAHeroList = [units.Hero(Archer, 0, 10)] }, [[units.Hero(Knight, 0, 20)]]) { Seed = 3 }) { IsAutomatic = true };
        Await(field.Load(fight, []));
        Await(field.WalkIn());

        var (seconds, shots, hits) = (0f, 0, new List<(BattleExCharacter Victim, float At)>());
        field.Shown += record =>
        {
            if (record is BEXScript_ActionFlyItem)
                shots++;
            else if (record is BEXScript_ActionDamage { mCode: { a: 0, i: true, k: BATTLEEX_DAMAGETYPE.N } hit } && field.GetCharacter(hit.b) is { } victim)
                hits.Add((victim, seconds));
        };
        for (var seen = 0; seconds < 8; seconds += Frame)
        {
            fight.Advance(Frame, field.Show);
            game.Stage.Step(Frame);
            for (; seen < hits.Count && seconds - hits[seen].At >= 0.05f; seen++)
                Assert.Contains(hits[seen].Victim.Before.Children, static node => node.Name.Contains("/hit_", StringComparison.Ordinal));
        }

        Assert.True(hits.Count > 2 && shots >= hits.Count, $"{shots} shots, {hits.Count} hits");
        for (var left = 3f; left > 0; left -= Frame)
            game.Stage.Step(Frame);
        Assert.Empty(field.Over.Children);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Every_ultimate_shows_its_own_picture_until_it_strikes()
    {
        const int Captains = 300000;
        LoadDuel();
        var tables = BattleTables.Of(GameTables.Current);
        foreach (var skill in GameTables.Current.SkillBase.Select(row => tables.FindSkill(row.ID)!).Where(static skill => skill.IsUltimate))
        {
            var isShown = false;
            field.Show(new BEXScript_ActionSuperSkill { mCode = { a = 0, i = skill.Id, h = skill.Id > Captains ? 2 : 1, p = 1, s = 1 } });
            for (var step = 0; step < 50; step++)
            {
                if (step == 23)
                    foreach (var (effect, _) in skill.Effects)
                        if (effect.HasProjectiles)
                            field.Show(new BEXScript_ActionFlyItem { mCode = { a = 0, b = 1, i = effect.Id, s = new(7, 3), e = new(13, 3) } });
                Pass(0.1f);
                isShown |= field.Node.AllBelow<Image>(inactiveToo: false).Any(image => image.Sprite?.Name == skill.Data.SkillIcon);
            }

            Assert.True(isShown, $"{skill.Id} shows nothing");
        }

        Assert.Empty(game.Errors);
    }

    [Fact]
    public void What_strikes_is_heard_at_once()
    {
        const int Format = 36, Header = 8, Channels = 2;
        foreach (var sound in GameTables.Current.SkillEffect.SelectMany(static effect => effect.ToSoundResource).Concat(["critical", "strike"]).Distinct())
        {
            if (sound == "")
                continue;

            // One part for each take.
            var takes = File.ReadAllBytes(Path.Combine(BuiltPackage.Folder, $"assets/Game/Sound/BattleSE/{sound}.wav")).AsSpan(Format);
            for (var size = 0; takes.Length > 0; takes = takes[(Header + size)..])
            {
                size = BitConverter.ToInt32(takes[4..]);
                var samples = MemoryMarshal.Cast<byte, short>(takes.Slice(Header, size)).ToArray();
                var loudest = samples.Max(static sample => Math.Abs((int)sample));
                var seconds = (float)Array.FindIndex(samples, sample => Math.Abs((int)sample) * 2 >= loudest) / Channels / MusicFile.Rate;
                Assert.True(seconds < 0.03f, $"{sound} comes {seconds} s late");
            }
        }
    }

    [Fact]
    public void Quiet_frames_of_a_fight_leave_no_more_garbage_than_an_empty_stage()
    {
        var units = new BattleUnits(GameTables.Current);
        int[] team = [Knight, 10003, 10026, Archer, 10104, 10119];
        var heroes = team.Select((id, slot) => units.Hero(id, slot, 10)).ToList();
        var fight = new OwnFight(new(new() { teamAHeroList = heroes }, [heroes]) { Seed = 3 }) { IsAutomatic = true };
        var empty = Enumerable.Range(0, 60).Min(_ => Garbage());
        Await(field.Load(fight, []));
        Await(field.WalkIn());

        var isQuiet = true;
        var garbage = new List<long>();
        field.Shown += record => isQuiet &= record is BEXScript_ActionTime;
        for (var seconds = 0f; seconds < 15; seconds += Frame, isQuiet = true)
        {
            fight.Advance(Frame, field.Show);
            if (Garbage() is var bytes && isQuiet)
                garbage.Add(bytes);
        }

        // Buffers still grow now and then.
        garbage.Sort();
        Assert.InRange(garbage[garbage.Count * 95 / 100], 0, empty);

        long Garbage()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            game.Stage.Step(Frame);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }
    }

    /// <summary>Records tell who gets a buff, not when it runs out, nor when an ultimate is ready again.</summary>
    [Fact]
    public void Without_a_simulator_buffs_and_rests_run_out_by_themselves()
    {
        const int Dazed = 1001, LongerDazed = 1002, Burning = 1028, Slowed = 1061, Ultimate = 101065, Awakening = 101066;
        var duel = Duel();
        duel.heroAInit[0].lSkills.Add(new() { skillID = Awakening, skillLevel = 1 });
        var fight = new ReplayFight(duel, []);
        Await(field.Load(fight, []));
        var shown = field.GetCharacter(0)!.mCharaData;

        // Not before the fight has begun.
        Pass(10);
        Assert.True(shown.RestOf(SKILL_TYPE.ACTIVE) > 0);
        field.Show(new BEXScript_ActionTime());
        Pass(10);
        Assert.Equal((0, true), (shown.RestOf(SKILL_TYPE.ACTIVE), shown.HasSkill(SKILL_TYPE.ACTIVE)));
        field.Show(new BEXScript_ActionNormalSkill { mCode = { a = 0, i = Ultimate } });
        Give(Burning);
        Give(Burning);
        Give(Dazed);
        Give(LongerDazed); // of the same group
        Assert.Equal([(LongerDazed, 1), (Burning, 2)], shown.Buffs.Select(static buff => (buff.Id, buff.Count)).Order());
        Assert.False(shown.CanCast(SKILL_TYPE.ACTIVE));
        Pass(2.6f);
        Assert.Equal([Burning], shown.Buffs.Select(static buff => buff.Id));
        Pass(4);
        Assert.Empty(shown.Buffs);

        // Nobody casts two ultimates at a time.
        fight.EnergyOf(BATTLE_SIDE.A).value = float.MaxValue;
        Assert.True(shown.CanCast(SKILL_TYPE.AWAKEN));
        field.Show(new BEXScript_ActionSuperSkill { mCode = { a = 0, i = Ultimate, h = 1, p = 1 } });
        Assert.Equal((1, false), (shown.RestOf(SKILL_TYPE.ACTIVE), shown.CanCast(SKILL_TYPE.AWAKEN)));
        Pass(3);
        field.Show(new BEXScript_ActionSkillStop { mCode = { a = 0, i = Ultimate } });
        Assert.True(shown.CanCast(SKILL_TYPE.AWAKEN));
        var usual = Rested(2);
        Give(Slowed);
        Assert.Equal(0.85f, Rested(2) / usual, 0.02f);
        Assert.Empty(game.Errors);

        void Give(int buff) => this.Give(field.GetCharacter(0)!, buff);

        float Rested(float seconds)
        {
            var before = shown.RestOf(SKILL_TYPE.ACTIVE);
            Pass(seconds);
            return before - shown.RestOf(SKILL_TYPE.ACTIVE);
        }
    }

    /// <summary>All of it comes at once after a lost link, but it has taken its time.</summary>
    [Fact]
    public void What_was_missed_of_a_live_fight_leaves_nobody_resting_or_dazed_any_longer()
    {
        const int Dazed = 1001, Ultimate = 101065, Steps = 300;
        var start = Duel();
        var records = new LiveRecords(start, 0);
        records.Add(BattleScript.Write(
        [
            new BEXScript_ActionSuperSkill { t = 1, mCode = { a = 0, i = Ultimate, h = 1, p = 1 } },
            new BEXScript_ActionBuff { t = 1, mCode = { a = 0, i = Dazed, l = 1, m = 1, c = 1, o = 1, b = 1 } },
            .. Enumerable.Range(2, Steps).Select(static step => new BEXScript_ActionTime { t = step, mCode = { a = 120 - step * 0.1f, r = step * 0.1f } }),
        ]));
        var fight = new LiveFight(records);
        Await(field.Load(fight, []));
        fight.Advance(Frame, field.Show);
        var shown = field.GetCharacter(0)!.mCharaData;
        Assert.Equal((0, 0), (shown.RestOf(SKILL_TYPE.ACTIVE), shown.Buffs.Count));
        Assert.Empty(game.Errors);
    }

    /// <summary>A card that shines before the server agrees costs the player the order.</summary>
    [Fact]
    public void Nobody_rests_in_a_live_fight_while_its_link_halts()
    {
        var records = new LiveRecords(Duel(), 0);
        records.Add(BattleScript.Write([.. Enumerable.Range(1, 10).Select(static step => new BEXScript_ActionTime { t = step, mCode = { a = 120 - step * 0.1f, r = step * 0.1f } })]));
        var fight = new LiveFight(records);
        Await(field.Load(fight, []));
        var shown = field.GetCharacter(0)!.mCharaData;
        var before = shown.RestOf(SKILL_TYPE.ACTIVE);
        fight.Advance(2, field.Show);
        var rest = shown.RestOf(SKILL_TYPE.ACTIVE);
        Assert.InRange(rest, 0.01f, before - 0.01f);
        Pass(1);
        Assert.Equal(rest, shown.RestOf(SKILL_TYPE.ACTIVE));
    }

    [Fact]
    public void Buffs_change_their_holder_and_draw_the_eye_while_they_last()
    {
        const int Stronger = 1034, Weaker = 1035, Frozen = 1030, Fed = 1038, Taunting = 1007;
        LoadDuel(10003);
        var (first, second) = (field.GetCharacter(0)!, field.GetCharacter(2)!);
        var (size, health) = (first.Top.Y - first.Node.Position.Y, first.mCharaData.MaxHp);
        Assert.Same(first, field.FocusOf(BATTLE_SIDE.A));

        foreach (var buff in new[] { Stronger, Frozen, Fed })
            Give(first, buff);
        Give(second, Taunting);
        Pass(0.5f);
        Assert.Equal(1.12f, (first.Top.Y - first.Node.Position.Y) / size, 0.01f);
        Assert.Equal(1.15f, first.mCharaData.MaxHp / health, 0.001f);
        Assert.NotEqual(Color.White, first.Figure!.Color);
        Assert.Same(second, field.FocusOf(BATTLE_SIDE.A));

        // The newest stay in sight.
        Give(first, Weaker);
        Give(first, 1036);
        Pass(0.1f);
        Assert.Equal("ice-cube meal broken-arrow castle", string.Join(' ', Signs()));

        Pass(10.5f);
        Assert.Equal((size, health, Color.White), (first.Top.Y - first.Node.Position.Y, first.mCharaData.MaxHp, first.Figure.Color));
        Assert.Same(first, field.FocusOf(BATTLE_SIDE.A));
        Assert.Empty(Signs());

        // Nobody turns back to whoever rises again, and he has left behind what worked on him.
        Give(first, Weaker);
        field.Show(new BEXScript_ActionDie { mCode = { a = 0, i = 1 } });
        field.Show(new BEXScript_ActionResurrection { mCode = { a = 0, d = 100, p = new(7, 3) } });
        Assert.Same(second, field.FocusOf(BATTLE_SIDE.A));
        Assert.Empty(first.mCharaData.Buffs);
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void Records_alone_tell_what_a_shield_holds_whose_skill_is_broken_off_and_who_changes_sides()
    {
        const int Blow = 101060, Answer = 101062, Ghost = 1026, Call = 1010451, Called = 9;
        LoadDuel(lastHp: 200);
        var (hero, enemy) = (field.GetCharacter(0)!, field.GetCharacter(1)!);
        Assert.Equal((200, true), (hero.mCharaData.Hp, hero.mCharaData.MaxHp > 200));

        // A shield that holds: the tick of a buff names its damage all the same.
        Pass(0.1f);
        field.Show(new BEXScript_ActionDamage { mCode = { a = 1, b = 0, g = 200, h = 70, i = true, k = BATTLEEX_DAMAGETYPE.N } });
        field.Show(new BEXScript_ActionDamage { mCode = { a = 1028, b = 0, d = 50, g = 200, h = 20, i = true, k = BATTLEEX_DAMAGETYPE.B } });
        Assert.Equal("Blocked", string.Join(' ', field.Node.AllBelow<Label>(inactiveToo: false).Select(static label => label.Text).Where(static text => text != "")));
        Assert.Equal((200, 0), (hero.mCharaData.Hp, hero.mCharaData.DamageTaken));

        // Whoever is immune needs no shield. A blow may find him that cannot harm him.
        field.Show(new BEXScript_ActionDamage { mCode = { a = 1, b = 0, g = 200, h = 20, j = 4, k = BATTLEEX_DAMAGETYPE.N } });
        field.Show(new BEXScript_ActionDamage { mCode = { a = 0, b = 1, g = 200, i = true, j = 2, k = BATTLEEX_DAMAGETYPE.N } });
        Assert.Equal(2, field.Node.AllBelow<Label>(inactiveToo: false).Count(static label => label.Text == LanguageManager.GetValue("Battle_AddImmuneDamage")));

        // The end of an answer leaves the blow under way alone, its own end does not.
        field.Show(new BEXScript_ActionNormalSkill { mCode = { a = 0, i = Blow } });
        field.Show(new BEXScript_ActionNormalSkill { mCode = { a = 0, i = Answer } });
        Pass(0.2f);
        field.Show(new BEXScript_ActionSkillStop { mCode = { a = 0, i = Answer } });
        Assert.False(hero.Figure!.IsPlaying("idle"));
        field.Show(new BEXScript_ActionSkillStop { mCode = { a = 0, i = Blow } });
        Assert.True(hero.Figure.IsPlaying("idle"));

        field.Show(new BEXScript_ActionDie { mCode = { a = 0, i = 1 } });
        var rest = hero.mCharaData.RestOf(SKILL_TYPE.ACTIVE);
        Pass(0.2f);
        field.Show(new BEXScript_ActionResurrection { mCode = { a = 0, d = 100, p = new(12, 3) } });
        Assert.Equal(rest, hero.mCharaData.RestOf(SKILL_TYPE.ACTIVE));
        Give(hero, Ghost);
        Assert.Equal((null, false, 100), (field.FocusOf(BATTLE_SIDE.A), hero.IsDead, hero.mCharaData.Hp));
        field.Show(new BEXScript_ActionBeckons { mCode = { a = 0, b = Called, i = Call, v = 1, e = new(13, 3) } });
        Assert.Equal(BATTLE_SIDE.B, field.GetCharacter(Called)!.Side);
        Assert.Empty(game.Errors);
    }

    [Theory]
    [InlineData(1, "-100 -100")]
    [InlineData(4, "-200")]
    public void Blows_that_nobody_could_read_one_by_one_show_as_their_sum(float speed, string expected)
    {
        LoadDuel();
        field.Clock.Speed = speed;
        for (var blow = 0; blow < 2; blow++)
        {
            Pass(0.1f);
            field.Show(new BEXScript_ActionDamage { mCode = { a = 0, b = 1, d = 100, g = 500, i = true, k = BATTLEEX_DAMAGETYPE.N } });
            field.Show(new BEXScript_ActionDamage { mCode = { a = 0, b = 1, d = 0.4f, g = 500, i = true, k = BATTLEEX_DAMAGETYPE.N } });
        }

        Assert.Equal(expected, string.Join(' ', field.Node.AllBelow<Label>(inactiveToo: false).Select(static label => label.Text).Where(static text => text != "")));
        Assert.Empty(game.Errors);
    }

    [Fact]
    public void A_bar_shows_each_blow_by_itself_and_what_the_raised_have_won()
    {
        LoadDuel();
        var (health, bar) = (field.GetCharacter(0)!.mCharaData.MaxHp, field.Node.AllBelow<UI_BattleHpPanel>().First());
        Pass(0.1f);
        Strike(0.8f);
        Pass(0.5f);
        Strike(0.6f);
        Assert.Equal((6, 8), Tenths());
        Pass(1.5f);
        Assert.Equal((6, 6), Tenths());

        field.Show(new BEXScript_ActionDie { mCode = { a = 0, i = 1 } });
        Pass(0.2f);
        field.Show(new BEXScript_ActionResurrection { mCode = { a = 0, d = health * 0.3f, p = new(12, 3) } });
        Pass(0.1f);
        Assert.Equal((0, 3), Tenths());
        Assert.Empty(game.Errors);

        void Strike(float left)
        {
            field.Show(new BEXScript_ActionDamage { mCode = { a = 1, b = 0, d = 1, g = health * left, i = true } });
            Pass(Frame);
        }

        (float Health, float Remainder) Tenths() => (MathF.Round(bar.barHp.FillAmount * 10), MathF.Round(bar.barHpbackImage.FillAmount * 10));
    }

    /// <summary>What stands above the first health bar, from left to right.</summary>
    IEnumerable<string> Signs()
    {
        var icons = GameTables.Current.SkillBuff.SelectMany(static row => row.Icon).Distinct().ToLookup(icon => ResourcesManager.Instance.GetUIAtlasResources("Game/UIAtlas/BuffIcon", icon));
        return field.Node.AllBelow<UI_BattleHpPanel>().First().Node.AllBelow<Image>(inactiveToo: false).Where(static image => image.Sprite is not null).SelectMany(image => icons[image.Sprite]);
    }

    void Give(BattleExCharacter holder, int buff) =>
        field.Show(new BEXScript_ActionBuff { mCode = { a = holder.charId, i = buff, l = 1, m = 1, c = 1, o = 1, b = 1 } });

    /// <param name="friend">Stands beside the hero, if anybody does.</param>
    void LoadDuel(int friend = 0, int lastHp = -1)
    {
        Await(field.Load(new ReplayFight(Duel(friend, lastHp), []), []));
        field.Show(new BEXScript_ActionTime());
    }

    static GCPVPBattleResult Duel(int friend = 0, int lastHp = -1)
    {
        var units = new BattleUnits(GameTables.Current);
        var (hero, enemy) = (units.Hero(Knight, 0, 10), units.Hero(Knight, 0, 10));
        (enemy.charid, hero.rawPosition, enemy.rawPosition, hero.lastHp) = (1, "7:3", "13:3", lastHp);
        List<HeroInfo> team = [hero];
        if (friend > 0)
        {
            team.Add(units.Hero(friend, 2, 10));
            (team[1].charid, team[1].rawPosition) = (2, "5:5");
        }

        return new() { heroAInit = team, heroBInit = [enemy], levelA = 10, levelB = 10, timeLimit = 120 };
    }

    void Pass(float seconds)
    {
        for (; seconds > 0; seconds -= Frame)
            game.Stage.Step(Frame);
    }

    void Await(IEnumerator<Wait> steps)
    {
        var routine = field.Run(steps);
        game.Until(() => !routine.IsRunning);
    }
}
