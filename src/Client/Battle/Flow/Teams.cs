using Client.Api;
using Shared.Battle;
using Shared.Net.Packets;

namespace Client.Battle.Flow;

/// <summary>A team before and after its fight.</summary>
public readonly record struct FoughtTeam(List<HeroInfo> Before, List<HeroInfo> After);

/// <summary>A decided fight as the player sees it, who may have been the challenged one.</summary>
public static class Teams
{
    /// <summary>Whoever has not taken part looks from side A.</summary>
    public static BATTLE_SIDE OwnSide(this GCPVPBattleResult result) =>
        AClientApis.myAvatar?.AvatarID is { } own && result.avatarIDB == own && result.avatarIDA != own ? BATTLE_SIDE.B : BATTLE_SIDE.A;

    /// <summary>The player's team comes first.</summary>
    /// <param name="own">Whose side the player is on; without it, that on which he has fought.</param>
    public static (FoughtTeam Own, FoughtTeam Other) ByOwner(this GCPVPBattleResult result, BATTLE_SIDE? own = null)
    {
        var (a, b) = (new FoughtTeam(result.heroAInit, result.finalTeamA), new FoughtTeam(result.heroBInit, result.finalTeamB));
        return (own ?? result.OwnSide()) == BATTLE_SIDE.B ? (b, a) : (a, b);
    }
}
