/*
 * Builds one hero's dream view from the running dreams, the number of slots the player may use and
 * the scenes listed for that hero. Show redoes all of it on each call, and a slot with a dream
 * gets a callback that runs Show again for the same hero.
 */
using Client.Api;
using Client.Modules;
using Engine.Ui.Layouts;

namespace Client.Ui.Hero;

/// <summary>What a hero dreams of while the player sleeps, and the memories that make the dreams richer.</summary>
public sealed partial class HeroMemories : LayoutScript
{
    protected override void Created() => infoButton.Clicked = static () => GameCommon.OpenIntroduction("MemorySpaceHelp", 2);

    public void Show(HeroInfoData hero)
    {
        var heroes = DataManager.Instance.heroTeamData;
        var (running, room) = (heroes.soulMineInfos.Values.ToList(), AClientApis.myAvatar!.vipData.maxSoulMineExploreCount);
        memorySpaceProduceText.Text = running.Exists(static dream => Harvest.OfDream(dream).IsFull) ? LanguageManager.GetValue("Soul_NextWake")
            : running.Count >= room ? LanguageManager.GetValue("Soul_NextRest")
            : GameCommon.Format("SoulMine_Tips02", heroes.GetMineMaxCount(hero.heroId));
        // Running dreams take the first slots, even beyond the allowance. With 2 running and room
        // for 4, places 0 and 1 show dreams, 2 and 3 are free with 2 marked as first, and 4
        // onwards are locked.
        foreach (var (place, slot) in memorySpaceMineItems.Index())
            if (place < running.Count)
                slot.SetData(running[place], ended: () => Show(hero));
            else if (place >= room)
                slot.SetNotUnlockState();
            else
                slot.SetNotExploreAsset(hero.heroId, isFirst: place == running.Count);
        var scenes = heroes.OnGetSoulMineScene(hero.heroId).ToList();
        memorySpaceItemExpect.Node.Active = scenes.Count == 0;
        memorySpaceMineItem.Fill(scenes, static (item, scene) => item.SetData(scene));
    }
}
