using Xunit.Sdk;
using Xunit.v3;

// The client has one main thread and one of each manager, so its tests take turns.
[assembly: Parallelization(Mode = ParallelMode.None)]
