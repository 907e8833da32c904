/*
 * Arranges the heads, answers touches on the field and lists the latest casts for the battle
 * display. Follow calls ArrangeHeads once it has set the battle, because CommandsBoth reads that
 * battle's plan. Touches arrive at TouchField through the listener added in OnInit, and FighterAt
 * picks the fighter; Hear passes casts to AddShowSkillInfo in training.
 */
using Client.Battle.Flow;
using Client.Battle.View;
using Engine.Input;
using Microsoft.Xna.Framework;
using Shared.Battle;

namespace Client.Battle.Hud;

/// <summary>The training field explains skills instead of effects: those of a touched fighter, and whatever was cast last.</summary>
public sealed partial class UI_BattleMain
{
    const int MostCasts = 20;

    readonly Queue<UI_ComboSkillItem> curSHowTrainComboList = [];

    /// <summary>Both teams side by side, between energy and captain.</summary>
    void ArrangeHeads()
    {
        var (left, right) = (heroHeadLListObject.Node, heroHeadRListObject.Node);
        var size = CommandsBoth ? 0.62f : 1;
        left.Scale = right.Scale = new(size);
        skillsNote.Scale = new(1 / size); // still to be read
        left.Position = left.Position with { X = CommandsBoth ? -120 : 0 };
        right.Position = right.Position with { X = CommandsBoth ? 312 : 0 };
        comboPanel.Node.Parent = CommandsBoth ? trainComboPlace : comboPlace;
    }

    void TouchField(Pointer pointer)
    {
        if (battle is null || phase >= BattlePhase.Finish)
            return;
        var touched = FighterAt(pointer.In(Node));
        // A touch on empty ground is put to the guide as -1.
        if (!mGuide.AllowsFighter(touched?.charId ?? -1))
            return;
        if (!Offer.IsTraining)
        {
            // A miss passes null on, and the tip then follows whatever the field holds as
            // selected.
            field!.Select(touched);
            fighterTip.Show(field.Selected, field);
        }
        else if (touched is not null && fight is OwnFight own)
        {
            var (panel, other) = touched.Side == BATTLE_SIDE.A ? (trainSkillPanel, trainRightSkillPanel) : (trainRightSkillPanel, trainSkillPanel);
            other.Node.Active = false;
            panel.Show(touched, own, field!.OnScreen(touched));
        }

        if (touched is not null)
            mGuide.Trigger(UI_BattleGuide.TriggerType.C_HERO_CLOSE, touched.charId);
    }

    /// <summary>Whose middle lies nearest to a touch.</summary>
    BattleExCharacter? FighterAt(Vector2 place)
    {
        BattleExCharacter? nearest = null;
        // Distance is counted in reaches of 80 by 120, so 1 is the edge: a touch 40 beside and 60
        // above gives about 0.71 and hits, while one exactly 80 beside gives 1 and misses.
        var least = 1f;
        foreach (var fighter in fighters)
            if (!fighter.IsDead && ((field!.OnScreen(fighter) - place) / TouchReach).Length() is var distance && distance < least)
                (nearest, least) = (fighter, distance);
        return nearest;
    }

    void AddShowSkillInfo(int character, int skill, int level)
    {
        if (field!.GetCharacter(character) is not { } caster)
            return;
        // Up to twenty lines are made; after that the oldest one leaves the head of the queue and
        // is filled anew.
        var line = curSHowTrainComboList.Count < MostCasts ? trainComboSkillItem.New() : curSHowTrainComboList.Dequeue();
        line.SetData(skill, level, caster);
        line.Node.SiblingIndex = 0;
        curSHowTrainComboList.Enqueue(line);
    }
}
