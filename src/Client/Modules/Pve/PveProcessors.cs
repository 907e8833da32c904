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
        Listen<EnterLevelEvent>(EnterLevelCb);
        Listen<LevelEndEvent>(static _ => ShowResult(SceneType.PVEBattle));
        Listen<EnterWorldEventEvent>(OnEnterWorldEventEvent);
        Listen<EndWorldEventEvent>(static _ => ShowResult(SceneType.MapEvent));
        Listen<EnterGuildLevelEvent>(EnterGuildLevelCb);
        Listen<CmdEnterTower>(OnCmdEnterTower);
        Listen<CmdEndTower>(static _ => ShowResult(SceneType.PveReplica));
        Listen<CmdEnterDungeon>(OnCmdEnterDungeon);
        Listen<CmdEndDungeon>(static _ => ShowResult(SceneType.PveReplica));
    }

    /// <summary>A battle that waits for the server's answer shows what it has brought. Answers that come too late change nothing.</summary>
    internal static void ShowResult(params ReadOnlySpan<SceneType> modes)
    {
        if (modes.Contains(Scenes.sceneType) && Scenes.mSceneAI.Exists())
            Scenes.mSceneAI.ShowResultPanel();
    }

    internal static void Refuse(string reason) => UIManager.Instance.PushFunctionTip(LanguageManager.GetValue(reason), TipsType.Error);

    static void EnterLevelCb(EnterLevelEvent answer)
    {
        if (answer.eResult == GCEnterLevelResult.EResult.Success)
            Scenes.StartPveBattle(answer.lDrops);
        else
            Refuse(answer.eResult == GCEnterLevelResult.EResult.PreLevelLocked ? "PveMap_NotOpened" : "PvpDekaronNotEnough");
    }

    /// <summary>Of several battles the last one is shown.</summary>
    static void EnterGuildLevelCb(EnterGuildLevelEvent answer)
    {
        if (answer is { eResult: GCEnterGuildLevelResult.EResult.Success, results: [.., var last] })
            Scenes.StartGuildLevelBattle(last);
    }

    static void OnEnterWorldEventEvent(EnterWorldEventEvent answer)
    {
        if (answer.eResult == GCEnterWorldEventResult.EResult.Success)
            Scenes.StartMapEventBattle(answer.rewards);
        else
            Refuse("PvpDekaronNotEnough");
    }

    static void OnCmdEnterTower(CmdEnterTower answer)
    {
        var floor = GameTables.Current.Tower.GetElement((Api.AClientApis.myAvatar?.TowerFloor ?? 0) + 1);
        Begin(answer.monsters, [.. floor is null ? [] : floor.rewards.Select(static r => new ItemInfo { contentID = r.field1, num = r.field2 })], answer.debuff);
    }

    static void OnCmdEnterDungeon(CmdEnterDungeon answer) => Begin(answer.monsters, answer.lRewards, answer.debuff);

    /// <summary>Where nobody waits, the server has not let the player in.</summary>
    static void Begin(List<int> monsters, List<ItemInfo> rewards, int debuff)
    {
        if (monsters.Count > 0)
            Scenes.StartPveReplicaBattle(monsters, rewards, debuff);
        else
            Refuse("CommonNotOpen");
    }
}
