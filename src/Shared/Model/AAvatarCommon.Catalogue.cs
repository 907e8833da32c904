/*
 * Builds the names of avatar parameters that come in families, by queue, shop, payment type or
 * table row, and registers them. The static name methods are shared by registration and lookup, so
 * changing a format there changes both, and values kept under the old name would no longer be
 * found. Names composed from constants go straight to Regist, while names that depend on table
 * rows pass through RegistFromTable, which compares them with what is registered already. That
 * check sees only earlier registrations, so the order of the calls decides which parameter keeps a
 * disputed key.
 */
using Shared.Tables;
using Shared.Util;

namespace Shared.Model;

// The parameters whose names are built from numbers or tables.
public partial class AAvatarCommon
{
    /// <summary>How many heroes' skills come together in a combo.</summary>
    public const int SmallestCombo = 2, LargestCombo = 5;

    /// <summary>
    /// Queues are numbered from 0 to one below this.
    /// </summary>
    const int HeroQueueCount = InitValueDefs.HeroSlotType;

    /// <summary>
    /// The underscore keeps queue 1, slot 12 apart from queue 11, slot 2.
    /// </summary>
    public static string GetHeroSlotName(int queueType, int slot) => $"{ParamNameDefs.HeroSlot}{queueType}_{slot}";

    public static string GetHeroSkillQueueName(int queueType) => $"{ParamNameDefs.HeroesSkillQueuePre}_{queueType}";

    public static string GetSuperSkillIDName(int queueType) => $"{ParamNameDefs.SuperSkillIDPre}_{queueType}";

    public static string GetHeroSkillQueueEnableName(int queueType) => $"{ParamNameDefs.HeroesSkillQueueEnablePre}_{queueType}";

    /// <summary>Empty for anything but a shop.</summary>
    public static string GetRandomShopParamName(ERandomShopType shopType) =>
        shopType is > 0 and < ERandomShopType.Num ? $"Rs{(int)shopType - 1}" : "";

    /// <summary>
    /// The time and count names extend the shop's own name: shop type 1 has Rs0, Rs0t and Rs0rc. A
    /// type that is no shop gives an empty name here too, not a bare suffix.
    /// </summary>
    public static string GetRandomShopStartTimeParamName(ERandomShopType shopType) =>
        GetRandomShopParamName(shopType) is { Length: > 0 } name ? $"{name}t" : "";

    public static string GetRandomShopRefreshCountParamName(ERandomShopType shopType) =>
        GetRandomShopParamName(shopType) is { Length: > 0 } name ? $"{name}rc" : "";

    /// <summary>
    /// Goes slot by slot, not queue by queue: for queues 0 and 1 the endings are 0_0, 1_0, 0_1,
    /// 1_1. The query is lazy and reads queueTypes when enumerated.
    /// </summary>
    public static IEnumerable<string> GetHeroQueueSlotNames(IReadOnlyList<int> queueTypes) =>
        from slot in Enumerable.Range(0, ParamNameDefs.HeroSlotCount)
        from queue in queueTypes
        select GetHeroSlotName(queue, slot);

    void RegistHeroSlots()
    {
        foreach (var name in GetHeroQueueSlotNames([.. Enumerable.Range(0, HeroQueueCount)]))
            Regist(name, EParamType.ParamType_Int);
    }

    void RegistSkillQueues()
    {
        for (var queue = 0; queue < HeroQueueCount; queue++)
        {
            Regist(GetHeroSkillQueueName(queue), EParamType.ParamType_String);
            Regist(GetSuperSkillIDName(queue), EParamType.ParamType_Int);
            Regist(GetHeroSkillQueueEnableName(queue), EParamType.ParamType_Int);
        }
    }

    void RegistRandomShops()
    {
        // Covers 1 up to one below Num, the same range GetRandomShopParamName accepts, so no empty
        // name gets registered.
        var shops = Enumerable.Range(1, (int)ERandomShopType.Num - 1).Select(type => (ERandomShopType)type).ToList();
        shops.ForEach(shop => Regist(GetRandomShopParamName(shop), EParamType.ParamType_String));
        shops.ForEach(shop => Regist(GetRandomShopStartTimeParamName(shop), EParamType.ParamType_Int64));
        shops.ForEach(shop => Regist(GetRandomShopRefreshCountParamName(shop), EParamType.ParamType_Int));
    }

    void RegistReceipts()
    {
        // Each payment type adds seven parameters, three of them with sync turned off. The names
        // end in the number of the type, so renumbering a type would detach it from its values.
        foreach (int type in InitValueDefs.NeedReceiptPayments)
        {
            Regist($"{ParamNameDefs.PayCouponPre}{type}", EParamType.ParamType_Int);
            Regist($"{ParamNameDefs.PayCouponIDPre}{type}", EParamType.ParamType_Int, sync: false);
            Regist($"{ParamNameDefs.PayCouponReceivePre}{type}", EParamType.ParamType_Int64);
            Regist($"{ParamNameDefs.SubscriptionReceipt}{type}", EParamType.ParamType_String, sync: false);
            Regist($"{ParamNameDefs.SubscriptionReceiptCheckTime}{type}", EParamType.ParamType_Int64);
            Regist($"{ParamNameDefs.SubscriptionReceiptBoughtMonth}{type}", EParamType.ParamType_Int, sync: false);
            Regist($"{ParamNameDefs.PayCouponExpireDate}{type}", EParamType.ParamType_Int64);
        }
    }

    void RegistGiftPackages()
    {
        // Only gift packages get a parameter, an int named after the payment's id. A repeated id
        // does no harm, since RegistFromTable passes over a name that exists.
        foreach (var payment in rules.Tables.Payment)
            if (payment.payType == (int)EPaymentType.GiftPackage)
                RegistFromTable($"{ParamNameDefs.PayGiftPackagePre}{payment.id}");
    }

    void RegistPayTypes()
    {
        // Steps through the numbers from the first to the last inclusive, so any payment type
        // numbered between them is registered as well.
        for (var type = EPaymentType.DoubleTask1; type <= EPaymentType.DoubleTask6; type++)
            Regist($"{ParamNameDefs.PayTypePre}{(int)type}", EParamType.ParamType_Int);
    }

    void RegistComboCounts()
    {
        // Both bounds are included, which makes four counters, for combos of 2, 3, 4 and 5.
        for (var combo = SmallestCombo; combo <= LargestCombo; combo++)
            Regist($"{ParamNameDefs.ComboCountPre}{combo}", EParamType.ParamType_Int);
    }

    void RegistFarmRewardCounts()
    {
        for (var type = 1; type <= 4; type++)
            Regist($"{ParamNameDefs.DailyFarmRewardCountPre}{type}", EParamType.ParamType_Int);
    }

    void RegistItemParams()
    {
        // The table supplies the whole name, without a prefix, so it can coincide with any
        // parameter registered before.
        foreach (var item in rules.Tables.ItemParams)
            RegistFromTable(item.ParamDBName);
    }

    void Regist(string name, EParamType type, bool sync = true) => RegistParam(name, type, sync, true);

    /// <summary>Tables may name parameters that exist already. A new name must not take the key of another one.</summary>
    void RegistFromTable(string name)
    {
        // A row without a name has no parameter to register.
        if (name.Length == 0)
            return;
        // GetParam can return a parameter with a different name when both share a key, hence the
        // second comparison. A free name becomes an int; an existing parameter of the same name
        // keeps its type; on a clash the new name is only logged and stays unregistered.
        if (mParamSet.GetParam(name) is not { } parameter)
            Regist(name, EParamType.ParamType_Int);
        else if (parameter.m_name != name)
            AOutput.LogError($"Parameter {name} needs another name: it has the key of {parameter.m_name}");
    }
}
