using Server.Net;
using Shared.Util;

namespace Server.DataAccess;

public enum ETaskExecResult { eTaskExecResult_Ok, eTaskExecResult_Failed, eTaskExecResult_Pedding }

/// <summary>Work that may take long. It runs on a worker; its end is told on the server's own turn.</summary>
public abstract class CLongRunningTask
{
    /// <summary>Pending puts it back at the end of the queue.</summary>
    public abstract ETaskExecResult Execute();

    public abstract void Finished();
}

/// <summary>Runs long tasks on a few threads and hands them back to the worker that handles requests.</summary>
public sealed class CLongRunningTaskMgr(AOutput log) : ITickableSystem
{
    readonly Queue<CLongRunningTask?> m_vTasks = new();
    readonly Lock m_FinishedLockObj = new();
    readonly List<Thread> m_vThreads = [];
    List<CLongRunningTask> m_vFinishedTasks = [];

    public int WaitingCount
    {
        get
        {
            lock (m_vTasks)
                return m_vTasks.Count;
        }
    }

    public void Initialize(int uiNumWorkers)
    {
        Shutdown();
        for (var i = 0; i < uiNumWorkers; i++)
        {
            var thread = new Thread(WorkThreadProc) { IsBackground = true, Name = $"Server work {i}" };
            m_vThreads.Add(thread);
            thread.Start();
        }
    }

    public void AddTask(CLongRunningTask pTask) => Enqueue(pTask);

    public void Tick(double fDeltaSec)
    {
        List<CLongRunningTask> finished;
        lock (m_FinishedLockObj)
        {
            if (m_vFinishedTasks.Count == 0)
                return;
            (finished, m_vFinishedTasks) = (m_vFinishedTasks, []);
        }

        foreach (var task in finished)
        {
            try
            {
                task.Finished();
            }
            catch (Exception error)
            {
                log.log($"{task.GetType().Name}: {error}", ELogLevel.Error);
            }
        }
    }

    /// <summary>Lets the workers finish what waits, ends them and tells the last results.</summary>
    public void Shutdown()
    {
        foreach (var _ in m_vThreads)
            Enqueue(null);
        foreach (var thread in m_vThreads)
            thread.Join();

        // Behind the signs to end lies what was pending, such as requests whose handler others keep until they are told their end.
        List<CLongRunningTask> pending = [];
        if (m_vThreads.Count > 0)
            lock (m_vTasks)
            {
                pending.AddRange(m_vTasks.OfType<CLongRunningTask>());
                m_vTasks.Clear();
            }

        m_vThreads.Clear();
        Tick(0);
        foreach (var task in pending)
        {
            if (Execute(task) == ETaskExecResult.eTaskExecResult_Pedding)
                Enqueue(task);
            else
                m_vFinishedTasks.Add(task);
            Tick(0);
        }
    }

    void Enqueue(CLongRunningTask? task)
    {
        lock (m_vTasks)
        {
            m_vTasks.Enqueue(task);
            Monitor.Pulse(m_vTasks);
        }
    }

    void WorkThreadProc()
    {
        while (true)
        {
            CLongRunningTask? task;
            lock (m_vTasks)
            {
                while (!m_vTasks.TryDequeue(out task))
                    Monitor.Wait(m_vTasks);
            }

            // The sign to end.
            if (task is null)
                return;
            if (Execute(task) == ETaskExecResult.eTaskExecResult_Pedding)
            {
                Thread.Sleep(1);
                Enqueue(task);
                continue;
            }

            lock (m_FinishedLockObj)
                m_vFinishedTasks.Add(task);
        }
    }

    ETaskExecResult Execute(CLongRunningTask task)
    {
        try
        {
            return task.Execute();
        }
        catch (Exception error)
        {
            log.log($"{task.GetType().Name}: {error}", ELogLevel.Error);
            return ETaskExecResult.eTaskExecResult_Failed;
        }
    }
}
