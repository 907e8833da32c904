using Client.Modules;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Pvp;

/// <summary>How a hero on loan can be won for good.</summary>
public enum LoanWay { Recharge = 1, DailyTasks = 2, LuckyDraw = 3 }

/// <summary>A hero whom everybody may send into live matches for a while.</summary>
public readonly record struct HeroLoan(int Hero, LoanWay Way)
{
    public static List<HeroLoan> OfNow() =>
    [
        .. new[]
        {
            new HeroLoan(DataManager.Instance.platerData.monthHeroid, LoanWay.LuckyDraw),
            new HeroLoan(GameTables.Current.MonthSubscriptionHeroes.FirstOrDefault(static row => row.month == ApiDateTime.Now.Month)?.heroID ?? 0, LoanWay.Recharge),
        }.Where(static loan => GameTables.Current.HeroBase.Contains(loan.Hero)).DistinctBy(static loan => loan.Hero),
    ];
}
