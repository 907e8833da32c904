namespace Client.App.Developer;

/// <summary>Answers whoever tries out a way to call the game from outside.</summary>
public class RemoteObject
{
    public string Execute(string name)
    {
        Console.WriteLine(name);
        return $"Hello,{name}";
    }
}
