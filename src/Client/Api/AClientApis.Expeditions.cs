/*
 * Sends the requests for expeditions and explorations and handles the answers for these and the
 * soul mines. Records of explorations all pass through receiveExploreUpdateInform, whether pushed
 * or brought by an answer, so the avatar is changed in one place. Soul mine records are only told,
 * as an update of the same form as a push. In both cases the update goes out before the answer
 * itself, so an answer with a record leads to two calls of Tell.
 */
using Shared.Model;
using Shared.Net.Packets;

namespace Client.Api;

public static partial class AClientApis
{
    /// <summary>
    /// The heroes are copied into the request, and the skill queue travels as a string. The answer
    /// changes nothing here and goes straight to Tell.
    /// </summary>
    public static void OnEnterYuanZhengLevel(
        IEnumerable<int> lHeroes, int superSkillID, bool IsHeroesSkillsQueueEnabled, int startSkillA, int startSkillB,
        IEnumerable<HeroSkillQueue> lHeroSkills, bool bAuto) => Send(
        new CGEnterYuanZhengLevelRequest
        {
            lHeroes = [.. lHeroes],
            SuperSkillID = superSkillID,
            startSkillA = startSkillA,
            startSkillB = startSkillB,
            bAuto = bAuto,
            IsHeroesSkillsQueueEnabled = IsHeroesSkillsQueueEnabled,
            HeroesSkillsQueue = AAvatarCommon.HeroSkillQueueToString(lHeroSkills),
        },
        Tell);

    /// <summary>
    /// Unlike the request above, its answer may bring a record, which ExploreSetHeroesCb applies
    /// before telling.
    /// </summary>
    public static void OnExploreSetHeroes(
        int exploreID, IEnumerable<int> lHeroes, int type, int superSkillID, int targetRank, bool IsHeroesSkillsQueueEnabled,
        IEnumerable<HeroSkillQueue> lHeroSkills) => Send(
        new CGExploreSetHeroesRequest
        {
            exploreID = exploreID,
            lHeroes = [.. lHeroes],
            type = type,
            superSkillID = superSkillID,
            targetRank = targetRank,
            IsHeroesSkillsQueueEnabled = IsHeroesSkillsQueueEnabled,
            heroesSkillsQueue = AAvatarCommon.HeroSkillQueueToString(lHeroSkills),
        },
        ExploreSetHeroesCb);

    /// <summary>
    /// Path and cleared enemies change together, or enemies beaten on the old path would count as
    /// beaten on the new one. An answer without a path leaves both as they are.
    /// </summary>
    static void RequestYuanZhengInfoCb(GCRequestYuanZhengInfoResult answer)
    {
        // A new path begins with all its enemies.
        if (answer.yuanzhengPaths.Length > 0)
        {
            myAvatar?.SetParamValue(ParamNameDefs.YuanzhengPaths, answer.yuanzhengPaths, false);
            myAvatar?.SetParamValue(ParamNameDefs.YuanzhengClearedEnemies, "", false);
        }

        Tell(answer);
    }

    static void receiveExploreUpdateInform(GCExploreUpdateInform message)
    {
        myAvatar?.OnReceiveExploreUpdate(message.eOp, message.linfos);
        Tell(message);
    }

    /// <summary>
    /// The record is applied only on success; a refusal is just told, so that the caller's screen
    /// can react.
    /// </summary>
    static void ExploreClickCb(GCExploreClickResult answer)
    {
        if (answer.eResult == GCExploreClickResult.EResult.Success)
            UpdateExplore(answer.info);
        Tell(answer);
    }

    static void ExploreSetHeroesCb(GCExploreSetHeroesResult answer)
    {
        if (answer.eResult == GCExploreSetHeroesResult.EResult.Success)
            UpdateExplore(answer.info);
        Tell(answer);
    }

    /// <summary>
    /// There is no result to check here: the record itself decides, and UpdateExplore passes over
    /// null.
    /// </summary>
    static void ExploreGatherResourceCb(GCExploreGatherResourceResult answer)
    {
        UpdateExplore(answer.info);
        Tell(answer);
    }

    static void AbondonGatherCb(GCAbondonGatherResult answer)
    {
        if (answer.eResult == GCAbondonGatherResult.EResult.Success)
            UpdateExplore(answer.info);
        Tell(answer);
    }

    static void ExploreEndBattleCb(GCExploreEndBattleResult answer)
    {
        UpdateExplore(answer.info);
        Tell(answer);
    }

    static void EndSoulMineLevelCb(GCEndSoulMineLevelResult answer)
    {
        UpdateSoulMine(answer.info);
        Tell(answer);
    }

    static void SetSoulMineHeroesCb(GCSetSoulMineHeroesResult answer)
    {
        UpdateSoulMine(answer.info);
        Tell(answer);
    }

    /// <summary>
    /// The answer names only the hero, so a record is made up for it: dataID is set and all other
    /// fields keep their defaults. It takes the place of what listeners knew under that ID.
    /// </summary>
    static void AbondonSoulMineGatherCb(GCAbondonSoulMineGatherResult answer)
    {
        UpdateSoulMine(new ExploreInfo { dataID = answer.heroID });
        Tell(answer);
    }

    // Answers bring their record like a push, so that screens need to follow nothing else.
    static void UpdateExplore(ExploreInfo? info)
    {
        // Wrapped as a push with one entry, so it changes the avatar and is told just as if the
        // server had sent it unasked.
        if (info is not null)
            receiveExploreUpdateInform(new GCExploreUpdateInform { eOp = GCExploreUpdateInform.EOp.Update, linfos = [info] });
    }

    /// <summary>
    /// Leaves the avatar alone, unlike UpdateExplore: whoever needs the state of a soul mine has to
    /// take it from the message.
    /// </summary>
    static void UpdateSoulMine(ExploreInfo? info)
    {
        if (info is not null)
            Tell(new GCSoulMineUpdateInform { eOp = GCSoulMineUpdateInform.EOp.Update, linfos = [info] });
    }
}
