using Engine.Assets;

namespace Tools.Art;

/// <summary>Hangs the parts of a hero on bones and turns the rig's poses into clips.</summary>
public sealed class HeroFigures(Rig rig, Parts parts, Heads heads, ColorTable colors)
{
    const double WeaponScale = 1.12;
    const double Centre = 45, Top = 130;

    static readonly string?[] Shields = ["shield", "pot-lid"];

    static readonly string[] BodyParts = ["cape", "torso", "hips", "armU", "armL", "hand", "leg", "foot"];

    public Figure Make(HeroLook hero)
    {
        var sprites = Sprites(hero);
        var stand = rig.Pose(hero.Style, "stand");
        var slots = Slots(hero, stand.Over!.Value).Where(slot => sprites.ContainsKey(slot.Sprite!)).ToArray();
        return new Figure(sprites, Bones(Moves(stand)), slots, [.. rig.Clips.SelectMany(clip => Clips(hero, clip.Key, clip.Value, slots))]);
    }

    Dictionary<string, Drawing> Sprites(HeroLook hero)
    {
        var paint = colors.PartsWith(hero.Palette, hero.Head.Skin);
        var sprites = new Dictionary<string, Drawing>();
        foreach (var name in BodyParts)
            Add(name, parts.Shapes($"puppet/{hero.Outfit}", name));
        foreach (var weapon in new[] { hero.Weapon, hero.Off }.OfType<string>().Distinct())
            Add(weapon, parts.Shapes($"weapons/{weapon}", weapon));
        foreach (var mood in Enum.GetValues<Mood>())
            sprites[HeadOf(mood)] = Drawing(Head(hero, mood));
        return sprites;

        void Add(string name, IReadOnlyList<FlatShape> shapes)
        {
            if (shapes.Count > 0)
                sprites[name] = Drawing(PartPainter.Paint(shapes, paint));
        }
    }

    /// <summary>The head with its neck at the origin, as large as the body needs it.</summary>
    public string Head(HeroLook hero, Mood mood) =>
        Svg.Place(0, 0, Svg.Place(-rig.Head.Pivot[0], -rig.Head.Pivot[1], heads.Draw(hero, mood)), 0, rig.Head.Scale);

    static Drawing Drawing(string markup) => new(Box.Around(260, 260), markup) { Trim = true };

    static string HeadOf(Mood mood) => $"head-{mood.ToString().ToLowerInvariant()}";

    BoneRecord[] Bones(Dictionary<string, BoneMove> stand)
    {
        return
        [
            Figure.Joint("CharacterRoot", null, 0, 0),
            At("body", "CharacterRoot", "waist"),
            At("torso", "body"),
            At("cape", "torso", "cape"),
            At("head", "torso", "neck"),
            .. Arm("Far"),
            .. Arm("Near"),
            .. Leg("Far"),
            .. Leg("Near"),
            .. Figure.Anchors("body", Centre, "head", Top),
        ];

        BoneRecord[] Arm(string side) =>
        [
            At($"armU{side}", "torso", $"shoulder{side}"),
            At($"armL{side}", $"armU{side}", "elbow"),
            At($"hand{side}", $"armL{side}", "wrist"),
            At($"weapon{side}", $"hand{side}", "grip"),
        ];

        BoneRecord[] Leg(string side) => [At($"leg{side}", "body", $"hip{side}"), At($"foot{side}", $"leg{side}", "ankle")];

        BoneRecord At(string name, string parent, string? joint = null)
        {
            var place = joint is null ? [0, 0] : rig.Joints[joint];
            var move = stand.GetValueOrDefault(name, BoneMove.None);
            return Figure.Joint(name, parent, place[0] + move.X, place[1] + move.Y, move.Turn);
        }
    }

    static Dictionary<string, BoneMove> Moves(RigPose pose, double breath = 0)
    {
        var moves = new Dictionary<string, BoneMove>
        {
            ["body"] = new(pose.Turn!.Value, pose.X!.Value, pose.Y!.Value),
            ["torso"] = new(pose.Torso!.Value, ScaleY: 1 + 0.02 * breath),
            ["cape"] = new(pose.Cape!.Value),
            ["head"] = new(pose.Head!.Value + 1.5 * breath),
            ["legNear"] = new(pose.Legs![0]),
            ["legFar"] = new(pose.Legs[1]),
            ["footNear"] = new(pose.Feet![0]),
            ["footFar"] = new(pose.Feet[1]),
        };
        AddArm("Near", pose.Near!, 2 * breath);
        AddArm("Far", pose.Far!, -2 * breath);
        return moves;

        void AddArm(string side, double[] angles, double sway)
        {
            moves[$"armU{side}"] = new(angles[0] + sway);
            moves[$"armL{side}"] = new(angles[1] - angles[0]);
            moves[$"weapon{side}"] = new(angles[2] - angles[1]);
        }
    }

    /// <summary>From back to front. The near arm covers the face only where it crosses it.</summary>
    static IEnumerable<SlotRecord> Slots(HeroLook hero, bool armOverFace)
    {
        SlotRecord head = Slot("head", "head", HeadOf(Mood.Calm));
        var near = Arm("Near", hero.Weapon);
        return
        [
            Slot("cape", "cape", "cape"),
            .. Arm("Far", hero.Off),
            Slot("footFar", "footFar", "foot"), Slot("legFar", "legFar", "leg"),
            Slot("footNear", "footNear", "foot"), Slot("legNear", "legNear", "leg"),
            Slot("hips", "body", "hips"),
            Slot("torso", "torso", "torso"),
            .. armOverFace ? [head, .. near] : (SlotRecord[])[.. near, head],
        ];

        static SlotRecord[] Arm(string side, string? weapon)
        {
            var hand = Slot($"hand{side}", $"hand{side}", "hand");
            SlotRecord[] held = weapon is null ? [] : [Slot($"weapon{side}", $"weapon{side}", weapon) with { Scale = (float)WeaponScale }];
            return
            [
                Slot($"armU{side}", $"armU{side}", "armU"), Slot($"armL{side}", $"armL{side}", "armL"),

                // A shield hides the hand that holds it; every other weapon lies under the fist.
                .. Shields.Contains(weapon) ? [hand, .. held] : (SlotRecord[])[.. held, hand],
            ];
        }

        static SlotRecord Slot(string name, string bone, string sprite) => new() { Name = name, Bone = bone, Sprite = sprite };
    }

    IEnumerable<ClipRecord> Clips(HeroLook hero, string name, RigClip clip, SlotRecord[] restingSlots)
    {
        var stand = rig.Pose(hero.Style, "stand");
        var first = clip.Loop ? clip.Keys[^1] : new RigKey { Pose = "stand", For = 0, Ease = "Linear" };
        RigKey[] states = [first with { For = 0, Ease = "Linear" }, .. clip.Keys];
        var keys = new KeyRecord[states.Length];
        var time = 0d;
        for (var i = 0; i < states.Length; i++)
        {
            time += states[i].For;

            // Face and draw order change when the body sets out for a pose, not when it arrives.
            var next = i + 1 < states.Length ? states[i + 1] : clip.Loop ? states[1] : states[i];
            var nextPose = rig.Pose(hero.Style, next.Pose);
            var mood = next.Mood ?? nextPose.Mood!.Value;
            keys[i] = new KeyRecord
            {
                Time = Figure.Round(time),
                Ease = states[i].Ease,
                Bones = Difference(Moves(stand), Moves(rig.Pose(hero.Style, states[i].Pose), states[i].Breath)),
                Sprites = mood == Mood.Calm ? [] : new() { ["head"] = HeadOf(mood) },
                Order = nextPose.Over == stand.Over ? null : Order(hero, nextPose.Over!.Value, restingSlots),
            };
        }

        return clip.As.Prepend(name).Select(title => new ClipRecord { Name = title, Loop = clip.Loop, HitAt = clip.HitAt, Keys = keys });
    }

    static string[] Order(HeroLook hero, bool armOverFace, SlotRecord[] present) =>
        [.. Slots(hero, armOverFace).Select(slot => slot.Name).Where(name => present.Any(slot => slot.Name == name))];

    static Dictionary<string, float[]> Difference(Dictionary<string, BoneMove> rest, Dictionary<string, BoneMove> moves) => moves
        .Select(move => (move.Key, Values: move.Value.Since(rest[move.Key])))
        .Where(move => move.Values.Length > 0)
        .ToDictionary(move => move.Key, move => move.Values);
}
