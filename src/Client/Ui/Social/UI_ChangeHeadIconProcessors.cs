/*
 * Lists the portraits and frames open to the player and puts a clicked one on. OnInit makes a tile
 * for each and keeps the tiles in two lists, which the two Update methods walk to mark the worn
 * one. Each kind also previews the other: portrait tiles carry the worn frame, and frame tiles the
 * worn portrait. A click runs through the tile's callback to WearPortrait or WearFrame, which
 * tells the server and redraws without waiting for an answer.
 */
using Client.Api;
using Engine.Ui;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Social;

/// <summary>The portraits and frames that the player may wear. A click puts one on.</summary>
[Panel(UITYPE.UI_ChangeHeadIconPanel, "Game/UI/ChangeHeadIconPanel/UI_ChangeHeadIconPanel", Bar = PanelBar.Standard)]
public sealed partial class UI_ChangeHeadIconProcessors : UIBase
{
    readonly List<HeroHeadFrameIcon> playerHeadFrameList = [];
    readonly List<HeroHeadIcon> playerHeadList = [];

    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        // With no avatar there is nothing to list, but the panel can still be closed, since that
        // button is wired first.
        if (AClientApis.myAvatar is not { } avatar)
            return;
        foreach (var frame in avatar.OnGetHeadFrames())
            playerHeadFrameList.Add(playerHeadFramePrefab.New().SetSprite(frame, WearFrame));
        foreach (var portrait in PortraitsOf(avatar))
            playerHeadList.Add(headIcon.New().SetSprite(portrait, WearPortrait));
        standardScrollView.Position = Vector2.Zero;
        unlockScrollView.Position = Vector2.UnitY;
        // Only after both lists are filled, as these two calls walk the tiles to mark them. A null
        // or empty HeadImageBorder counts as HeadFrames.Plain.
        UpdatePlayerHead(avatar.HeadImage);
        UpdatePlayerHeadFrame(avatar.HeadImageBorder is { Length: > 0 } worn ? worn : HeadFrames.Plain);
    }

    /// <summary>By privilege, then those of the player's heroes and of what these may wear.</summary>
    internal static IEnumerable<string> PortraitsOf(AAvatarClient avatar)
    {
        var channel = GameMain.Instance.channel.ToString();
        // The order of the parts is the order of the tiles. At VipLevel 3 the icons of rows with
        // an id up to 3 come first, then heroes owned, then skins that are unlocked and not hidden
        // for this channel. An empty name gives no tile.
        return GameTables.Current.VIPData.Where(vip => vip.id <= avatar.VipLevel).SelectMany(vip => vip.IconPack)
            .Concat(GameTables.Current.HeroBase.Where(hero => GameCommon.IsHaveHero(hero.Id)).Select(hero => hero.HeadResource))
            .Concat(GameTables.Current.HeroSkin.Where(skin => !skin.NotShowChannel.Contains(channel) && avatar.IsSkinUnlocked(skin.Id)).Select(skin => skin.HeadResource))
            .Where(name => name != "");
    }

    void UpdatePlayerHead(string name)
    {
        GameCommon.SetPlayerHead(headImage, name);
        foreach (var portrait in playerHeadList)
            portrait.SetState(name);
        foreach (var frame in playerHeadFrameList)
            frame.SetPortrait(name);
    }

    void UpdatePlayerHeadFrame(string name)
    {
        GameCommon.SetPlayerHeadFrame(headFrameImage, name);
        foreach (var frame in playerHeadFrameList)
            frame.SetState(name);
        foreach (var portrait in playerHeadList)
            portrait.SetFrame(name);
    }

    void WearPortrait(string name)
    {
        AClientApis.OnChangeHeadImage(name);
        FaceBookAnalyticsaManager.LogCustom_EventEvent("Profile_Avatar");
        UpdatePlayerHead(name);
    }

    void WearFrame(string name)
    {
        AClientApis.OnChangeHeadImageBorder(name);
        UpdatePlayerHeadFrame(name);
    }
}

public sealed partial class HeroHeadIcon : LayoutScript
{
    /// <summary>
    /// SetState compares this with the worn name, so SetSprite has to come first.
    /// </summary>
    string mHeroSpriteName = "";

    public HeroHeadIcon SetSprite(string name, Action<string> chosen)
    {
        mHeroSpriteName = name;
        GameCommon.SetPlayerHead(image, name);
        Node.Get<Button>()!.Clicked = () => chosen(name);
        // Handed back so that a new tile can be set up and added to its list in one expression.
        return this;
    }

    /// <param name="worn">The portrait that the player wears.</param>
    public void SetState(string worn) => selectImage.Node.Active = worn == mHeroSpriteName;

    public void SetFrame(string name) => GameCommon.SetPlayerHeadFrame(playerheadFrameIamge, name);
}

public sealed partial class HeroHeadFrameIcon : LayoutScript
{
    /// <summary>
    /// Holds the name of a frame here, in spite of the field's own name.
    /// </summary>
    string mHeroSpriteName = "";

    public HeroHeadFrameIcon SetSprite(string name, Action<string> chosen)
    {
        mHeroSpriteName = name;
        GameCommon.SetPlayerHeadFrame(playerheadFrameIamge, name);
        Node.Get<Button>()!.Clicked = () => chosen(name);
        return this;
    }

    /// <param name="worn">The frame that the player wears.</param>
    public void SetState(string worn) => selectImage.Node.Active = worn == mHeroSpriteName;

    public void SetPortrait(string name) => GameCommon.SetPlayerHead(image, name);
}
