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
    public const string Usage = """
        Halyard.dll battle STAGE [PICTURE.png] [options]
          STAGE              its number, such as 100101
          PICTURE.png        saves a picture and ends; without it a window stays open, and fights follow each other
          --from SECONDS     when the first picture is taken; without it when everybody stands, or the skill begins
          --series N MS      N pictures, MS milliseconds apart: PICTURE.00.png and so on
          --speed FACTOR     of the fight
          --seed NUMBER      another one brings another fight
          --team ID,ID...    the heroes
          --star NUMBER      their stars and class, with which they learn their awakened skills
          --skill ID,ID...   shows only this skill, or several as a combo
        Halyard.dll draw-battle STAGE FOLDER [--seed NUMBER]
          draws the great moments of a fight
        """;

    IReadOnlyList<int> places = [];

    /// <summary>The heroes of side A.</summary>
    IReadOnlyList<int> team = [10106, 10003, 10026, 10139, 10104, 10119];

    /// <summary>The only ones to be cast, together by the heroes who learn them while everybody else stands by; none for a whole fight.</summary>
    IReadOnlyList<int> skills = [];
    int stage, star = 1, seed = 1, count = 1;
    float speed = 1, interval = 0.05f;
    float? from;
    string? picture;

    /// <returns>Whether the words name a stage and what to do with it.</returns>
    public bool Read(ReadOnlySpan<string> words)
    {
        if (words is not [var first, ..] || !int.TryParse(first, CultureInfo.InvariantCulture, out stage))
            return false;
        for (words = words[1..]; !words.IsEmpty; words = words[1..])
            switch (words)
            {
                case ["--from", var word, ..] when CommandLine.Numbers<float>(word) is [var seconds]:
                    from = seconds;
                    words = words[1..];
                    break;
                case ["--series", var number, var milliseconds, ..] when CommandLine.Numbers<int>(number) is [> 0 and var pictures] && CommandLine.Numbers<float>(milliseconds) is [var apart]:
                    (count, interval) = (pictures, apart / 1000);
                    words = words[2..];
                    break;
                case ["--speed", var word, ..] when CommandLine.Numbers<float>(word) is [> 0 and var factor]:
                    speed = factor;
                    words = words[1..];
                    break;
                case ["--seed", var word, ..] when CommandLine.Numbers<int>(word) is [var number]:
                    seed = number;
                    words = words[1..];
                    break;
                case ["--team", var word, ..] when CommandLine.Numbers<int>(word) is { Length: > 0 } heroes:
                    team = heroes;
                    words = words[1..];
                    break;
                case ["--star", var word, ..] when CommandLine.Numbers<int>(word) is [> 0 and var stars]:
                    star = stars;
                    words = words[1..];
                    break;
                case ["--skill", var word, ..] when CommandLine.Numbers<int>(word) is { Length: > 0 } cast:
                    skills = cast;
                    words = words[1..];
                    break;
                case [var file, ..] when file.EndsWith(".png", StringComparison.OrdinalIgnoreCase):
                    picture = file;
                    break;
                default:
                    return false;
            }
        return true;
    }

    public void Show()
    {
        if (picture is null)
            ShowInWindow();
        else
            DrawSeries(picture);
    }

    /// <summary>A whole fight in a few pictures: how it begins, its middle, the last blow and the winners.</summary>
    public void DrawMoments(string folder) => Run((host, fight) =>
    {
        var next = 0;
        float? last = null;
        (string Name, float At)[] moments = [("enter", 1.1f), ("stand", 2), ("fight-1", 3.4f), ("fight-2", 4.6f), ("fight-3", 6), ("fight-4", 8)];
        (string Name, float After)[] endings = [("last-blow", 0.5f), ("winners", 4.8f)];
        Play(host, fight, time =>
        {
            if (last is null && next < moments.Length && time >= moments[next].At)
                Picture(moments[next++].Name);
            if (last is { } struck && time >= struck + endings[next].After)
                Picture(endings[next++].Name);
            return last is null || next < endings.Length;

            void Picture(string name) => Save(host, Path.Combine(folder, $"{stage}-{name}.png"));
        }, (_, time) => (last, next) = (time, 0));
    });

    /// <summary>It starts again when it is over.</summary>
    void ShowInWindow() => Run((host, fight) =>
    {
        var field = Place(host.Stage);
        field.Clock.Speed = speed;
        field.Run(Play());
        IEnumerator<Wait> Play()
        {
            for (; ; seed++, fight = SampleFight())
            {
                yield return Wait.For(field.Run(field.Load(fight, places)));
                yield return Wait.For(field.Run(Fight(field, fight)));
            }
        }
    }, stays: true);

    void DrawSeries(string picture) => Run((host, fight) =>
    {
        var (taken, first) = (0, from ?? (skills.Count == 0 ? 2 : 0));
        Play(host, fight, time =>
        {
            if (time < first + taken * interval)
                return true;
            Save(host, count == 1 ? picture : Path.ChangeExtension(picture, string.Create(CultureInfo.InvariantCulture, $"{taken:00}.png")));
            return ++taken < count;
        });
    });

    /// <summary>Runs a fight frame by frame until it is over or nobody looks any more.</summary>
    void Play(DesktopHost host, OwnFight fight, Func<float, bool> look, Action<BattleExCharacter, float>? ended = null)
    {
        const float Step = 1 / 60f;
        var field = Place(host.Stage);
        field.Clock.Speed = speed;
        for (var loading = field.Run(field.Load(fight, places)); loading.IsRunning; Thread.Sleep(1))
            Frame(0);
        var time = 0f;
        field.LastBlow += fallen => ended?.Invoke(fallen, time);

        // The time of a single skill begins with its cast.
        var hasBegun = skills.Count == 0;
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
                if (caster < skills.Count && !fight.Order(caster, (SKILL_TYPE)GameTables.Current.SkillBase.GetElement(skills[caster])!.Type))
                    fight.Release(caster, skills[caster]);
                isOver = fight.Advance(field.Stage.Time.Delta * field.Clock.Pace, field.Show);
                yield return Wait.NextFrame;
            }

            yield return Wait.RealSeconds(1.4f);
        }
        while (fight.Winner == BATTLE_SIDE.A && fight.GoOn());

        field.Celebrate(fight.Winner);
        yield return Wait.RealSeconds(3);
    }

    void Run(Action<DesktopHost, OwnFight> play, bool stays = false) => TrialGame.Run("Halyard: battle", package, editedLayouts, host =>
    {
        host.Stage.Failed = static (error, where) => Console.Error.WriteLine($"{where}: {error}");
        CityGallery.Prepare();
        OwnFight? fight = null;
        try
        {
            fight = SampleFight();
        }
        catch (InvalidDataException missing)
        {
            Console.Error.WriteLine(missing.Message);
            Environment.ExitCode = 1;
        }

        if (fight is not null)
            play(host, fight);
        if (fight is null || !stays)
            host.Exit();
    });

    /// <summary>A sample team against the enemies of a stage.</summary>
    OwnFight SampleFight()
    {
        var row = GameTables.Current.PVEStage.GetElement(stage) ?? throw new InvalidDataException($"There is no stage {stage}");
        places = row.BattleSceneId;
        var units = new BattleUnits(GameTables.Current);
        var waves = units.Waves(row);
        var casters = skills.Select(static skill => GameTables.Current.HeroBase.FirstOrDefault(hero => hero.SkillList.Contains(skill) || hero.AttackList.Contains(skill))?.ID
            ?? throw new InvalidDataException($"No hero learns a skill {skill}")).ToList();
        var heroes = casters.Count == 0 ? team : [.. casters, .. team.Except(casters).Take(2)];
        return new(new(new() { teamAHeroList = [.. heroes.Select((id, slot) => units.Hero(id, slot, 10, star, star))] }, waves) { Seed = seed, IsTraining = casters.Count > 0 }) { IsAutomatic = casters.Count == 0 };
    }
}
