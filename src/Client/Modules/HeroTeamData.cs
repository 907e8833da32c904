using Client.Api;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Modules;

/// <summary>How a lost battle advises to become stronger.</summary>
public enum GrowUpType { None, Extract, Upgrade, RisingStar, SkillUp, Advanced, Compose, Join, Dress }

/// <summary>The heroes of the player.</summary>
public sealed class HeroTeamData
{
    ILookup<int, int>? skins;
    ILookup<int, ZOR_Data_SoulMine>? mines;

    /// <summary>Those who have joined with a gift and whom the player has not met yet.</summary>
    public HashSet<int> Strangers { get; } = [];

    /// <summary>Owned heroes by id. A hero keeps its record, so screens may hold on to it.</summary>
    public Dictionary<int, HeroInfoData> havaHeroList { get; } = [];

    /// <summary>The advice that the player takes, and the hero whom it is about; the city leads there.</summary>
    public GrowUpType growUpType { get; set; }
    public int selectHeroid { get; set; }

    /// <summary>Stages that the player has lost.</summary>
    public HashSet<int> LostStages { get; } = [];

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
        var channel = GameMain.Instance.channel.ToString();
        skins ??= GameTables.Current.HeroSkin.Where(s => !s.NotShowChannel.Contains(channel)).ToLookup(s => s.HeroId, s => s.Id);
        return skins[hero];
    }

    /// <summary>Where heroes dig at present.</summary>
    public Dictionary<int, ExploreInfo> soulMineInfos { get; } = [];

    public ExploreInfo? OnGetExploreInfo(int hero) => soulMineInfos.GetValueOrDefault(hero);

    public bool HeroIsMineing(int hero) => soulMineInfos.ContainsKey(hero);

    /// <summary>The mine with which a hero begins; -1 for those who do not dig.</summary>
    public int OnGetInitSoulMineData(int hero) => GameTables.Current.InitialSoulMine.LastOrDefault(m => m.HeroID == hero)?.ID ?? -1;

    public bool IsCanMine(int hero) => OnGetInitSoulMineData(hero) != -1;

    public IEnumerable<int> OnGetSoulMineScene(int hero) => MinesOf(hero).Select(static m => m.ID);

    /// <summary>The most that a dream of the hero brings: what every dream does, or the richest memory that was won.</summary>
    public int GetMineMaxCount(int hero) => MinesOf(hero).Where(static m => !TABLE.IsInvalid(m.resourceMaxCount1) && AClientApis.myAvatar?.GetLevelInfo(m.ID) is not null)
        .Select(static m => m.resourceMaxCount1).Append(GameTables.Current.InitialSoulMine.GetElement(OnGetInitSoulMineData(hero))?.resourceMaxCount1 ?? 0).Max();

    IEnumerable<ZOR_Data_SoulMine> MinesOf(int hero)
    {
        mines ??= GameTables.Current.SoulMine.ToLookup(m => m.HeroID);
        return mines[hero];
    }
}
