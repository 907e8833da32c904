using Server.World;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>The verbs that most rules are made of.</summary>
static class Rewards
{
    const int FirstItem = 10_000;

    extension(Player player)
    {
        /// <summary>Takes an amount of a resource or item, or nothing when there is too little.</summary>
        public bool Pay(GameWorld world, int id, long amount)
        {
            if (amount < 0 || player.Owned(world, id) < amount)
                return false;
            if (id >= FirstItem)
                return player.Avatar.BagComponent.RemoveItemByNum(id, (int)amount);
            player.Avatar.AddParamValue(Resource(world, id), -amount, true);
            return true;
        }

        public long Owned(GameWorld world, int id) => id >= FirstItem
            ? player.Avatar.BagComponent.GetItemCountsByContentID(id)
            : player.Avatar.GetInt64ParamValue(Resource(world, id));

        /// <summary>Gives a resource, an item or a hero; a hero that is there already comes as its fragments.</summary>
        public void Grant(GameWorld world, int id, int amount)
        {
            if (amount <= 0)
                return;
            if (id == InitValueDefs.ID_EXP)
                player.AddExp(amount);
            else if (world.Rules.Tables.HeroBase.GetElement(id) is { } hero)
                player.GrantHero(world, hero);
            else if (id >= FirstItem)
                player.Avatar.BagComponent.AddItemByNum(id, amount);
            else
                player.Avatar.AddParamValue(Resource(world, id), amount, true);
        }

        public void Grant(GameWorld world, IEnumerable<ItemInfo> items)
        {
            foreach (var item in items)
                player.Grant(world, item.contentID, item.num);
        }

        void GrantHero(GameWorld world, ZOR_Data_HeroBase hero)
        {
            if (player.Heroes.ContainsKey(hero.Id))
                player.Avatar.BagComponent.AddItemByNum(hero.HeroFragmentId, hero.HeroFragmentCount);
            else
                player.AddHero(hero);
        }
    }

    static string Resource(GameWorld world, int id) =>
        world.Rules.Tables.ItemParams.GetElement(id)?.ParamDBName is { Length: > 0 } name ? name : throw new InvalidDataException($"No resource {id}");
}
