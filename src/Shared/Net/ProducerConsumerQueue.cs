using Shared.Util;

namespace Shared.Net;

public interface IProducerConsumerTask
{
    void DoWork();
}

/// <summary>Tasks served in order by threads of their own. Disposing it waits for the tasks queued so far.</summary>
public sealed class ProducerConsumerQueue : IDisposable
{
    // Idle workers sleep at once. The framework's own queue has them spin first, which a busy machine pays for dearly.
    readonly Queue<IProducerConsumerTask> m_queTask = new();
    readonly Thread[] m_vWorkerThreads;
    readonly AOutput _log;
    bool _isEnding;

    public ProducerConsumerQueue(string name, int iWorkerCount, ThreadPriority priority, AOutput log)
    {
        _log = log;
        m_vWorkerThreads = [.. Enumerable.Range(0, iWorkerCount).Select(_ => new Thread(Consume) { Name = name, IsBackground = true, Priority = priority })];
        foreach (var thread in m_vWorkerThreads)
            thread.Start();
    }

    /// <summary>Queues a task, or drops it once the queue is being disposed: sockets report their end while the engine stops.</summary>
    public void EnqueueTask(IProducerConsumerTask task)
    {
        lock (m_queTask)
        {
            if (_isEnding)
                return;
            m_queTask.Enqueue(task);
            Monitor.Pulse(m_queTask);
        }
    }

    public void Dispose()
    {
        lock (m_queTask)
        {
            _isEnding = true;
            Monitor.PulseAll(m_queTask);
        }

        foreach (var thread in m_vWorkerThreads.Where(thread => thread != Thread.CurrentThread))
            thread.Join();
    }

    void Consume()
    {
        while (Take() is { } task)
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

    IProducerConsumerTask? Take()
    {
        lock (m_queTask)
        {
            IProducerConsumerTask? task;
            while (!m_queTask.TryDequeue(out task) && !_isEnding)
                Monitor.Wait(m_queTask);
            return task;
        }
    }
}
