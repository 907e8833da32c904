/*
 * Writes a battle as lines of text while BattleCommand.Fight steps through it. For each wave
 * BeginWave lists who stands on both sides, Tell is called after every step with its records, and
 * EndWave names the winner and sums up the units. Tell asks Sentence for each record, which
 * chooses by the record's type, leaves hits to Damage and returns null for what is not worth a
 * line. Names come from the tables and the maker's current characters, so the teller has to be
 * given the same maker that runs the battle.
 */
using System.Globalization;
using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Tables;

namespace Tools.Battle;

/// <summary>Turns the records of a battle into sentences.</summary>
public sealed class BattleTeller(GameTables tables, BEX_ScriptMaker maker, TextWriter output)
{
    /// <summary>
    /// A key may occur in several rows; the first one counts, as ToDictionary would throw on a
    /// second.
    /// </summary>
    readonly Dictionary<string, string> texts = tables.Language.GroupBy(row => row.Key).ToDictionary(rows => rows.Key, rows => rows.First().English);
    /// <summary>
    /// Leads from an effect back to a skill, so that Damage can name what hit. An effect that
    /// several skills share goes to the first of them in the table.
    /// </summary>
    readonly Dictionary<int, int> skillsOfEffects = tables.SkillBase
        .SelectMany(skill => skill.EffectList.Concat(skill.FirstEffectList).Select(effect => (effect, skill.ID)))
        .DistinctBy(pair => pair.effect).ToDictionary();
    /// <summary>
    /// Characters whose walk has been told. Repeated moves add nothing and stay silent; using a
    /// skill takes the character out, so that the next walk is told again.
    /// </summary>
    readonly HashSet<int> walking = [];

    /// <summary>
    /// Reads the units from the maker, so the wave's enemies have to be in it before this call.
    /// </summary>
    public void BeginWave(int wave, int waves)
    {
        output.WriteLine(waves > 1 ? $"=== Wave {wave} of {waves} ===" : "=== Battle ===");
        foreach (var side in new[] { BATTLE_SIDE.A, BATTLE_SIDE.B })
            output.WriteLine($"{side}: {string.Join(", ", Units(side).Select(unit => $"{Name(unit.mcharId)} ({unit.mData.hp:0})"))}");
    }

    /// <param name="actions">The records of one step.</param>
    public void Tell(List<BEXScript_ActionBase> actions)
    {
        // Goes by index because a hit is explained by records that come after it.
        for (var i = 0; i < actions.Count; i++)
            if (Sentence(actions, i) is { } sentence)
                output.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{maker.recordTime,6:0.0}  {sentence}"));
    }

    public void EndWave()
    {
        output.WriteLine(maker.lastWinSide == BATTLE_SIDE.NONE ? "--- Time is up ---" : $"--- Side {maker.lastWinSide} wins ---");
        // The fallen are listed too, unlike in BeginWave.
        foreach (var unit in maker.mCharacterHeroList)
            output.WriteLine($"{Name(unit.mcharId),-26} {unit.mData.hp,7:0} HP {unit.totalOutputDamage,8:0} damage dealt");
    }

    string? Sentence(List<BEXScript_ActionBase> actions, int index)
    {
        var action = actions[index];
        if (action is BEXScript_ActionMove { mCode: var move })
            return walking.Add(move.i) ? $"{Name(move.i)} walks up" : null;

        switch (action)
        {
            case BEXScript_ActionNormalSkill { mCode: var cast }:
                walking.Remove(cast.a);
                // A normal skill gets no line of its own, but still ends the walk above.
                return tables.SkillBase.GetElement(cast.i)!.Type == (int)SKILL_TYPE.NORMAL ? null : $"{Name(cast.a)} uses {Skill(cast.i)}";
            case BEXScript_ActionSuperSkill { mCode: var cast }:
                walking.Remove(cast.a);
                // A negative caster is the team itself, and p then tells its side. The combo
                // counts from 0: c = 2 is told as "combo 3", and 0 not at all.
                return $"{(cast.a < 0 ? $"Team {(BATTLE_SIDE)cast.p}" : Name(cast.a))} *** {Skill(cast.i)} ***{(cast.c > 0 ? $" combo {cast.c + 1}" : "")}";
            case BEXScript_ActionDamage { mCode: var hit }:
                // Looks ahead for the first effect on the same target, but stops at the next
                // damage from another attacker. If 1 hits 5, 1 hits 6, and effects on 5 and 6
                // follow, each hit finds its own. If 2 hits before the effect on 5 comes, the
                // first hit finds none.
                return Damage(hit, actions.Skip(index).TakeWhile(next => next is not BEXScript_ActionDamage { mCode.a: var other } || other == hit.a)
                    .OfType<BEXScript_ActionEffect>().FirstOrDefault(effect => effect.mCode.a == hit.b)?.mCode.i);
            case BEXScript_ActionDodge { mCode: var dodge }:
                return $"{Name(dodge.b)} dodges {Name(dodge.a)}";
            // Other values of m fall through to the default and are not told, nor is a buff
            // without a text.
            case BEXScript_ActionBuff { mCode: { m: 1 } buff }:
                return BuffName(buff.i) is { } name ? $"{Name(buff.a)} gets \"{name}\"{(buff.c == buff.a ? "" : $" from {Name(buff.c)}")}" : null;
            case BEXScript_ActionDie { mCode: var death }:
                // What i means depends on k: the id of a buff if that was the cause of death, else
                // a character.
                return $"{Name(death.a)} FALLS{((DIE_TYPE)death.k == DIE_TYPE.BUFF ? $" to \"{BuffName(death.i)}\"" : $" to {Name(death.i)}")}";
            case BEXScript_ActionResurrection { mCode: var revival }:
                return $"{Name(revival.a)} stands up again with {revival.d:0} HP, for side {maker.GetCharacterData(revival.a)?.originSide}";
            case BEXScript_ActionBeckons { mCode: var call }:
                return $"{Name(call.a)} calls {Name(call.b)}";
            case BEXScript_ActionSideBuff { mCode: var energy }:
                return $"Team {(BATTLE_SIDE)energy.a} {(energy.l < 0 ? "loses" : "gains")} {Math.Abs(energy.l)} energy (\"{BuffName(energy.i)}\")";
            default:
                return null;
        }
    }

    /// <param name="effect">Shown on the target right after its damage. What flew to him shows none.</param>
    string? Damage(BEXScript_ActionDamage.CodeClass hit, int? effect)
    {
        var left = $"({hit.g:0} left)";
        // Below zero it is healing: -30 is told as "regains 30".
        var amount = hit.d + hit.e;
        // Has to come first: here a is the id of a buff, which the cases below would take for a
        // character.
        if (hit.k == BATTLEEX_DAMAGETYPE.B)
            return amount < 0 ? $"{Name(hit.b)} regains {-amount:0} {left}" : $"{Name(hit.b)} suffers {amount:0} from \"{BuffName(hit.a)}\" {left}";
        // Healing oneself by a trifle such as 0.3 would read "regains 0", so it is left out.
        if (hit.a == hit.b && amount <= 0)
            return amount < -0.5f ? $"{Name(hit.b)} regains {-amount:0} {left}" : null;
        if (!hit.i)
            return hit.j > 0 ? $"{Name(hit.b)} is immune to {Name(hit.a)}" : null;

        var blow = $"{Name(hit.a)} hits {Name(hit.b)}";
        // Without an effect 0 is looked up; when nothing is found, the sentence just names no
        // skill.
        if (skillsOfEffects.TryGetValue(effect ?? 0, out var skill))
            blow += $" with {Skill(skill)}";
        return amount == 0 && hit.h > 0 ? $"{blow}: the shield holds ({hit.h:0})" : $"{blow}: {amount:0}{(hit.c ? " CRITICAL" : "")} {left}";
    }

    IEnumerable<BEXScriptCharacter> Units(BATTLE_SIDE side) => maker.mCharacterHeroList.Where(unit => unit.mData.originSide == side && !unit.IsDead);

    string Name(int character)
    {
        // Ids that the maker has no data for are told as the team.
        if (maker.GetCharacterData(character) is not { mData: { } record } data)
            return "the team";
        var name = texts.GetValueOrDefault(tables.HeroBase.GetElement(record.contentID)!.NameKey, "?");
        // The number tells apart units of the same name, and a plus marks the summoned: "[A+12]"
        // is a summoned unit of side A.
        return $"{name}[{data.rootOriginSide}{(data.heroType == BattleHeroType.Summoned ? "+" : "")}{data.charID}]";
    }

    /// <summary>
    /// An unknown skill and one without a text both become "skill" and their id, so this is never
    /// null, unlike BuffName.
    /// </summary>
    string Skill(int id) => texts.GetValueOrDefault(tables.SkillBase.GetElement(id)?.NameKey ?? "", $"skill {id}");

    string? BuffName(int id) => tables.SkillBuff.GetElement(id) is { } buff ? texts.GetValueOrDefault(buff.NameKey) : null;
}
