using Shared.Tables;

namespace Shared.Model;

/// <summary>Goods on offer in a random shop.</summary>
public sealed record ARandomShopCell(int goodID, int goodCount, bool bSellOut);

/// <summary>
/// The goods that the server has drawn for the avatar's random shops. They are read from the avatar's parameters each time,
/// so they are never older than these.
/// </summary>
public sealed class ARandomShopComponent(AAvatarCommon avatar) : ABaseComponent(avatar)
{
    public List<ARandomShopCell> OnGetShopCellsByShopType(ERandomShopType type)
    {
        var goods = new OrderedDictionary<int, ARandomShopCell>();
        foreach (var entry in owner.RandomShopDatas(type).Split(','))
            if (entry.Split(':') is [var id, var count, var soldOut])
                goods[PackedText.Int(id)] = new(PackedText.Int(id), PackedText.Int(count), PackedText.Int(soldOut) == 1);
        return [.. goods.Values];
    }

    public ARandomShopCell? OnGetShopCell(ERandomShopType type, int goodsID) =>
        OnGetShopCellsByShopType(type).Find(cell => cell.goodID == goodsID);

    /// <summary>The coupon shop never sells out.</summary>
    public void OnSetShopCellSellOut(ERandomShopType type, int goodsID)
    {
        if (type != ERandomShopType.CouponShop && OnGetShopCell(type, goodsID) is not null)
            OnSave(type, OnGetShopCellsByShopType(type).Select(cell => cell.goodID == goodsID ? cell with { bSellOut = true } : cell));
    }

    /// <summary>Puts goods on offer.</summary>
    public void OnSave(ERandomShopType type, IEnumerable<ARandomShopCell> goods) => owner.SetParamValue(
        AAvatarCommon.GetRandomShopParamName(type),
        PackedText.Join(goods.Select(cell => $"{cell.goodID}:{cell.goodCount}:{(cell.bSellOut ? 1 : 0)}")),
        false);

    public void OnClearRandomShop(ERandomShopType type)
    {
        OnSave(type, []);
        owner.SetParamValue(AAvatarCommon.GetRandomShopStartTimeParamName(type), 0, false);
    }
}
