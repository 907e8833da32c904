namespace Client.Ui.Pvp;

/// <summary>The stars of a bracket of live matches.</summary>
static class DuelStars
{
    static readonly int[] Places = [2, 3, 4, 5, 5];

    public static void Show(Image[] places, Image[] stars, int bracket, int score)
    {
        GameCommon.ShowStars(places, bracket >= 0 && bracket < Places.Length ? Places[bracket] : 0);
        GameCommon.ShowStars(stars, score);
    }

    /// <summary>The place of somebody in the highest bracket, who has no stars any more.</summary>
    public static string RankText(int rank) =>
        rank < 1 ? LanguageManager.GetValue("RealTimeBattle_ErrorTips02") : GameCommon.Format("ObjLanguageKey_-190952", rank);
}
