using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Common;

/// <summary>Building and dressing parts of screens.</summary>
public static partial class GameCommon
{
    public const string heroHeadItemPath = "Game/UI/Tools/HeroHeadItem";
    public const string commonItemPath = "Game/UI/Tools/ItemObject";

    /// <summary>Models that step back while others act.</summary>
    public static readonly Color battleBlackBackColor = new(145, 145, 145);

    public static bool IsDestroyed(Node? node) => !node.Exists();

    /// <summary>Moves a node below another. It stays where it is seen, or goes to the other's origin.</summary>
    public static void AddChild(Node? parent, Node? child, bool reset = false)
    {
        if (!parent.Exists() || !child.Exists())
            return;
        var place = child.WorldPosition;
        child.Parent = parent;
        if (reset)
            (child.Position, child.Scale) = (Vector3.Zero, Vector3.One);
        else
            child.WorldPosition = place;
    }

    /// <summary>The same for effects, which are drawn above the panel that they are put on.</summary>
    public static void AddChildEffect(Node? parent, Node? child, bool reset = false)
    {
        AddChild(parent, child, reset);
        SetChildEffect(parent, child);
    }

    /// <summary>Lifts the canvases of an effect above that of its parent, each by twice its own order.</summary>
    public static void SetChildEffect(Node? parent, Node? child)
    {
        if (!parent.Exists() || !child.Exists() || parent.Get<Canvas>() is not { } canvas)
            return;
        foreach (var inner in child.AllBelow<Canvas>())
            inner.Order = canvas.Depth + 2 * (inner.Order ?? 0);
    }

    public static void AddChildToGameObject(Node? parent, Node? child)
    {
        if (!parent.Exists() || !child.Exists())
        {
            AOutput.LogError("Commmon.AddChildToGameObject is Error.  parent==null || child==null !!!");
            return;
        }

        AddChild(parent, child, reset: true);
        child.Rotation = Vector3.Zero;
    }

    public static void DestroyChild(Node? node) => node?.DestroyChildren();

    public static void SetLayer(Node? node, int layer)
    {
        if (!node.Exists())
            return;
        node.Layer = layer;
        foreach (var child in node.Children)
            SetLayer(child, layer);
    }

    /// <summary>Moves a bar from what somebody knew before to what he knows now; one who has risen fills it up and begins anew.</summary>
    /// <param name="max">Experience of the present level, and of the one below.</param>
    internal static void ShowExpGain(Bar bar, long exp, long gain, long max, long maxBelow)
    {
        const float Delay = 0.5f, Seconds = 1;
        if (max <= 0)
            return;
        var end = (float)exp / max;
        var start = exp >= gain || maxBelow <= 0 ? (float)(exp - gain) / max : (float)(maxBelow + exp - gain) / maxBelow - 1;
        Show(start);
        bar.Node.Animate(Seconds, t => Show(start + (end - start) * t)).Delayed(Delay);

        // Below 0 lies the level before.
        void Show(float at) => bar.Value = at < 0 ? Math.Max(at + 1, 0) : at;
    }

    /// <summary>A fresh copy of a part of a layout.</summary>
    public static Node? AddSubstanceItem(Node? parent, Node? template) => parent.Exists() && template.Exists() ? template.Copy(parent) : null;

    public static T? AddSubstanceItem<T>(Node? parent, Node? template) where T : class => AddSubstanceItem(parent, template)?.Get<T>();

    /// <summary>A new item cell.</summary>
    public static ItemCommon AddCommonItem(Node parent, float scale = 1) => AddCell<ItemCommon>(commonItemPath, parent, scale);

    /// <summary>A new hero card.</summary>
    public static HeroItem AddCommonHeroHeadItem(Node parent, float scale = 1) => AddCell<HeroItem>(heroHeadItemPath, parent, scale);

    static T AddCell<T>(string path, Node parent, float scale) where T : LayoutScript
    {
        var node = UIManager.Instance.Build(path, parent);
        node.Scale = new Vector3(scale);
        return node.Get<T>()!;
    }

    /// <summary>Keeps a value on a node, for scripts.</summary>
    public static void SetParameterData(Node? node, int id, object? value)
    {
        if (node.Exists())
            node.GetOrAdd<ParameterData>().SetParament(id, value);
    }

    public static object? GetParameterData(Node? node, int id) => node?.Get<ParameterData>()?.GetParament(id);

    /// <summary>Greys a picture.</summary>
    /// <param name="off">It also lets clicks through.</param>
    public static void SetImageGray(Image? image, bool off) => SetLook(image, Look.Grey, off ? false : null);
    public static void SetImageGray(Node? node, bool off) => SetImageGray(node?.Get<Image>(), off);
    public static void SetImageGrayChild(Node? node, bool off) => Each<Image>(node, image => SetImageGray(image, off));

    /// <param name="on">It also takes clicks again.</param>
    public static void SetImageNormal(Image? image, bool on) => SetLook(image, Look.Normal, on ? true : null);
    public static void SetImageNormal(Node? node, bool on) => SetImageNormal(node?.Get<Image>(), on);
    public static void SetImageNormalChild(Node? node, bool on) => Each<Image>(node, image => SetImageNormal(image, on));

    public static void SetTextGray(Label? text) => SetLook(text, Look.Grey, null);
    public static void SetTextGrayChild(Node? node) => Each<Label>(node, SetTextGray);
    public static void SetTextNormal(Label? text) => SetLook(text, Look.Normal, null);
    public static void SetTextNormalChild(Node? node) => Each<Label>(node, SetTextNormal);

    /// <summary>Lets pictures and texts take clicks or pass them on.</summary>
    public static void SetGameChildActive(Node? node, bool on) => Each<Graphic>(node, graphic => graphic.TakesHits = on);

    static void SetLook(Graphic? graphic, Look look, bool? takesHits)
    {
        if (graphic is null)
            return;
        graphic.Look = look;
        graphic.TakesHits = takesHits ?? graphic.TakesHits;
    }

    static void Each<T>(Node? node, Action<T> action) where T : class
    {
        if (node.Exists())
            foreach (var part in node.AllBelow<T>())
                action(part);
    }

    /// <summary>Writes a text in one of the styles of the FontConfig table.</summary>
    public static void SetFontData(Label? text, int font)
    {
        if (text is null || GameTables.Current.FontConfig.GetElement(font) is not { } style)
            return;
        text.Size = style.FontSize;
        text.Color = TABLE.IsInvalid(style.FontColor) ? Color.White : ColorOf(style.FontColor);
        text.Edge = TABLE.IsInvalid(style.FontOutLineColor) ? null : ColorOf(style.FontOutLineColor);
        text.EdgeWidth = TABLE.IsInvalid(style.OutLineDepth) ? null : 2 * style.OutLineDepth.field1;
        // One colour alone colours all of the letter.
        text.Gradient = style.GradientColor is [var top, ..] ? (ColorOf(top), ColorOf(style.GradientColor[^1])) : null;
    }

    public static void SetObjectFontData(Node? node, int font) => SetFontData(node?.Get<Label>(), font);

    static Color ColorOf(Float4 channels) => new((int)channels.field1, (int)channels.field2, (int)channels.field3, (int)channels.field4);

    /// <summary>What the server has changed last of the player's values.</summary>
    public static IReadOnlyList<ParamUpdate> listParamUpdate { get; internal set; } = [];

    public static bool IsHaveHero(int hero) => DataManager.Instance.heroTeamData.havaHeroList.ContainsKey(hero);

    public static int GetItemNum(int item) => DataManager.Instance.bagData.GetItemCount(item);
    public static int GetItemNum(ResourceType type) => GetItemNum((int)type);

    /// <summary>The enhance level of so much experience; 0 below the first.</summary>
    public static int GetEquipEnhanceLevel(int experience, int quality) => GameTables.Current.EquipEnhance.GetElement(quality)?.LevelOf(experience) ?? 0;

    /// <summary>The six pieces of equipment that a class level asks for.</summary>
    public static List<int> GetHeroClassItems(int hero, int classLevel) =>
        GameTables.Current.HeroUpgrade.GetElement(hero * 100 + classLevel) is { Equip: var items } ? [.. Enumerable.Range(0, Int6.Length).Select(i => items[i])] : [];

    /// <summary>Where on the canvas a point of the scene is seen, from the canvas's middle. Battlefields have no camera of their own.</summary>
    public static Vector3 WorldToUICameraPositionBattle(Vector3 position)
    {
        if (UIManager.Instance.UIController?.Stage is not { } stage)
            return Vector3.Zero;
        var camera = stage.Root.GetBelow<Camera>(inactiveToo: false) ?? stage.Screen.Camera;
        return new(camera.WorldToScreen(position) - new Vector2(Screen.Width, Screen.Height) / 2, 0);
    }
}
