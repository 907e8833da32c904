using Shared.Tables;

namespace Client.Ui.Shop;

public sealed partial class UI_GeneralShopProcessors : ComingPanel
{
    /// <summary>The shop on show; whoever opens the panel may choose it before the first frame.</summary>
    public ERandomShopType shopType { get; private set; } = ERandomShopType.NormalShop;

    public void SetData(ERandomShopType shop) => shopType = shop;
}
