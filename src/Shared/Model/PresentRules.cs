using System.Globalization;
using Shared.Tables;

namespace Shared.Model;

/// <summary>What waits for those who come back: the calendar, the tasks of the first week, and the passes.</summary>
public static class PresentRules
{
    const int LastDayRow = 13;

    extension(ZOR_Data_MonthlyDailyCheck day)
    {
        /// <summary>Some days pay twice for those with a high VIP level.</summary>
        public int AmountFor(int vipLevel) => day.VIPDoubleMinLvl > 0 && vipLevel >= day.VIPDoubleMinLvl ? day.Amount * 2 : day.Amount;
    }

    extension(GameTables tables)
    {
        /// <summary>The last day of the event with which every avatar begins.</summary>
        public int LastLoginTaskDay =>
            int.TryParse(tables.GameConfig.GetElement(LastDayRow)?.Value, NumberStyles.Integer, CultureInfo.InvariantCulture, out var day) ? day : 0;
    }

    extension(ZOR_Data_LoginTasks task)
    {
        /// <summary>Not a task, but a reward for the points that tasks have brought.</summary>
        public bool IsScoreReward => task.NeedScore > 0 && !TABLE.IsInvalid(task.NeedScore);
    }

    extension(ZOR_Data_DoubleTasks task)
    {
        /// <summary>The pass whose points it brings, an <see cref="EPaymentType"/>.</summary>
        public int PassIn(GameTables tables) => tables.DoubleTaskRewards.First(step => step.NeedScoreType == task.Rewards[0].field1).PayType;
    }

    extension(AAvatarCommon avatar)
    {
        public int GetProgress(ZOR_Data_LoginTasks task) =>
            TABLE.IsInvalid(task.ExtraIntArg) ? avatar.GetIntParamValue(task.ParamName) : avatar.GetParamDictionaryValue(task.ParamName, task.ExtraIntArg);

        /// <summary>Tasks in a chain wait until the reward of the one before them was taken.</summary>
        public TaskState GetTaskState(ZOR_Data_LoginTasks task) =>
            !task.IsScoreReward && avatar.CreatedDay < task.Day ? TaskState.Lock
            : avatar.CheckLoginTaskRewardReceived(task.ID) ? TaskState.Finish
            : task.IsScoreReward ? avatar.LoginScore < task.NeedScore ? TaskState.Go : TaskState.Clam
            : avatar.WaitsForAnother(task) ? TaskState.Lock
            : avatar.GetProgress(task) < task.CompleteCount ? TaskState.Go : TaskState.Clam;

        bool WaitsForAnother(ZOR_Data_LoginTasks task) => task.Order > 1 && !TABLE.IsInvalid(task.Order)
            && avatar.Rules.Tables.LoginTasks.TakeWhile(row => row.ID != task.ID).LastOrDefault(row => row.Day == task.Day && !row.IsScoreReward) is { } before
            && !avatar.CheckLoginTaskRewardReceived(before.ID);

        /// <summary>The points of a pass.</summary>
        /// <param name="score">What the points are, as an item.</param>
        public int GetPassScore(int score) => avatar.Rules.Tables.ItemParams.GetElement(score) is { } row ? avatar.GetIntParamValue(row.ParamDBName) : 0;

        /// <summary>The last pass opens once the others are climbed, with the golden side of those that were bought.</summary>
        public bool IsPassOpen(int payType) => payType != (int)EPaymentType.DoubleTask5 || avatar.Rules.Tables.DoubleTaskRewards.All(step =>
            step.PayType == (int)EPaymentType.DoubleTask5 || avatar.CheckDoubleTaskRewardReceived(step.ID) && !avatar.HasGoldLeft(step));

        /// <summary>Whoever waits at the end of the passes may be exchanged until they have joined.</summary>
        public bool MayExchangePassHero => avatar.Rules.Tables.DoubleTaskRewards.Any(step =>
            step.Rewards.Any(static reward => reward.field1 == InitValueDefs.ID_DoubleTaskHero) && !avatar.CheckDoubleTaskRewardReceived(step.ID));

        /// <summary>The golden rewards of a step were paid for and not taken.</summary>
        public bool HasGoldLeft(ZOR_Data_DoubleTaskRewards step) =>
            step.PayRewards.Length > 0 && avatar.IfPayTypeBought(step.PayType) && !avatar.CheckPaiedDoubleTaskRewardReceived(step.ID);

        /// <summary>The free reward of a step comes first, then those that its pass has unlocked.</summary>
        public bool CanClaim(ZOR_Data_DoubleTaskRewards step) => avatar.CheckDoubleTaskRewardReceived(step.ID)
            ? avatar.HasGoldLeft(step)
            : avatar.GetPassScore(step.NeedScoreType) >= step.NeedScoreCount && avatar.IsPassOpen(step.PayType);
    }
}
