using Client.Api;
using Engine.Motion;
using Engine.Scene;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Expedition;

// The autopilot sails and fights along the straight way. It comes home by itself when nothing is left to throw, a fight was
// lost, the last island is reached, the day ends, the server does not answer or the player has seen enough.
public sealed partial class UI_ExpeditionProcessor
{
    const int AnswerMilliseconds = 15_000;
    const float Pause = 0.8f;
    const string Silence = "Chart_EndSilence";

    readonly List<(int Point, IReadOnlyList<ItemInfo> Rewards)> rushLevelData = [];

    /// <summary>Why the autopilot comes home; null while it goes on.</summary>
    string? ending;

    /// <summary>About a fight, or the news after it.</summary>
    object? lastAnswer;

    void AutoBattle()
    {
        Refresh();
        if (!voyage.HasBegun || voyage.IsComplete)
            GoOn();
        else if (voyage.CanThrow && voyage.ThrowsLeft < 1)
            AskForThrows();
        else if (!Data.isAutoBattleing && !isSailing && !roulettePanel.IsSpinning)
            Run(SailByItself());
    }

    IEnumerator<Wait> SailByItself()
    {
        Data.isAutoBattleing = true;
        (ending, lastAnswer) = (null, null);
        try
        {
            rushLevelData.Clear();
            roulettePanel.Hide();
            ShowHelm(isAutomatic: true);
            if (Avatar.YuanZhengDifficulty == (int)ExpeditionDifficulty.Hell && ExpeditionRoads.IsIsland(voyage.Point))
            {
                // The first islands offer nothing yet.
                var island = Enumerable.Range(voyage.Point, Voyage.LastIsland + 1 - voyage.Point).FirstOrDefault(static slot => StartSkills.MischiefOf(slot).Length > 0);
                var isChosen = false;
                Windows.Open<UI_ExpeditionSelectDeBuffPanel>(panel =>
                {
                    panel.SetData(island);
                    panel.Confirmed = () => isChosen = true;
                });
                yield return Wait.Until(() => !Windows.IsOpen(UITYPE.UI_ExpeditionSelectDeBuffPanel));
                if (!isChosen)
                    yield break;
            }

            for (var hasTeam = false; ending is null;)
            {
                while (ending is null && voyage is { IsFree: true, IsComplete: false } && voyage.Steps + voyage.ThrowsLeft > 0)
                {
                    var before = voyage.Point;
                    Sail(Voyage.Onwards, isAutomatic: true);
                    yield return Answer(() => !isSailing);

                    // After a last throw that was a present the ship stays where it is.
                    if (isSailing || voyage.Point == before && voyage.Steps + voyage.ThrowsLeft > 0)
                        ending = Silence;
                    yield return Wait.Seconds(Pause);
                }

                if (ending is not null || voyage.IsFree)
                    break;
                if (hasTeam)
                {
                    Fight();
                }
                else
                {
                    var (song, mischief) = DrawSkills();
                    GameCommon.OpenFormation(UI_ExpeditionBattlePanel.Team(Data.InfoOf(voyage.Point)!, song, mischief, confirmed: () => hasTeam = true));
                    yield return Wait.Until(() => !Windows.IsOpen(UITYPE.UI_ForMation));
                    if (!hasTeam)
                        yield break;
                }

                yield return Answer(() => lastAnswer is CmdEnterYuanZhengLevel);
                if (lastAnswer is not CmdEnterYuanZhengLevel { result: not null, lRewards: var rewards })
                {
                    ending = Silence;
                    break;
                }

                if (rewards.Count > 0)
                    rushLevelData.Add((voyage.Point, rewards));
                AClientApis.OnRequestYuanZhengInfo();
                yield return Answer(() => lastAnswer is CmdRequestYuanZhengInfo);
                ending = lastAnswer is not CmdRequestYuanZhengInfo ? Silence : voyage.IsFree ? ending : "Chart_EndBeaten";
                if (ending is not null || !Avatar.OnGetHeroQueue(InitValueDefs.YuanZhengHeroQueueType).Exists(static hero => hero > 0 && !Data.ExpeditionIsDeath(hero)))
                    break;
                yield return Wait.Seconds(Pause);
            }
        }
        finally
        {
            isSailing = Data.isAutoBattleing = false;
            if (Node.Exists())
                ShowHelm(isAutomatic: false);
        }

        var reason = voyage.IsComplete ? "Chart_EndDone" : ending ?? "Chart_NextRest";
        Windows.Open<UI_ExpeditionSweep>(log => log.ShowPanel(rushLevelData, LanguageManager.GetValue(reason)));
    }

    /// <summary>Whatever is waited for may never come.</summary>
    Wait Answer(Func<bool> hasCome)
    {
        var end = Environment.TickCount64 + AnswerMilliseconds;
        return Wait.Until(() => hasCome() || ending == Silence || Environment.TickCount64 > end);
    }

    void ShowHelm(bool isAutomatic)
    {
        forwardButton.Node.Active = restartButton.Node.Active = autoBattleButton.Node.Active = !isAutomatic;
        cancelAutoBattleButton.Node.Active = cancelAutoBattleButton.Interactable = isAutomatic;

        // Another voyage would begin under the autopilot's hands.
        selectDiffcultyButton.Interactable = storeButton.Interactable = functionIntroduce.Interactable = !isAutomatic;
        Refresh();
    }

    /// <summary>The same team again, without those who have fallen; what it had planned counts only for the whole of it.</summary>
    void Fight()
    {
        const int queue = InitValueDefs.YuanZhengHeroQueueType;
        var team = Avatar.OnGetHeroQueue(queue);
        var isWhole = !team.Exists(Data.ExpeditionIsDeath);
        var (song, mischief) = DrawSkills();
        AClientApis.OnEnterYuanZhengLevel(
            team.Select(static hero => Data.ExpeditionIsDeath(hero) ? 0 : hero), Avatar.GetSuperSkillID(queue),
            isWhole && Avatar.IsHeroesSkillsQueueEnabled(queue), song, mischief, isWhole ? Avatar.GetHeroesSkillsQueue(queue) : [], bAuto: true);
    }

    /// <summary>Chance chooses, but in a thunderstorm the mischief is the player's.</summary>
    (int Song, int Mischief) DrawSkills()
    {
        var mischief = StartSkills.MischiefOf(voyage.Point);
        var chosen = PlayerPrefsManager.GetAvatarInt(StartSkills.KeyOf("B"), 0);
        return (StartSkills.Draw(StartSkills.SongsOf(voyage.Point)), Avatar.YuanZhengDifficulty == (int)ExpeditionDifficulty.Hell && mischief.Length > 0 && chosen > 0 ? chosen : StartSkills.Draw(mischief));
    }
}
