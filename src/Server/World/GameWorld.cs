using System.Security.Cryptography;
using System.Text;
using Server.Commands;
using Server.Live;
using Server.Storage;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Util;

namespace Server.World;

/// <summary>
/// Everything that answers clients, without any network: requests go in, answers and pushes come out of the session.
/// One thread at a time.
/// </summary>
public sealed class GameWorld
{
    // So many players who are not in the game stay in memory. Lists and ranks ask for the same ones again and again.
    const int MostOffline = 500;

    readonly CommandTable commands = new();
    readonly Dictionary<string, int?> failing = new(StringComparer.OrdinalIgnoreCase);
    readonly HashSet<string> told = [];
    readonly Dictionary<string, Player> players = [];
    readonly Dictionary<string, Session> online = [];
    readonly HashSet<string> others = [];

    // Their answers may tell of what has not reached the disk yet.
    readonly HashSet<Session> asking = [];

    readonly ReplayQueue replays;
    Ladder? ladder;
    Guilds? guilds;
    Seasons? seasons;

    public GameWorld(GameRules rules, Store store, AOutput log, Random? random = null)
    {
        (Rules, Store, Log, Random) = (rules, store, log, random ?? new Random());
        replays = new(this);
        Newcomers = new(rules);
        Guards = new(this);
        Hall = new(this);
        SessionCommands.Register(commands, this);
        AvatarCommands.Register(commands, this);
        HeroCommands.Register(commands, this);
        TrainingCommands.Register(commands, this);
        EquipmentCommands.Register(commands);
        BagCommands.Register(commands, this);
        StageCommands.Register(commands, this);
        FarmCommands.Register(commands);
        TowerCommands.Register(commands, this);
        DungeonCommands.Register(commands);
        SoulMineCommands.Register(commands, this);
        ChatCommands.Register(commands, this);
        FriendCommands.Register(commands, this);
        MailCommands.Register(commands, this);
        RankCommands.Register(commands, this);
        ExchangeCommands.Register(commands);
        ShopCommands.Register(commands, this);
        PurchaseCommands.Register(commands);
        SignInCommands.Register(commands, this);
        TaskCommands.Register(commands);
        PresentCommands.Register(commands, this);
        ArenaCommands.Register(commands, this);
        DrawCommands.Register(commands, this);
        GiftCodeCommands.Register(commands, this);
        DuelCommands.Register(commands, this);
        TrioCommands.Register(commands, this);
        ExpeditionCommands.Register(commands, this);
        ExploreCommands.Register(commands, this);
        GuildCommands.Register(commands, this);
        GuildOffice.Register(commands, this);
        GuildDuels.Register(commands, this);
        GuildVoyage.Register(commands, this);
    }

    public GameRules Rules { get; }
    public Store Store { get; }
    public AOutput Log { get; }
    public Random Random { get; }

    public Newcomers Newcomers { get; }

    /// <summary>Where clients are sent after the gate; the host sets it.</summary>
    public (string Address, int Port) Gateway { get; set; } = ("127.0.0.1", 0);

    /// <summary>Does work that takes long and then, between two requests, what it returns. A host may do the work beside the world.</summary>
    public Action<Func<Action>> Workers { get; set; } = static work => work()();

    /// <summary>The live matches; the host lets their time pass.</summary>
    public Hall Hall { get; }

    internal Ladder Ladder => ladder ??= new(this);
    internal Seasons Seasons => seasons ??= new(this);
    internal Guards Guards { get; }

    /// <summary>How many captains have each hero, and when they were counted.</summary>
    internal Dictionary<int, (long Time, double Share)> Shares { get; } = [];

    internal Guilds Guilds => guilds ??= new(this);

    public IEnumerable<Session> Online => online.Values;

    public Session? FindOnline(string id) => online.GetValueOrDefault(id);

    /// <summary>The name under which a session's captains are kept; null for whoever has not signed in.</summary>
    internal string? AccountOf(Session session) => session.Account is { } account && Store.Accepts(account) ? account.Name : null;

    /// <summary>Whoever asks beside the game has to know what its login was answered with.</summary>
    public bool IsSignedIn(string avatar, string token) =>
        FindOnline(avatar) is { Token: { } own } && CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(own), Encoding.UTF8.GetBytes(token));

    /// <summary>Reads what all players share, before any of them has to wait for it.</summary>
    public void Prepare()
    {
        _ = Ladder;
        Seasons.Turn();
        Store.Save(() =>
        {
            Guilds.FillPosts();
            Save(null);
        });
        Guilds.Describe(int.MaxValue, static (_, _) => true);

        // Captains of older worlds have no card yet.
        foreach (var crowd in Store.FindAvatarsWithout(Player.CardKind).Chunk(MostOffline))
        {
            Store.Save(() =>
            {
                foreach (var player in crowd.Select(Find))
                {
                    _ = player.Card;
                    player.Save(Store);
                }
            });
            ForgetOffline();
        }
    }

    /// <summary>Answers one request. What it changed is stored before anybody hears of it.</summary>
    public void Handle(Session session, PacketBase request)
    {
        if (players.Count > online.Count + MostOffline)
            ForgetOffline();
        Do(session, request, () =>
        {
            if (failing.TryGetValue(request.GetType().Name, out var code))
                Refuse(session, request, "is refused for now", code);
            else if (commands.TryGet(request.packetDefs, out var handler))
                handler(session, request);
            else
                Refuse(session, request, "is not served yet");
        });
        if (session.Work is { } work)
            WorkOut(session, request, work);
    }

    void WorkOut(Session session, PacketBase request, Func<Action> work)
    {
        var (player, isReplay) = (session.Player!.Id, commands.Replays.Contains(request.packetDefs));
        session.Work = null;
        commands.Waiting.Add((player, isReplay));
        if (isReplay)
            replays.Add(WorkAndTell);
        else
            Workers(WorkAndTell);

        Action WorkAndTell()
        {
            Action? finish = null;
            try
            {
                // Nobody waits for what was ordered over a link that has gone.
                if (session.Player?.Id == player)
                    finish = work();
            }
            catch (Exception error)
            {
                finish = () => throw new InvalidOperationException("The work failed", error);
            }

            return () =>
            {
                commands.Waiting.Remove((player, isReplay));
                if (finish is not null && session.Player?.Id == player)
                    Do(session, request, finish);
            };
        }
    }

    void Do(Session session, PacketBase request, Action command)
    {
        session.Hold();
        asking.Add(session);
        others.Clear();
        try
        {
            Seasons.Turn();
            Store.Save(() =>
            {
                if (session.Player is { } player)
                    CatchUp(player);
                command();
                Save(session.Player);
            });
        }
        catch (GroupLostException error)
        {
            StartOver(error);
            return;
        }
        catch (Exception error)
        {
            // Nothing half done is stored or told: the player is read anew.
            session.Work = null;
            session.Drop();
            Refuse(session, request, error.ToString(), where: error.StackTrace);
            Reload(session);
            return;
        }

        session.Release();
        TellOthers(session);
    }

    /// <summary>Stores a player together with everybody whom the same command has changed.</summary>
    void Save(Player? player)
    {
        if (player?.TakeDeeds() is { Count: > 0 } deeds)
            Guilds.Count(player, deeds);
        foreach (var changed in others.Select(Find).Append(player).OfType<Player>())
            if (changed.Save(Store))
                guilds?.Refresh(changed.Avatar.CurGuildID);
        guilds?.Save();
    }

    void TellOthers(Session? teller)
    {
        foreach (var other in others.Select(FindOnline).OfType<Session>().Where(other => other != teller))
            other.Player!.TakeUpdates().ForEach(other.Push);
    }

    /// <summary>Somebody whom a command changes beside the one who asked. It is stored with the command, and told at once if they are here.</summary>
    internal Player Touch(string id)
    {
        others.Add(id);
        return Find(id);
    }

    /// <summary>Brings to the disk what all commands since the last call have changed. Only then may their answers leave.</summary>
    public void Sync()
    {
        try
        {
            Store.Sync();
            asking.Clear();
        }
        catch (GroupLostException error)
        {
            StartOver(error);
        }
    }

    /// <summary>Stores at once what belongs to no player in the game.</summary>
    internal void Keep(Action changes)
    {
        try
        {
            Store.Save(changes);
            Store.Sync();
        }
        catch (GroupLostException error)
        {
            StartOver(error);
            throw;
        }
    }

    /// <summary>
    /// What was done last is undone, and answers that tell of it are waiting to leave, also to those who are not in the game
    /// yet. Everybody goes, and finds the world as it was stored when coming back.
    /// </summary>
    void StartOver(GroupLostException error)
    {
        Log.log($"The world goes back to what is stored: {error}", ELogLevel.Error);
        var reason = error.IsDiskFull ? new GCServerPushedInform { serverMessage = "Server_DiskFull" } : null;
        var gone = online.Values.Union(asking).ToList();
        online.Clear();
        asking.Clear();
        players.Clear();
        (ladder, seasons, guilds) = (null, null, null);
        foreach (var session in gone)
        {
            var player = session.Player;
            session.Drop();
            session.Abort(reason);
            session.Player = null;
            if (player is not null)
                Hall.Disconnected(player.Id);
        }
    }

    /// <summary>Changes a player who may be away.</summary>
    public void Change(string id, Action<Player> change)
    {
        if (FindOnline(id) is { } session)
        {
            Change(session, change);
            return;
        }

        Seasons.Turn();
        SaveOrForget(null, () =>
        {
            var player = Find(id);
            CatchUp(player);
            change(player);
            Save(player);
        });
        TellOthers(null);
    }

    /// <summary>What has come with time since the player's last command.</summary>
    void CatchUp(Player player)
    {
        var last = player.Avatar.ZeroRefreshTime;
        Renewal.CatchUp(player);

        // Whoever plays on past midnight was last seen on the new day.
        if (player.Avatar.ZeroRefreshTime != last && FindOnline(player.Id) is not null)
            player.Avatar.LastLoginTime = Rules.Now;
        if (player.Avatar.ZeroRefreshTime != last && !Rules.Clock.IsSameWeek(last))
        {
            Seasons.Pay(player);

            // That of the guild is over, too, and pays whoever has helped.
            Guilds.Of(player);
        }

        // Somebody above may have left the bracket.
        ladder?.Place(player);
    }

    /// <summary>Changes a player from outside a command; the client and the store learn of it.</summary>
    public void Change(Session session, Action<Player> change)
    {
        if (session.Player is not { } player)
            return;
        session.Hold();
        SaveOrForget(session, () =>
        {
            change(player);
            Save(player);
        });
        session.Release();
        TellOthers(session);
    }

    /// <summary>What cannot be stored is forgotten as well: whoever it changed is read anew.</summary>
    void SaveOrForget(Session? session, Action changes)
    {
        others.Clear();
        try
        {
            Store.Save(changes);
        }
        catch (GroupLostException error)
        {
            StartOver(error);
            throw;
        }
        catch
        {
            session?.Drop();
            Reload(session);
            throw;
        }
    }

    /// <summary>Lets a command fail, with a code of its own if need be, to see what clients make of it; asked again without one, it works as before.</summary>
    /// <returns>Whether it fails from now on.</returns>
    public bool Fail(string command, int? code = null)
    {
        if (code is null && failing.Remove(command))
            return false;
        failing[command] = code;
        return true;
    }

    void Refuse(Session session, PacketBase request, string reason, int? code = null, string? where = null)
    {
        // Told once, however often somebody asks, and whatever they put into the request.
        if (told.Add($"{request.GetType().Name} {where ?? reason}"))
            Log.log($"{session.Name}: {request.GetType().Name} {reason}", ELogLevel.Warning);
        if (PacketCatalog.Find(request.packetDefs)?.Answer is { } answer)
            session.Answer(Refusals.Create(answer, code));
    }

    public void Disconnected(Session session)
    {
        if (session.Player is { } player && online.GetValueOrDefault(player.Id) == session)
        {
            online.Remove(player.Id);
            Hall.Disconnected(player.Id);
        }

        session.Player = null;
    }

    /// <summary>Brings an avatar into the game; a client that plays it already has to leave.</summary>
    public Player Enter(Session session, string id)
    {
        if (online.TryGetValue(id, out var other) && other != session)
        {
            other.Push(new GCServerPushedInform { eType = GCServerPushedInform.EType.BeKick, serverMessage = "Login_OtherDeviceLogined" });
            Disconnected(other);
            other.Close();
        }

        // Whoever changes to another avatar leaves the one from before.
        if (session.Player?.Id != id)
            Disconnected(session);

        // Before anything is made up for: a guild would look for another leader while its own is coming in.
        var player = Find(id);
        session.Player = player;
        online[id] = session;
        MailCommands.Keep(player);
        CatchUp(player);
        player.OpenTasks();
        player.Avatar.LastLoginTime = Rules.Now;
        if (player.Avatar.OnlineGiftStartTime == 0)
            player.Avatar.OnlineGiftStartTime = Rules.Now;
        return player;
    }

    public Player Find(string id)
    {
        if (!players.TryGetValue(id, out var player))
        {
            player = new(Rules, id);
            player.Load(Store);
            players.Add(id, player);

            // Others may have taken the place meanwhile.
            if (ladder is not null || player.Avatar.BracketRank > 0)
                Ladder.Place(player);
        }

        return player;
    }

    /// <summary>What others see of somebody.</summary>
    internal CaptainCard Look(string id) =>
        FindLoaded(id) is null && Store.FindRecord(id, Player.CardKind) is { } stored ? CaptainCard.Decode(stored) : Find(id).Card;

    internal IEnumerable<Player> Loaded => players.Values;

    /// <summary>A player who is in memory already.</summary>
    internal Player? FindLoaded(string id) => players.GetValueOrDefault(id);

    public void Add(Player player) => players.Add(player.Id, player);

    // Everything that is known of them is stored. Only between commands: during one, somebody may be about to change them.
    void ForgetOffline()
    {
        foreach (var id in players.Keys.Where(id => !online.ContainsKey(id)).ToList())
            players.Remove(id);
    }

    void Reload(Session? session)
    {
        // A command may have changed others as well, and not yet stored it.
        ForgetOffline();
        guilds?.Undo();
        if (Store.HasTouchedPlaces)
            ladder = null;
        var changed = online.Values.Where(other => other == session || Store.Touched.Contains(other.Player!.Id) || other.Player.HasUnsaved()).ToList();
        foreach (var other in changed)
        {
            players.Remove(other.Player!.Id);
            other.Player = Find(other.Player.Id);
            foreach (var packet in other.Player.DescribeAll())
                other.Push(packet);
        }
    }
}
