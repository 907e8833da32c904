using System.Globalization;
using Server.World;
using Shared.Net.Packets;
using Shared.Tables;

namespace Server.Commands;

/// <summary>Codes that bring gifts. A player gets one gift of each kind.</summary>
static class GiftCodeCommands
{
    /// <param name="Kind">From 1 to 99; 0 for codes that may come on top of all others.</param>
    /// <param name="IsForOne">Only the first player who redeems it gets the gift.</param>
    sealed record Code(string Text, int Kind, (int Id, int Amount)[] Gift, DateTime? Ends = null, bool IsForOne = false);

    static readonly Code[] Codes =
    [
        new("LANTERN", 1, [(InitValueDefs.ID_GOLD, 10_000), (100002, 5)]),
        new("AHOY", 1, [(InitValueDefs.ID_GOLD, 10_000), (100002, 5)]),
        new("REGATTA", 2, [(110121, 2)]),
        new("FIRSTLIGHT", 0, [(110122, 1)], IsForOne: true),
        new("MAIDENVOYAGE", 3, [(110121, 5)], Ends: new(2026, 6, 1)),
    ];

    public static void Register(CommandTable on, GameWorld world) =>
        on.On<CGUseGiftCodeRequest, GCUseGiftCodeResult>((player, request, answer) => answer.eResult = Redeem(world, player, request.code));

    static GCUseGiftCodeResult.EResult Redeem(GameWorld world, Player player, string text)
    {
        // Chinese input methods may write wide letters, which look the same to whoever types them.
        var code = Array.Find(Codes, code => CultureInfo.InvariantCulture.CompareInfo.Compare(code.Text, text.Trim(), CompareOptions.IgnoreCase | CompareOptions.IgnoreWidth) == 0);
        if (code is null)
            return GCUseGiftCodeResult.EResult.InvalidCode;
        if (code.Ends < world.Rules.Clock.Now)
            return GCUseGiftCodeResult.EResult.CodeExpired;
        if (code.Kind > 0 && player.Avatar.OnDetectedGiftCodeType(code.Kind))
            return GCUseGiftCodeResult.EResult.SameTypeUsed;
        if (code.IsForOne && !world.Store.UseCode(code.Text))
            return GCUseGiftCodeResult.EResult.CodeUsed;

        if (code.Kind > 0)
            player.Avatar.AddUsedGiftCodeType(code.Kind);
        foreach (var (id, amount) in code.Gift)
        {
            player.Grant(id, amount);
            player.Announce(id, amount);
        }

        return GCUseGiftCodeResult.EResult.Success;
    }
}
