using Client.Modules;
using Shared.Battle;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Formation;

/// <summary>Somebody who waits on the other side.</summary>
/// <param name="Strength">As lists of players show it, too: they do not always tell what a hero wears.</param>
public sealed record Foe(int Place, HeroInfoData Hero, int Strength);

/// <summary>The waves of enemies that a fight will bring; those without anybody are left out.</summary>
public static class FormationFoes
{
    /// <summary>The tower and voyages name this many monsters a wave.</summary>
    const int InWave = 5;

    public static IReadOnlyList<IReadOnlyList<Foe>> Of(FormationRequest request)
    {
        if (request.Opponents.Count > 0)
            return [[.. request.Opponents.Where(static hero => hero.contentID > 0).Select(static (hero, i) => new Foe(hero.loc is >= 0 and < FormationTeam.Places ? hero.loc : i, new(hero), hero.fightPower))]];
        if (request.Monsters.Count > 0)
            return InRows(request.Monsters);

        var tables = GameTables.Current;
        return request.Mode switch
        {
            ForMationType.Pve when tables.PVEStage.GetElement(request.Stage) is { } s =>
                Waves([s.SceneOneBoosIds, s.SceneOneEnemyIds], [s.SceneTwoBoosIds, s.SceneTwoEnemyIds], [s.SceneThreeBoosIds, s.SceneThreeEnemyIds]),
            ForMationType.PveFarm when tables.PVEStageFarm.GetElement(request.Stage) is { } s =>
                Waves([s.SceneOneBoosIds, s.SceneOneEnemyIds], [s.SceneTwoBoosIds, s.SceneTwoEnemyIds], [s.SceneThreeBoosIds, s.SceneThreeEnemyIds]),
            ForMationType.SoulMine when tables.SoulMine.GetElement(request.Stage) is { } s =>
                Waves([s.SceneOneBoosIds, s.SceneOneEnemyIds], [s.SceneTwoBoosIds, s.SceneTwoEnemyIds], [s.SceneThreeBoosIds, s.SceneThreeEnemyIds]),
            ForMationType.MapEvent when tables.PVEWorldEvent.GetElement(request.Stage) is { } s => Waves([s.SceneOneBoosIds, s.SceneOneEnemyIds]),
            ForMationType.Guild when tables.GuildPVEStage.GetElement(request.Stage) is { } s => Waves([s.SceneOneBoosIds, s.SceneOneEnemyIds]),
            ForMationType.ExploreGridBattle when tables.ExploreData.GetElement(request.Stage) is { } s => Waves([s.SceneOneBoosIds, s.SceneOneEnemyIds]),
            _ => [],
        };
    }

    /// <summary>Monsters without places: each goes to the row that it fights in.</summary>
    public static IReadOnlyList<IReadOnlyList<Foe>> InRows(IEnumerable<int> monsters) => Filled(monsters.Chunk(InWave).Select(static wave =>
    {
        var next = new[] { 0, FormationTeam.Row };
        var foes = new List<Foe>();
        foreach (var monster in wave)
            if (monster > 0 && FoeOf(monster) is { } hero && GameTables.Current.HeroBase.GetElement(hero.heroId)?.StationType is (int)StationType.Front or (int)StationType.Back)
            {
                // A row has three places; whoever comes fourth takes one of the other.
                var row = Formation.RowOf(hero.heroId);
                if (next[row] == (row + 1) * FormationTeam.Row)
                    row = 1 - row;
                foes.Add(new(next[row]++, hero, hero.heroBattleValue));
            }

        return foes;
    }));

    static IReadOnlyList<IReadOnlyList<Foe>> Waves(params IEnumerable<Int2>[][] waves) => Filled(waves.Select(static wave => wave.SelectMany(static places => places)
        .Where(static place => place.field2 > 0)
        .Select(static place => FoeOf(place.field2) is { } hero ? new Foe(Math.Clamp(place.field1, 0, FormationTeam.Places - 1), hero, hero.heroBattleValue) : null)
        .OfType<Foe>().ToList()));

    static IReadOnlyList<IReadOnlyList<Foe>> Filled(IEnumerable<List<Foe>> waves) => [.. waves.Where(static wave => wave.Count > 0)];

    static HeroInfoData? FoeOf(int monster)
    {
        if (GameTables.Current.PVEMonster.GetElement(monster) is null)
            return null;
        var hero = new HeroInfoData();
        hero.EnemyInfoData(monster);
        return hero;
    }
}
