using Client.Battle.Flow;
using Shared.Battle;
using Shared.Battle.Script;

namespace Client.Battle.View;

/// <summary>What a live fight has brought while the player was away: nobody watches it again, but everybody stands as it has left them.</summary>
public sealed partial class BattleComponent
{
    /// <summary>Seconds of the fight up to the last record; null before the first.</summary>
    float? fought;

    /// <summary>
    /// Nobody rests while they all still walk in. A live fight waits and hurries with the link, so only its records tell how
    /// much of it has passed.
    /// </summary>
    internal bool AgesByFrames => fought is not null && fight is not LiveFight;

    internal bool IsCatchingUp => fight.IsUnseen;

    void Catch(BEXScript_ActionBase record)
    {
        switch (record)
        {
            case BEXScript_ActionTime { mCode.r: var now }:
                AgeUntil(now);
                break;
            case BEXScript_ActionMove { mCode: var code }:
                Alive(code.i)?.SetCenterGrid(code.e);
                break;
            case BEXScript_ActionSkillWarp { mCode: var code }:
                Alive(code.a)?.SetCenterGrid(code.e);
                break;
            case BEXScript_ActionHitShowEffect { mCode: var code } when (HitShowType)code.d == HitShowType.Repel:
                Alive(code.a)?.SetCenterGrid(code.s);
                break;
            case BEXScript_ActionResurrection { mCode: var code }:
                Raise(code);
                break;
            case BEXScript_ActionDamage { mCode: var code }:
                Alive(code.b)?.mCharaData.Hp = code.g;
                break;
            case BEXScript_ActionDie { mCode: var code }:
                GetCharacter(code.a)?.Die(DIE_TYPE.NORMAL);
                RefreshFocus();
                break;
            case BEXScript_ActionSuperSkill { mCode: var code }:
                Alive(code.a)?.mCharaData.ActSkill(code.i);
                break;
            case BEXScript_ActionSkillStop { mCode: var code }:
                skills.Stop(code.a, code.i);
                break;
            case BEXScript_ActionBuff { mCode: var code }:
                Alive(code.a)?.BuffController.Record(code);
                Follow(code);
                break;
            case BEXScript_ActionBeckons { mCode: var code }:
                skills.Summon(code);
                break;
        }
    }

    void AgeUntil(float now)
    {
        skills.Age(now - (fought ?? 0));
        fought = now;
    }

    BattleExCharacter? Alive(int character) => GetCharacter(character) is { IsDead: false } known ? known : null;
}
