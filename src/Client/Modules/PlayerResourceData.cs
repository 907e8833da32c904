using Client.Api;
using Shared.Tables;

namespace Client.Modules;

/// <summary>How much the player holds of anything that has an id.</summary>
public sealed class PlayerResourceData
{
    const int FirstItem = 10000;

    public long GetResourceNum(ResourceType type) => GetResourceNum((int)type);

    public long GetResourceNum(int id)
    {
        if (AClientApis.myAvatar is not { } avatar)
            return 0;
        return (ResourceType)id switch
        {
            ResourceType.Money => avatar.Gold,
            ResourceType.Diamonds => avatar.Money,
            ResourceType.FGift => avatar.FriendGift,
            ResourceType.GuildCurrency => avatar.GuildMateGold,
            ResourceType.PvpScore => avatar.PVPScore,
            ResourceType.GuildReservefund => avatar.IsInGuild ? avatar.myGuildInfo?.guildGold ?? 0 : 0,
            ResourceType.SevenLoginScore => avatar.LoginScore,
            ResourceType.Stamina => avatar.Energy,
            _ when id < FirstItem => GameTables.Current.ItemParams.GetElement(id) is { ParamDBName: { Length: > 0 } name } ? avatar.GetInt64ParamValue(name) : 0,
            _ => DataManager.Instance.bagData.GetItemCount(id),
        };
    }
}
