using Client.Modules;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>Tells the team panel what it is opened for. What a stage, farm or mine says about its fights is known from its row.</summary>
/// <param name="Stage">Stage, event, farm, cell or mine, by the mode; for the tower what the captain has chosen to weaken, for a voyage the leg, for the arena the opponent's bracket.</param>
public sealed record FormationRequest(ForMationType Mode, int Stage = -1)
{
    /// <summary>Two teams of the player's against each other, everybody a master. Every hero who has not joined yet lends a hand.</summary>
    public static FormationRequest Training() => new(ForMationType.PveTrain)
    {
        TryOut = [.. GameTables.Current.HeroBase.Where(static hero => hero.Enable == 1 && !GameCommon.IsHaveHero(hero.Id)).Select(static hero => hero.Id)],
        LeastLevel = 65, LeastClassLevel = 8, LeastStar = 8,
    };

    /// <summary>A team for live matches, in which everybody is a master and some heroes are on loan.</summary>
    public static FormationRequest Duel(ForMationType mode) => new(mode)
    {
        TryOut = [.. Pvp.HeroLoan.OfNow().Select(static loan => loan.Hero)],
        AreMasters = true,
    };

    /// <summary>Into a hero's memory only those may go who were there.</summary>
    public static FormationRequest Memory(ZOR_Data_SoulMine memory) => new(ForMationType.SoulMine, memory.ID)
    {
        Excluded = memory.AllowedHeroes.Length == 0 ? [] : [.. DataManager.Instance.heroTeamData.havaHeroList.Keys.Where(hero => !memory.AllowedHeroes.Contains(hero))],
    };

    /// <summary>Floor of the tower, or the voyage that a leg belongs to.</summary>
    public int Entry { get; init; } = -1;

    /// <summary>Heroes who are needed elsewhere.</summary>
    public IReadOnlyList<int> Excluded { get; init; } = [];

    /// <summary>Heroes who may be tried without being owned.</summary>
    public IReadOnlyList<int> TryOut { get; init; } = [];

    /// <summary>Nobody is weaker than this; 0 leaves all heroes as they are.</summary>
    public int LeastLevel { get; init; }
    public int LeastClassLevel { get; init; }
    public int LeastStar { get; init; }

    /// <summary>Everybody comes as the server lets them into live matches.</summary>
    public bool AreMasters { get; init; }

    /// <summary>Whom an arena fight is meant for.</summary>
    public string Opponent { get; init; } = "";

    /// <summary>Who waits on the other side, where no table says so: other players' heroes, or monsters of the tower in their order.</summary>
    public IReadOnlyList<HeroInfo> Opponents { get; init; } = [];
    public IReadOnlyList<int> Monsters { get; init; } = [];

    /// <summary>When the choice has to be made, by the server's clock.</summary>
    public DateTime? Until { get; init; }

    /// <summary>Health of heroes who have fought before, by hero. The others have all of theirs.</summary>
    public IReadOnlyDictionary<int, long> Health { get; init; } = new Dictionary<int, long>();

    /// <summary>Skills that an expedition begins with.</summary>
    public int SkillGroupA { get; init; }
    public int SkillGroupB { get; init; }

    /// <summary>Told when the team sets out under the autopilot; null for a fight that the player watches.</summary>
    public Action? Confirmed { get; init; }

    /// <summary>The cell of the explore grid is held against others.</summary>
    public bool Challenge { get; init; }

    /// <summary>The place of whom the captain challenges, in that cell or in the arena.</summary>
    public int TargetRank { get; init; }
}
