using Engine.Scene;
using Shared.Util;

namespace Client.App;

/// <summary>Delayed calls. A component's own go through <see cref="Component.After"/> and end with it.</summary>
public static class Timers
{
    public enum TimerType
    {
        CallOne = 1,

        /// <summary>From its time on, every frame until it is removed.</summary>
        UpdateCall = 2,
    }

    sealed record Entry(Action Callback, TimerType State, double TimerEndTime, bool IsReal);

    public static class Timer
    {
        static readonly Lock gate = new();
        static readonly OrderedDictionary<int, Entry> timerDataList = [];
        static readonly List<(int Id, Entry Timer)> due = [];
        static int timerId;
        static double gameTime;

        /// <summary>Seconds of frames so far, whatever the game's time scale.</summary>
        internal static double RealTime { get; private set; }

        public static int Count
        {
            get
            {
                lock (gate)
                    return timerDataList.Count;
            }
        }

        /// <summary>Calls back once, in the first frame after the delay.</summary>
        /// <param name="isReal">Counts real time instead of the game's, which may run faster or slower.</param>
        /// <returns>The number to remove it by.</returns>
        public static int CallOne(Action callback, float delay, bool isReal = false, float timescale = 1) => Add(callback, delay, isReal, timescale, TimerType.CallOne);

        public static int CallUpdate(Action callback, float delay, bool isReal = false, float timescale = 1) => Add(callback, delay, isReal, timescale, TimerType.UpdateCall);

        public static void RemoveEvent(int id)
        {
            if (!Remove(id))
                AOutput.Log($"No timer {id} to remove");
        }

        public static void ClearAll()
        {
            lock (gate)
                timerDataList.Clear();
        }

        public static void Update(Time time)
        {
            due.Clear();
            lock (gate)
            {
                gameTime += time.Delta;
                RealTime += time.Unscaled;
                foreach (var (id, timer) in timerDataList)
                    if (Now(timer.IsReal) >= timer.TimerEndTime)
                        due.Add((id, timer));
            }

            foreach (var (id, timer) in due)
            {
                // Another one of this pass may have removed it. One that fires once is gone first, whatever its callback does.
                if (timer.State == TimerType.CallOne ? !Remove(id) : !Has(id))
                    continue;
                try
                {
                    timer.Callback();
                }
                catch (Exception error)
                {
                    AOutput.LogError($"Timer {id}: {error}");
                }
            }
        }

        static int Add(Action callback, float delay, bool isReal, float timescale, TimerType state)
        {
            lock (gate)
            {
                timerDataList.Add(++timerId, new(callback, state, Now(isReal) + delay / timescale, isReal));
                return timerId;
            }
        }

        static double Now(bool isReal) => isReal ? RealTime : gameTime;

        static bool Has(int id)
        {
            lock (gate)
                return timerDataList.ContainsKey(id);
        }

        static bool Remove(int id)
        {
            lock (gate)
                return timerDataList.Remove(id);
        }
    }
}
