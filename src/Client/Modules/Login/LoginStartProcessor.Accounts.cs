using Client.Api;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Modules.Login;

/// <summary>Ties a guest's avatar to an account of a platform, and unties it.</summary>
public sealed partial class LoginStartProcessor
{
    /// <summary>Of the account that the server was asked to link; null while it owes no answer.</summary>
    string? bindClientToken;

    /// <summary>What was asked over a lost link is never answered.</summary>
    void ForgetLinking() => (bindClientToken, SdkPlugins.isUnbinding) = (null, false);

    void BindAccount(string account, string clientToken)
    {
        SdkPlugins.isBindWanted = false;
        bindClientToken = clientToken;
        AClientApis.AccountBind(SdkPlugins.openUDID, account, (int)SdkPlugins.currentBindType, false);
    }

    void OnAccountBindEvent(GCBindResult.EResult result)
    {
        AOutput.Log($"Linking the account: {result}");
        if (bindClientToken is not { } token)
            return;
        bindClientToken = null;
        switch (result)
        {
            case GCBindResult.EResult.Success:
                GameCommon.Tell("Login_BindSuccess", TipsType.Reward);
                SdkPlugins.BindingAccountSuccess(token);
                break;
            case GCBindResult.EResult.SysErr:
                GameCommon.Refuse("Login_BindFail");
                break;
            case GCBindResult.EResult.TempUserNameBound:
                GameCommon.Refuse("Login_TempUserNameBound");
                break;
            case GCBindResult.EResult.AccountBound:
                GameCommon.Confirm(LanguageManager.GetValue("Login_AccountBound"), () => SdkPlugins.ChangeLoginInfo(token), onTop: true);
                break;
        }
    }

    static void OnAccountUnbindEvent(AccountUnbindEvent answer)
    {
        // The guest's name lets its owner in and stays out of the log.
        AOutput.Log($"Unlinking the account: {answer.eResult}");
        var isAsked = SdkPlugins.isUnbinding;
        SdkPlugins.isUnbinding = false;
        if (isAsked && answer.eResult == GCUnbindResult.EResult.Success)
            SdkPlugins.CancelAccountBind(answer.guestAccount);
    }
}
