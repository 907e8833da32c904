using Engine.Motion;
using Engine.Scene;

namespace Client.App;

/// <summary>Where routines run that outlive scenes and panels.</summary>
public static class CoroutineManagerMonoBehaviour
{
    static Stage? stage;

    internal static Stage Stage => stage ?? throw new InvalidOperationException("The game has not started");

    public static void Init(Stage host) => stage = host;

    /// <summary>Runs the first slice before it returns.</summary>
    public static Routine DoCoroutine(IEnumerator<Wait> routine) => Stage.Routines.Start(routine);

    public static void PauseCoroutine(Routine? routine) => routine?.Stop();

    /// <summary>Runs one step of many; an error is reported and costs only that step.</summary>
    internal static void Guard<T>(T subject, Action<T> step) where T : class
    {
        try
        {
            step(subject);
        }
        catch (Exception error)
        {
            Stage.Failed(error, subject.GetType().Name);
        }
    }

    /// <summary>Steps that nobody waits for further once one of them fails, and what happens then.</summary>
    internal static IEnumerator<Wait> Catch(IEnumerator<Wait> routine, Action<Exception> failed)
    {
        using (routine)
            while (true)
            {
                try
                {
                    if (!routine.MoveNext())
                        yield break;
                }
                catch (Exception error)
                {
                    failed(error);
                    yield break;
                }

                yield return routine.Current;
            }
    }

    internal static void Clear() => stage = null;
}
