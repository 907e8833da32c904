using Shared.Net.Packets;
using Shared.Tables;

namespace Shared.Model;

// The line-ups of the battle modes, each with its skill queue and ultimate skill.
public partial class AAvatarCommon
{
    public int OnGetHeroContentIDFromSlot(int slot, int queueType) => GetIntParamValue(GetHeroSlotName(queueType, slot));

    public void OnSetHeroContentIDFromSlot(int slot, int heroContentID, int queueType) =>
        SetParamValue(GetHeroSlotName(queueType, slot), heroContentID, false);

    /// <summary>The hero in each of the six slots, 0 where there is none.</summary>
    public List<int> OnGetHeroQueue(int queueType) =>
        [.. Enumerable.Range(0, ParamNameDefs.HeroSlotCount).Select(slot => OnGetHeroContentIDFromSlot(slot, queueType))];

    public List<HeroSkillQueue> GetHeroesSkillsQueue(int queueType) =>
        StringToSkillQueue(GetStringParamValue(GetHeroSkillQueueName(queueType)));

    /// <summary>Reads entries "hero:skill:combo:type", of which the last two may be missing.</summary>
    public static List<HeroSkillQueue> StringToSkillQueue(string? text)
    {
        var queue = new List<HeroSkillQueue>();
        foreach (var entry in (text ?? "").Split(','))
        {
            if (entry.Split(':') is not [var hero, var skill, .. var rest])
                continue;
            queue.Add(new()
            {
                heroID = PackedText.Int(hero),
                skillID = PackedText.Int(skill),
                bCombo = rest.Length > 0 ? PackedText.Int(rest[0]) : 0,
                type = rest.Length > 1 ? PackedText.Int(rest[1]) : 0,
            });
        }

        return queue;
    }

    public static string HeroSkillQueueToString(HeroSkillQueue entry) =>
        $"{entry.heroID}:{entry.skillID}:{entry.bCombo}:{entry.type}";

    public static string HeroSkillQueueToString(IEnumerable<HeroSkillQueue> queue) =>
        PackedText.Join(queue.Select(HeroSkillQueueToString));

    public void SetHeroesSkillsQueue(int queueType, string text)
    {
        if (text.Length > 0)
            SetHeroSkillQueueEnabled(queueType, true);
        SetParamValue(GetHeroSkillQueueName(queueType), text, true);
    }

    /// <summary>Goes by the queue itself: it holds entries, or "1" if it is on without any.</summary>
    public bool IsHeroesSkillsQueueEnabled(int queueType) =>
        GetStringParamValue(GetHeroSkillQueueName(queueType)).Split(',')[0] is var first && (first == "1" || first.Contains(':'));

    /// <summary>Goes by the switch beside the queue.</summary>
    public bool GetHeroSkillQueueEnabled(int queueType) => GetIntParamValue(GetHeroSkillQueueEnableName(queueType)) == 1;

    public void SetHeroSkillQueueEnabled(int queueType, bool enabled) =>
        SetParamValue(GetHeroSkillQueueEnableName(queueType), enabled ? 1 : 0, true);

    public int GetSuperSkillID(int queueType) =>
        GetIntParamValue(GetSuperSkillIDName(queueType)) is >= 1 and var skill ? skill : InitValueDefs.DefaultSuperSkillID;

    public void SetSuperSkillID(int queueType, int id) => SetParamValue(GetSuperSkillIDName(queueType), id, false);

    /// <summary>How many of which experience potions bring the hero as far as they can, largest first. The hero stays as it is.</summary>
    /// <param name="wastesNothing">Leaves out potions that the hero could not take in whole; smaller ones may still help.</param>
    public Dictionary<int, int> GetPoisons(AHeroCommon hero, bool wastesNothing = false)
    {
        var needed = new Dictionary<int, int>();
        var lastLevel = Math.Min(hero.owner?.MaxHeroLevel ?? 0, AHeroCommon.s_maxLevel) - 1;
        if (lastLevel <= 0)
            return needed;

        var planned = hero.Copy();
        var fullExp = planned.GetMaxExp(lastLevel) + 1;
        var room = wastesNothing ? planned.ExpRoom : long.MaxValue;
        bool IsFull() => planned.Level > lastLevel || planned.Level == lastLevel && planned.Exp >= fullExp;

        foreach (var potion in InitValueDefs.poisons)
        {
            if (rules.Tables.ItemMaterial.GetElement(potion) is not { paramValue: > 0 and var exp })
                continue;

            var held = BagComponent.GetItemCountsByContentID(potion);
            for (var used = 1; used <= held && exp <= room && !IsFull(); used++)
            {
                planned.OnAddExp(exp);
                room -= exp;
                needed[potion] = used;
            }
        }

        return needed;
    }
}
