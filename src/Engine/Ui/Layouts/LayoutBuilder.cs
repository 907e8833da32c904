using System.Globalization;
using System.Reflection;
using Engine.Scene;

namespace Engine.Ui.Layouts;

/// <summary>Builds node trees from layout elements.</summary>
public sealed class LayoutBuilder(LayoutTypes types, Texts texts)
{
    /// <summary>Leaves out scripts and fills templates and texts with the samples that layouts carry, for pictures without a running game.</summary>
    public bool ShowsSamples { get; set; }

    /// <summary>Ties scripts to their layouts but lets none of them begin, and builds every template once: finds faults without a running game.</summary>
    public bool IsTrial { get; set; }

    /// <summary>Named values that attributes may use, such as colours.</summary>
    public Func<string, string?> Named { get; set; } = static _ => null;

    public Node Build(LayoutElement element, Node? parent) => Build(element, parent, null).Node;

    (Node Node, object Item) Build(LayoutElement element, Node? parent, Scope? outer)
    {
        var node = new Node(element["name"] ?? element.Type);
        var rect = node.AddRect();
        node.Blueprint = above => Build(element, above, outer?.Apart(element)).Node;

        Component? main = null;
        if (element.Type != nameof(Node))
        {
            if (types.Find(element.Type) is not { } type)
                throw element.Error($"there is no element <{element.Type}>");
            main = node.Add((Component)Activator.CreateInstance(type)!);
        }

        LayoutScript? script = null;
        var inner = outer;
        if (element["class"] is { } name && !ShowsSamples)
        {
            script = types.Find(name) is { } type && type.IsSubclassOf(typeof(LayoutScript))
                ? (LayoutScript)Activator.CreateInstance(type)!
                : throw element.Error($"there is no script class {name}");
            inner = new Scope(script, new LayoutNames(element));
        }

        var later = new List<Action>();
        SetValues(element, node, rect, main, script, outer, later);
        foreach (var child in element.Children)
            AddChild(child, node, inner, later);
        foreach (var step in later)
            step();

        if (script is not null)
        {
            script.Attach(node, inner!.Names);
            if (!IsTrial)
                node.Add(script);
        }

        object item = script ?? (object?)main ?? node;
        if (element["active"] == "false")
            node.Active = false;
        if (IsTrial && node.Get<Button>() is not null && !node.AllBelow<Graphic>().Any(static graphic => graphic.TakesHits))
            throw element.Error("Nothing of this button can be pressed");

        // Joining the tree comes last: everything below is complete when the first Activated runs.
        node.Parent = parent;
        return (node, item);
    }

    void AddChild(LayoutElement child, Node node, Scope? scope, List<Action> later)
    {
        // With something inside, a behaviour is an element of its own that acts on what it contains.
        if (child.Children.Count == 0 && types.Find(child.Type) is { } type && type.IsSubclassOf(typeof(Behaviour)))
        {
            var behaviour = (Behaviour)Activator.CreateInstance(type)!;
            SetValues(child, node, null, behaviour, null, scope, later);
            node.Add(behaviour);
            Name(child, behaviour, scope);
            return;
        }

        if (child["template"] == "true")
        {
            var source = new TemplateSource(node, parent => Build(child, parent, scope?.Apart(child)));
            Name(child, source, scope);
            // The sample of a text is what it says, that of anything else how many there are.
            if (ShowsSamples)
                for (var i = int.TryParse(child["sample"], CultureInfo.InvariantCulture, out var count) ? count : 3; i > 0; i--)
                    source.Build(node);
            else if (IsTrial)
                source.Build(node);
            return;
        }

        var (_, item) = Build(child, node, scope);
        Name(child, item, scope);
    }

    static void Name(LayoutElement element, object item, Scope? scope)
    {
        if (element["name"] is { } name)
            scope?.Names.Add(name, item);
    }

    void SetValues(LayoutElement element, Node node, Rect? rect, Component? main, LayoutScript? script, Scope? outer, List<Action> later)
    {
        var placement = default(Placement.Values);
        var native = false;
        foreach (var (name, written) in element.Attributes)
        {
            try
            {
                if (rect is not null && name == "size" && written == "native")
                {
                    native = true;
                    continue;
                }

                if (rect is not null && (Placement.TryRead(name, written, ref placement) || SetOnNode(name, written, node)))
                    continue;
                // Only elements are on or off; a behaviour may have a value of that name.
                if (name is "name" or "class" or "template" || name == "active" && rect is not null)
                    continue;
                if (name == "sample")
                {
                    if (ShowsSamples && main is not null && types.Property(main.GetType(), "text") is { } text)
                        text.SetValue(main, written.StartsWith('@') ? texts[written[1..]] : written);
                    continue;
                }

                if (ShowsSamples && element["class"] is { } left && types.Find(left) is { } skipped && types.Property(skipped, name) is not null)
                    continue;
                if (!(script is not null && TrySet(script, name, written, node, outer, Later)) && !(main is not null && TrySet(main, name, written, node, outer, Later)))
                    throw element.Error(name, $"<{element.Type}> has no \"{name}\"");
            }
            catch (Exception fault) when (IsWritten(fault))
            {
                throw Told(fault);
            }

            // A fault is told where it was written, also when it shows only then.
            void Later(Action step) => later.Add(() =>
            {
                try
                {
                    step();
                }
                catch (Exception fault) when (IsWritten(fault))
                {
                    throw Told(fault);
                }
            });

            LayoutException Told(Exception fault) => element.Error(name, $"{name}: {(fault.InnerException ?? fault).Message}");
        }

        if (native)
            (placement.Width, placement.Height) = main is Image { Sprite.Size: var size } ? (size.X, size.Y) : throw element.Error("only a picture has a native size");
        if (rect is not null)
            Placement.Apply(placement, rect);

        static bool IsWritten(Exception fault) => fault is FormatException or TargetInvocationException or ArgumentException;
    }

    static bool SetOnNode(string name, string value, Node node)
    {
        switch (name)
        {
            case "scale":
                node.Scale = LayoutTypes.Numbers(value) switch { [var all] => new(all), [var x, var y] => new(x, y, 1), _ => throw new FormatException($"\"{value}\" is not one or two numbers") };
                return true;
            case "turn":
                node.Rotation = new(0, 0, LayoutTypes.Number(value));
                return true;
            case "layer":
                node.Layer = (int)LayoutTypes.Number(value);
                return true;
            case "grow":
                node.AddRect().Grow = LayoutTypes.Number(value);
                return true;
            case "maxSize":
                node.AddRect().MaxSize = LayoutTypes.Numbers(value) is [var widest, var highest] ? new(widest, highest) : throw new FormatException($"\"{value}\" is not a pair of numbers");
                return true;
            case "minSize":
                node.AddRect().MinSize = LayoutTypes.Numbers(value) is [var width, var height] ? new(width, height) : throw new FormatException($"\"{value}\" is not a pair of numbers");
                return true;
            case "fit":
                var group = node.Get<LayoutGroup>() ?? node.Add<Fit>();
                (group.FitWidth, group.FitHeight) = value switch
                {
                    "width" => (true, false),
                    "height" => (false, true),
                    "both" => (true, true),
                    _ => throw new FormatException($"\"{value}\" is neither width, height nor both"),
                };
                return true;
            case "free":
                node.AddRect().Free = value == "true";
                return true;
            default: return false;
        }
    }

    bool TrySet(Component component, string name, string value, Node node, Scope? outer, Action<Action> later)
    {
        var type = component.GetType();
        if (types.Property(type, name) is { CanWrite: true } property)
        {
            if (types.CanConvert(property.PropertyType))
            {
                // A picture with words in it is named by the text of its key.
                if (value.StartsWith('@'))
                    later(() => node.Add(new TranslatedText(texts, value[1..], text => property.SetValue(component, types.Convert(property.PropertyType, text)))));
                else
                    property.SetValue(component, types.Convert(property.PropertyType, property.PropertyType == typeof(string) ? value : Named(value) ?? value));
                return true;
            }

            if (property.PropertyType == typeof(Node) || typeof(Component).IsAssignableFrom(property.PropertyType))
            {
                // Parts such as a slider's knob stand below and are built by then.
                later(() => property.SetValue(component, Part(node, value, property.PropertyType)));
                return true;
            }

            if (property.PropertyType == typeof(IReadOnlyList<Node>))
            {
                later(() => property.SetValue(component, value.Split(',').Select(part => (Node)Part(node, part, typeof(Node))).ToArray()));
                return true;
            }

            if (typeof(Delegate).IsAssignableFrom(property.PropertyType))
            {
                if (ShowsSamples)
                    return true;
                property.SetValue(component, Delegate.Combine((Delegate?)property.GetValue(component), Handler(property.PropertyType, value, outer)));
                return true;
            }
        }

        if (type.GetEvent(char.ToUpperInvariant(name[0]) + name[1..]) is { } happening)
        {
            happening.AddEventHandler(component, Handler(happening.EventHandlerType!, value, outer));
            return true;
        }

        return false;
    }

    static object Part(Node node, string name, Type type)
    {
        var part = node.Find(name) ?? Below(node, name) ?? throw new FormatException($"there is no element {name} below");
        return type == typeof(Node)
            ? part
            : part.Components.FirstOrDefault(type.IsInstanceOfType) ?? throw new FormatException($"{name} is no {type.Name}");
    }

    static Node? Below(Node node, string name)
    {
        foreach (var child in node.Children)
            if (child.Name == name || Below(child, name) is not null)
                return child.Name == name ? child : Below(child, name);
        return null;
    }

    /// <summary>"Method" or "Method(argument)" of the script that the element belongs to.</summary>
    static Delegate Handler(Type type, string value, Scope? scope)
    {
        if (scope is null)
            throw new FormatException($"no script above has a method {value}");
        var open = value.IndexOf('(');
        var name = open < 0 ? value : value[..open];
        var owner = scope.Script.GetType();
        var method = owner.GetMethod(name, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            ?? throw new FormatException($"{owner.Name} has no method {name}");
        if (open < 0)
            return Delegate.CreateDelegate(type, scope.Script, method);
        if (type != typeof(Action))
            throw new FormatException($"{name} can only take an argument where nothing else is handed over");
        var parameter = method.GetParameters() is [var single] ? single.ParameterType : throw new FormatException($"{name} does not take one argument");
        var text = value[(open + 1)..^1];
        var argument = parameter.IsEnum ? Enum.Parse(parameter, text, ignoreCase: true) : System.Convert.ChangeType(text, parameter, CultureInfo.InvariantCulture);
        return () => method.Invoke(scope.Script, [argument]);
    }

    sealed record Scope(LayoutScript Script, LayoutNames Names)
    {
        /// <summary>For copies made later: same handlers, but their names no longer reach the script.</summary>
        public Scope Apart(LayoutElement element) => this with { Names = new(element) };
    }
}
