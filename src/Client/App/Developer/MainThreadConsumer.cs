namespace Client.App.Developer;

/// <summary>Hands work from any thread to the main thread.</summary>
public static class MainThreadConsumer
{
    public static void PostToMainThread(Action a) => CoroutineManagerMonoBehaviour.Stage.Post(a);
}
