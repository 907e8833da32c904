using Client.Api;
using Client.Battle.Flow;
using Shared.Battle;
using Shared.Net.Packets;
using Shared.Tables;
using Shared.Util;

namespace Client.Modules;

/// <summary>The player's live match, as far as the server has told.</summary>
public sealed class DuelData
{
    /// <summary>The present bout, or the last one.</summary>
    public LiveRecords? Bout { get; private set; }

    public RealtimeAvatarInfo? Opponent { get; set; }

    /// <summary>The opponent has lost the link, and the server gives the orders.</summary>
    public bool IsOpponentAway { get; set; }

    /// <summary>How the match has ended; null while it goes on.</summary>
    public RealtimeSessionInform? End { get; private set; }

    public bool IsRunning => Bout is not null && End is null;

    public BATTLE_SIDE OwnSide => Bout is { Start.avatarIDA: var a } && a == Id ? BATTLE_SIDE.A : BATTLE_SIDE.B;

    /// <summary>Bouts that each side has won.</summary>
    public int WonByA { get; private set; }
    public int WonByB { get; private set; }

    /// <summary>Whether the player has won the match, or the last bout while it goes on.</summary>
    public bool HasWon => (End?.loserID ?? Bout?.Loser) != Id;

    /// <summary>The team that has to change goes as it stands after this, by the server's clock.</summary>
    public DateTime ChoiceEnds { get; private set; }

    // Where the player stood before this match.
    public int lastrealtimeScore { get; private set; }
    public int lastRealTimeBracket { get; private set; }
    public int lastrealtimeRank { get; private set; }

    /// <summary>The player has reached a new bracket and was not told yet. Both moments are told as <see cref="DuelBracketEvent"/>.</summary>
    public bool isEnterNewBracket
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            ModuleEventManager.DispatchEvent(new DuelBracketEvent());
        }
    }

    static string? Id => AClientApis.myAvatar?.AvatarID;

    /// <returns>False when it is the bout that is known already, told once more after a lost link.</returns>
    public bool Begin(RealtimeSessionInform news)
    {
        Count(news);
        if (IsRunning && Bout!.Number == news.battleCount)
            return false;
        (Bout, End) = (new(news.battle!, news.battleCount), null);
        if (AClientApis.myAvatar is { } avatar)
            (lastrealtimeScore, lastRealTimeBracket, lastrealtimeRank) = (avatar.realtimeScore, avatar.realtimeBracket, avatar.realtimeRank);
        return true;
    }

    public void Wait(RealtimeSessionInform news)
    {
        Count(news);

        // After a lost link it is told once more, and the time has gone on.
        if (Bout?.Loser is null)
            ChoiceEnds = ApiDateTime.Now.AddSeconds(InitValueDefs.WaitingMaxSecond);
        Bout?.End(news.loserID);
    }

    public void Finish(RealtimeSessionInform news)
    {
        Count(news);
        End = news;
        Bout?.End(news.loserID);
    }

    /// <summary>The player has left the match.</summary>
    public void Leave() => (Bout, End) = (null, null);

    void Count(RealtimeSessionInform news)
    {
        var a = (news.battle ?? Bout?.Start)?.avatarIDA;
        WonByA = news.lBattleDatas.Find(side => side.avatarID != a)?.loseCount ?? 0;
        WonByB = news.lBattleDatas.Find(side => side.avatarID == a)?.loseCount ?? 0;
    }
}
