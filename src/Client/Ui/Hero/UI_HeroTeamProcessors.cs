using Engine.Motion;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>Everybody who has joined, who could be called now, and who is still out there.</summary>
public sealed partial class UI_HeroTeamProcessors : UIBase
{
    /// <summary>The first lessons point at this hero.</summary>
    const int OfLessons = 10106;

    readonly List<UI_HeroItem> mHeroList = [];

    public HeroDisplaySort myDisplaySort { get; private set; }

    protected override IReadOnlyDictionary<string, EventCallback> ListenModuleEvents() => new Dictionary<string, EventCallback>
    {
        [CommonEvent.UpdateItemEvent] = _ => RefreshHeroList(),
        [CommonEvent.UpdateHeroEvent] = _ => Redraw(),
    };

    public override void OnInit()
    {
        closeButton.Clicked = Pop;
        HeroFilter.Fill(dropDownGroup, filter => DisplaySort(filter == myDisplaySort ? HeroDisplaySort.All : filter));
        foreach (var filter in filters)
            filter.Chosen = DisplaySort;
    }

    public override void OnShow()
    {
        base.OnShow();
        Listen<HeroListEvent>(_ => RefreshHeroList());
        RefreshHeroList();
    }

    public override void Refresh() => Redraw();

    /// <summary>Builds an entry a frame while nobody looks.</summary>
    public override IEnumerator<Wait> Prepare()
    {
        while (AddEntry())
            yield return Wait.EndOfFrame;
    }

    bool AddEntry()
    {
        if (GameTables.Current.HeroBase.Where(static hero => hero.Enable == 1).Skip(mHeroList.Count).FirstOrDefault() is not { } next)
            return false;
        var entry = heroItemCopy.New();
        entry.SetHeroData(next.Id);
        mHeroList.Add(entry);
        return true;
    }

    void Redraw()
    {
        if (Node.ActiveInTree)
            mHeroList.ForEach(static entry => entry.UpdataUIData());
    }

    /// <summary>Redraws and sorts everybody. Who does not fit the present filter stays hidden.</summary>
    public void RefreshHeroList()
    {
        if (!Node.ActiveInTree)
            return;
        while (AddEntry())
        {
        }

        Redraw();
        var isLesson = !NewPlayerGuideManager.Instance.isFreeTime;
        if (isLesson)
        {
            dropDownGroup.ClearAllState();
            scrollView.Position = new(0, 1);
        }

        var sorted = mHeroList.OrderBy(entry => isLesson && entry is { heroid: OfLessons, mState: HeroItemState.Activate } ? -1 : (int)entry.mState)
            .ThenByDescending(static entry => entry.mState == HeroItemState.Activate ? entry.heroInfoData.heroLevel : entry.Keepsakes)
            .ThenByDescending(static entry => entry.mState == HeroItemState.Activate ? entry.heroInfoData.heroStar : 0)
            .ThenByDescending(static entry => entry.mState == HeroItemState.Activate ? entry.heroInfoData.heroBattleValue : 0)
            .ThenBy(static entry => entry.heroid);
        foreach (var entry in sorted.ToList())
        {
            entry.Node.Parent = entry.mState == HeroItemState.NoActivate ? missingGrid.Node : crewGrid.Node;
            entry.Node.SiblingIndex = int.MaxValue;
        }

        DisplaySort(myDisplaySort);
    }

    public void DisplaySort(HeroDisplaySort filter)
    {
        myDisplaySort = filter;
        foreach (var entry in mHeroList)
            entry.Node.Active = filter.Matches(entry.heroInfoData);
        foreach (var button in filters)
            button.SetSelectState(button.Filter == filter);
        divisionFontObject.Node.Active = mHeroList.Exists(static entry => entry is { mState: HeroItemState.NoActivate, Node.Active: true });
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
