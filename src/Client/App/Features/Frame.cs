namespace Client.App.Features;

/// <summary>Holds the features of the running game, one of each class.</summary>
public class Frame
{
    readonly OrderedDictionary<Type, Module> moduleMap = [];

    public Frame()
    {
        try
        {
            foreach (var module in ListModules())
                RegisterModule(module);
        }
        catch
        {
            // Nobody will hold this frame, so nobody could remove what already listens.
            RemoveAll();
            throw;
        }
    }

    public UIManager? uiManager { get; protected init; }

    /// <summary>The features to start with. Runs while the frame is constructed.</summary>
    protected virtual IReadOnlyList<Module> ListModules() => [];

    public void RegisterModule(Module module)
    {
        if (!moduleMap.TryAdd(module.GetType(), module))
            throw new InvalidOperationException($"不能注册两个相同的Module{module}");
        module.RegisterProcessors();
    }

    public T? GetModule<T>() where T : Module => GetModule(typeof(T)) as T;

    public Module? GetModule(Type type) => moduleMap.GetValueOrDefault(type);

    public bool HasModule<T>() where T : Module => moduleMap.ContainsKey(typeof(T));

    public T? RemoveModule<T>() where T : Module => RemoveModule(typeof(T)) as T;

    public Module? RemoveModule(Type type)
    {
        if (moduleMap.Remove(type, out var module))
            module.RemoveProcessors();
        return module;
    }

    public void RemoveAll()
    {
        foreach (var type in moduleMap.Keys.ToArray())
            RemoveModule(type);
    }

    public void OnUpdate()
    {
        for (var i = 0; i < moduleMap.Count; i++)
            moduleMap.GetAt(i).Value.OnUpdate();
    }
}
