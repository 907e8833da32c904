using System.Globalization;
using Server.World;
using Shared.Net.Packets;
using Shared.Util;

namespace Server.Commands;

/// <summary>Mails wait until they are deleted or have grown too old. What is attached can be taken once.</summary>
static class MailCommands
{
    // States; a new mail has 0.
    const int Read = 1;
    const int Taken = 2;

    const int DaysKeptRow = 16;
    const int DaySeconds = 86400;

    public static void Register(CommandTable on, GameWorld world)
    {
        on.On<CGSelectMailListRequest, GCSelectMailListResult>((player, _, answer) => SelectMailList(world, player, answer));
        on.On<CGSelectMailRequest, GCSelectMailResult>(SelectMail);
        on.On<CGExtractMailAttachmentRequest, GCExtractMailAttachmentResult>((player, request, answer) => ExtractMailAttachment(world, player, request, answer));
        on.On<CGDeleteMailRequest, GCDeleteMailResult>((player, request, answer) => DeleteMail(world, player, request, answer));
        on.On<CGDeleteAllReadMailRequest, GCDeleteAllReadMailResult>((player, _, _) => DeleteAllReadMail(player));
    }

    static void SelectMailList(GameWorld world, Player player, GCSelectMailListResult answer)
    {
        RemoveOld(world, player);
        answer.mails = [.. player.Mails.All.Reverse()];
    }

    static void SelectMail(Player player, CGSelectMailRequest request, GCSelectMailResult answer)
    {
        answer.mailID = request.mailID;
        if (Find(player, request.mailID) is not { } mail)
        {
            answer.result = GCSelectMailResult.EResult.SelectInvalidMailID;
            return;
        }

        mail.state = Math.Max(mail.state, Read);
        player.Mails.Put(mail);
        (answer.subject, answer.content, answer.sendTime, answer.attachmentIDs, answer.state) =
            (mail.subject, mail.content, mail.sendtime, mail.sAttachment, mail.state);
    }

    static void ExtractMailAttachment(GameWorld world, Player player, CGExtractMailAttachmentRequest request, GCExtractMailAttachmentResult answer)
    {
        answer.mailID = request.mailID;
        answer.result = Find(player, request.mailID) is not { } mail ? GCExtractMailAttachmentResult.EResult.ExtractInvalidMailID
            : !Take(world, player, mail) ? GCExtractMailAttachmentResult.EResult.ExtractHaveDone
            : GCExtractMailAttachmentResult.EResult.ExtractSucc;
    }

    static void DeleteMail(GameWorld world, Player player, CGDeleteMailRequest request, GCDeleteMailResult answer)
    {
        answer.mailID = request.mailID;
        if (Find(player, request.mailID) is { } mail)
            Remove(world, player, mail);
        else
            answer.result = GCDeleteMailResult.EResult.DeleteInvalidMailID;
    }

    static void DeleteAllReadMail(Player player)
    {
        // A gift that was not taken is no reason to lose it.
        foreach (var mail in player.Mails.All.Where(m => m.state == Taken || m.state == Read && m.sAttachment.Length == 0).ToList())
            player.Mails.Remove(Key(mail));
    }

    public static void Send(Player player, string subject, string content, IEnumerable<Int2> attachment) =>
        Send(player, subject, content, string.Join('|', attachment.Select(item => FormattableString.Invariant($"{item.field1},{item.field2}"))));

    /// <param name="attachment">Items as "id,count", joined by "|".</param>
    public static void Send(Player player, string subject, string content, string attachment)
    {
        player.Mails.Put(new()
        {
            mailID = (player.Mails.All.Select(Key).DefaultIfEmpty().Max() + 1).ToString(CultureInfo.InvariantCulture),
            subject = subject,
            content = content,
            sendtime = player.Avatar.Rules.Now,
            sAttachment = attachment,
        });
        player.HasNewMail = true;
    }

    /// <summary>A letter in place of earlier ones about the same: however often others change their minds, the last word is enough.</summary>
    public static void SendAgain(Player player, string subject, string content)
    {
        foreach (var earlier in player.Mails.All.Where(mail => mail.subject == subject).ToList())
            player.Mails.Remove(Key(earlier));
        Send(player, subject, content, "");
    }

    /// <summary>Takes everything that is attached anywhere and clears the box.</summary>
    public static void TakeAll(GameWorld world, Player player)
    {
        RemoveOld(world, player);
        foreach (var mail in player.Mails.All.ToList())
            Take(world, player, mail);
        player.Mails.Clear();
    }

    /// <summary>What came while a player was away has its whole time from now on.</summary>
    public static void Keep(Player player)
    {
        foreach (var mail in player.Mails.All.Where(mail => mail.sendtime > player.Avatar.LastLoginTime).ToList())
            player.Mails.Put(mail.With(kept => kept.sendtime = player.Avatar.Rules.Now));
    }

    /// <param name="isTold">No screen shows what was attached, so the client is asked to.</param>
    static bool Take(GameWorld world, Player player, MailItemInfo mail, bool isTold = false)
    {
        if (mail.state == Taken)
            return false;
        foreach (var item in mail.sAttachment.Split('|', StringSplitOptions.RemoveEmptyEntries))
        {
            try
            {
                if (item.Split(',') is not [var id, var count])
                    continue;
                var (thing, amount) = (int.Parse(id, CultureInfo.InvariantCulture), int.Parse(count, CultureInfo.InvariantCulture));
                player.Grant(thing, amount);
                if (isTold)
                    player.Announce(Rewards.Meant(player, thing), amount);
            }
            catch (InvalidDataException error)
            {
                // An update may have dropped it since, and the rest is still the player's.
                world.Log.log($"{player.Avatar.AvatarName} gets a letter without \"{item}\": {error.Message}", ELogLevel.Error);
            }
        }

        // Replaced, not changed: an answer with the letter as it was may not have left yet.
        player.Mails.Put(mail.With(static taken => (taken.state, taken.sAttachment) = (Taken, "")));
        return true;
    }

    static void RemoveOld(GameWorld world, Player player)
    {
        var days = int.Parse(world.Rules.Tables.GameConfig.GetElement(DaysKeptRow)!.Value, CultureInfo.InvariantCulture);
        foreach (var mail in player.Mails.All.Where(mail => mail.sendtime + (long)days * DaySeconds < world.Rules.Now).ToList())
        {
            Take(world, player, mail, isTold: true);
            player.Mails.Remove(Key(mail));
        }
    }

    /// <summary>A letter never takes along what is attached to it.</summary>
    static void Remove(GameWorld world, Player player, MailItemInfo mail)
    {
        Take(world, player, mail);
        player.Mails.Remove(Key(mail));
    }

    static MailItemInfo? Find(Player player, string id) =>
        int.TryParse(id, NumberStyles.None, CultureInfo.InvariantCulture, out var key) ? player.Mails[key] : null;

    static int Key(MailItemInfo mail) => int.Parse(mail.mailID, CultureInfo.InvariantCulture);
}
