using Client.Api;
using Client.Battle.Flow;
using Client.Battle.Modes;
using Client.Ui.Pvp;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Modules.Pvp;

/// <summary>Leads from the server's answers into the fights of the arena, and keeps what its screens have to know from one another.</summary>
public sealed class PvpProcessors(Module module) : Processor(module)
{
    /// <summary>The wait for a fight of three teams, which is answered twice.</summary>
    public const string Prompt = "Challenge3v3Begin";

    static PvpAutoFightType watched = PvpAutoFightType.Report;

    /// <summary>The last challenge has led into the next bracket, and nobody has congratulated yet.</summary>
    public static bool isEnterNewBracket { get; set; }

    // Where the player stood before the present challenge.
    public static EBracket lastBraketLevel { get; private set; } = EBracket.Breakout;
    public static int lastBracketRank { get; private set; }
    public static int lastBracket3V3Rank { get; private set; }

    public static int ChallengeRank { get; set; }

    /// <summary>How the arena opens next.</summary>
    public static PvpBattleType lastOpenPvpBattleType { get; set; } = PvpBattleType.OneBattle;

    protected override void OnInit()
    {
        Listen<ArenaChallengeEvent>(ArenaChallengeCb);
        Listen<GetRankEvent>(GetRankCb);
        Listen<ArenaLogDetailEvent>(OnArenaLogDetailEvent);
        Listen<CmdChallenge3v3Begin>(OnChallenge3v3Begin);
        Listen<CmdChallenge3v3End>(OnChallenge3v3End);
    }

    /// <summary>Whoever plays here next has not climbed from where somebody else stood.</summary>
    protected override void OnRemove() => (isEnterNewBracket, lastBraketLevel, lastBracketRank, lastBracket3V3Rank, lastOpenPvpBattleType) = (false, EBracket.Breakout, 0, 0, PvpBattleType.OneBattle);

    /// <summary>Takes note of the player's standing, so that the next fight can show what it has changed.</summary>
    public static void Remember()
    {
        if (AClientApis.myAvatar is { } avatar)
            (lastBraketLevel, lastBracketRank, lastBracket3V3Rank) = (avatar.Bracket, avatar.BracketRank, avatar.Arena3V3Rank);
    }

    /// <summary>What the last challenge has changed; null for nothing.</summary>
    public static RankChange? Change(bool ofThree)
    {
        var avatar = AClientApis.myAvatar!;
        if (ofThree)
            return avatar.Arena3V3Rank < lastBracket3V3Rank ? Ranks(GameCommon.Count(lastBracket3V3Rank), GameCommon.Count(avatar.Arena3V3Rank)) : null;
        if (isEnterNewBracket)
            return new(GameCommon.GetPvpBrackeIamge(lastBraketLevel), GameCommon.GetPvpBrackeIamge(avatar.Bracket), ArePictures: true);
        return avatar.BracketRank < lastBracketRank ? Ranks(UI_PvpPlayerItem.RankText(avatar.Bracket, lastBracketRank), UI_PvpPlayerItem.RankText(avatar.Bracket, avatar.BracketRank)) : null;

        static RankChange Ranks(string before, string after) => new(GameCommon.Format("PvpChangeRank_Current", before), GameCommon.Format("PvpChangeRank_New", after));
    }

    /// <summary>Asks for a fight of the past, to show it again.</summary>
    public static void Watch(int log, PvpAutoFightType kind)
    {
        watched = kind;
        AClientApis.OnArenaLogDetail(log);
    }

    static void ArenaChallengeCb(ArenaChallengeEvent answer)
    {
        switch (answer.answer.eResult)
        {
            case GCArenaChallengeResult.EResult.Success when answer.pvpResult is { } fight:
                SceneManager.Instance.StartBattle(new ArenaReplay([fight], PvpAutoFightType.Normal) { Rewards = answer.rewards });
                isEnterNewBracket = answer.answer.isEnterNewBracket;
                break;
            case GCArenaChallengeResult.EResult.InCold:
                GameCommon.Refuse("PvpCdTimeTip");
                break;
            case GCArenaChallengeResult.EResult.NoChallengeCount:
                GameCommon.Refuse("PvpDekaronNotEnough");
                break;
            case GCArenaChallengeResult.EResult.SystemError:
                GameCommon.Refuse("Challenge3v3_RankChanged");
                break;
        }
    }

    /// <summary>Whoever asks for a single place asks for the strongest player; lists belong to the screens that show them.</summary>
    static void GetRankCb(GetRankEvent answer)
    {
        if (answer is not { rankType: ERankType.TotalRank, lRanks: [var first] })
            return;
        DataManager.Instance.pveStageData.pktArenaInfo = first;
        DataManager.Instance.buildData.GetBuildingScript((int)BuildingType.Fortune)?.FortuneUpdate();
    }

    static void OnArenaLogDetailEvent(ArenaLogDetailEvent answer)
    {
        if (answer.result is { heroAInit.Count: > 0 } result)
            SceneManager.Instance.StartBattle(new ArenaReplay([result], watched));
        else
            GameCommon.Refuse("Arena_ReplayGone");
    }

    static void OnChallenge3v3Begin(CmdChallenge3v3Begin answer)
    {
        if (answer.eResult == GCChallenge3v3BeginResult.EResult.Success)
            return;
        NetPromptManager.Instance.RemoveConnectingPrompt(Prompt);
        GameCommon.Refuse(answer.eResult switch
        {
            GCChallenge3v3BeginResult.EResult.NotEnoughCount => "Challenge3v3_NotEnoughCount",
            GCChallenge3v3BeginResult.EResult.RankLocked => "Challenge3v3_RankLocked",
            _ => "Challenge3v3_RankChanged",
        });
    }

    static void OnChallenge3v3End(CmdChallenge3v3End answer)
    {
        NetPromptManager.Instance.RemoveConnectingPrompt(Prompt);
        if (answer.result is not { } end)
            return;
        if (end.results.Count > 0)
        {
            // Not before: a refused challenge would turn the page for the next fight of one team.
            lastOpenPvpBattleType = PvpBattleType.ThreeBattle;
            SceneManager.Instance.StartBattle(new ArenaReplay(end.results, PvpAutoFightType.Normal, new(end.targetName, end.level, end.headImage, end.headImageBorder)) { Rewards = end.rewards });
        }
        else
            GameCommon.Refuse("Arena_ReplayGone");
    }
}
