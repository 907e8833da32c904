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
    public static AConsoleBase Create(GameServer server, GameWorld world, ADataTableManager tables, TextReader input, TextWriter output)
    {
        var console = new AConsoleBase(input, output);
        console.RegistHelp();
        Add("give", "ID COUNT: gives a resource, an item or a hero", words => ForPlayers((_, player) => player.Grant(Number(words, 1), Number(words, 2))));
        Add("level", "N: sets the level", words =>
        {
            var level = world.Rules.Tables.ExpData.GetElement(Number(words, 1)) is not null ? Number(words, 1) : throw new FormatException($"There is no level {words[1]}");
            ForPlayers((_, player) => player.Avatar.Level = level);
        });
        Add("push", "NAME VALUE: sets any value of the avatar by its name, such as Energy", words => ForPlayers((_, player) =>
            player.Avatar.SetParamValue(player.Avatar.IsParamRegisterred(Word(words, 1)) ? words[1] : throw new FormatException($"No value is called {words[1]}"), Word(words, 2), false)));
        Add("say", "TEXT: announces something", words => ForPlayers((session, _) => session.Push(Announcement(string.Join(' ', words.Skip(1))))));
        Add("clock", "HOURS: moves the game's time on", words =>
        {
            world.Rules.Clock.SetTime((int)world.Rules.Now + Number(words, 1) * 3600);
            console.log(string.Create(CultureInfo.InvariantCulture, $"{world.Rules.Clock.Now:yyyy-MM-dd HH:mm}"));
        });
        Add("clr", "clears the screen", _ => output.Write("\e[2J\e[H"));
        Add("drop", "cuts all links", _ => ForPlayers((session, _) => session.Close()));
        Add("lag", "MILLISECONDS: how long answers and pushes wait", words => NetSession.Delay = Number(words, 1));
        Add("ipport", "where clients connect", _ => console.log($"{world.Gateway.Address}:{world.Gateway.Port}"));
        Add("fail", "REQUEST [CODE]: answers a command such as CGSellItemRequest with a failure or that code; named again without a code, it works as before",
            words => console.log($"{Request(words)} {(world.Fail(Request(words), words.Length > 2 ? Number(words, 2) : null) ? "fails" : "works")}"));
        Add("reload", "TABLE: reads a table of the package again", words =>
        {
            if (tables.OnReloadDataTable(Word(words, 1)))
                world.Rules.Items = new(tables.Tables, world.Rules.Clock);
        });
        Add("sizes", "shows the size of all that is sent, or no longer", _ => console.log($"sizes {((CResponser.bShowPktSize = !CResponser.bShowPktSize) ? "on" : "off")}"));
        Add("status", "players, and how long each command took", _ => console.log($"{world.Online.Count()} players\n{server.Status}"));
        return console;

        void Add(string name, string description, Action<string[]> run) =>
            console.RegistConsoleCmd(name, words => server.Post(() =>
            {
                try
                {
                    run(words);
                }
                catch (Exception error) when (error is FormatException or InvalidDataException)
                {
                    console.log(error.Message);
                }
            }), description);

        void ForPlayers(Action<Session, Player> change)
        {
            var sessions = world.Online.ToArray();
            foreach (var session in sessions)
                world.Change(session, player => change(session, player));
            console.log($"Done for {sessions.Length} players");
        }
    }

    static string Word(string[] words, int index) => words.ElementAtOrDefault(index) ?? throw new FormatException($"Word {index + 1} is missing");

    static string Request(string[] words) =>
        PacketCatalog.All.FirstOrDefault(packet => packet.Roles.HasFlag(PacketRoles.Request) && packet.Type.Name.Equals(Word(words, 1), StringComparison.OrdinalIgnoreCase))?.Type.Name
        ?? throw new FormatException($"No command is called {words[1]}");

    static MGMasterOperationInform Announcement(string text) => new() { eOpType = MGMasterOperationInform.EOpType.Announce, lArgs = ["", text] };

    static int Number(string[] words, int index) =>
        int.TryParse(Word(words, index), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : throw new FormatException($"Word {index + 1} has to be a number");
}
