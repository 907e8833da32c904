using Shared.Tables;
using Shared.Util;

namespace Shared.Model;

/// <summary>A kind of boat that looks for heroes: what it takes, who may come with it and who comes for certain.</summary>
/// <param name="Id">The number that requests carry.</param>
/// <param name="Counter">Which of the avatar's counters tells how many boats have left since the best came; two kinds share one.</param>
/// <param name="SureRow">The setting that says with which boat the best comes for certain; 0 where nobody is promised.</param>
/// <param name="Best">How many stars the best are born with.</param>
public sealed record DrawKind(int Id, int Counter, int SureRow, int Best)
{
    public const int Paper = 1, Brass = 3, Golden = 5, Wish = 6, Festival = 18, Black = 19;

    /// <summary>What a wish costs in diamonds.</summary>
    public const int DiamondPrice = 500;

    /// <summary>Comes with everybody's first brass boat, which is free.</summary>
    public const int FirstGuest = 10101;

    /// <summary>Setting: what festivals are paid with.</summary>
    const int FestivalTicket = 6;

    static readonly DrawKind[] All = [new(Paper, 0, 7, 1), new(Brass, 1, 8, 2), new(Golden, 3, 9, 3), new(Wish, 3, 9, 3), new(Festival, 4, 0, 3), new(Black, 5, 14, 3)];

    public static DrawKind? Of(int id) => Array.Find(All, kind => kind.Id == id);

    /// <summary>The best is always the same person: the one whom the boat looks for.</summary>
    public bool LooksForOne => Id is Festival or Black;

    public int Ticket(GameTables tables) => Id switch
    {
        Paper => InitValueDefs.BaseTickPullID,
        Brass => InitValueDefs.AdvanceTickPullID,
        Festival => Setting(tables, FestivalTicket),
        Black => InitValueDefs.BlackTickPullID,
        _ => InitValueDefs.FocusedTickPullID,
    };

    /// <summary>The best comes at the latest with this boat; 0 for no promise.</summary>
    public int Sure(GameTables tables) => Setting(tables, SureRow);

    /// <summary>Boats until the best comes for certain, that one included.</summary>
    public int Left(AAvatarCommon avatar) => IsFirst(avatar) ? 1 : Math.Max(Sure(avatar.Rules.Tables) - avatar.GetCouponMustDrop(Counter), 0);

    /// <summary>Tickets that so many boats take.</summary>
    public int Price(AAvatarCommon avatar, int boats) => IsFirst(avatar) ? boats - 1 : boats;

    public bool IsFirst(AAvatarCommon avatar) => Id == Brass && avatar.GetParamDictionaryValue(ParamNameDefs.LRecurithCount, Id) == 0;

    /// <summary>Weights of things (0) and of heroes by the stars that they are born with. The server draws by these rows and players read them.</summary>
    public IReadOnlyList<Int2> Chances(AItemDataManager items) => items.GetCommonArgument($"Draw{Id}").int2Values;

    /// <summary>The things, all equally likely, with their counts.</summary>
    public IReadOnlyList<Int2> Things(AItemDataManager items) => items.GetCommonArgument($"DrawItems{Id}").int2Values;

    public static List<int> Born(GameTables tables, int stars) =>
        [.. tables.HeroBase.Where(hero => hero.Enable == 1 && hero.InitHero_star_lv == stars).Select(hero => hero.Id)];

    static int Setting(GameTables tables, int row) => PackedText.Int(tables.GameConfig.GetElement(row)?.Value);
}
