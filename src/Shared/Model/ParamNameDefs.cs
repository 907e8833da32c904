using System.Collections.Concurrent;
using Shared.Tables;
using Shared.Util;

namespace Shared.Model;

/// <summary>Parameter names and their keys: code speaks of names, the wire of keys.</summary>
public static partial class ParamNameDefs
{
    public const string MaxHP = "MaxHp";
    public const string CurHp = "CHP";

    // A number is appended to these, to some of them after an underscore.
    public const string HeroSlot = "hs_";
    public const string HeroesSkillQueuePre = "hsq";
    public const string SuperSkillIDPre = "sskid";
    public const string HeroesSkillQueueEnablePre = "hsqe";
    public const string PayCouponPre = "cpp_";
    public const string PayCouponIDPre = "cppid_";
    public const string PayCouponReceivePre = "cppr_";
    public const string PayCouponExpireDate = "cpped_";
    public const string SubscriptionReceipt = "msbr";
    public const string SubscriptionReceiptCheckTime = "msbrt";
    public const string SubscriptionReceiptBoughtMonth = "msbm_";
    public const string PayGiftPackagePre = "pgp_";
    public const string PayTypePre = "ptp_";
    public const string ComboCountPre = "ccp_";
    public const string DailyFarmRewardCountPre = "frc_";
    public const string WeaponPre = "wp_";
    public const string EquipMultiPointPre = "emp_";

    public const int HeroSlotCount = MaxHeroInQueueCount + 1;
    public const int MaxHeroInQueueCount = InitValueDefs.TeamHeroCount;

    static readonly ConcurrentDictionary<string, int> dDefs = new();
    static readonly ConcurrentDictionary<int, string> dIndexedDefs = new();

    // A few names of different objects share a key. Listing all names here, the avatar's first, settles what a key
    // means, and lets pushed keys be named before any object exists.
    static ParamNameDefs()
    {
        foreach (var name in Names)
            GetIndex(name);
        for (var slot = 0; slot < HeroSlotCount; slot++)
        {
            GetIndex($"{WeaponPre}{slot}");
            GetIndex($"{EquipMultiPointPre}{slot}");
        }
    }

    /// <summary>The key of a name.</summary>
    public static int GetIndex(string name) => dDefs.GetOrAdd(name, static name =>
    {
        var key = CRC.CRC16(name);
        dIndexedDefs.TryAdd(key, name);
        return key;
    });

    /// <summary>The name of a key, or "param" and the key if nobody has used such a name yet.</summary>
    public static string GetDef(int key) => dIndexedDefs.TryGetValue(key, out var name) ? name : $"param{key}";
}
