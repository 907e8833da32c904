using System.Collections.Concurrent;
using Shared.Util;

namespace Shared.Net;

public interface IProducerConsumerTask
{
    void DoWork();
}

/// <summary>Tasks served in order by threads of their own. Disposing it waits for the tasks queued so far.</summary>
public sealed class ProducerConsumerQueue : IDisposable
{
    readonly BlockingCollection<IProducerConsumerTask> m_queTask = [];
    readonly Thread[] m_vWorkerThreads;
    readonly AOutput _log;

    public ProducerConsumerQueue(string name, int iWorkerCount, ThreadPriority priority, AOutput log)
    {
        _log = log;
        m_vWorkerThreads = [.. Enumerable.Range(0, iWorkerCount).Select(_ => new Thread(Consume) { Name = name, IsBackground = true, Priority = priority })];
        foreach (var thread in m_vWorkerThreads)
            thread.Start();
    }

    /// <summary>Queues a task, or drops it once the queue is being disposed.</summary>
    public void EnqueueTask(IProducerConsumerTask task)
    {
        try
        {
            m_queTask.Add(task);
        }
        catch (InvalidOperationException)
        {
            // Sockets report their end while the engine stops; nobody is left to hear it.
        }
    }

    public void Dispose()
    {
        m_queTask.CompleteAdding();
        foreach (var thread in m_vWorkerThreads.Where(thread => thread != Thread.CurrentThread))
            thread.Join();
    }

    void Consume()
    {
        foreach (var task in m_queTask.GetConsumingEnumerable())
        {
            try
            {
                task.DoWork();
            }
            catch (Exception error)
            {
                _log.log($"{Thread.CurrentThread.Name} worker: {error}", ELogLevel.Error);
            }
        }
    }
}
