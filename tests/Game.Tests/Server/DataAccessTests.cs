/*
 * Runs more data requests than there are handlers, lets some of them throw, and checks that each
 * still reports its end and had its handler to itself. Handler measures the overlap, Request
 * passes it on, and the callback collects the numbers in finished.
 */
using Server.DataAccess;
using Shared.Util;
using Xunit;

namespace Game.Tests.Server;

public sealed class DataAccessTests
{
    [Fact]
    public void Requests_share_the_handlers_and_always_hear_of_their_end()
    {
        var log = new AOutput();
        log.RegistOutputDel((_, _) => { });
        var access = new CDataAccessTpl<Handler>(log);
        Assert.True(access.InitializeHandlers(2, "", "world"));
        var tasks = new CLongRunningTaskMgr(log);
        tasks.Initialize(3);

        // More requests than handlers, and one in three breaks: each handler has to come back all the same.
        var finished = new List<int>();
        // The callback reads request.Number, because the loop variable has moved on by the time it
        // runs. A shared handler is entered as -1, which breaks the comparison below.
        for (var number = 0; number < 9; number++)
            tasks.AddTask(access.Create(new Request(number, request => finished.Add(request.WasAlone ? request.Number : -1))));
        Assert.True(SpinWait.SpinUntil(() =>
        {
            tasks.Tick(0);
            return finished.Count == 9;
        }, TimeSpan.FromSeconds(30)));
        Assert.Equal(Enumerable.Range(0, 9), finished.Order());

        // Nor is any lost when the server ends.
        for (var number = 9; number < 18; number++)
            tasks.AddTask(access.Create(new Request(number, request => finished.Add(request.WasAlone ? request.Number : -1))));
        // No Tick follows, so Shutdown itself has to bring the remaining nine to their end.
        tasks.Shutdown();
        Assert.Equal(Enumerable.Range(0, 18), finished.Order());
    }

    sealed class Handler : CDataHandlerBase
    {
        int users;

        public override bool InitHandler(string sInitString, string dbName) => true;

        /// <summary>
        /// The sleep gives others time to come in, and the count is checked on entering and on
        /// leaving. The decrement stands first in the condition so that it runs in any case; behind
        /// isAlone it could be skipped and leave users too high.
        /// </summary>
        public bool Use()
        {
            var isAlone = Interlocked.Increment(ref users) == 1;
            Thread.Sleep(1);
            return Interlocked.Decrement(ref users) == 0 && isAlone;
        }
    }

    sealed class Request(int number, Action<Request> callback) : CDataRequestTpl<Request>(callback)
    {
        public int Number => number;
        public bool WasAlone { get; private set; }

        public override bool Execute()
        {
            // Noted before the throw, so that the broken requests 0, 3, 6 and so on report it too.
            WasAlone = ((Handler)DataHandler!).Use();
            return number % 3 == 0 ? throw new InvalidDataException() : true;
        }
    }
}
