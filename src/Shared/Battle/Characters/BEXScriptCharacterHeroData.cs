using System.Globalization;
using Shared.Model;
using Shared.Net.Packets;

namespace Shared.Battle.Characters;

/// <summary>A hero or monster, whose attributes come ready with its record.</summary>
public sealed class BEXScriptCharacterHeroData : BEXScriptCharacterData
{
    public BEXScriptCharacterHeroData(BEX_ScriptMaker maker, HeroInfo hero, BATTLE_SIDE side) : base(maker, side)
    {
        mData = hero;
        charID = hero.charid;
        tableID = hero.contentID;
        loc = hero.loc;
        if (maker.Tables.Game.HeroBase.GetElement(tableID) is not { } row)
            return;

        Classify(row);
        (level, classLevel, starLevel, battlevalue) = (hero.level, hero.quality, hero.star, hero.fightPower);

        // The record comes from a peer: of a repeated attribute the last counts, and what is no number is 0.
        foreach (var attribute in hero.lParams)
            SetBaseAttribute((HeroAttr)attribute.paramHash, ReadValue(attribute.paramValue));

        foreach (var skill in hero.lSkills)
            AddSkill(skill.skillID, skill.skillLevel, skill.skillCD, level);
        AddHeroSkills(row, level);
        FinishSkills();
    }

    protected internal override float CoolDownSpeed => Math.Max(0, GetAttr(HeroAttr.CombatSpeed)) * base.CoolDownSpeed;

    static float ReadValue(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var value) && float.IsFinite(value) ? value : 0;
}
