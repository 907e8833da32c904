namespace Engine.Ui.Layouts;

/// <summary>The named elements of one script while its layout is being built.</summary>
public sealed class LayoutNames(LayoutElement script)
{
    readonly Dictionary<string, List<object>> found = [];

    internal void Add(string name, object element)
    {
        if (!found.TryGetValue(name, out var list))
            found.Add(name, list = []);
        list.Add(element);
    }

    public T One<T>(string name) where T : class => Maybe<T>(name) ?? throw script.Error($"{script["class"]} needs an element named {name}");

    public T? Maybe<T>(string name) where T : class => found.TryGetValue(name, out var list) ? As<T>(name, list[0]) : null;

    public T[] All<T>(string name) where T : class => found.TryGetValue(name, out var list) ? [.. list.Select(e => As<T>(name, e))] : [];

    public Template<T> Template<T>(string name) where T : class => new(One<TemplateSource>(name));

    T As<T>(string name, object element) where T : class =>
        element as T ?? throw script.Error($"{name} is a {element.GetType().Name}, but {script["class"]} was built for a {typeof(T).Name}");
}
