using Client.Api;
using Client.Modules;
using Client.Ui.Expedition;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Ui.Hero;

/// <summary>A place to dream: only for VIPs, free, taken, or with a dream that has ended.</summary>
public sealed partial class UI_MemorySpaceMineItem : LayoutScript
{
    const string Souls = "soul";

    int heroid;
    ExploreInfo? exploreInfo;

    Button Button => Node.Get<Button>()!;

    protected override void Created()
    {
        (Button.Clicked, Button.GreyWhenOff) = (Tap, false);
        memoryButton.Clicked = () => AClientApis.OnSetSoulMineHeroes(heroid);
        abandonButton.Clicked = Abandon;
        (completeAbandonButton.Clicked, completeAbandonButton.Sound) = (Collect, Souls);
    }

    public void SetNotUnlockState() => Show(notOpenImage, null);

    /// <param name="isFirst">Only the first free place offers itself.</param>
    public void SetNotExploreAsset(int hero, bool isFirst)
    {
        heroid = hero;
        Show(canMineImage, null);
        var heroes = DataManager.Instance.heroTeamData;
        var mayDream = isFirst && heroes.IsCanMine(hero) && !heroes.HeroIsMineing(hero);
        memoryButton.Node.Active = mayDream;
        canMineText.Text = mayDream ? GameCommon.Format("SoulMine_Tips03", heroes.GetMineMaxCount(hero)) : LanguageManager.GetValue("ObjLanguageKey_-24433436");
    }

    /// <param name="ended">Runs when the hero has dreamt to the end.</param>
    public void SetData(ExploreInfo dream, Action ended)
    {
        var isFull = Harvest.OfDream(dream).IsFull;
        Show(isFull ? mineCompleteImage : mineingImage, dream);
        GameCommon.SetHeroHead(isFull ? memoryCompleteHeroHeadImage : memoryHeroHeadImage, GameCommon.GetHeadResource(dream.dataID));

        // Whoever dreams to the end brings twice as much.
        completeCountText.Text = FormattableString.Invariant($"{dream.soulMineMaxCount}+{dream.soulMineMaxCount}");
        if (!isFull)
            Countdown.Start(mineTimeText, () => Left(dream), ended: ended);
    }

    long Left(ExploreInfo dream)
    {
        var harvest = Harvest.OfDream(dream);
        mineProgress.Value = (float)harvest.Count / Math.Max(harvest.Most, 1);
        mineCountText.Text = GameCommon.Format("ExploreGrid_AssetInfo", GameCommon.Count(harvest.Count), GameCommon.Count(harvest.Most));

        // The last moment belongs to the dream.
        return dream.startTime + Harvest.FullAfterSeconds - ApiDateTime.SecondsFromBegin() + 1;
    }

    void Show(Engine.Scene.Node state, ExploreInfo? dream)
    {
        exploreInfo = dream;
        Countdown.Stop(mineTimeText);
        foreach (var other in new[] { notOpenImage, canMineImage, mineingImage, mineCompleteImage })
            other.Active = other == state;
        Button.Interactable = state == notOpenImage || state == mineCompleteImage;
        Button.Sound = state == mineCompleteImage ? Souls : "click";
    }

    void Tap()
    {
        if (notOpenImage.Active)
            UI_ExploreGridInfo.OfferVip();
        else
            DreamAgain();
    }

    /// <summary>What the dream has brought is the player's, and the hero dreams on.</summary>
    void DreamAgain()
    {
        Node.Spring(0.85f, 0.3f);
        AClientApis.OnSetSoulMineHeroes(exploreInfo!.dataID);
    }

    void Collect() => AClientApis.OnAbondonSoulMineGather(exploreInfo!.dataID);

    void Abandon()
    {
        if (exploreInfo is { dataID: var hero })
            GameCommon.Confirm(LanguageManager.GetValue("Soul_Abandon"), () => AClientApis.OnAbondonSoulMineGather(hero), "CommonPrompt");
    }
}
