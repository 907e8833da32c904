/*
 * Builds its processors during construction but starts them only in RegisterProcessors, which
 * Frame calls once the module is in its map. The list fixes the order of start and update, while
 * the map tells which processors are active now.
 */
namespace Client.App.Features;

/// <summary>A feature of the game with the processors that carry it out.</summary>
public abstract class Module
{
    readonly Dictionary<Type, Processor> processorMap = [];
    readonly IReadOnlyList<Processor> originalProcessorList;

    protected Module()
    {
        // Both virtual calls run before the constructor body of a derived class, so overrides
        // can't rely on fields set there.
        originalProcessorList = ListProcessor();
        OnInit();
    }

    protected virtual void OnInit() { }

    /// <summary>One new processor of each class, made for this module. Runs while the module is constructed.</summary>
    protected virtual IReadOnlyList<Processor> ListProcessor() => [];

    protected internal virtual void OnUpdate()
    {
        // Walks the fixed list, so a processor may remove itself or another during the update; one
        // removed earlier in the frame is skipped.
        foreach (var processor in originalProcessorList)
            if (processorMap.ContainsValue(processor))
                CoroutineManagerMonoBehaviour.Guard(processor, static p => p.OnUpdate());
    }

    public void RegisterProcessor(Processor processor)
    {
        // The key is the exact runtime class, so looking up a base class finds nothing. The entry
        // exists before RegisterEvents, so OnInit can already find its own processor.
        if (!processorMap.TryAdd(processor.GetType(), processor))
            throw new InvalidOperationException("同一Module不能注册两个相同的Processor");
        processor.RegisterEvents();
    }

    public T? GetProcessor<T>() where T : Processor => GetProcessor(typeof(T)) as T;

    public Processor? GetProcessor(Type type) => processorMap.GetValueOrDefault(type);

    public bool HasProcessor<T>() where T : Processor => processorMap.ContainsKey(typeof(T));

    public Processor? RemoveProcessor(Type type)
    {
        if (processorMap.Remove(type, out var processor))
            processor.RemoveEvents();
        return processor;
    }

    public void RegisterProcessors()
    {
        foreach (var processor in originalProcessorList)
            RegisterProcessor(processor);
    }

    public void RemoveProcessors()
    {
        // The keys are copied because each removal changes the map.
        foreach (var type in processorMap.Keys.ToArray())
            RemoveProcessor(type);
    }
}
