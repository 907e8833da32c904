using Client.Api;
using Client.Modules;
using Engine.Motion;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>Feeds things from the bag to what heroes wear, which makes it better star by star.</summary>
[Panel(UITYPE.UI_Forging, "Game/UI/Forging/UI_ForgingPanel", Bar = PanelBar.Standard)]
public sealed partial class UI_ForgingProcessors : UIBase
{
    const float CheerSeconds = 1;
    const float BarSeconds = 0.4f;

    /// <summary>Places in the chest that are seen even when it is empty, and how many stand side by side.</summary>
    const int FewestPlaces = 30, PlacesInRow = 6;

    /// <summary>The best food comes first, whatever it is worth.</summary>
    const int FirstOre = 100011, LastOre = 100015;

    /// <summary>What the tabs show, by the points of an item.</summary>
    static readonly (int Least, int Most)[] Tabs = [(1, int.MaxValue), (1, 2), (3, 4), (5, int.MaxValue)];

    /// <summary>Units chosen of each item.</summary>
    readonly Dictionary<int, int> fed = [];

    HeroInfoData? hero;
    int slot = -1;
    int tab;
    int wonFrom, wonTo;

    /// <summary>The piece's level when it went into the fire.</summary>
    int levelBefore;

    float shownProgress;
    Tween? filling;
    Routine? cheering;

    ItemBase? Piece => hero?.mheroEequipList.ElementAtOrDefault(slot) is > 0 and var id ? new(id) : null;
    int Exp => hero?.equipEnhances.ElementAtOrDefault(slot) ?? 0;

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        forg.Clicked = Forg;
        quickForg.Clicked = QuickForg;
        for (var i = 0; i < toggles.Length; i++)
        {
            var chosen = i;
            toggles[i].Clicked = () =>
            {
                tab = chosen;
                Refresh();
                foodScroll.ToStart();
            };
        }
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<UpdateHeroEvent>(_ => Refresh());
        Listen<UpdateItemEvent>(_ => Refresh());
        AClientApis.OnDisableTrigger(ETriggers.UnlockEnhanceEquipAndNotEntry);
        Listen<EquipMultiPlusEvent>(OnForged);
        OnClickHeroItem(hero?.heroId ?? UI_HeroInfo.Sorted().FirstOrDefault()?.heroId ?? -1);
    }

    public void OnClickHeroItem(int heroID)
    {
        hero = DataManager.Instance.heroTeamData.havaHeroList.GetValueOrDefault(heroID);
        var pieces = hero?.mheroEequipList ?? [];
        SeletEquip(Enumerable.Range(0, pieces.Count).FirstOrDefault(place => pieces[place] > 0 && new ItemBase(pieces[place]).forgingExp is { Count: > 0 } steps && hero!.equipEnhances.ElementAtOrDefault(place) < steps[^1], -1));
    }

    void SeletEquip(int place)
    {
        slot = place;
        fed.Clear();
        (shownProgress, wonFrom, wonTo) = (-1, 0, 0);
        Refresh();
    }

    public override void Refresh()
    {
        if (!IsInitialization)
            return;
        heroCard.Fill(UI_HeroInfo.Sorted().ToList(), (card, info) =>
        {
            card.heroItem.Reset();
            card.heroItem.SetData(info);
            card.heroItem.SetSelectState(info == hero);
            card.heroItem.SetEvent(OnClickHeroItem);
        });
        for (var i = 0; i < equipItems.Length; i++)
        {
            var (at, id) = (i, hero?.mheroEequipList.ElementAtOrDefault(i) ?? 0);
            equipItems[i].Node.Active = id > 0;
            equipBackImage[i].Node.Active = id <= 0;
            if (id <= 0)
                continue;
            equipItems[i].SetData(new ItemBase(id), star: 1, enhance: hero!.equipEnhances.ElementAtOrDefault(i));
            equipItems[i].SetGraycolor(equipItems[i].item!.forgingExp.Count > 0);
            equipItems[i].selectBorder.Node.Active = i == slot;
            equipItems[i].SetEvent(cell =>
            {
                if (cell.item!.forgingExp.Count > 0)
                    SeletEquip(at);
            });
        }

        for (var i = 0; i < togglesBack.Length; i++)
            togglesBack[i].Node.Active = i == tab;
        ShowFood();
        ShowPiece();
    }

    void ShowFood()
    {
        var food = DataManager.Instance.bagData.normalItemList.Values.Where(item => item.size > 0 && !TABLE.IsInvalid(item.enhancePoint) && item.enhancePoint >= Tabs[tab].Least && item.enhancePoint <= Tabs[tab].Most)
            .OrderByDescending(static item => item.mTableId is >= FirstOre and <= LastOre ? item.mTableId : 0).ThenByDescending(static item => item.enhancePoint).ToList();
        place.Fill(Enumerable.Range(0, Math.Max(FewestPlaces, (food.Count + PlacesInRow - 1) / PlacesInRow * PlacesInRow)).ToList(), static (_, _) => { });
        feedItem.Fill(food, (entry, item) =>
        {
            var (cell, chosen) = (entry.item, fed.GetValueOrDefault(item.mTableId));
            cell.SetData(item);
            cell.clickNum = chosen;
            cell.minus.Node.Active = chosen > 0;
            if (chosen > 0)
                cell.itemNumText.Text = $"{GameCommon.Count(chosen)}/{GameCommon.Count(item.size)}";
            cell.SetEvent(_ => OnItemClick(item));
            cell.minusCall = _ => Feed(item, -1);
        });
    }

    /// <summary>The piece as it would come out of the fire.</summary>
    void ShowPiece()
    {
        var piece = Piece;
        equipAttr.Active = expSliderBK.Active = piece is not null;
        forg.Interactable = piece is not null && fed.Count > 0;
        quickForg.Interactable = piece is not null;

        // It still tells who may.
        quickForg.Node.IsGrey = piece is null || AClientApis.myAvatar?.vipData.enableEnchantMax != 1;
        if (piece is null)
        {
            moneyNum.Text = iapMoneyNum.Text = "0";
            return;
        }

        var (steps, exp) = (piece.forgingExp, ExpAfter(piece));
        var (before, after) = (piece.GetForgingLevel(Exp), piece.GetForgingLevel(exp));
        equipName.Text = LanguageManager.GetValue(piece.itemName);
        attributeName.Text = Lines(piece.attributeList, static attribute => GameCommon.GetAttrName(attribute.field1));
        attributeValue.Text = Lines(piece.attributeList, static attribute => GameCommon.Count(attribute.field2));
        attributeAddValue.Text = Lines(piece.attributeList, attribute =>
            piece.upgradeAttrIncrementsPerLevel.FirstOrDefault(more => more.field1 == attribute.field1).field2 * after is > 0 and var bonus ? $"+{GameCommon.Count(bonus)}" : "");
        selectEquipItem.SetData(piece, star: 1, enhance: exp);
        for (var i = 0; i < euqipStarIide.Length; i++)
        {
            equipStarFlash[i].Node.Active = i >= wonFrom && i < wonTo;
            euqipStarIide[i].Node.Active = i >= before && i < after || equipStarFlash[i].Node.Active;
        }

        var isBest = after >= steps.Count;
        equipExpMaxImage.Node.Active = isBest;
        expText.Text = isBest ? LanguageManager.GetValue("Forging_MaximumStarKLvl") : $"{GameCommon.Count(exp)}/{GameCommon.Count(steps[after])}";
        var reached = after == 0 ? 0 : steps[after - 1];
        Fill(isBest ? steps.Count : after + (float)(exp - reached) / (steps[after] - reached), steps.Count);
        moneyNum.Text = GameCommon.Count(Price(piece));
        iapMoneyNum.Text = GameCommon.Count(Diamonds(piece));

        static string Lines(IEnumerable<Shared.Util.Int2> attributes, Func<Shared.Util.Int2, string> part) => string.Join('\n', attributes.Select(part));
    }

    /// <summary>The bar runs through all levels between.</summary>
    void Fill(float progress, int levels)
    {
        if (progress == shownProgress)
            return;
        var from = shownProgress;
        shownProgress = progress;
        filling?.Kill();
        if (from < 0)
            Show(progress);
        else
            filling = expSlider.Node.Animate(BarSeconds, part => Show(from + (progress - from) * part));

        void Show(float now)
        {
            var level = Math.Min((int)now, levels - 1);
            expSlider.FillAmount = now - level;
            curlevelText.Text = GameCommon.Count(level);
            nextLevelText.Text = GameCommon.Count(level + 1);
        }
    }

    int ExpAfter(ItemBase piece) => (int)Math.Min(Exp + fed.Sum(static food => (long)food.Value * new ItemBase(food.Key).enhancePoint), piece.forgingExp[^1]);

    int Price(ItemBase piece) => piece.enhanceConsume * (ExpAfter(piece) - Exp);

    int Diamonds(ItemBase piece) => AHeroCommon.GetToMaxMultiPlusCost(new AItemDataManager(GameTables.Current, Shared.Util.ApiDateTime.Clock), piece.mTableId, Exp);

    void OnItemClick(ItemBase food)
    {
        if (Piece is not { } piece || fed.GetValueOrDefault(food.mTableId) >= food.size)
            return;
        var missing = piece.forgingExp[^1] - ExpAfter(piece);
        if (missing <= 0)
            GameCommon.Refuse("ForgingLevelMax_Tips");
        else if (food.enhancePoint > missing)
            GameCommon.Confirm(LanguageManager.GetValue("ForgingExpMax_Tips"), () => Feed(food, 1));
        else
            Feed(food, 1);
    }

    void Feed(ItemBase food, int change)
    {
        var units = Math.Clamp(fed.GetValueOrDefault(food.mTableId) + change, 0, food.size);
        if (units > 0)
            fed[food.mTableId] = units;
        else
            fed.Remove(food.mTableId);
        Refresh();
    }

    void Forg()
    {
        if (Piece is { } piece && GameCommon.IsMaterialEnough(ResourceType.Money, Price(piece), autoBuy: true))
        {
            levelBefore = piece.GetForgingLevel(Exp);
            AClientApis.OnEquipMultiPlus(hero!.heroId, slot, fed.ToList());

            // What went into the fire is in the piece when the answer comes.
            fed.Clear();
            forg.Interactable = false;
        }
    }

    void QuickForg()
    {
        if (Piece is not { } piece)
            return;
        if (Exp >= piece.forgingExp[^1])
            GameCommon.Refuse("CommonForgMaxLevel");
        else if (AClientApis.myAvatar?.vipData.enableEnchantMax != 1)
            GameCommon.Refuse("UnOpenQuickForgLevel", GameTables.Current.VIPData.FirstOrDefault(static row => row.enableEnchantMax == 1)?.ID ?? 0);
        else
            GameCommon.AskToPay(LanguageManager.GetValue("EquipFining_Tips01"), ResourceType.Diamonds, Diamonds(piece), () =>
            {
                levelBefore = piece.GetForgingLevel(Exp);
                AClientApis.OnEquipMultiPlus(hero!.heroId, slot);

                // Nothing else is needed any more.
                fed.Clear();
            });
    }

    void OnForged(EquipMultiPlusEvent answer)
    {
        if (answer.eResult != GCEquipMultiPlusResult.EResult.Success)
        {
            GameCommon.Refuse(answer.eResult switch
            {
                GCEquipMultiPlusResult.EResult.MaxPlusLevel => "CommonForgMaxLevel",
                GCEquipMultiPlusResult.EResult.NotEnoughGold => "CommonMoneyNotEnought",
                GCEquipMultiPlusResult.EResult.NotEnoughMoney => "CommonDiamondNotEnought",
                _ => "CommonMaterialNotEnough",
            });

            // What was to go into the fire still lies in the bag.
            Refresh();
            return;
        }

        GameCommon.Tell("CommonForgSuccsee", TipsType.Reward);
        SoundManager.Instance.PlaySE("Game/Sound/SE/wuqishengji");
        if (Piece is { } piece && answer.heroContentID == hero!.heroId && answer.EquipSlot == slot)
            Cheer(piece);
    }

    /// <summary>The stars that the piece has won flash while the fire throws sparks.</summary>
    void Cheer(ItemBase piece)
    {
        FaceBookAnalyticsaManager.LogItem_ManagementEvent(piece.mTableId, "iii. 锻造", hero!.heroId, piece.GetForgingLevel(Exp), 1);
        (wonFrom, wonTo) = (levelBefore, piece.GetForgingLevel(Exp));
        sparks.Node.Active = false;
        sparks.Node.Active = true;
        Refresh();
        cheering?.Stop();
        cheering = After(CheerSeconds, () =>
        {
            wonFrom = wonTo = 0;
            sparks.Node.Active = false;
            Refresh();
        });
    }
}
