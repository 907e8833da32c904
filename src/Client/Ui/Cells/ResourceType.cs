/*
 * Names the item ids of resources; NormalResource casts a member to int to open the item's
 * explanation, so a number must stay equal to its item id and cannot be reassigned freely.
 */
namespace Client.Ui.Cells;

/// <summary>What players own and spend; the values are item ids.</summary>
public enum ResourceType
{
    None = 0,
    Exp = 1000,
    Money = 1001,
    Diamonds = 1002,
    FGift = 1003,
    GuildCurrency = 1004,
    PvpScore = 1005,
    QuitGuild = 1006,
    GuildReservefund = 1008,
    SevenLoginScore = 1009,
    TowerScore = 1016,
    VipExp = 1032,
    SweepTicket = 100026,
    Stamina = 100027,
    BlueShadowCard = 110121,
    PurpleShadowCard = 110122,
    JinShadowCard = 110123,
    ExpeditionaryCoin = 110127,
    RefreshTicket = 110128,
    BlackShadowCard = 110134,
    HeroSkinTicket = 110139,
    YueHuaShi = 110141,
    VipLevel = 200001,
}
