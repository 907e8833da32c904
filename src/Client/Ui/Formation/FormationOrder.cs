/*
 * Edits the skill plan of the team on show: hero heads and the captain's button append entries,
 * rows move, delete or unlink them, and a drag across rows links a combo. Every edit goes into the
 * SkillPlan first; then Refresh rebuilds the rows from it, or RefreshRows repaints them when a
 * drag has only changed links. So rows[i] stands for entry i of the plan, and the indexes that
 * come back from rows are plan indexes. Show has to come before any of the handlers, as they read
 * the formation it sets.
 */
using Client.Modules;
using Engine.Input;
using Engine.Motion;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Tables;

namespace Client.Ui.Formation;

/// <summary>The order in which the team on show uses its skills.</summary>
public sealed partial class FormationOrder : LayoutScript
{
    const int LongestPlanRow = 25;
    const float MoveSeconds = 0.18f;
    /// <summary>
    /// Both the least pull to the right that counts and how far the head jumps before it springs
    /// back.
    /// </summary>
    const float NudgeWay = 30;
    const float LongestLine = 150;

    readonly List<UI_ForMationFocusItem> rows = [];
    /// <summary>
    /// Entry at which the running drag began; -1 while there is none, on which OnDrag and OnDragEnd
    /// return at once.
    /// </summary>
    int linkingFrom = -1;

    Formation formation = null!;

    SkillPlan Plan => formation.Team.Plan;

    /// <summary>
    /// A missing row gives 0, and then AddSkillSort refuses every skill.
    /// </summary>
    static int LongestPlan => GameTables.Current.BattleConfig.GetElement(LongestPlanRow) is { Value: var text } ? Shared.Model.PackedText.Int(text) : 0;

    protected override void Created()
    {
        openFocusToggle.Clicked = () => OnOpenFocusToggle(!formation.Team.UsesPlan);
        // The captain's entry carries -1 for a hero and a type that SkillPlan.CanJoin turns down,
        // so no combo can include it.
        captainButton.Clicked = () => AddSkillSort(-1, formation.Team.CaptainSkill, CharacterType.TeamCharacter);
    }

    /// <summary>Shows the plan of the team that is on show now.</summary>
    public void Show(Formation formation)
    {
        this.formation = formation;
        head.Fill(formation.Team.Heroes.Where(hero => hero > 0).ToList(), ShowHead);
        Refresh();
    }

    void ShowHead(HeroPlace place, int hero)
    {
        var info = formation.Heroes[hero];
        place.heroItem.Reset();
        place.heroItem.SetData(info);

        // The card still answers, with the reason.
        place.heroItem.Node.IsGrey = Find(info, SKILL_TYPE.ACTIVE) + Find(info, SKILL_TYPE.AWAKEN) == 0;
        place.heroItem.SetEvent(OnClickHeroItem, (id, pointer) => OnDragHeroItem(id, pointer, place));
        NewPlayerGuideManager.Instance.AddGuideObject(hero, place.Node);
    }

    void Refresh()
    {
        var follows = formation.Team.UsesPlan;
        shieldImage.Active = !follows;
        focusHeroHeadGroup.Node.Active = follows;
        openFocusCheckMark.Node.Active = tapHint.Node.Active = follows;

        // It still tells from which level on.
        openFocusToggle.Node.IsGrey = !GameCommon.FunctionIsOpen(FunctionOpenType.SkillQueue);
        openFocusText.Text = LanguageManager.GetValue(follows ? "Common_BattleManual" : "Common_BattleAuto");
        FormationCaptain.ShowIcon(focusselectUltimateSkillIcon, formation.Team.CaptainSkill);
        captainButton.Interactable = follows && GameTables.Current.SkillBase.GetElement(formation.Team.CaptainSkill) is not null;
        emptyText.Node.Active = follows && Plan.Count == 0;
        // Has to be emptied before Fill, since each row takes its index from the count so far.
        rows.Clear();
        focusItemPrefab.Fill(Plan.Entries, (row, entry) =>
        {
            rows.Add(row);
            row.SetData(this, formation, rows.Count - 1);
        });
    }

    /// <summary>Lets the heroes follow the plan, once the player's level allows one.</summary>
    public void OnOpenFocusToggle(bool on)
    {
        if (!GameCommon.FunctionIsOpen(FunctionOpenType.SkillQueue, isShowTips: on))
            return;
        // Switching off also clears the plan, so the rows must be rebuilt afterwards.
        FormationStore.SwitchPlan(formation, on);
        Refresh();
        NewPlayerGuideManager.Instance.Tell(on ? PlayerGuideType.ForMation_Manual : PlayerGuideType.ForMation_Auto);
    }

    /// <summary>A tap on a head adds the hero's great skill.</summary>
    void OnClickHeroItem(int hero)
    {
        if (AddSkillOf(hero, SKILL_TYPE.ACTIVE, SKILL_TYPE.AWAKEN, "ForMation_NotEquipSuperSkill"))
            NewPlayerGuideManager.Instance.Tell(PlayerGuideType.ForMation_ComboSkillComplete);
    }

    /// <summary>Pulling a head to the right adds the awakening.</summary>
    void OnDragHeroItem(int hero, Pointer pointer, HeroPlace place)
    {
        // A shorter pull ends here before AddSkillOf runs, so it brings no refusal: 29 does
        // nothing, 30 tries to add the skill.
        if (pointer.Position.X - pointer.PressPosition.X < NudgeWay || !AddSkillOf(hero, SKILL_TYPE.AWAKEN, SKILL_TYPE.ACTIVE, "ForMation_NotEquipAwakeSkill"))
            return;
        var home = place.heroItem.Node.Position;
        place.heroItem.Node.Position = home + new Vector3(NudgeWay, 0, 0);
        place.heroItem.Node.MoveTo(home, 0.3f).Eased(Ease.OutElastic);
    }

    /// <param name="other">If the hero takes that one along, only the wanted one is missing.</param>
    bool AddSkillOf(int hero, SKILL_TYPE type, SKILL_TYPE other, string missing)
    {
        var info = formation.Heroes[hero];
        if (Find(info, type) is > 0 and var skill)
            return AddSkillSort(hero, skill, CharacterType.HeroCharacter);
        GameCommon.Refuse(Find(info, other) > 0 ? missing : "ForMation_NotEquipSkill");
        return false;
    }

    /// <summary>The skill of a kind that a hero takes along; 0 for none.</summary>
    static int Find(HeroInfoData hero, SKILL_TYPE wanted) =>
        hero.equipedSkills.FindLast(id => hero.mSkillList.GetValueOrDefault(id) > 0 && GameTables.Current.SkillBase.GetElement(id)?.Type == (int)wanted);

    /// <summary>
    /// False means refused with the plan unchanged; the callers hold back their guide step or
    /// animation then.
    /// </summary>
    bool AddSkillSort(int hero, int skill, CharacterType type)
    {
        if (Plan.Count >= LongestPlan)
        {
            GameCommon.Refuse("ForMation_MaxSkillNumber");
            return false;
        }

        // The new entry goes to the end, so after Refresh it is rows[^1], which is shown and
        // punched below.
        Plan.Add(hero, skill, type);
        Refresh();
        After(0, () => skillItemPanel.Show(rows[^1].Node));
        rows[^1].Node.Punch(0.06f, 0.25f);
        return true;
    }

    public void DeleteSkillSort(int index)
    {
        // RemoveAt dissolves the entry's combo first, so its former partners stand alone as well.
        Plan.RemoveAt(index);
        Refresh();
    }

    /// <summary>Changes an entry's place with its neighbour's.</summary>
    public void SetGuildBattleSort(int index, int step)
    {
        if (!Plan.Move(index, step))
            return;
        // Measured before Refresh replaces the rows. Afterwards rows[index] shows the neighbour's
        // entry, which came from the other place, hence -way for it and way for the other.
        var way = rows[index].Node.Position - rows[index + step].Node.Position;
        Refresh();
        Slide(rows[index], -way);
        Slide(rows[index + step], way);

        static void Slide(UI_ForMationFocusItem row, Vector3 from) => row.SlideFrom(from, MoveSeconds);
    }

    public Engine.Scene.Node? RowAt(int index) => rows.ElementAtOrDefault(index)?.Node;

    public void Unlink(int index)
    {
        Plan.Unlink(index);
        Refresh();
    }

    /// <summary>A combo is drawn from an entry's skill down over the following ones.</summary>
    public void OnBeginDrag(int index)
    {
        linkingFrom = index;
        // Starting on any member dissolves its whole combo, so the drag builds a new one from this
        // entry down.
        Plan.Unlink(index);
        RefreshRows();
    }

    public void OnDrag(Pointer pointer)
    {
        if (linkingFrom < 0)
            return;
        // Linking comes first, so that the line starts at the entry that has just joined.
        LinkTo(pointer);
        ShowLine(pointer);
    }

    void LinkTo(Pointer pointer)
    {
        // Rows at or above the start are ignored; a combo grows only downwards.
        if (pointer.Over?.GetAbove<UI_ForMationFocusItem>() is not { } row || row.index <= linkingFrom)
            return;
        // Entries further down come into view by themselves.
        if (pointer.Position.Y < Screen.Height * 0.3f)
            skillItemPanel.Show(rows[Math.Min(row.index + 1, rows.Count - 1)].Node);
        // With a longest combo of 3 and a start at 1, this is 3 at most; a captain's entry or a
        // hero who is already in the stretch ends it sooner.
        var reach = Plan.Reach(linkingFrom, formation.LongestCombo);
        if (row.index > reach)
        {
            row.SetShowErrorState(true);
            return;
        }

        // The pattern always matches and only unpacks the length. From 1 with length 3 the combo
        // ends at 3, so going back over row 2 changes nothing: a drag never shortens it.
        if (Plan.ComboAt(linkingFrom) is var (_, length) && linkingFrom + length - 1 >= row.index)
            return;
        // Takes in the rows between too, even if the pointer skipped them, and dissolves other
        // combos that it touches.
        Plan.Link(linkingFrom, row.index);
        RefreshRows();
    }

    public void OnDragEnd()
    {
        if (linkingFrom < 0)
            return;
        // Needs linkingFrom, so it comes before the reset. A drag without a result is explained
        // only when the level allows no combo at all.
        if (Plan.ComboAt(linkingFrom).Length > 1)
            NewPlayerGuideManager.Instance.Tell(PlayerGuideType.MakeComboQueueComplete);
        else if (formation.LongestCombo < 2)
            GameCommon.Refuse("Formation_NoCombo");
        linkingFrom = -1;
        comBoLine.Node.Active = false;
        RefreshRows();
    }

    /// <summary>Leads from the last skill of the combo to the pointer, as long as another may join.</summary>
    void ShowLine(Pointer pointer)
    {
        var length = Plan.ComboAt(linkingFrom).Length;
        var last = linkingFrom + length - 1;
        // A lone entry shows the line even if nothing can join it; a combo loses it once it has
        // reached its limit.
        comBoLine.Node.Active = length == 1 || last < Plan.Reach(linkingFrom, formation.LongestCombo);
        var from = rows[last].skillComboButton.Node.WorldPosition;
        var start = Node.Rect!.ToLocal(new(from.X, from.Y));
        // Cut to 150 either way: a pointer 200 below the start gives -150, so a height of 150 with
        // its middle 75 below the start.
        var way = Math.Clamp(pointer.In(Node).Y - start.Y, -LongestLine, LongestLine);
        comBoLine.Node.Rect!.Height = Math.Abs(way);
        comBoLine.Node.Position = new(start.X, start.Y + way / 2, 0);
    }

    void RefreshRows()
    {
        foreach (var row in rows)
            row.RefreshComBoInfo();
    }
}
