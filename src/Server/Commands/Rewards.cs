using Server.World;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Server.Commands;

/// <summary>The verbs that most rules are made of.</summary>
public static class Rewards
{
    const int FirstItem = 10_000;

    extension(Player player)
    {
        /// <summary>Takes an amount of a resource or item, or nothing when there is too little.</summary>
        public bool Pay(int id, long amount) => player.Pay([(id, amount)]);

        /// <summary>Takes all parts of a price, or nothing when there is too little of any.</summary>
        public bool Pay(params IReadOnlyCollection<(int Id, long Amount)> price)
        {
            if (price.Any(part => part.Amount < 0) || price.GroupBy(part => part.Id).Any(parts => player.Owned(parts.Key) < parts.Sum(part => (decimal)part.Amount)))
                return false;
            foreach (var (id, amount) in price)
                if (ParamOf(player, id) is { } name)
                    player.Avatar.AddParamValue(name, -amount, true);
                else
                    player.Avatar.BagComponent.RemoveItemByNum(id, (int)amount);
            return true;
        }

        public long Owned(int id) => ParamOf(player, id) is { } name
            ? player.Avatar.GetInt64ParamValue(name)
            : player.Avatar.BagComponent.GetItemCountsByContentID(id);

        /// <summary>Gives a resource, an item or a hero; a hero that is there already comes as its fragments.</summary>
        public void Grant(int id, int amount)
        {
            id = Meant(player, id);
            if (amount <= 0 || TABLE.IsInvalid(amount))
                return;
            if (id == InitValueDefs.ID_EXP)
                player.AddExp(amount);
            else if (id == InitValueDefs.ID_VIP_EXP)
                player.AddVipExp(amount);
            else if (player.Tables.HeroBase.GetElement(id) is { } hero)
                player.Grant(hero, amount);
            else if (ParamOf(player, id) is { } name)
                player.Avatar.AddParamValue(name, amount, true);
            else if (player.Avatar.Rules.Items.OnGetItemData(id) is not null)
                player.Avatar.BagComponent.AddItemByNum(id, amount);
            else
                throw new InvalidDataException($"No item {id}");
        }

        /// <summary>Rewards as tables hold them: pairs of item and count.</summary>
        public void Grant(IEnumerable<Int2> rewards)
        {
            foreach (var reward in rewards)
                player.Grant(reward.field1, reward.field2);
        }

        public void Grant(IEnumerable<ItemInfo> items) => player.Grant(items.Select(item => new Int2(item.contentID, item.num)));

        /// <summary>Points for a pass, which count for the last one as well.</summary>
        public void AddPassPoints(int pass, int points)
        {
            player.Grant(pass, points);
            player.Grant(InitValueDefs.ID_DoubleTaskScore5, points);
        }

        /// <summary>What most won battles bring.</summary>
        /// <param name="heroes">Who fought, and learns from it.</param>
        public void Win(int exp, int heroExp, IEnumerable<int> heroes, IEnumerable<ItemInfo> items)
        {
            player.Avatar.PayEnsurance = Math.Min(player.Avatar.PayEnsurance + 1, InitValueDefs.FullSavings);
            var bonus = player.Avatar.MultiExp;
            player.AddExp(ACommonUtils.Raise(exp, bonus));
            player.Grant(items);
            foreach (var id in heroes)
                if (player.Heroes.TryGetValue(id, out var hero))
                    hero.OnAddExp(ACommonUtils.Raise(heroExp, bonus));
        }

        void Grant(ZOR_Data_HeroBase hero, int amount)
        {
            if (!player.Heroes.ContainsKey(hero.Id))
            {
                player.AddHero(hero);
                PresentCommands.Joined(player, hero.Id);
                amount--;
            }

            player.Avatar.BagComponent.AddItemByNum(hero.HeroFragmentId, (int)Math.Min((long)hero.HeroFragmentCount * amount, int.MaxValue));
        }

        /// <summary>Takes note that something was received which an avatar gets once.</summary>
        /// <param name="list">The parameter that lists what was received.</param>
        /// <returns>Whether it is the first time.</returns>
        public bool Once(string list, int id)
        {
            if (player.Avatar.CheckParamList(list, id))
                return false;
            player.Avatar.AddToParamList(list, id);
            return true;
        }

        /// <summary>Counts one more use of something that is limited, unless the limit is reached.</summary>
        public bool Limit(string counter, int limit)
        {
            if (player.Avatar.GetIntParamValue(counter) >= limit)
                return false;
            player.Avatar.AddParamValue(counter, 1, true);
            return true;
        }
    }

    /// <summary>Rewards as tables hold them, in the form in which clients hear of them.</summary>
    public static List<ItemInfo> List(IEnumerable<Int2> rewards, int times = 1) => [.. rewards.Select(reward => new ItemInfo { contentID = reward.field1, num = reward.field2 * times })];

    /// <summary>Some ids stand for what is chosen while the game runs.</summary>
    internal static int Meant(Player player, int id) => id switch
    {
        InitValueDefs.ID_BlackHero => player.Avatar.BlackHero,
        InitValueDefs.ID_DoubleTaskHero => player.Avatar.DoubleTaskHero,
        InitValueDefs.ID_XianshikcHero => player.Avatar.ServerCouponHeroID,
        InitValueDefs.ID_TrialHero3 => MonthHero(player.Avatar.Rules),
        InitValueDefs.ID_TrialHero_Fragment => player.Tables.HeroBase.GetElement(MonthHero(player.Avatar.Rules))?.HeroFragmentId ?? id,
        _ => player.Avatar.Rules.Items.ItemTranslation(id),
    };

    /// <summary>The guest of these two weeks, for whom golden boats look.</summary>
    public static int MonthHero(GameRules rules) => rules.Tables.TrailHero.FirstOrDefault(guest => guest.month == rules.Clock.TwoWeekIndex1to12)?.heroID ?? 0;

    /// <summary>Whoever may fight for everybody in live matches: that guest, and the hero of the month's card.</summary>
    public static bool IsLent(GameRules rules, int hero) =>
        rules.Tables.HeroBase.Contains(hero) && (hero == MonthHero(rules) || hero == rules.Tables.MonthSubscriptionHeroes.GetElement(rules.Clock.Now.Month)?.heroID);

    /// <summary>The parameter that holds the amount of a resource; null for what lies in the bag.</summary>
    static string? ParamOf(Player player, int id) => id switch
    {
        InitValueDefs.ID_ENERGY => ParamNameDefs.Energy,
        >= FirstItem => null,
        _ => player.Tables.ItemParams.GetElement(id)?.ParamDBName is { Length: > 0 } name ? name : throw new InvalidDataException($"No resource {id}"),
    };
}
