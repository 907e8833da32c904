/*
 * Builds the operator's console, whose commands act on the running game servers. Create registers
 * everything and returns; the caller then runs the console. Apart from help and "server", commands
 * go through the local Add, which posts the work to the chosen server, so that it takes its turn
 * there with the game's own work. Word, Number and Request check what was typed and throw a
 * FormatException, which Try turns into a line on the console. Most commands then change whoever
 * is online through ForPlayers.
 */
using System.Globalization;
using Server.Commands;
using Server.Net;
using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Server;

/// <summary>Commands for trying things out: what is typed happens to everybody who is online on the chosen server.</summary>
public static class ServerConsole
{
    public static AConsoleBase Create(IReadOnlyList<GameServer> servers, ADataTableManager tables, TextReader input, TextWriter output)
    {
        var console = new AConsoleBase(input, output);
        // Captured by the commands below and changed by "server". The list must hold at least one
        // server.
        var chosen = servers[0];
        console.RegistHelp();
        // Not registered through Add: the choice has to be made at once, so that the next line
        // typed already goes to the new server.
        console.RegistConsoleCmd("server", words => Try(() =>
        {
            // Typed numbers start at 1, so "server 2" takes index 1. For 0 the index is -1, which
            // gives null and so the message; the earlier choice then stays.
            chosen = servers.ElementAtOrDefault(Number(words, 1) - 1) ?? throw new FormatException($"There are {servers.Count} servers");
            console.log($"Server {words[1]} from now on");
        }), "N: chooses the server that the other commands are for, as players see them listed");
        Add("give", "ID COUNT: gives a resource, an item or a hero", (server, words) =>
        {
            // Words are read before ForPlayers, here and in the other commands, so a mistake is
            // told once and no player is changed halfway.
            var (id, count) = (Number(words, 1), Number(words, 2, least: 1));
            ForPlayers(server, (_, player) => player.Grant(id, count));
        });
        Add("pay", "PRODUCT: takes the money for a row of the Payment table as received, and hands over what was ordered", (server, words) =>
        {
            var product = server.World.Rules.Tables.Payment.GetElement(Number(words, 1)) ?? throw new FormatException($"There is no product {words[1]}");
            ForPlayers(server, (_, player) => Purchases.Paid(player, product));
        });
        Add("level", "N: sets the level", (server, words) =>
        {
            // The last row is no level of its own.
            var (rows, level) = (server.World.Rules.Tables.ExpData, Number(words, 1));
            // With rows 1 to 100, level 99 passes, while 100 is refused because row 101 is
            // missing.
            if (!rows.Contains(level) || !rows.Contains(level + 1))
                throw new FormatException($"There is no level {words[1]}");
            ForPlayers(server, (_, player) => player.SetLevel(level));
        });
        Add("train", "LEVEL CLASS STARS: brings all heroes there, with their gear and skills", (server, words) =>
        {
            var (level, quality, stars) = (Number(words, 1), Number(words, 2), Number(words, 3));
            ForPlayers(server, (_, player) =>
            {
                foreach (var hero in player.Heroes.Values)
                    player.Train(hero, level, quality, stars);
            });
        });
        Add("deed", "KIND COUNT: counts something as done, for tasks and chores", (server, words) =>
        {
            var (deed, count) = ((EDailyTaskType)Number(words, 1), Number(words, 2, least: 1));
            // The cast accepts any number, so it takes IsDefined to refuse those without a member.
            // Weekly has a member but is refused as well.
            if (!Enum.IsDefined(deed) || deed == EDailyTaskType.Weekly)
                throw new FormatException($"There is no deed {words[1]}");
            ForPlayers(server, (_, player) => player.Count(deed, count));
        });
        Add("push", "NAME VALUE: sets any value of the avatar by its name, such as Energy", (server, words) =>
        {
            var (name, value) = (Word(words, 1), Word(words, 2));

            // By the whole name: the short key of a wrong one may be that of another value.
            var known = new AAvatarCommon(server.World.Rules).mParamSet.Parameters.FirstOrDefault(known => known.m_name == name) ?? throw new FormatException($"No value is called {name}");
            // The value is handed on as text. It is parsed here only to refuse a wrong one, and
            // the result is dropped; other types than these two go through unchecked.
            if (known.m_type == EParamType.ParamType_Int)
                Number(words, 2);
            else if (known.m_type == EParamType.ParamType_Int64 && !long.TryParse(value, CultureInfo.InvariantCulture, out _))
                throw new FormatException("Word 3 has to be a number");
            ForPlayers(server, (_, player) => player.Avatar.SetParamValue(name, value, false));
        });
        Add("say", "TEXT: announces something", (server, words) =>
        {
            // Called only for its exception when there is no text. All words after the command are
            // joined again below.
            Word(words, 1);
            ForPlayers(server, (session, _) => session.Push(Announcement(string.Join(' ', words.Skip(1)))));
        });
        Add("clock", "HOURS: moves the time of all servers on", (server, words) =>
        {
            var rules = server.World.Rules;
            // The L makes this a long, so many hours cannot wrap around before the range check.
            // 600000 hours are 2160000000 seconds, more than an int holds, and are refused.
            // Negative hours move the time back, though not below 0.
            var time = rules.Now + Number(words, 1) * 3600L;
            if (time is < 0 or > int.MaxValue)
                throw new FormatException("The game's time does not go that far");
            rules.Clock.SetTime((int)time);
            console.log(string.Create(CultureInfo.InvariantCulture, $"{rules.Clock.Now:yyyy-MM-dd HH:mm}"));
        });
        Add("clr", "clears the screen", (_, _) => output.Write("\e[2J\e[H"));
        // A NetSession first sends what still waits and cuts its link 200 ms later, so links do
        // not vanish at once.
        Add("drop", "cuts all links", (server, _) => ForPlayers(server, (session, _) => session.Close()));
        // The delay is static and so holds for all servers, not just the chosen one. With 100,
        // answers wait 100 ms and news caused by others five times that, 500 ms.
        Add("lag", "MILLISECONDS: how long answers and pushes wait", (_, words) => NetSession.Delay = Number(words, 1, least: 0));
        Add("ipport", "where clients connect", (server, _) => console.log($"{server.World.Gateway.Address}:{server.World.Gateway.Port}"));
        // Request returns the name as the catalog spells it, so case does not matter when typing.
        // Without a third word the code is null, and the world's reply tells whether the command
        // fails from now on.
        Add("fail", "REQUEST [CODE]: answers a command such as CGSellItemRequest with a failure or that code; named again without a code, it works as before",
            (server, words) => console.log($"{Request(words)} {(server.World.Fail(Request(words), words.Length > 2 ? Number(words, 2) : null) ? "fails" : "works")}"));
        Add("reload", "TABLE: reads a table of the package again", (server, words) =>
        {
            // The items are built from the tables, so they have to be made anew after a successful
            // read, or they would keep the old rows. The clock is passed on, which keeps a time
            // moved by "clock".
            if (tables.OnReloadDataTable(Word(words, 1)))
                server.World.Rules.Items = new(tables.Tables, server.World.Rules.Clock);
        });
        // The flag is static and covers all servers, whereas that of "times" belongs to the chosen
        // server.
        Add("sizes", "shows the size of all that is sent, or no longer", (_, _) => console.log($"sizes {((CResponser.bShowPktSize = !CResponser.bShowPktSize) ? "on" : "off")}"));
        Add("times", "writes each minute how long each command took, or no longer", (server, _) => console.log($"times {((server.bPrintStatus = !server.bPrintStatus) ? "on" : "off")}"));
        Add("status", "players, and how long each command took", (server, _) => console.log($"{server.World.Online.Count()} players\n{server.Status}"));
        return console;

        void Add(string name, string description, Action<GameServer, string[]> run) => console.RegistConsoleCmd(name, words =>
        {
            // The next line may choose another server before this one has had its turn.
            var server = chosen;
            // Try sits inside the posted work, because the command runs later, when a catch around
            // Post would no longer see its exception.
            server.Post(() => Try(() => run(server, words)));
        }, description);

        // Only the two exceptions that stand for bad input become messages. Others pass through,
        // so that real faults are not taken for typing errors.
        void Try(Action run)
        {
            try
            {
                run();
            }
            catch (Exception error) when (error is FormatException or InvalidDataException)
            {
                console.log(error.Message);
            }
        }

        void ForPlayers(GameServer server, Action<Session, Player> change)
        {
            // A copy, since a change such as closing a session may alter who is online during the
            // loop. The number told is that of the sessions at the start.
            var sessions = server.World.Online.ToArray();
            foreach (var session in sessions)
                server.World.Change(session, player => change(session, player));
            console.log($"Done for {sessions.Length} players");
        }
    }

    /// <summary>
    /// Messages count the command itself as word 1, so index 1 is reported as word 2.
    /// </summary>
    static string Word(string[] words, int index) => words.ElementAtOrDefault(index) ?? throw new FormatException($"Word {index + 1} is missing");

    static string Request(string[] words) =>
        PacketCatalog.All.FirstOrDefault(packet => packet.Roles.HasFlag(PacketRoles.Request) && packet.Type.Name.Equals(Word(words, 1), StringComparison.OrdinalIgnoreCase))?.Type.Name
        ?? throw new FormatException($"No command is called {words[1]}");

    static MGMasterOperationInform Announcement(string text) => new() { eOpType = MGMasterOperationInform.EOpType.Announce, lArgs = ["", text] };

    /// <summary>
    /// Text, numbers beyond an int and those that TABLE.IsInvalid rejects all get the first
    /// message; only then is the lower limit checked. "give 5 0" thus answers that word 3 has to be
    /// 1 or more.
    /// </summary>
    static int Number(string[] words, int index, int least = int.MinValue) =>
        !int.TryParse(Word(words, index), NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) || TABLE.IsInvalid(number) ? throw new FormatException($"Word {index + 1} has to be a number")
        : number < least ? throw new FormatException(string.Create(CultureInfo.InvariantCulture, $"Word {index + 1} has to be {least} or more"))
        : number;
}
