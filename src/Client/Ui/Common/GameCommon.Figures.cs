using Client.Modules;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Common;

/// <summary>Pictures and moving figures of heroes, by what they wear.</summary>
public static partial class GameCommon
{
    /// <summary>The middle of a figure, where it has one.</summary>
    const string MiddleBone = "zhongxin";

    const float SilhouetteDepth = 0.95f;

    static readonly string[] Attacks = ["attack1", "attack2", "attack3", "attack4", "attack5"];

    static readonly Color Hologram = new(34, 227, 255);

    public static string GetModelResource(int hero, int skin) => Resource(hero, skin, s => s.ModelResource, h => h.ModelResource);
    public static string GetModelResource(int hero) => GetModelResource(hero, SkinOf(hero));
    public static string GetModelDrawResource(int hero, int skin) => Resource(hero, skin, s => s.DrawModelResource, h => h.DrawModelResource);
    public static string GetModelDrawResource(int hero) => GetModelDrawResource(hero, SkinOf(hero));
    public static string GetHeadResource(int hero, int skin) => Resource(hero, skin, s => s.HeadResource, h => h.HeadResource);
    public static string GetHeadResource(int hero) => GetHeadResource(hero, SkinOf(hero));
    public static string GetBustResource(int hero, int skin) => Resource(hero, skin, s => s.BustResource, h => h.BustResource);
    public static string GetBustResource(int hero) => GetBustResource(hero, SkinOf(hero));
    public static string GetFaceResource(int hero, int skin) => Resource(hero, skin, s => s.FaceResource, h => h.FaceResource);
    public static string GetFaceResource(int hero) => GetFaceResource(hero, SkinOf(hero));

    static string Resource(int hero, int skin, Func<ZOR_Data_HeroSkin, string?> ofSkin, Func<ZOR_Data_HeroBase, string?> ofHero) =>
        (GameTables.Current.HeroSkin.GetElement(skin) is { } worn ? ofSkin(worn)
            : GameTables.Current.HeroBase.GetElement(hero) is { } row ? ofHero(row) : "") ?? "";

    static int SkinOf(int hero) => DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault(hero)?.skinId ?? 0;

    /// <summary>Puts a hero's figure on a place of a screen, its feet on the place. Give it back to the pool when it leaves.</summary>
    public static Node? RefreshModel(int hero, int skin, Node? ground) =>
        GameTables.Current.HeroBase.GetElement(hero) is { } row ? Place(GetModelResource(hero, skin), AssetsType.HeroModel, hero, row.ModelScale, ground) : null;

    /// <summary>The same with the large drawing, its middle on the place.</summary>
    public static Node? RefreshDrawModel(int hero, int skin, Node? ground)
    {
        if (GameTables.Current.HeroBase.GetElement(hero) is not { } row
            || Place(GetModelDrawResource(hero, skin), AssetsType.HeroDraw, hero, row.DrawModelScale, ground) is not { } drawing)
            return null;
        if (drawing.GetBelow<Figure>() is { } figure && figure.HasBone(MiddleBone))
            drawing.WorldPosition -= figure.GetBone(MiddleBone).WorldPosition - ground!.WorldPosition;
        return drawing;
    }

    static Node? Place(string path, AssetsType type, int hero, Shared.Util.Float3 scale, Node? ground)
    {
        if (!ground.Exists() || path == "" || CachePoolManager.Instance.GetModel(path, type, hero) is not { } model)
            return null;
        AddChild(ground, model, reset: true);
        model.Scale = new(scale.field1, scale.field2, scale.field3);
        SetLayer(model, ground.Layer);

        // Another screen may have dressed it before it gave it back.
        SetHeroDrawRenderType(model, 0, resetAnimation: true);
        return model;
    }

    /// <summary>A hero who was tapped shows one of his attacks. Large drawings have none and greet.</summary>
    public static void RandomAnimation(Figure figure)
    {
        var known = Attacks.Where(clip => figure.Data?.LengthOf(clip) is not null).ToList();
        figure.Play(known.Count > 0 ? known[Random.Shared.Next(known.Count)] : "show", loops: false);
        figure.Queue("idle", loops: true);
    }

    /// <summary>Dresses one figure; others of the same hero keep their look.</summary>
    /// <param name="type">1 for a dark silhouette, 2 for a hologram, 4 for a grey one, anything else as it is.</param>
    public static void SetHeroDrawRenderType(Node? node, int type, bool resetAnimation = false)
    {
        if (node?.GetBelow<Figure>() is not { } figure)
            return;
        if (resetAnimation)
            figure.Play("idle", loops: true);
        figure.Look = type == 4 ? Look.Grey : Look.Normal;
        figure.Fill = type switch
        {
            1 => Color.Black * SilhouetteDepth,
            2 => Hologram * 0.6f,
            _ => Color.Transparent,
        };
    }
}
