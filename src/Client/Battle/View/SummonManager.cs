using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Script;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>Brings units onto the field that are called in the middle of a fight.</summary>
static class SummonManager
{
    /// <summary>The light opens for so long before anybody stands in it.</summary>
    const float Opening = 0.42f;

    public static void Summon(BattleComponent field, in BEXScript_ActionBeckons.CodeClass code, string element)
    {
        if (field.GetCharacter(code.b) is not null || Describe(field, code) is not { } hero)
            return;

        var simulated = field.UnitOf(code.b);
        var side = simulated?.mData.originSide ?? (field.GetCharacter(code.a) is { } summoner ? field.SideOf(summoner) : BATTLE_SIDE.A);
        var most = simulated?.mData.GetAttr(HeroAttr.MaxHp) ?? BattleComponent.MaxHpOf(hero);
        var unit = field.Add(hero, side, most);
        unit.mCharaData.Hp = simulated?.mData.hp ?? most * ShareOfHealth(code.i, hero.level);
        unit.SetCenterGrid(code.e);
        unit.StandAside(field.ClearingNear(unit, unit.Home, 280));
        unit.Appear(Opening);
        field.Effect($"summon_{element}", unit.Home);
        field.ViewShake(0.14f, new Vector2(3));
    }

    /// <summary>Some come with a part of their health.</summary>
    static float ShareOfHealth(int effect, int level) =>
        BattleTables.Of(GameTables.Current).FindEffect(effect) is { SummonPercent: { IsSet: true } percent } ? percent.Value(new() { SkillLevel = level }) / 100 : 1;

    /// <summary>Levels follow from the summoner's, as in the simulation.</summary>
    static HeroInfo? Describe(BattleComponent field, in BEXScript_ActionBeckons.CodeClass code)
    {
        var tables = GameTables.Current;
        if (tables.SkillEffect.GetElement(code.i) is not { } effect || tables.SkillSummon.GetElement(effect.Summonid) is not { } summon
            || tables.HeroBase.GetElement(summon.Heroid) is null)
            return null;

        var summoner = field.GetCharacter(code.a)?.Hero;
        var scope = new FormulaScope
        {
            SkillLevel = code.v, HeroLevel = summoner?.level ?? 1, ClassLevel = summoner?.quality ?? 1, StarLevel = summoner?.star ?? 1,
        };
        var hero = new BattleUnits(tables).Hero(summon.Heroid, code.l, Level(summon.Level), Level(summon.InitStarLevel), Level(summon.InitClassLevel));
        hero.charid = code.b;
        return hero;

        int Level(string formula) => Math.Max((int)new BattleFormula(formula).Value(scope), 1);
    }
}
