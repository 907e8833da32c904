using Client.Api;
using Engine.Ui.Layouts;
using Shared.Net.Packets;

namespace Client.Startup.Login;

/// <summary>The account's avatars on this server: to start with one, or to change to another from the city.</summary>
[Panel(UITYPE.UI_SelectAvatar, "Game/UI/Login/UI_SelectAvatar")]
public sealed partial class UI_SelectAvatar : UIBase
{
    internal const string AutoLogin = nameof(AutoLogin);

    internal static bool IsInCity => SceneManager.Instance.sceneType == SceneType.CityMain;

    public override void OnShow()
    {
        base.OnShow();
        closebutton.Node.Active = IsInCity;
        closebutton.Clicked = CloseUI;
        newAvatarButton.Clicked = static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_CreateAvatar);
        autoLoginToggle.Clicked = () =>
        {
            GameMain.Instance.IsAutoLoginAvatar = GameMain.Instance.IsAutoLoginAvatar == "" ? AutoLogin : "";
            ChangeAutoLogin();
        };
        ChangeAutoLogin();
    }

    public override void Refresh() => avatarPrefab.Fill(GameMain.Instance.mAvatarsList, (item, avatar) => item.SetData(avatar));

    void ChangeAutoLogin() => checkmarkAutoLogin.Node.Active = GameMain.Instance.IsAutoLoginAvatar != "";
}

public sealed partial class AvatarItem : LayoutScript
{
    public void SetData(AvatarInfo avatar)
    {
        // The list is as old as the login, and whoever plays now may have another name and level since then.
        var player = AClientApis.myAvatar is { } present && present.AvatarID == avatar.avatarID ? present : null;
        nameText.Text = player?.AvatarName ?? avatar.nickName;
        heroitem.SetData(player?.HeadImage ?? avatar.headImage, 1, player?.Level ?? avatar.level, nameText.Text, 1, player?.HeadImageBorder ?? avatar.headImageBorder);
        enterGameButton.Node.Active = player is null;
        enterGameButton.Clicked = () => Enter(avatar.avatarID);
        buttonText.Text = LanguageManager.GetValue(UI_SelectAvatar.IsInCity ? "SelectAvatar_ChangeAvatar" : "SelectAvatar_EnterGame");
    }

    static void Enter(string avatar)
    {
        var game = GameMain.Instance;
        if (UI_SelectAvatar.IsInCity)
        {
            // The next login finds this one as the last.
            game.LastLoginAvatarId = avatar;
            game.LoginOut();
            return;
        }

        (game.isNewAccount, game.avatarID) = (false, avatar);
        AClientApis.SelectAvatar(avatar, SdkPlugins.deviceToken);
    }
}
