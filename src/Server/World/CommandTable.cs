using Shared.Net.Packets;

namespace Server.World;

/// <summary>The commands that are served. An answer's class follows from its request; a handler only fills it.</summary>
public sealed class CommandTable
{
    readonly Dictionary<int, Action<Session, PacketBase>> handlers = [];

    /// <summary>The players for whom a fight or a replay is being worked out. They can order nothing else of the kind, over whatever link they come.</summary>
    public HashSet<(string Player, bool IsReplay)> Waiting { get; } = [];

    /// <summary>Commands that only show again how fights went.</summary>
    public HashSet<int> Replays { get; } = [];

    public bool TryGet(int id, out Action<Session, PacketBase> handler) => handlers.TryGetValue(id, out handler!);

    /// <summary>A command of a player who is in the game. The answer is sent with the changes that it caused.</summary>
    public void On<TRequest, TAnswer>(Action<Player, TRequest, TAnswer> fill)
        where TRequest : PacketBase, IRequest<TAnswer>, new() where TAnswer : PacketBase, new() =>
        Add<TRequest>((session, request) =>
        {
            if (session.Player is not { } player)
            {
                session.Answer(Refusals.Create(typeof(TAnswer)));
                return;
            }

            var answer = new TAnswer();
            fill(player, request, answer);
            session.Answer(answer);
        });

    /// <summary>
    /// A command that takes long to work out, such as a battle. That is done beside the world, which goes on meanwhile: what
    /// the first step saw may have changed when the result is there. Without any work the answer is sent at once.
    /// </summary>
    public void On<TRequest, TAnswer, TResult>(Func<Player, TRequest, TAnswer, Func<TResult>?> prepare, Action<Player, TRequest, TAnswer, TResult> fill, bool isReplay = false)
        where TRequest : PacketBase, IRequest<TAnswer>, new() where TAnswer : PacketBase, new()
    {
        if (isReplay)
            Replays.Add(new TRequest().packetDefs);
        Add<TRequest>((session, request) =>
        {
            var answer = new TAnswer();
            if (session.Player is not { } player || Waiting.Contains((player.Id, isReplay)))
                session.Answer(Refusals.Create(typeof(TAnswer)));
            else if (prepare(player, request, answer) is not { } work)
                session.Answer(answer);
            else
                session.Work = () =>
                {
                    var result = work();
                    return () =>
                    {
                        fill(session.Player!, request, answer, result);
                        session.Answer(answer);
                    };
                };
        });
    }

    /// <summary>A command that is never answered.</summary>
    public void On<TRequest>(Action<Player, TRequest> handle) where TRequest : PacketBase, new() =>
        Add<TRequest>((session, request) =>
        {
            if (session.Player is { } player)
                handle(player, request);
        });

    /// <summary>A command that needs no player yet, or that decides itself what is sent.</summary>
    public void Add<TRequest>(Action<Session, TRequest> handle) where TRequest : PacketBase, new() =>
        handlers.Add(new TRequest().packetDefs, (session, request) => handle(session, (TRequest)request));
}
