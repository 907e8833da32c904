using Client.Api;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Modules.Pve;

/// <summary>Lets battles begin that the server has agreed to, and shows their results once it knows them.</summary>
public sealed class PveProcessors(Module module) : Processor(module)
{
    static SceneManager Scenes => SceneManager.Instance;

    protected override void OnInit()
    {
        Listen(UEvents.EnterLevelEvent, EnterLevelCb);
        Listen(UEvents.LevelEndEvent, static _ => Scenes.BattleAnswered(SceneType.PVEBattle));
        Listen(UEvents.EnterGuildLevelEvent, EnterGuildLevelCb);
        Listen(UEvents.EnterWorldEventEvent, OnEnterWorldEventEvent);
        Listen(UEvents.EndWorldEventEvent, static _ => Scenes.BattleAnswered(SceneType.MapEvent));
        Listen(UEvents.CmdEnterDungeon, OnCmdEnterDungeon);
        Listen(UEvents.CmdEnterTower, OnCmdEnterTower);
        Listen(UEvents.CmdEndTower, static _ => Scenes.BattleAnswered(SceneType.PveReplica));
    }

    static void EnterLevelCb(EventBase data)
    {
        switch (data.eventValues)
        {
            case [GCEnterLevelResult.EResult.Success, int stage, List<ItemInfo> drops]:
                Scenes.RecordPveStageId(stage);
                Scenes.StartPveBattle(drops);
                break;
            case [GCEnterLevelResult.EResult.NotEnoughEnergy or GCEnterLevelResult.EResult.NotEnoughCount, ..]:
                Refuse();
                break;
        }
    }

    /// <summary>Of several battles the last one is shown.</summary>
    static void EnterGuildLevelCb(EventBase data)
    {
        if (data.eventValues is [GCEnterGuildLevelResult.EResult.Success, List<GCPVPBattleResult> and [.., var last]])
            Scenes.StartGuildLevelBattle(last);
    }

    static void OnEnterWorldEventEvent(EventBase data)
    {
        if (data.eventValues is [GCEnterWorldEventResult.EResult.Success, int, List<ItemInfo> rewards])
            Scenes.StartMapEventBattle(rewards);
        else
            Refuse();
    }

    static void OnCmdEnterDungeon(EventBase data)
    {
        if (data.eventValues is [List<int> monsters, int burden, List<ItemInfo> rewards])
            Scenes.StartPveReplicaBattle(monsters, rewards, burden);
    }

    static void OnCmdEnterTower(EventBase data)
    {
        if (data.eventValues is not [int burden, List<int> monsters])
            return;
        var floor = GameTables.Current.Tower.GetElement((AClientApis.myAvatar?.TowerFloor ?? 0) + 1);
        Scenes.StartPveReplicaBattle(monsters, [.. (floor?.rewards ?? []).Select(static reward => new ItemInfo { contentID = reward.field1, num = reward.field2 })], burden);
    }

    static void Refuse() => UIManager.Instance.PushFunctionTip(LanguageManager.GetValue("PvpDekaronNotEnough"), TipsType.Error);
}
