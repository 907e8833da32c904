using Engine.Assets;
using Engine.Scene;
using Xunit;

namespace Game.Tests.EngineTests;

public class FigureTests
{
    readonly Stage stage = new();
    readonly Figure figure;

    public FigureTests()
    {
        static ClipRecord Clip(string name, bool loop, float length, float x) =>
            new() { Name = name, Loop = loop, Keys = [new(), new() { Time = length, Bones = new() { ["hand"] = [0, x] } }] };
        var file = new SkeletonFile
        {
            Atlas = "",
            Bones = [new() { Name = "body", Rotation = 90 }, new() { Name = "hand", Parent = "body", X = 10 }],
            Slots = [],
            Clips = [Clip("idle", true, 1, 0), Clip("attack", false, 0.6f, 6), Clip("win", false, 0.4f, 0)],
        };
        figure = new Node("hero", stage.Root).Add(new Figure { Data = new(file, Atlas.Empty) });
    }

    void Step(float seconds)
    {
        for (; seconds > 0.001f; seconds -= 0.1f)
            stage.Step(0.1f);
    }

    [Fact]
    public void Clips_follow_each_other()
    {
        Step(0.1f);
        var ended = 0;
        var attack = figure.Play("attack")!;
        attack.Ended += () => ended++;
        figure.Queue("idle");
        Step(0.5f);
        Assert.True(figure.IsPlaying("attack"));
        Step(0.2f);
        Assert.True(figure.IsPlaying("idle"));
        Assert.Equal(1, ended);

        // Cut short, and so is the wait of what follows; a loop gives way after its round.
        figure.Play("attack")!.End = 0.2f;
        figure.Queue("idle");
        figure.Queue("win");
        Step(0.3f);
        Assert.True(figure.IsPlaying("idle"));
        Step(1.1f);
        Assert.True(figure.IsPlaying("win"));

        figure.Speed = 0;
        Step(1);
        Assert.True(figure.IsPlaying("win"));
        Assert.Null(figure.Play("unknown"));
        Assert.True(figure.IsPlaying("win"));
    }

    [Fact]
    public void Bones_can_be_followed_through_a_restart()
    {
        var hand = figure.GetBone("hand");
        figure.Node.Position = new(100, 0, 0);
        Assert.Equal((100, 10), (MathF.Round(hand.WorldPosition.X, 3), MathF.Round(hand.WorldPosition.Y, 3)));
        Step(0.1f);
        figure.Play("attack");
        Step(0.9f);
        Assert.Equal(16, hand.Position.Y, 3);
        figure.Restart();
        Assert.Equal(10, hand.Position.Y, 3);
    }

    [Fact]
    public void A_blink_is_over_with_the_next_key()
    {
        static SpriteRecord Face(string name, int width) => new() { Name = name, Width = width, Height = 4, Scale = 1 };
        var faces = new Atlas(new() { Pages = [""], Sprites = [Face("open", 1), Face("closed", 4)] }, [Picture.White]);
        var file = new SkeletonFile
        {
            Atlas = "",
            Bones = [new() { Name = "head" }],
            Slots = [new() { Name = "face", Bone = "head", Sprite = "open" }],
            Clips = [new() { Name = "idle", Loop = true, Keys = [new(), new() { Time = 0.45f, Sprites = new() { ["face"] = "closed" } }, new() { Time = 0.65f }, new() { Time = 1 }] }],
        };
        figure.Data = new(file, faces);
        figure.Play("idle");
        var closed = 0;
        for (var i = 0; i < 10; i++)
        {
            Step(0.1f);
            closed += figure.SpanBelow(100).Right > 2 ? 1 : 0;
        }

        Assert.Equal(2, closed);
    }

    [Fact]
    public void Effects_finish_and_start_again_when_shown()
    {
        var file = new EffectFile { Atlas = "", Emitters = [new() { Sprite = "spark", Delay = 0.2f, Duration = 0.3f, Rate = 30, Burst = 5, Life = [0.4f, 0.4f] }] };
        var record = new AtlasFile { Pages = [""], Sprites = [new() { Name = "spark", Width = 4, Height = 4 }] };
        var effect = new Node("fx", stage.Root).Add(new Particles { Data = new(file, new Atlas(record, [Picture.White])) });
        Step(0.8f);
        Assert.False(effect.IsFinished);
        Step(0.4f);
        Assert.True(effect.IsFinished);

        effect.Node.Active = false;
        effect.Node.Active = true;
        Assert.False(effect.IsFinished);
        effect.Stop();
        Assert.True(effect.IsFinished);
    }
}
