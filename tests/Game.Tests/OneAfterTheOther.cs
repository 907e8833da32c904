using Xunit;

// The client has one main thread and one of each manager, so its tests take turns.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
