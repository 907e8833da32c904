using System.Globalization;
using Server.Commands;
using Server.Net;
using Server.World;
using Shared.Net.Packets;
using Shared.Util;

namespace Server;

/// <summary>Commands for trying things out: what is typed happens to everybody who is online.</summary>
public static class ServerConsole
{
    public static AConsoleBase Create(GameServer server, GameWorld world, TextReader input, TextWriter output)
    {
        var console = new AConsoleBase(input, output);
        console.RegistHelp();
        Add("give", "give ITEM COUNT", words => ForPlayers((_, player) => player.Grant(Number(words, 1), Number(words, 2))));
        Add("level", "level N", words => ForPlayers((_, player) => player.Avatar.Level = Number(words, 1)));
        Add("clock", "clock HOURS    moves the game's time on", words => world.Rules.Clock.SetTime((int)world.Rules.Now + Number(words, 1) * 3600));
        Add("say", "say TEXT       announces to everybody", words => ForPlayers((session, _) => session.Push(new GCAnnounceInform { announce = string.Join(' ', words.Skip(1)) })));
        Add("drop", "drop           cuts all links", _ => ForPlayers((session, _) => session.Close()));
        Add("lag", "lag MS         delays what is sent", words => NetSession.Delay = Number(words, 1));
        Add("fail", "fail PACKET    refuses a command until it is named again", words => world.ToggleRefused(words[1]));
        Add("status", "status         times of the commands", _ => console.log(server.Status));
        return console;

        void Add(string name, string description, Action<string[]> run) =>
            console.RegistConsoleCmd(name, words => server.Post(() => run(words)), description);

        void ForPlayers(Action<Session, Player> change)
        {
            foreach (var session in world.Online.ToArray())
                world.Change(session, player => change(session, player));
        }
    }

    static int Number(string[] words, int index) =>
        int.TryParse(words.ElementAtOrDefault(index), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : throw new FormatException($"Word {index + 1} has to be a number");
}
