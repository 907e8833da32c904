using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Modules;

/// <summary>The heroes of the player.</summary>
public sealed class HeroTeamData
{
    ILookup<int, int>? skins;

    /// <summary>Owned heroes by id. A hero keeps its record, so screens may hold on to it.</summary>
    public Dictionary<int, HeroInfoData> havaHeroList { get; } = [];

    public void AddHero(HeroInfo info)
    {
        if (havaHeroList.TryGetValue(info.contentID, out var hero))
            hero.RefreshHeroInfo(info);
        else
            havaHeroList.Add(info.contentID, new(info));
    }

    public void AddHero(int id) => AddHero(new HeroInfoData(id));

    public void AddHero(HeroInfoData hero) => havaHeroList[hero.heroId] = hero;


    /// <summary>The skins of a hero that this build's channel shows.</summary>
    public IEnumerable<int> GetHeroSkinList(int hero)
    {
        skins ??= GameTables.Current.HeroSkin.ToLookup(s => s.HeroId, s => s.Id);
        return skins[hero];
    }
}
