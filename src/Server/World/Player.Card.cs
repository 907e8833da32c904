using Server.Commands;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.World;

// What others see of a player. It is stored, so that whoever looks at a hundred players reads a hundred cards, and not all that they own.
public sealed partial class Player
{
    /// <summary>Change with fights and are on no card. Any other value that changes has the card drawn anew.</summary>
    static readonly HashSet<string> Private =
    [
        ParamNameDefs.Exp, ParamNameDefs.Gold, ParamNameDefs.Energy, ParamNameDefs.RestoreEnergyTime, ParamNameDefs.LPVECount, ParamNameDefs.ChatPoint, ParamNameDefs.ChatPointLastTime,
        ParamNameDefs.TotalStar, ParamNameDefs.PayEnsurance, .. AAvatarCommon.DoubleTaskIntParams,
    ];

    /// <summary>The line-ups that lists show.</summary>
    static readonly int[] Shown = [InitValueDefs.PveHeroQueueType, InitValueDefs.ArenaHeroQueueType, InitValueDefs.GuildMateHeroQueueType];

    Records<CaptainCard> Cards { get; } = new(CardKind, _ => 0);

    public const string CardKind = "card";

    /// <summary>As of the last command that was stored.</summary>
    public CaptainCard Card
    {
        get
        {
            if (Cards[0] is null)
                Cards.Put(DrawCard());
            return Cards[0]!;
        }
    }

    CaptainCard DrawCard()
    {
        var (wins, losses) = ArenaFights.Score(this);
        return new()
        {
            avatarID = Id,
            name = Avatar.AvatarName,
            headImage = Avatar.HeadImage,
            headImageBorder = Avatar.HeadImageBorder,
            level = Avatar.Level,
            vipLevel = Avatar.VipLevel,
            guildName = Avatar.CurGuildName,
            lastLogin = Avatar.LastLoginTime,
            towerTime = Avatar.GetIntParamValue(ParamNameDefs.TowerCostTime),
            arenaWins = wins,
            arenaLosses = losses,

            // A line-up that was never set is that of the campaign.
            teams = [.. Shown.Select(queue => new HeroList { lHeroes = LineUp(queue) == queue ? DescribeTeam(queue) : [] })],
            trio = [.. TrioCommands.Teams(this).Select(team => team.With(team => team.lHeroes = ArenaFights.Cards(team.lHeroes)))],
        };
    }
}

static class CaptainCards
{
    extension(CaptainCard card)
    {
        /// <summary>What somebody is known by today. Their old name may be somebody else's by now.</summary>
        public (string Name, string Portrait, string Frame) Face => (card.name, card.headImage, card.headImageBorder);

        public List<HeroInfo> Team(int queue = InitValueDefs.PveHeroQueueType) => card.teams[queue].lHeroes is { Count: > 0 } team ? team : card.teams[0].lHeroes;
    }
}
