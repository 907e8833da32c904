/*
 * Numbers the kinds of sign-in. The values leave the program: UI_PreventionIndulge sends the
 * current one as partnerID, so renumbering a member changes that request.
 */
namespace Client.Startup.Login;

/// <summary>How the player signs in.</summary>
public enum LoginType
{
    None = 0,
    Tourist = 3,
    FaceBook = 26,
    Google = 27,
    YYBWeChatAndroid = 29,
    WeChatiOS = 30,
    YYBQQ = 31,
    TencentQQ = 32,
    Qihoo360 = 33,
    WeChatAndroid = 34,
    YiJie = 36,
    BiliBili = 37,
    AndroidBaseLogin = 38,
    Apple = 39,
    OPPO = 40,
    WeChatiOS_F = 41,
    XiaoMi = 42,
    YingyongbaoQQ = 43,
}
