using System.Globalization;
using Client.Api;
using Engine.Motion;
using Shared.Net.Packets;

namespace Client.Battle.Flow;

/// <summary>
/// What is still to be said about the player's battle, kept on the device: to the server how it ended, and to whoever closes the
/// game meanwhile what has come of it. However a battle is left, the server hears of it until it has answered.
/// </summary>
static class OpenBattle
{
    const string ReportKey = "BattleReport", NewsKey = "BattleNews";
    const float FirstRepeat = 4, LongestRepeat = 30;

    static Routine? reporting;

    /// <param name="outcome">While the fight goes on, what leaving it now would bring.</param>
    /// <param name="isVictory">The player has won, and does not know it yet.</param>
    public static void Remember(BattlePlan plan, Outcome outcome, bool isVictory = false)
    {
        if (plan.Report is not { } report)
            return;
        reporting?.Stop();
        var request = report(outcome);
        PlayerPrefsManager.SetAvatarString(ReportKey, string.Create(CultureInfo.InvariantCulture, $"{plan.Answer}|{request.packetDefs}|{Convert.ToBase64String(request.DoWrite())}"));
        PlayerPrefsManager.SetAvatarString(NewsKey, $"{(isVictory ? "Battle_ClosedWon" : plan.PaysWaves && outcome.Wave > 0 ? "Battle_ClosedPaid" : plan.ClosedNews)}|{plan.Title}");

        // Nobody loses a victory because the game dies right behind it.
        PlayerPrefsManager.Store.IsUrgent = true;
    }

    /// <summary>The battle is over, or was left: tells the server what is remembered, until it has answered.</summary>
    public static Routine Report()
    {
        reporting?.Stop();
        return reporting = CoroutineManagerMonoBehaviour.DoCoroutine(Tell());
    }

    /// <summary>The player knows how it ended.</summary>
    public static void Forget() => PlayerPrefsManager.DeleteAvatarKey(NewsKey);

    /// <summary>After a login: the battle that the game was closed in, if there was one.</summary>
    public static void TellEnd()
    {
        if (PlayerPrefsManager.GetAvatarString(NewsKey, "").Split('|', 2) is [var end, var title])
            GameCommon.OpenSecondUI(LanguageManager.GetValue(end), title == "" ? LanguageManager.GetValue("Battle_LastFight") : title, [new("CommonConfirm")]);
        Forget();
    }

    static IEnumerator<Wait> Tell()
    {
        for (var patience = FirstRepeat; PlayerPrefsManager.GetAvatarString(ReportKey, "").Split('|') is [var answer, var id, var body]; patience = Math.Min(patience * 1.5f, LongestRepeat))
        {
            var isOver = false;
            using var answered = UEventListener.Instance.Listen(answer, _ =>
            {
                isOver = true;
                PlayerPrefsManager.DeleteAvatarKey(ReportKey);
            });

            // What went over a lost link may be lost as well.
            using var signedInAgain = UEventListener.Instance.Listen<SelectAvatarEvent>(_ => isOver = true);
            var request = PacketCatalog.Find(int.Parse(id, CultureInfo.InvariantCulture))!.Create();
            request.DoRead(Convert.FromBase64String(body), 0, 0);
            AClientApis.EndBattle(request);

            // From the city the player may be on the way into the same battle again, which a mere repetition would end.
            for (var left = patience; !isOver && (left > 0 || !SceneManager.Instance.IsBattleScene()); left -= CoroutineManagerMonoBehaviour.Stage.Time.Unscaled)
                yield return Wait.NextFrame;
        }
    }
}
