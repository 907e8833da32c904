using System.Globalization;
using Client.Battle.Flow;
using Client.Battle.View;
using Engine.Host;
using Engine.Motion;
using Engine.Scene;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Tables;

namespace Client.Gallery;

/// <summary>A fight of a stage on its field, simulated here, without a server and without panels.</summary>
public sealed class BattleGallery(string package, string? editedLayouts)
{
    IReadOnlyList<int> places = [];

    /// <summary>The heroes of side A.</summary>
    public IReadOnlyList<int> Team { get; set; } = [10106, 10003, 10026, 10139, 10104, 10119];

    /// <summary>Shows only these skills, cast together by the heroes who learn them while everybody else stands by; none for a whole fight.</summary>
    public IReadOnlyList<int> Skills { get; init; } = [];

    /// <summary>Stars and class of the heroes, who learn their awakened skills with them.</summary>
    public int Star { get; init; } = 1;

    /// <summary>In a window; it starts again when it is over.</summary>
    public void Show(int stage, int seed, float speed) => Run(host =>
    {
        var field = Place(host.Stage);
        field.Clock.Speed = speed;
        field.Run(Play());
        IEnumerator<Wait> Play()
        {
            for (; ; seed++)
            {
                var fight = SampleFight(stage, seed);
                yield return Wait.For(field.Run(field.Load(fight, places)));
                yield return Wait.For(field.Run(Fight(field, fight)));
            }
        }
    }, stays: true);

    /// <summary>Pictures of a fight, some milliseconds apart from a second of its own on.</summary>
    public void Draw(int stage, string picture, int seed, float from, int count, float milliseconds, float speed) => Run(host =>
    {
        var taken = 0;
        Play(host, SampleFight(stage, seed), speed, time =>
        {
            if (time < from + taken * milliseconds / 1000)
                return true;
            Save(host, count == 1 ? picture : Path.ChangeExtension(picture, string.Create(CultureInfo.InvariantCulture, $"{taken:00}.png")));
            return ++taken < count;
        });
    });

    /// <summary>A whole fight in a few pictures: how it begins, its middle, the last blow and the winners.</summary>
    public void Draw(int stage, string folder, int seed) => Run(host =>
    {
        var next = 0;
        float? last = null;
        (string Name, float At)[] moments = [("enter", 1.1f), ("stand", 2), ("fight-1", 3.4f), ("fight-2", 4.6f), ("fight-3", 6), ("fight-4", 8)];
        (string Name, float After)[] endings = [("last-blow", 0.5f), ("winners", 3.2f)];
        Play(host, SampleFight(stage, seed), 1, time =>
        {
            if (last is null && next < moments.Length && time >= moments[next].At)
                Picture(moments[next++].Name);
            if (last is { } struck && time >= struck + endings[next].After)
                Picture(endings[next++].Name);
            return last is null || next < endings.Length;

            void Picture(string name) => Save(host, Path.Combine(folder, $"{stage}-{name}.png"));
        }, (_, time) => (last, next) = (time, 0));
    });

    /// <summary>Runs a fight frame by frame until it is over or nobody looks any more.</summary>
    void Play(DesktopHost host, OwnFight fight, float speed, Func<float, bool> look, Action<BattleExCharacter, float>? ended = null)
    {
        const float Step = 1 / 60f;
        var field = Place(host.Stage);
        field.Clock.Speed = speed;
        for (var loading = field.Run(field.Load(fight, places)); loading.IsRunning; Thread.Sleep(1))
            Frame(0);
        var time = 0f;
        field.LastBlow += fallen => ended?.Invoke(fallen, time);

        // The time of a single skill begins with its cast.
        var hasBegun = Skills.Count == 0;
        field.Shown += record => hasBegun |= record is BEXScript_ActionNormalSkill or BEXScript_ActionSuperSkill;
        for (var play = field.Run(Fight(field, fight)); play.IsRunning && (!hasBegun || look(time)); time += hasBegun ? Step : 0)
            Frame(Step);

        // Pictures reach the card only while something is drawn.
        void Frame(float seconds)
        {
            host.Stage.Step(seconds);
            host.TakePicture(8, 8);
        }
    }

    static void Save(DesktopHost host, string picture)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(picture))!);
        File.WriteAllBytes(picture, host.TakePicture((int)Screen.Width, (int)Screen.Height));
    }

    static BattleComponent Place(Stage stage)
    {
        UIManager.Instance.CloseAllUI();
        return new Node("BattleComponent", stage.Root) { SiblingIndex = 0 }.Add(new BattleComponent());
    }

    IEnumerator<Wait> Fight(BattleComponent field, OwnFight fight)
    {
        do
        {
            if (fight.Wave > 0)
                yield return Wait.For(field.Run(field.LoadWave(fight)));
            yield return Wait.For(field.Run(field.WalkIn()));
            var isOver = false;
            for (var caster = 0; !isOver; caster++)
            {
                // One after the other, as a player taps them: the later ones join the combo.
                if (caster < Skills.Count && !fight.Order(caster, (SKILL_TYPE)GameTables.Current.SkillBase.GetElement(Skills[caster])!.Type))
                    fight.Release(caster, Skills[caster]);
                isOver = fight.Advance(field.Stage.Time.Delta * field.Clock.Pace, field.Show);
                yield return Wait.NextFrame;
            }

            yield return Wait.RealSeconds(1.4f);
        }
        while (fight.Winner == BATTLE_SIDE.A && fight.GoOn());

        field.Celebrate(fight.Winner);
        yield return Wait.RealSeconds(3);
    }

    void Run(Action<DesktopHost> play, bool stays = false) => TrialGame.Run("Halyard: battle", package, editedLayouts, host =>
    {
        host.Stage.Failed = static (error, where) => Console.Error.WriteLine($"{where}: {error}");
        CityGallery.Prepare();
        play(host);
        if (!stays)
            host.Exit();
    });

    /// <summary>A sample team against the enemies of a stage.</summary>
    OwnFight SampleFight(int stage, int seed)
    {
        var row = GameTables.Current.PVEStage.GetElement(stage) ?? throw new ArgumentException($"There is no stage {stage}");
        places = row.BattleSceneId;
        var units = new BattleUnits(GameTables.Current);
        var waves = units.Waves(row);
        var casters = Skills.Select(skill => GameTables.Current.HeroBase.First(hero => hero.SkillList.Contains(skill) || hero.AttackList.Contains(skill)).ID).ToList();
        var team = casters.Count == 0 ? Team : [.. casters, .. Team.Except(casters).Take(2)];
        return new(new(new() { teamAHeroList = [.. team.Select((id, slot) => units.Hero(id, slot, 10, Star, Star))] }, waves) { Seed = seed, IsTraining = casters.Count > 0 }) { IsAutomatic = casters.Count == 0 };
    }
}
