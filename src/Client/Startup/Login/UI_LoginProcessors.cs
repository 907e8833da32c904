/*
 * Starts a login from a typed name and password. The button, submitting the password field and the
 * gate event all end in OnLoginButton, which stops at an empty name, updates the remembered name,
 * shows the waiting prompt and only then calls NormalLogin. Only the name is stored here, not the
 * password.
 */
using Shared.Util;

namespace Client.Startup.Login;

/// <summary>The login screen of builds whose players have a name and a password instead of a platform's account.</summary>
public sealed partial class UI_LoginProcessors : LoginPanel
{
    const string UserNameKey = "UserName";

    protected override (Label Name, Image State) ServerBox => (serverName, serverStateImage);

    protected override string Refusal => "Login_WrongPassword";

    public override void OnInit()
    {
        usernameInputField.Text = PlayerPrefsManager.GetString(UserNameKey, "");
        // The stored key doubles as the state of the toggle, so unticking it and logging in clears
        // both for the next time.
        saveIdToogle.IsOn = PlayerPrefsManager.HasKey(UserNameKey);
        usernameInputField.Submitted = _ => passwordInputField.Focus();
        passwordInputField.Submitted = _ => OnLoginButton();
        loginButton.Clicked = OnLoginButton;
        changeServerButton.Clicked = static () => UIManager.Instance.OpenUIWindow(UITYPE.UI_SelectServer);
    }

    protected override void OnGateEvent() => OnLoginButton();

    void OnLoginButton()
    {
        var account = Game.userName = usernameInputField.Text;
        if (account == "")
        {
            AOutput.Log("No account was entered");
            GameCommon.Refuse("CommonInputAccount");
            return;
        }

        if (saveIdToogle.IsOn)
            PlayerPrefsManager.SetString(UserNameKey, account);
        else
            PlayerPrefsManager.DeleteKey(UserNameKey);
        // PreventionIndulgeManager treats a Tourist without a bound account as a guest.
        SdkPlugins.currentLoginType = LoginType.Tourist;
        NetPromptManager.Instance.AddConnectingPrompt(LoginPrompt, 10, new(mErrorEvent: _ => GiveUp()));
        Game.NormalLogin(account, passwordInputField.Text);
    }
}
