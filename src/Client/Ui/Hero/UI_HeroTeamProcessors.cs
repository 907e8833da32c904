using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>Everybody who has joined, who could be called now, and who is still out there.</summary>
[Panel(UITYPE.UI_HeroTeam, "Game/UI/Hero/UI_HeroTeam", IsKept = true, Bar = PanelBar.Standard)]
public sealed partial class UI_HeroTeamProcessors : UIBase
{
    /// <summary>The first lessons point at this hero.</summary>
    const int OfLessons = 10106;

    /// <summary>Everybody in the order of the list, whether the filter shows them or not.</summary>
    List<HeroStanding> mHeroList = [];

    public HeroDisplaySort myDisplaySort { get; private set; }

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        HeroFilter.Fill(dropDownGroup, filter =>
        {
            filterMenu.IsOn = false;
            DisplaySort(filter == myDisplaySort ? HeroDisplaySort.All : filter);
        });
        foreach (var filter in filters)
        {
            filter.Chosen = DisplaySort;
            filter.Node.Active = filter.Filter.FindsAnybody();
        }
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<UpdateItemEvent>(_ => RefreshHeroList());
        Listen<UpdateHeroEvent>(_ => Redraw());
        Listen<HeroListEvent>(_ => RefreshHeroList());

        // It would lie over the first heroes of whoever left with it open.
        filterMenu.IsOn = false;
        RefreshHeroList();
    }

    public override bool GoBack()
    {
        if (!filterMenu.IsOn)
            return base.GoBack();
        filterMenu.IsOn = false;
        return true;
    }

    public override void Refresh() => Redraw();

    void Redraw()
    {
        if (!Node.ActiveInTree)
            return;
        foreach (var entry in Node.AllBelow<UI_HeroItem>())
            if (entry.Node.Active)
                entry.UpdataUIData();
    }

    /// <summary>Sorts everybody anew and shows whom the present filter lets through.</summary>
    public void RefreshHeroList()
    {
        if (!Node.ActiveInTree)
            return;
        var isLesson = !NewPlayerGuideManager.Instance.isFreeTime;
        mHeroList =
        [
            .. GameTables.Current.HeroBase.Where(static hero => hero.Enable == 1).Select(HeroStanding.Of)
                .OrderBy(hero => isLesson && hero is { Row.Id: OfLessons, Owned: not null } ? -1 : (int)hero.State)
                .ThenByDescending(static hero => hero.Owned?.heroLevel ?? hero.Keepsakes)
                .ThenByDescending(static hero => hero.Owned?.heroStar)
                .ThenByDescending(static hero => hero.Owned?.heroBattleValue)
                .ThenBy(static hero => hero.Row.Id),
        ];
        if (isLesson)
            dropDownGroup.ClearAllState();
        DisplaySort(isLesson ? HeroDisplaySort.All : myDisplaySort);
        if (isLesson)
            scrollView.ToStart();
    }

    public void DisplaySort(HeroDisplaySort filter)
    {
        var isOther = filter != myDisplaySort;
        myDisplaySort = filter;
        foreach (var button in filters)
            button.SetSelectState(button.Filter == filter);
        dropDownGroup.Mark(filter.ToString());
        filterText.Text = LanguageManager.GetValue(filter == HeroDisplaySort.All ? "Collection_Filter" : HeroFilter.NameOf(filter));
        var shown = mHeroList.Where(hero => filter.Matches(hero.Row, hero.Star)).ToLookup(static hero => hero.State == HeroItemState.NoActivate);
        divisionFontObject.Node.Active = shown[true].Any();
        crewGrid.Fill(heroItemCopy, [.. shown[false]], static (entry, hero) => entry.SetHeroData(hero.Row.Id));
        missingGrid.Fill(heroItemCopy, [.. shown[true]], static (entry, hero) => entry.SetHeroData(hero.Row.Id));
        if (isOther)
            scrollView.ToStart();
    }
}

/// <summary>Shows only heroes of one kind.</summary>
public sealed partial class HeroFilterButton : LayoutScript
{
    public HeroDisplaySort Filter { get; set; }
    public Action<HeroDisplaySort>? Chosen { get; set; }

    protected override void Created() => Node.Get<Button>()!.Clicked = () => Chosen?.Invoke(Filter);

    public void SetSelectState(bool on) => chosenImage.Node.Active = on;
}
