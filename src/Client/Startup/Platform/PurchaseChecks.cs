using Client.Api;
using Engine.Motion;
using Shared.Tables;
using Shared.Util;

namespace Client.Startup.Platform;

/// <summary>
/// Purchases that a store was paid for. The game's server is asked for each until it has answered, also after a restart where
/// the store leaves a record: players get what they paid for.
/// </summary>
public sealed class PurchaseChecks : Singleton<PurchaseChecks>
{
    const float Interval = 5, QueueInterval = 2;

    /// <summary>For stores whose purchases are not recorded on this device: fields with a separator between.</summary>
    readonly Queue<string> cacheList = [];

    bool isRunChecking;
    int sent;
    int surplus;

    static Channel Channel => GameMain.Instance.channel;

    /// <summary>What a store may sell, in the order of the table. Goods without a channel are for all of them.</summary>
    public static IEnumerable<ZOR_Data_Payment> Goods(Channel store) => GameTables.Current.Payment.Where(goods => TABLE.IsInvalid(goods.Channel) || goods.Channel == (int)store);

    public static IEnumerable<string> Products(Channel store) => Goods(store).Select(static goods => goods.ProductID).Distinct();

    /// <summary>Asks for everything that waits, unless that is under way.</summary>
    public void Start()
    {
        if (!isRunChecking)
            CoroutineManagerMonoBehaviour.DoCoroutine(Run());
    }

    public void Add(string purchase)
    {
        cacheList.Enqueue(purchase);
        Start();
    }

    /// <summary>
    /// The server has dealt with the first of the queue. Requests are repeated while it thinks, so it may answer more often than
    /// there are purchases, and does not say which one it means.
    /// </summary>
    public void OnAnswered()
    {
        if (surplus > 0)
        {
            surplus--;
            return;
        }

        (surplus, sent) = (Math.Max(sent - 1, 0), 0);
        cacheList.TryDequeue(out _);
    }

    /// <summary>The server has decided on an order, so there is nothing left to ask. One that it does not know comes without a product.</summary>
    public static void Settle(string order, int id)
    {
        var answered = GameTables.Current.Payment.GetElement(id)?.ProductID;
        foreach (var product in Products(Channel).Where(product => product == answered || PlayerPrefsManager.GetAvatarSecret(product).Split('|')[0] == order))
            PlayerPrefsManager.DeleteAvatarKey(product);
    }

    IEnumerator<Wait> Run()
    {
        isRunChecking = true;
        try
        {
            var step = Channel switch
            {
                Channel.TencentYYB => SendPayInfo,
                Channel.HuaWei => HuaWeiCheckOrder,
                _ => (Func<bool>)CheckRecords,
            };
            while (step())
                yield return Wait.RealSeconds(Channel == Channel.HuaWei ? QueueInterval : Interval);
        }
        finally
        {
            isRunChecking = false;
        }
    }

    /// <summary>Each captain's records stay until the server has answered.</summary>
    static bool CheckRecords()
    {
        // They are looked at again in the game.
        if (AClientApis.myAvatar is null)
            return false;
        var hasAsked = false;
        foreach (var product in Products(Channel).Where(PlayerPrefsManager.HasAvatarKey))
        {
            var record = PlayerPrefsManager.GetAvatarSecret(product).Split('|');
            if (Channel == Channel.Google && record is [var order, var storeOrder, var signature, _, ..])
                AClientApis.OnCheckOrder(order, storeOrder, [signature]);
            else if (Channel != Channel.Google && record is [var appleOrder, var receipt, ..])
                AClientApis.AppleVerify(appleOrder, receipt);
            else
            {
                AOutput.LogError($"The record of {product} is damaged");
                PlayerPrefsManager.DeleteAvatarKey(product);
                continue;
            }

            hasAsked = true;
        }

        return hasAsked;
    }

    bool HuaWeiCheckOrder()
    {
        while (cacheList.TryDequeue(out var purchase))
        {
            if (purchase.Split('|') is not [var order, var token, var subscription, _, ..])
                continue;
            AClientApis.OnCheckOrder(order, token, subscription is "" or "null" ? [] : [subscription]);
            return true;
        }

        return false;
    }

    bool SendPayInfo()
    {
        while (cacheList.TryPeek(out var purchase))
        {
            if (purchase.Split(':') is [var order, var pf, var pfkey, var zone, var openkey, ..])
            {
                AClientApis.OnYSDKPay(GameMain.Instance.id, openkey, pf, pfkey, zone, order);
                sent++;
                return true;
            }

            cacheList.Dequeue();
        }

        return false;
    }
}
