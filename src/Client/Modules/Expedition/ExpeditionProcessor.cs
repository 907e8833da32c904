/*
 * Passes the server's answers about the voyage to ExpeditionData, ultimate skill levels to
 * PlayerData, and an accepted fight to SceneManager. Both answer handlers first take down the
 * prompt that waits for them, then look at the result.
 */
using Client.Battle.Modes;
using Shared.Net.Packets;

namespace Client.Modules.Expedition;

/// <summary>Keeps what is known of the voyage up to date and begins its fights.</summary>
public sealed class ExpeditionProcessor(Module module) : Processor(module)
{
    static ExpeditionData Data => DataManager.Instance.expeditionData;

    protected override void OnInit()
    {
        Listen<CmdRequestYuanZhengInfo>(OnRequestYuanZhengInfo);
        Listen<CmdEnterYuanZhengLevel>(OnCmdEnterYuanZhengLevel);
        Listen<UltimateSkillInfoInform>(static news => news.lSkills.ForEach(static skill => DataManager.Instance.platerData.UpdateUltimateSkill(skill.skillID, skill.skillLevel)));
        Listen<YuanZhengInfoInform>(static news => Data.subLevelInfo = news.pkt);
    }

    /// <summary>A refusal says nothing of the voyage that is under way.</summary>
    static void OnRequestYuanZhengInfo(CmdRequestYuanZhengInfo answer)
    {
        // Comes before the result is checked, so that a refusal does not leave the prompt
        // standing.
        NetPromptManager.Instance.RemoveConnectingPrompt("RequestYuanZhengInfo");
        if (answer.eResult != GCRequestYuanZhengInfoResult.EResult.Success)
        {
            // The refreshed state chooses the text: true tells of missing points, false of the
            // night's end.
            GameCommon.Refuse(GameCommon.RefreshYuanZhengState() ? "Expedition_NotEnoughPoints" : "Chart_EndNight");
            return;
        }

        // Replaces hero health and islands together; the difficulty screen closes only after the
        // new voyage is stored.
        Data.SetData(answer.lYuanZhengs, answer.heroLastHps);
        UIManager.Instance.CloseUI(UITYPE.UI_ExpeditionSelectDifficulty);
    }

    static void OnCmdEnterYuanZhengLevel(CmdEnterYuanZhengLevel answer)
    {
        NetPromptManager.Instance.RemoveConnectingPrompt("EnterYuanZhengLevel");
        // Drops refusals as well as fights, so a fight begun by the autopilot opens no battle
        // scene and shows no message here.
        if (Data.isLastBattleAuto)
            return;
        // Success alone is not enough: without a fight to replay, the answer falls to the refusals
        // and gets the last text.
        if (answer is { eResult: GCEnterYuanZhengLevelResult.EResult.Success, result: { } fight })
            SceneManager.Instance.StartBattle(new ExpeditionReplay(fight) { Rewards = answer.lRewards });
        else
            GameCommon.Refuse(answer.eResult switch
            {
                GCEnterYuanZhengLevelResult.EResult.HeroLowHp => "Expedition_Fallen",
                GCEnterYuanZhengLevelResult.EResult.EmptyQueue => "Expedition_NoTeam",
                _ => "Expedition_Finished",
            });
    }
}
