using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using ESession = Shared.Net.Packets.RealtimeSessionInform.ESession;

namespace Server.Live;

/// <summary>
/// Two players, or one and a robot, who fight until one has lost two bouts. After each the loser may send other heroes. The
/// match knows neither network nor clock: its hall tells it that another tenth of a second has passed.
/// </summary>
/// <param name="tell">Takes what a side's client has to hear.</param>
/// <param name="end">Takes the side that has lost the match.</param>
public sealed class Match(GameTables tables, Duellist a, Duellist b, Random random, Action<Duellist, PacketBase> tell, Action<Match, Duellist> end)
{
    enum State { Arriving, Fighting, Choosing, Over }

    const int LostBouts = 2;

    const int StepsOfSecond = 10;
    const int LongestArrival = InitValueDefs.BattleStartMaxDelaySecond * StepsOfSecond, LongestChoice = InitValueDefs.WaitingMaxSecond * StepsOfSecond,
        RobotChoice = InitValueDefs.LoserIsAIWaitingSecond * StepsOfSecond;

    // Robots think longer in low brackets.
    static readonly int[] RobotPauses = [35, 28, 22, 16, 12];

    readonly List<Bout> bouts = [];
    State state;
    int waited;

    /// <summary>How long had been waited when the one who chooses lost the link.</summary>
    int leftAt;
    int pause;
    Duellist? givenUp;

    /// <summary>Nobody wins or loses a star.</summary>
    public bool IsFriendly { get; init; }

    public Duellist A => a;
    public Duellist B => b;
    public IReadOnlyList<Bout> Bouts => bouts;

    Bout Current => bouts[^1];
    int Ended => a.Lost + b.Lost;

    public Duellist? Find(string id) => a.Id == id ? a : b.Id == id ? b : null;

    public void Begin()
    {
        Both(side => new GCRealtimeInform { eType = CGRealTimeInviteRequest.EType.Accept, avatarInfo = Other(side).Info, avatarID = side.Id });
        StartBout();
    }

    /// <summary>A tenth of a second has passed.</summary>
    public void Advance()
    {
        waited++;
        switch (state)
        {
            case not State.Over when givenUp is not null:
                End(givenUp);
                break;
            case State.Arriving when waited >= LongestArrival || a.IsReady && b.IsReady:
                (state, waited) = (State.Fighting, 0);
                break;
            case State.Choosing when waited >= LongestChoice || (Loser(Current).IsRobot || Loser(Current).IsAbsent) && waited - leftAt >= RobotChoice:
                StartBout();
                break;
            case State.Fighting:
                Fight();
                break;
        }
    }

    public void Ready(string id) => Find(id)?.IsReady = true;

    /// <summary>Orders count for the sender's own side only.</summary>
    public void Order(string id, int character, int skill)
    {
        if (state == State.Fighting)
            Current.Order(SideOf(Find(id)!), character, (SKILL_TYPE)skill);
    }

    public void OrderTeam(string id, int skill)
    {
        if (state == State.Fighting)
            Current.OrderTeam(SideOf(Find(id)!), (SKILL_TYPE)skill);
    }

    /// <summary>Whether the player may send other heroes now.</summary>
    public bool IsChoosing(string id) => state == State.Choosing && Loser(Current).Id == id;

    public void Choose(string id, List<HeroInfo> heroes, int superSkill)
    {
        var side = Find(id)!;
        (side.Info.lHeroes, side.Info.superSkill) = (heroes, superSkill);
        tell(Other(side), new RealtimeOtherSetHeroInform { heroes = heroes });
        StartBout();
    }

    /// <summary>Gives the match up; it ends with its next step, when no command is under way. Of two who do, the first has lost.</summary>
    public void Surrender(string id) => givenUp ??= Find(id);

    public void Leave(string id)
    {
        if (Find(id) is not { } side)
            return;
        side.IsAbsent = true;
        if (IsChoosing(id))
            leftAt = waited;
        tell(Other(side), new GCRealtimeTargetOfflineInform { offline = true });
    }

    /// <summary>Tells a client that comes back where the match stands.</summary>
    public void Return(string id)
    {
        var side = Find(id)!;
        if (side.IsAbsent)
            tell(Other(side), new GCRealtimeTargetOfflineInform { offline = false });
        side.IsAbsent = false;
        tell(side, new GCRealtimeInform { eType = CGRealTimeInviteRequest.EType.Accept, avatarInfo = Other(side).Info, avatarID = id });
        tell(side, new GCRealtimeTargetOfflineInform { offline = Other(side).IsAbsent });
        tell(side, Session(ESession.Battle, Current.Start));
        tell(side, new RealtimeBattleInform { battleData = Current.Retell() });
        if (state == State.Choosing)
            tell(side, Session(ESession.Waiting));
    }

    void StartBout()
    {
        var request = new CGPVPBattleRequest
        {
            sceneID = InitValueDefs.RealtimeScene,
            timeLimit = BattleTables.Of(tables).Float(29),
            timeScale = Bout.Step,

            // Nobody chooses for a player, so neither side needs the advance that evens that out.
            mpA = (int)BattleTables.Of(tables).Float(8),
            mpB = (int)BattleTables.Of(tables).Float(8),
            avatarIDA = a.Id,
            avatarIDB = b.Id,
            levelA = a.Info.level,
            levelB = b.Info.level,
            teamAHeroList = a.Info.lHeroes,
            teamBHeroList = b.Info.lHeroes,
            superSkillA = a.Info.superSkill,
            superSkillB = b.Info.superSkill,
            superSkillALevel = 1,
            superSkillBLevel = 1,
        };
        bouts.Add(new(tables, request, random.NextInt64()));
        (state, waited) = (State.Arriving, 0);
        foreach (var side in new[] { a, b })
            side.IsReady = side.IsRobot;
        var session = Session(ESession.Battle, Current.Start);
        Both(_ => session);
    }

    void Fight()
    {
        if (--pause <= 0)
        {
            foreach (var side in new[] { a, b }.Where(side => side.IsRobot || side.IsAbsent))
                Current.OrderAny(SideOf(side), random);
            pause = random.Next(RobotPauses[Math.Clamp(a.Info.bracket, 0, RobotPauses.Length - 1)] * 2) + 1;
        }

        if (Current.Advance() is { } records)
        {
            var chunk = new RealtimeBattleInform { battleData = records };
            Both(_ => chunk);
            return;
        }

        var loser = Loser(Current);
        loser.Lost++;

        // Whoever is away when a bout ends has given up the match; if both are, the bout decides.
        if (new[] { loser, Other(loser) }.FirstOrDefault(static side => side.IsAbsent) is { } absent)
            End(absent);
        else if (loser.Lost >= LostBouts)
            End(loser);
        else
        {
            (state, waited, leftAt) = (State.Choosing, 0, 0);
            var session = Session(ESession.Waiting);
            Both(_ => session);
        }
    }

    void End(Duellist loser)
    {
        if (state == State.Over)
            return;
        state = State.Over;
        loser.Lost = Math.Max(loser.Lost, Other(loser).Lost + 1);
        end(this, loser);
    }

    /// <summary>The message that the match is over, for one side.</summary>
    public RealtimeSessionInform DescribeEnd(Duellist loser, Duellist side, List<ItemInfo> rewards, int bracket, int rank)
    {
        var session = Session(ESession.End);
        (session.avatarID, session.loserID, session.rewards, session.bracket, session.bracketRank) = (side.Id, loser.Id, rewards, bracket, rank);
        session.finalData = [.. bouts.Select(bout => bout.State)];
        session.targetOffline = side != loser && (loser == givenUp || loser.IsAbsent);
        return session;
    }

    RealtimeSessionInform Session(ESession kind, GCPVPBattleResult? battle = null) => new()
    {
        eSession = kind,
        battle = battle,
        loserID = kind == ESession.Waiting ? Loser(Current).Id : "",
        // Between two bouts one that is told again is still the last one.
        battleCount = kind == ESession.Battle ? bouts.Count - 1 : Ended,
        lBattleDatas = [.. new[] { a, b }.Select(side => new RealtimeBattleData { avatarID = side.Id, loseCount = side.Lost })],
    };

    // Of two who are equal to the last, the one who has waited longer has lost.
    Duellist Loser(Bout bout) => bout.Winner == BATTLE_SIDE.A ? b : a;

    public Duellist Other(Duellist side) => side == a ? b : a;

    BATTLE_SIDE SideOf(Duellist side) => side == a ? BATTLE_SIDE.A : BATTLE_SIDE.B;

    void Both(Func<Duellist, PacketBase> packet)
    {
        foreach (var side in new[] { a, b })
            tell(side, packet(side));
    }
}
