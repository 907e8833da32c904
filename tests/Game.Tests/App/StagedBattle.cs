using Client.Battle.Flow;

namespace Game.Tests.App;

/// <summary>A battle that goes just as a test wants it.</summary>
sealed record StagedBattle(Func<BattlePlan?> Make) : BattleRequest
{
    public override BattlePlan? Plan() => Make();
}
