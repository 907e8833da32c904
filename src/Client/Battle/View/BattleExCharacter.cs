using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>
/// A fighter on the field: figure, health bar, numbers, and whatever he does at the moment. His node stands on the ground where
/// his feet are; what hangs on his body is mirrored and sized with it, as figures and effects are drawn looking left.
/// </summary>
public sealed partial class BattleExCharacter : Component
{
    const string Idling = "idle", Fallen = "death";

    /// <summary>Most run; who moves in leaps or crawls has a clip that lasts for one way.</summary>
    const string Running = "walk2", OneWay = "walk2_D";

    /// <summary>What may show on him at the same time, behind and before the figure.</summary>
    const int Effects = 16;

    Node shadow = null!;
    Node? model;
    Vector2 shadowSize;
    float modelSize = 1;

    public int charId { get; init; }

    /// <summary>Whom the fight seated here.</summary>
    public HeroInfo Hero { get; init; } = new();

    public BATTLE_SIDE Side { get; init; }

    /// <summary>For whom he fights where no simulator can be asked; whoever is raised by the enemy changes sides.</summary>
    internal BATTLE_SIDE originSide { get; set; }

    /// <summary>Health, skills and buffs as they are to be shown.</summary>
    public BattleDataCharacter mCharaData { get; init; } = new();

    public bool IsDead { get; internal set; }

    /// <summary>Who decides what he does, where the fight is simulated here.</summary>
    internal BEXScriptCharacter? Simulated { get; set; }

    internal BattleExBuffController BuffController => field ??= new(this);

    /// <summary>An ultimate of somebody else is announced: he stands still, and only light goes on.</summary>
    internal bool IsFrozen
    {
        get;
        set
        {
            field = value;
            model?.Pace = value ? 0 : 1;
        }
    }

    /// <summary>What his blows leave in the air; monsters have none.</summary>
    internal Sprite? Sign { get; set; }

    /// <summary>The field that he stands on.</summary>
    public BattleComponent Field { get; init; } = null!;

    /// <summary>Null for one whose figure is missing; he fights unseen.</summary>
    public Figure? Figure { get; private set; }

    /// <summary>Carries the figure and what hangs on it.</summary>
    public Node Body { get; private set; } = null!;

    /// <summary>For effects behind and before the figure, in its own units and looking left.</summary>
    public Node Behind { get; private set; } = null!;
    public Node Before { get; private set; } = null!;

    /// <summary>Half of the room that he takes on the ground.</summary>
    public float Girth { get; private set; } = 40;

    /// <summary>Half of the room that he takes in the picture, without what sticks out to one side.</summary>
    public float Breadth { get; private set; } = 60;

    /// <summary>Above the head of the resting figure, and the middle of its body, in the units of the field.</summary>
    public Vector2 Top => OnField(top);
    public Vector2 Chest => OnField(chest);

    /// <summary>Of the resting figure, in its own units.</summary>
    internal float Height => top.Y;

    /// <summary>The same middle in the figure's own units.</summary>
    public Vector3 Heart => new(chest, 0);

    /// <summary>Where a part of his figure is just now, for what hangs on his body.</summary>
    internal Vector3 PlaceOf(Bone bone) => new(bone.Position * modelSize, 0);

    Vector2 top = new(0, 230), chest = new(0, 110);
    string walking = Running;

    /// <summary>A point of the body as the field counts it.</summary>
    public Vector2 OnField(Vector2 point) => new Vector2(Node.Position.X, Node.Position.Y) + new Vector2(Body.Position.X, Body.Position.Y) + point * new Vector2(Body.Scale.X, Body.Scale.Y);

    /// <summary>Puts him into his figure, a copy from the pool.</summary>
    internal void Dress(Node? copy, Vector3 scale)
    {
        if (copy?.GetBelow<Figure>() is not { } figure)
            return;
        model = copy;
        model.Parent = Body;
        model.SiblingIndex = 1;
        (model.Position, model.Rotation, model.Scale) = (Vector3.Zero, Vector3.Zero, scale);
        Figure = figure;
        (figure.Color, figure.Fill, figure.Look, figure.Speed, figure.Outline, figure.ReusesRuns) = (Color.White, Color.Transparent, Look.Normal, 1, null, true);
        walking = GameTables.Current.HeroBase.GetElement(Hero.contentID)?.WalkNonCirculation is { field1: not int.MaxValue } && figure.Data?.LengthOf(OneWay) is not null ? OneWay : Running;
        modelSize = scale.Y;
        figure.Play(Idling, loops: true);
        top = figure.GetBone("touding").Position * scale.Y;
        chest = figure.GetBone("xinzang").Position * scale.Y;
        FindWeapon(figure);
        var (left, right) = figure.SpanBelow(30);
        Girth = Math.Clamp((right - left) / 2 * scale.X, 40, 150);

        // A sword that hangs to one side makes nobody's shadow wider.
        var stand = Math.Clamp(Math.Min(-left, right) * scale.X, 40, Girth);
        shadowSize = new(stand * 2.5f, stand * 0.62f);
        (left, right) = figure.SpanBelow(top.Y);
        Breadth = Math.Clamp(Math.Min(-left, right) * scale.X, 40, 200);
        Rest();
    }

    /// <summary>Gives the figure back.</summary>
    internal void Undress()
    {
        if (Figure is null)
            return;
        (Figure.Color, Figure.Fill, Figure.Speed, Figure.ReusesRuns, Figure) = (Color.White, Color.Transparent, 1, false, null);
        CachePoolManager.Instance.Despawn(model);
    }

    protected override void Created()
    {
        shadow = new("Shadow", Node);
        shadow.AddRect();
        shadow.Add(new Image { Sprite = UIManager.Instance.Assets.GetSprite("fx/shadow"), Color = new(58, 31, 107, 87), TakesHits = false });
        Body = new("Body", Node);
        Behind = new("Behind", Body);
        Before = new("Before", Body);
        Behind.MakeRoom(Effects);
        Before.MakeRoom(Effects);
        (originSide, isLookingRight) = (Side, Side == BATTLE_SIDE.A);
    }

    protected override void Destroyed() => Undress();

    protected override void Update(Time time)
    {
        Move(IsFrozen ? 0 : time.Delta);
        Face();
        Endure(time.Delta);
        Settle(time.Delta);
        Pose();
    }

    /// <summary>Brings the nodes to where he is.</summary>
    void Pose()
    {
        var size = Ground.SizeAt(place.Y);
        var (shift, squeeze) = Reaction;
        Node.Position = new(place + shift + Shift, 0);
        Body.Position = new(0, height, 0);
        Body.Rotation = new(0, 0, turn);
        Body.Scale = new((isLookingRight ? -1 : 1) * size * growth.X * stature.X * (1 + squeeze), size * growth.Y * stature.Y * (1 - squeeze), 1);
        var shade = 1 / (1 + height / 160);
        shadow.Rect!.Size = shadowSize * size * shade * stature.X;
    }
}
