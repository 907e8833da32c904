using Shared.Util;

namespace Server.DataAccess;

/// <summary>Something that data requests work with one at a time, such as a database connection.</summary>
public abstract class CDataHandlerBase
{
    /// <summary>False when it cannot be used.</summary>
    public abstract bool InitHandler(string sInitString, string dbName);
}

/// <summary>What a data request carries to name whoever issued it.</summary>
public abstract class CTagBase;

/// <summary>Work on data. It runs on a worker with a handler lent to it; <see cref="Finished"/> comes on the server's own turn.</summary>
public abstract class CDataRequest
{
    public CDataHandlerBase? DataHandler { get; internal set; }

    public CTagBase? Tag { get; set; }

    public abstract bool Execute();

    public virtual void Finished() { }
}

/// <summary>Tells its end to whoever asked.</summary>
public abstract class CDataRequestTpl<TRequestType>(Action<TRequestType>? m_fncCallback) : CDataRequest where TRequestType : CDataRequestTpl<TRequestType>
{
    public override void Finished() => m_fncCallback?.Invoke((TRequestType)this);
}

/// <summary>Lends its handlers to the requests that are being worked on.</summary>
public sealed class CDataAccessTpl<T>(AOutput log) where T : CDataHandlerBase, new()
{
    readonly Queue<T> m_vAvailableDataHandlers = new();

    public bool InitializeHandlers(int iCount, string sInitString, string sDBName)
    {
        log.log($" db-name:{sDBName}");
        for (var i = 0; i < iCount; i++)
            if (new T() is var handler && handler.InitHandler(sInitString, sDBName))
                RestoreDataHandler(handler);
        lock (m_vAvailableDataHandlers)
            return m_vAvailableDataHandlers.Count > 0;
    }

    public CLongRunningTask Create(CDataRequest pRequest) => new CDataAccessTask(this, pRequest);

    /// <summary>
    /// Takes a handler for direct use and waits until there is one. Not for the server's own turn, in which the lent ones come back.
    /// </summary>
    public T GetActiveDataHandler()
    {
        lock (m_vAvailableDataHandlers)
        {
            T? handler;
            while (!m_vAvailableDataHandlers.TryDequeue(out handler))
                Monitor.Wait(m_vAvailableDataHandlers);
            return handler;
        }
    }

    public void RestoreDataHandler(T handler)
    {
        lock (m_vAvailableDataHandlers)
        {
            m_vAvailableDataHandlers.Enqueue(handler);
            Monitor.Pulse(m_vAvailableDataHandlers);
        }
    }

    sealed class CDataAccessTask(CDataAccessTpl<T> access, CDataRequest request) : CLongRunningTask
    {
        public override ETaskExecResult Execute()
        {
            lock (access.m_vAvailableDataHandlers)
            {
                if (!access.m_vAvailableDataHandlers.TryDequeue(out var handler))
                    return ETaskExecResult.eTaskExecResult_Pedding;
                request.DataHandler = handler;
            }

            return request.Execute() ? ETaskExecResult.eTaskExecResult_Ok : ETaskExecResult.eTaskExecResult_Failed;
        }

        public override void Finished()
        {
            if (request.DataHandler is T handler)
                access.RestoreDataHandler(handler);
            request.Finished();
        }
    }
}
