using System.Globalization;
using Client.Api;

namespace Client.Battle.Flow;

/// <summary>
/// Which battle the player is in, kept on the device. Whoever closes the game meanwhile hears afterwards how it ended, and gets
/// what leaving from the pause would have brought.
/// </summary>
static class OpenBattle
{
    const string Key = "OpenBattle";

    /// <param name="paid">Won waves that count even if the battle is left.</param>
    /// <param name="isWon">The server knows that it is won, and the player does not yet.</param>
    public static void Remember(BattlePlan plan, int paid = 0, bool isWon = false)
    {
        if (plan.Report is not null)
            PlayerPrefsManager.SetAvatarString(Key, string.Create(CultureInfo.InvariantCulture, $"{plan.StageId}|{paid}|{(isWon ? 1 : 0)}|{plan.Title}"));
    }

    public static void Forget() => PlayerPrefsManager.DeleteAvatarKey(Key);

    /// <summary>After a login: the battle that the game was closed in, if there was one.</summary>
    public static void TellEnd()
    {
        var record = PlayerPrefsManager.GetAvatarString(Key, "").Split('|', 4);
        Forget();
        if (record is not [var stage, var waves, var won, var title])
            return;
        var paid = int.Parse(waves, CultureInfo.InvariantCulture);

        // Only training grounds pay for waves. From others the server learns by it that no battle goes on.
        if (won != "1")
            AClientApis.OnEndFarm(int.Parse(stage, CultureInfo.InvariantCulture), 0, 0, paid, []);
        var end = won == "1" ? "Battle_ClosedWon" : paid > 0 ? "Battle_ClosedPaid" : "Battle_ClosedLeft";
        GameCommon.OpenSecondUI(GameCommon.Format(end, title == "" ? LanguageManager.GetValue("Battle_LastFight") : title), "", [new("CommonConfirm")]);
    }
}
