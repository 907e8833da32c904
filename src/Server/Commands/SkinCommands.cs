/*
 * Sells skins and puts them on heroes. Bought skins are listed in a parameter of the avatar, not
 * on the hero, while the chosen one is kept in the hero's SkinID.
 */
using Server.World;
using Shared.Model;
using Shared.Net.Packets;

namespace Server.Commands;

/// <summary>Outfits of heroes. They belong to the player, who may buy one before its hero comes.</summary>
static class SkinCommands
{
    /// <summary>Others are won at festivals.</summary>
    const int Sold = 1;

    public static void Register(CommandTable on)
    {
        on.On<CGUnlockSkinRequest, GCUnlockSkinResult>((player, request, answer) =>
        {
            // The order matters: Pay runs only for a sold skin that is still locked, and Once
            // notes it only after the price is paid. When a step fails, skinID stays unset in the
            // answer.
            if (player.Tables.HeroSkin.GetElement(request.skinID) is { Channel: Sold } skin && !player.Avatar.IsSkinUnlocked(skin.Id)
                && player.Pay(skin.Cost.field1, skin.Cost.field2) && player.Once(ParamNameDefs.UnlockedSkins, skin.Id))
                answer.skinID = skin.Id;
        });
        on.On<CGChangeSkinRequest, GCChangeSkinResult>((player, request, answer) =>
        {
            (answer.heroID, answer.skinID) = (request.heroID, request.skinID);
            // Skin 0 asks only for the hero; others must belong to that hero and be unlocked.
            answer.bSuccess = player.Heroes.TryGetValue(request.heroID, out var hero)
                && (request.skinID == 0 || player.Tables.HeroSkin.GetElement(request.skinID)?.HeroId == request.heroID && player.Avatar.IsSkinUnlocked(request.skinID));
            if (answer.bSuccess)
                hero!.SkinID = request.skinID;
        });
    }
}
