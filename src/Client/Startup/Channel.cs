namespace Client.Startup;

/// <summary>Where this build is sold. Written by name or number in the package.</summary>
public enum Channel
{
    AndroidTest = 0,
    AppleUSA = 1,
    TencentYYB = 2,
    AppleCHN = 3,
    TapTap = 4,
    Qihoo360 = 5,
    YiJie = 6,
    BiliBili = 7,
    HuaWei = 8,
    XiaoMi = 9,
    OPPO = 10,
    Google = 11,
}
