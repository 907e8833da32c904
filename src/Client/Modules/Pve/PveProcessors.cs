using Engine.Scene;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Modules.Pve;

/// <summary>Begins the fights that the server has granted, and lets them end once it has taken note of the result.</summary>
public sealed class PveProcessors(Module module) : Processor(module)
{
    static SceneManager Scenes => SceneManager.Instance;

    protected override void OnInit()
    {
        Listen(UEvents.EnterLevelEvent, EnterLevelCb);
        Listen(UEvents.LevelEndEvent, static _ => ShowResult(SceneType.PVEBattle));
        Listen(UEvents.EnterWorldEventEvent, OnEnterWorldEventEvent);
        Listen(UEvents.EndWorldEventEvent, static _ => ShowResult(SceneType.MapEvent));
        Listen(UEvents.EnterGuildLevelEvent, EnterGuildLevelCb);
        Listen(UEvents.CmdEnterTower, OnCmdEnterTower);
        Listen(UEvents.CmdEndTower, static _ => ShowResult(SceneType.PveReplica));
        Listen(UEvents.CmdEnterDungeon, OnCmdEnterDungeon);
        Listen(UEvents.CmdEndDungeon, static _ => ShowResult(SceneType.PveReplica));
    }

    /// <summary>A battle that waits for the server's answer shows what it has brought. Answers that come too late change nothing.</summary>
    internal static void ShowResult(params ReadOnlySpan<SceneType> modes)
    {
        if (modes.Contains(Scenes.sceneType) && Scenes.mSceneAI.Exists())
            Scenes.mSceneAI.ShowResultPanel();
    }

    internal static void Refuse(string reason) => UIManager.Instance.PushFunctionTip(LanguageManager.GetValue(reason), TipsType.Error);

    static void EnterLevelCb(EventBase data)
    {
        if (data.eventValues is not [GCEnterLevelResult.EResult result, int, List<ItemInfo> drops])
            return;
        if (result == GCEnterLevelResult.EResult.Success)
            Scenes.StartPveBattle(drops);
        else
            Refuse(result == GCEnterLevelResult.EResult.PreLevelLocked ? "PveMap_NotOpened" : "PvpDekaronNotEnough");
    }

    /// <summary>Of several battles the last one is shown.</summary>
    static void EnterGuildLevelCb(EventBase data)
    {
        if (data.eventValues is [GCEnterGuildLevelResult.EResult.Success, List<GCPVPBattleResult> and [.., var last]])
            Scenes.StartGuildLevelBattle(last);
    }

    static void OnEnterWorldEventEvent(EventBase data)
    {
        if (data.eventValues is not [GCEnterWorldEventResult.EResult result, int, List<ItemInfo> rewards])
            return;
        if (result == GCEnterWorldEventResult.EResult.Success)
            Scenes.StartMapEventBattle(rewards);
        else
            Refuse("PvpDekaronNotEnough");
    }

    static void OnCmdEnterTower(EventBase data)
    {
        if (data.eventValues is not [int debuff, List<int> monsters])
            return;
        var floor = GameTables.Current.Tower.GetElement((Api.AClientApis.myAvatar?.TowerFloor ?? 0) + 1);
        Scenes.StartPveReplicaBattle(monsters, [.. floor is null ? [] : floor.rewards.Select(static r => new ItemInfo { contentID = r.field1, num = r.field2 })], debuff);
    }

    static void OnCmdEnterDungeon(EventBase data)
    {
        if (data.eventValues is [List<int> monsters, int debuff, List<ItemInfo> rewards])
            Scenes.StartPveReplicaBattle(monsters, rewards, debuff);
    }
}
