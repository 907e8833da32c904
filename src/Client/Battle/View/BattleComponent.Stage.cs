using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Battle;

namespace Client.Battle.View;

/// <summary>The place of a battle, from back to front, and how the view moves in it.</summary>
public sealed partial class BattleComponent
{
    /// <summary>So far outside its place a team begins to run, and so far the field travels between two waves.</summary>
    const float Aside = 900;

    /// <summary>The display begins there.</summary>
    const float Header = 255;

    /// <summary>The same below the enemies' energy at the right edge.</summary>
    const float Corner = 165, CornerWidth = 320;

    const float WalkTime = 1.74f, TravelTime = 2.6f, FlareTime = 0.5f;

    /// <summary>From one place into another the heroes run through the dark: where on the way it is deepest, and how far it reaches.</summary>
    const float Passage = 0.45f, Shade = 0.15f;

    /// <summary>Share of the way to the next wave after which its first enemies come into the picture soon.</summary>
    const float Sight = 0.5f;

    static readonly Color Dusk = new(28, 19, 66);

    readonly List<(Node Node, Particles Effect)> effects = new(128);
    readonly HashSet<string> missing = [];
    readonly Dictionary<string, string> effectPaths = [];
    BattleCamera view = null!;
    Node field = null!, barHome = null!;
    Scenery back = null!, front = null!;
    Image veil = null!;
    UI_BattleNumbers numbers = null!;
    BattleExSkillEffectManager skills = null!;
    string shownPlace = "";
    (Color Color, float Left) flare;

    /// <summary>How far to the left and to the right anybody stands.</summary>
    Vector2 outermost;
    int wave;
    bool isNewWave;
    float way;

    /// <summary>On the way to the next wave its enemies are about to appear. Nothing may lie over them.</summary>
    public event Action? InSight;

    /// <summary>Lights and marks on the ground, below all fighters.</summary>
    public Node Floor { get; private set; } = null!;

    /// <summary>For what stands behind all fighters, and for what comes over them.</summary>
    internal Node Back { get; private set; } = null!;
    internal Node Sky { get; private set; } = null!;

    /// <summary>The fighters, from back to front.</summary>
    public Node Stand { get; private set; } = null!;

    /// <summary>What flies between fighters.</summary>
    public Node Over { get; private set; } = null!;

    /// <summary>Everybody who is alive runs to his place; in later waves the view travels along.</summary>
    public IEnumerator<Wait> WalkIn()
    {
        skills.Voices.Play("march", Clock.Pace);
        if (fight.Wave > 0 && isNewWave)
        {
            for (var steps = Travel(); steps.MoveNext();)
                yield return steps.Current;
            yield break;
        }

        view.Rest(WalkTime);

        // A team that takes over finds the enemies where they are.
        foreach (var character in characters.Values)
            if (isNewWave || character.Side == BATTLE_SIDE.A)
                character.Enter(Aside, WalkTime);
        yield return Wait.Until(() => !characters.Values.Any(static c => c.IsMoving));
        skills.Run(Challenge()); // in the time of the fight
    }

    /// <summary>Until the first blow falls, one after the other shows that he is ready: first the heroes, then the others answer.</summary>
    IEnumerator<Wait> Challenge()
    {
        const float Apart = 0.12f, Answer = 0.25f;
        foreach (var side in (BATTLE_SIDE[])[BATTLE_SIDE.A, BATTLE_SIDE.B])
        {
            for (var i = 0; i < characters.Count; i++)
                if (characters.GetAt(i).Value is { IsDead: false } character && character.Side == side)
                {
                    character.Challenge();
                    yield return Wait.Seconds(Apart);
                }

            yield return Wait.Seconds(Answer);
        }
    }

    /// <summary>
    /// Keeps the fight in the middle of the picture, wherever it drifts to. Once a side has fallen the view waits for those who come
    /// next, and after a wave it already leaves them as much room as the heroes take.
    /// </summary>
    void Follow(float delta)
    {
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        var (sum, count, sides) = (0f, 0, 0);
        foreach (var character in characters.Values)
        {
            if (character.IsDead)
                continue;
            var (feet, size) = (character.Goal, Ground.SizeAt(character.Goal.Y));
            min = Vector2.Min(min, feet - new Vector2(character.Breadth * size, 0));
            max = Vector2.Max(max, feet + new Vector2(character.Breadth, character.Height) * size);
            (sum, count, sides) = (sum + feet.X, count + 1, sides | 1 << (int)SideOf(character));
        }

        outermost = new(min.X, max.X);
        if (sides == (1 << (int)BATTLE_SIDE.A | 1 << (int)BATTLE_SIDE.B))
        {
            // Between the middle of all of them and that of their places: a larger team must not push the smaller one to the edge.
            view.Follow(min, max, (sum / count + (min.X + max.X) / 2) / 2, delta);
        }
        else if (count > 0 && fight.Wave != wave)
        {
            view.Follow(min, max with { X = Math.Max(max.X, -min.X) }, 0, delta);
        }
    }

    /// <summary>Whatever is to be seen in the resting view stands below the display.</summary>
    internal float Ceiling => view.OnField(Header);

    /// <summary>How high the middle of something may fly that reaches so far to the right, where the enemies' energy hangs lower than the rest.</summary>
    internal float CeilingAt(float right) => right > view.Seen.Right - CornerWidth / view.Closeness ? view.OnField(Corner) : Ceiling;

    /// <summary>Where somebody comes to lie who is thrown so far: nobody leaves the picture, and who stands at its edge falls on the spot.</summary>
    internal float InPicture(float place, float way, float breadth)
    {
        const float Edge = 30;
        var (left, right) = view.Seen;
        breadth += Edge;
        return way < 0 ? Math.Min(place, Math.Max(place + way, left + breadth)) : Math.Max(place, Math.Min(place + way, right - breadth));
    }

    /// <summary>Darkens or colours the world behind the fighters; a share of 0 brings the light back.</summary>
    /// <param name="lasting">Seconds until the light comes back by itself.</param>
    public void Dim(float share, float seconds, Color? color = null, float lasting = float.PositiveInfinity)
    {
        var from = veil.Color;
        var to = new Color(color ?? (share > 0 ? Dusk : from), share);
        if (from.A == 0)
            from = new(to, 0);
        flare.Left = 0;
        Stage.Tweens.Kill(veil);
        Stage.Tweens.Start(veil, seconds, t => veil.Color = Color.Lerp(from, to, t)).InRealTime();
        Stage.Tweens.Start(veil, 0.25f, t => veil.Color = Color.Lerp(to, new(to, 0), t)).Delayed(lasting).InRealTime();
    }

    /// <summary>A heavy blow lights up the world behind the fighters for a moment; the one that ends a fight has a light of its own.</summary>
    internal void Flare(Color color)
    {
        if (ending is { IsRunning: true })
            return;
        Stage.Tweens.Kill(veil);
        flare = (color, FlareTime);
    }

    void FadeFlare(float delta)
    {
        if (flare.Left <= 0)
            return;
        flare.Left = Math.Max(flare.Left - delta, 0);
        veil.Color = new(flare.Color, 0.5f * MathF.Pow(flare.Left / FlareTime, 2));
    }

    /// <summary>Brings the view closer to somebody, or back to the whole field with null.</summary>
    public void LookAt(BattleExCharacter? whom, float closeness, float seconds)
    {
        if (whom is null)
            view.Rest(seconds);
        else
            view.Look(closeness * view.Closeness, whom.Chest, seconds);
    }

    public void ViewShake(float seconds, Vector2 power) => view.Shake(seconds, power);

    /// <summary>Where a fighter's bone stands on the screen, in the units of panels.</summary>
    public Vector2 OnScreen(BattleExCharacter character, string bone = "zhongxin") =>
        character.Figure is { } figure ? figure.GetBone(bone).WorldPosition is var place ? new(place.X, place.Y) : default : default;

    /// <summary>An effect on the field; it goes when it has ended.</summary>
    public Node? Effect(string name, Vector2 place, float size = 1) => Effect(name, Floor, new(place, 0), size * Ground.SizeAt(place.Y));

    /// <summary>An effect anywhere, such as on a fighter's body; it goes when it has ended.</summary>
    public Node? Effect(string name, Node parent, Vector3 place, float size = 1)
    {
        if (CachePoolManager.Instance.GetModel(PathOf(name), AssetsType.EffectModel) is not { } node)
        {
            if (missing.Add(name))
                Stage.Failed(new FileNotFoundException($"There is no effect {name}"), nameof(BattleComponent));
            return null;
        }

        node.Parent = parent;
        (node.Position, node.Scale) = (place, new(size));
        if (node.Get<Particles>() is { } particles)
        {
            particles.Sign = null;
            particles.Play();
            effects.Add((node, particles));
        }

        return node;
    }

    string PathOf(string effect)
    {
        if (!effectPaths.TryGetValue(effect, out var path))
            effectPaths.Add(effect, path = $"Game/Effect/Battle/{effect}");
        return path;
    }

    /// <summary>Gives an effect back before it has ended.</summary>
    internal void Take(Node node)
    {
        for (var i = effects.Count - 1; i >= 0; i--)
            if (effects[i].Node == node)
                effects.RemoveAt(i);
        CachePoolManager.Instance.Despawn(node);
    }

    /// <summary>Gives back what still shows on somebody.</summary>
    internal void TakeFrom(BattleExCharacter character)
    {
        for (var i = effects.Count - 1; i >= 0; i--)
            if (effects[i].Node is var node && node.Exists() && character.Node.Contains(node))
            {
                CachePoolManager.Instance.Despawn(node);
                effects.RemoveAt(i);
            }
    }

    void Return()
    {
        for (var i = effects.Count - 1; i >= 0; i--)
            if (!effects[i].Node.Exists() || effects[i].Effect.IsFinished)
            {
                CachePoolManager.Instance.Despawn(effects[i].Node);
                effects.RemoveAt(i);
            }
    }

    void ClearEffects()
    {
        foreach (var (node, _) in effects)
            CachePoolManager.Instance.Despawn(node);
        effects.Clear();
    }

    void Build()
    {
        var world = new Node("World", Node);
        var eye = new Node("Eye", world);
        view = world.Add(new BattleCamera { Eye = eye });
        var scene = Layer("Scene", -100, 0);
        back = new Node("Place", scene).Add(new Scenery { Viewer = eye, Repeats = true });
        var dark = new Node("Veil", scene);
        dark.AddRect().Size = new(Screen.Width * 2, Screen.Height + 200);
        veil = dark.Add(new Image { Color = Color.Transparent, TakesHits = false });
        field = Layer("Field", -90, 4096);
        (Floor, Back, Stand, Over, Sky) = (new("Floor", field), new("Back", field), new("Stand", field), new("Over", field), new("Sky", field));
        Floor.MakeRoom(32);
        Over.MakeRoom(32);
        Back.MakeRoom(32);
        Sky.MakeRoom(32);
        skills = field.Add(new BattleExSkillEffectManager { Field = this, Voices = Node.Add<BattleVoices>() });
        var above = Layer("Above", -80, 1024);
        barHome = new("Bars", above);
        numbers = UIManager.Instance.Build("Game/UI/BattleUI/UI_BattleNumbers", above).Get<UI_BattleNumbers>()!;
        front = new Node("Place", Layer("Front", -70, 0)).Add(new Scenery { Viewer = eye, Repeats = true });

        Node Layer(string name, int order, int room)
        {
            var layer = new Node(name, world);
            layer.Add(new Canvas { Order = order, Room = room });
            return layer;
        }
    }

    void ShowPlace(string place)
    {
        if (shownPlace == place)
            return;
        shownPlace = place;
        var assets = UIManager.Instance.Assets;
        if (assets.GetScenery(place) is not { } scene)
            return;
        back.Show(scene, assets);

        // In the light of the place, whose other hours it serves as well.
        var before = $"{scene.Of ?? place}Front";
        front.Node.Active = ResourcesManager.Instance.GetResources(before) is not null;
        if (front.Node.Active)
            front.Show(assets.GetScenery(before)! with { Light = scene.Light }, assets);
    }

    /// <summary>The heroes run on, and the enemies of the next wave already wait where they arrive.</summary>
    IEnumerator<Wait> Travel()
    {
        var start = way;
        var next = PlaceOf(places, fight.Wave);
        var heroes = characters.Values.Where(static c => c.Side == BATTLE_SIDE.A && !c.IsDead).ToList();
        var enemies = characters.Values.Where(static c => c.Side == BATTLE_SIDE.B).ToList();
        var (passes, near, isInSight) = (next != shownPlace, front.Node.GetOrAdd<Group>(), false);
        foreach (var hero in heroes)
            hero.Run(true);
        for (var gone = 0f; gone < TravelTime;)
        {
            gone = Math.Min(gone + Stage.Time.Delta * Clock.Pace, TravelTime);
            var share = Ease.InOutSine.At(gone / TravelTime);
            way = start + back.Width * share;
            if (passes)
            {
                var dark = Math.Max(1 - Math.Abs(share - Passage) / Shade, 0);
                (veil.Color, near.Alpha) = (new(Dusk, dark), 1 - dark);
                if (share >= Passage)
                    ShowPlace(next);
            }

            back.Node.Position = front.Node.Position = new(-way, 0, 0);
            foreach (var enemy in enemies)
                enemy.Shift = new(back.Width * (1 - share), 0);
            if (!isInSight && share >= Sight)
            {
                isInSight = true;
                InSight?.Invoke();
            }

            yield return Wait.NextFrame;
        }

        foreach (var hero in heroes)
            hero.Run(false);
    }
}
