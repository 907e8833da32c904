using Shared.Model;

namespace Server.Model;

/// <summary>The heroes of an avatar, one of each kind.</summary>
public class AHeroComponentCommon(AAvatarCommon owner) : ABaseComponent(owner)
{
    public OrderedDictionary<int, AHeroCommon> dHeroes { get; } = [];

    /// <summary>The first hero of a kind stays. Nobody is below quality 1.</summary>
    public virtual void OnAddHero(AHeroCommon hc)
    {
        if (dHeroes.TryAdd(hc.ContentID, hc))
            hc.HeroQuality = Math.Max(hc.HeroQuality, 1);
    }

    public virtual AHeroCommon? OnGetHero(int contentID) => dHeroes.GetValueOrDefault(contentID);
}
