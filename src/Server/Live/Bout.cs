using System.Text;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Live;

/// <summary>One fight of a live match. Request, seed and orders tell it again, so nothing else is stored.</summary>
public sealed class Bout
{
    /// <summary>Seconds between two steps.</summary>
    public const float Step = 0.1f;

    const int AnyCombo = -1;
    const int NumbersInOrder = 4;

    readonly BEX_ScriptMaker maker;
    readonly List<int> orders = [];
    readonly StringBuilder told = new("[");

    public Bout(GameTables tables, CGPVPBattleRequest request, long seed)
    {
        Log = new() { battleReq = request, seed = seed, orders = orders };
        maker = new(tables, seed);
        Start = maker.StartManualInit(request, BATTLE_TYPE.REALTIMEPVP);
    }

    /// <summary>Both teams as they enter.</summary>
    public GCPVPBattleResult Start { get; }

    /// <summary>What is needed to see the bout again.</summary>
    public LiveBout Log { get; }

    public BATTLE_SIDE Winner => maker.lastWinSide;

    /// <summary>How things stand.</summary>
    public GCPVPBattleResult State => maker.GetManualFinalData();

    /// <returns>What has happened in this step, or null after the last one.</returns>
    public string? Advance()
    {
        Log.steps++;
        if (maker.ManualDoNext(out _, out _, Step))
            return null;
        var records = maker.GetManualData();
        if (maker.currentList.Count > 0)
            told.Append(told.Length > 1 ? "," : "").Append(records.AsSpan(1..^1));
        return records;
    }

    /// <summary>Has a hero cast a skill, if it stands on that side and can.</summary>
    public bool Order(BATTLE_SIDE side, int character, SKILL_TYPE skill) => maker.GetCharacterData(character)?.rootOriginSide == side
        && IsNew((int)side, character, (int)skill) && maker.ActSkill(character, skill, AnyCombo) && Note((int)side, character, (int)skill);

    /// <summary>Has the captain cast his skill.</summary>
    public bool OrderTeam(BATTLE_SIDE side, SKILL_TYPE skill) => IsNew((int)side, -1, (int)skill) && maker.ActTeamSkill(side, skill, AnyCombo) && Note((int)side, -1, (int)skill);

    /// <summary>Orders what a player might: some hero who is able to, or else the captain.</summary>
    public void OrderAny(BATTLE_SIDE side, Random random)
    {
        var heroes = maker.mCharacterHeroList.Where(unit => unit.mData.rootOriginSide == side && !unit.IsDead).Select(unit => unit.mcharId).ToArray();
        random.Shuffle(heroes);
        if (!heroes.Any(hero => Order(side, hero, SKILL_TYPE.AWAKEN) || Order(side, hero, SKILL_TYPE.ACTIVE)))
            OrderTeam(side, SKILL_TYPE.ACTIVE);
    }

    /// <summary>Everything that was told so far, for a client that comes back.</summary>
    public string Retell() => $"{told}]";

    /// <summary>Fights a logged bout once more, for its whole script.</summary>
    public static GCPVPBattleResult Repeat(GameTables tables, LiveBout log)
    {
        var maker = new BEX_ScriptMaker(tables, log.seed) { KeepsScript = true };
        maker.StartManualInit(log.battleReq!, BATTLE_TYPE.REALTIMEPVP);
        var order = 0;
        for (var step = 0; step < log.steps; step++)
        {
            for (; order < log.orders.Count && log.orders[order] == step; order += NumbersInOrder)
            {
                var (side, character, skill) = ((BATTLE_SIDE)log.orders[order + 1], log.orders[order + 2], (SKILL_TYPE)log.orders[order + 3]);
                _ = character < 0 ? maker.ActTeamSkill(side, skill, AnyCombo) : maker.ActSkill(character, skill, AnyCombo);
            }

            if (maker.ManualDoNext(out _, out _, Step))
                break;
        }

        // Whoever has given up has lost, however it stood.
        var result = maker.GetManualFinalData();
        result.winSide = (int)(log.winner == result.avatarIDA ? BATTLE_SIDE.A : BATTLE_SIDE.B);
        return result;
    }

    /// <summary>Whether it was not ordered in this step yet. Both players keep the orders, so repeated ones must not fill them.</summary>
    bool IsNew(int side, int character, int skill)
    {
        for (var i = orders.Count - NumbersInOrder; i >= 0 && orders[i] == Log.steps; i -= NumbersInOrder)
            if ((orders[i + 1], orders[i + 2], orders[i + 3]) == (side, character, skill))
                return false;
        return true;
    }

    bool Note(int side, int character, int skill)
    {
        orders.AddRange([Log.steps, side, character, skill]);
        return true;
    }
}
