using Client.Api;
using Client.Battle.Modes;
using Client.Ui.Expedition;
using Shared.Net.Packets;

namespace Client.Modules.ExploreGrid;

/// <summary>Begins the fights for cells and sees crews off.</summary>
public sealed class ExploreGridProcessors(Module module) : BaseProcessor(module)
{
    protected override void OnInit()
    {
        Listen<ExploreEnterBattleEvent>(OnExploreEnterBattleEvent);
        Listen<ExploreEndBattleEvent>(OnExploreEndBattleEvent);
        Listen<ExploreSetHeroesEvent>(OnExploreSetHeroesEvent);
        Listen<TryInsertExploreResult>(static news =>
        {
            NetPromptManager.Instance.RemoveConnectingPrompt(UI_ExploreGridPlayerItem.Prompt);
            Watch(news.pkt, isNew: true);
        });
        Listen<CmdGetExplorePvpDetail>(static answer => Watch(answer.result, isNew: false));
    }

    static void OnExploreEnterBattleEvent(ExploreEnterBattleEvent answer)
    {
        if (answer.eResult == GCExploreEnterBattleResult.EResult.Success)
            SceneManager.Instance.StartBattle(new ExploreBattle(answer.exploreID));
        else
            GameCommon.Refuse(answer.eResult == GCExploreEnterBattleResult.EResult.NotEnoughExplorePoint ? "ExploreGrid_MaxPointTips" : "ExploreGrid_CannotEnter");
    }

    static void OnExploreEndBattleEvent(ExploreEndBattleEvent answer)
    {
        if (answer.info is { isThrough: 1, dataID: var cell })
            UI_ExploreGrid.LastBattleGrid = cell;
    }

    static void OnExploreSetHeroesEvent(ExploreSetHeroesEvent answer)
    {
        if (answer.eResult != GCExploreSetHeroesResult.EResult.Success)
        {
            NetPromptManager.Instance.RemoveConnectingPrompt(UI_ExploreGridPlayerItem.Prompt);
            GameCommon.Refuse(answer.eResult switch
            {
                GCExploreSetHeroesResult.EResult.HeroIsBusy => "ExploreGrid_Busy",
                GCExploreSetHeroesResult.EResult.Explored => "ExploreGrid_Error03",
                // There are line-ups for three contests, whatever the VIP level.
                GCExploreSetHeroesResult.EResult.LowVipLevel => Harvest.Running.Count < AClientApis.myAvatar!.vipData.maxExploreGatherCount ? "ExploreGrid_ContestsFull" : "ExploreGrid_Error01",
                GCExploreSetHeroesResult.EResult.InvalidTargetRank => "ExploreInfoErrorTips_01",
                GCExploreSetHeroesResult.EResult.NotEnoughCount => "ExploreGrid_NoContests",
                _ => "ExploreGrid_CannotEnter",
            });
        }
        else if (UIManager.Instance.IsOpen(UITYPE.UI_ForMation))
        {
            IsleDetails.Report("Start", answer.info!, amount: 0);
            UIManager.Instance.Pop(UITYPE.UI_ForMation);
        }
    }

    static void Watch(GCTryInsertExploreResult? fight, bool isNew)
    {
        if (fight is { pvpResult: { } result })
            SceneManager.Instance.StartBattle(new ExploreReplay(fight.exploreID, result, fight.rank, isNew) { Rewards = fight.lResources });
    }
}
