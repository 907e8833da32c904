namespace Shared.Net.Packets;

public sealed partial class HeroInfo
{
    /// <summary>A record of its own that shares the lists.</summary>
    public HeroInfo Copy() => (HeroInfo)MemberwiseClone();
}

public sealed partial class CGPVPBattleRequest
{
    /// <summary>A request of its own that shares the lists.</summary>
    public CGPVPBattleRequest Copy() => (CGPVPBattleRequest)MemberwiseClone();
}
