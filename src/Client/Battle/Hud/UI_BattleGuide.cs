using System.Globalization;
using Client.Battle.Flow;
using Client.Battle.View;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Battle.Hud;

/// <summary>
/// Lessons over a fight. The display tells what happens; a step that was waiting for it stops the fight and points at the card,
/// the button or the fighter to touch, until that is done or skipped.
/// </summary>
public sealed partial class UI_BattleGuide : LayoutScript
{
    /// <summary>Seconds before the way out of a step is offered.</summary>
    const float showmaxtime = 10;

    /// <summary>A step with so many runs never wears out.</summary>
    const int Unlimited = 999;

    /// <summary>Where the words stand: above the cards, or above the heads when they are about a fighter.</summary>
    const float AboveCards = -152, AboveHeads = 206;

    readonly List<GuideData> dataList = [];
    IReadOnlyList<UI_BattleHeroItem> itemList = [];
    SceneAI_BattleAuto? mSceneAI;
    Node? pointedAt;
    BattleExCharacter? fighter;
    float? recordTime;

    public enum TriggerType
    {
        None = 0, N_SKILL = 1, S_SKILL = 2, ClickSkillN = 3, ClickSkillS = 4, N_SKILL_CLOSE = 5, S_SKILL_CLOSE = 6, DEAD = 7,
        SPEEDUP = 8, SPEEDUPCLOSE = 9, BATTLEAUTO = 10, BATTLEAUTOCLOSE = 11, TEAMSKILL = 12, TEAMSKILLCLOSE = 13, C_HERO = 14, C_HERO_CLOSE = 15,
    }

    /// <summary>A step that waits for its moment.</summary>
    /// <param name="HeroIndex">The card or the fighter that it is for; -1 for any.</param>
    sealed record GuideData(ZOR_Data_BattleGuide Row, int HeroIndex)
    {
        public int Times { get; set; } = Row.Times;
    }

    public int id { get; private set; } = -1;

    /// <summary>A step is on the screen.</summary>
    public bool isDoing { get; private set; }

    /// <summary>The card or the fighter that the step on the screen is for; -1 for none.</summary>
    public int headIndex { get; private set; } = -1;

    public TriggerType curTriggerType { get; private set; }

    /// <summary>The step that waits for its moment; null when the lesson is over.</summary>
    public ZOR_Data_BattleGuide? Next => dataList.Count > 0 ? dataList[0].Row : null;

    /// <summary>Told the lesson's id when its last step is done.</summary>
    public Action<int>? endEvent { get; set; }

    /// <summary>The player wants no more lessons in this fight.</summary>
    public Action? Skipped { get; set; }

    protected override void Created()
    {
        skipButton.Clicked = SkipNewPlayerGuid;
        Initialization();
    }

    /// <summary>Takes up a lesson: the rows that count up from a hundred times its id.</summary>
    public void SetData(int id, SceneAI_BattleAuto sceneai, IReadOnlyList<UI_BattleHeroItem> itemList)
    {
        Initialization();
        (this.id, mSceneAI, this.itemList) = (id, sceneai, itemList);
        dataList.Clear();
        for (var row = Row(1); row is not null; row = GameTables.Current.BattleGuide.GetElement(row.Id + 1))
            if (row.Times > 0 && int.TryParse(row.ConditionParam, CultureInfo.InvariantCulture, out var hero))
                dataList.Add(new(row, hero));

        ZOR_Data_BattleGuide? Row(int number) => GameTables.Current.BattleGuide.GetElement(id * 100 + number);
    }

    /// <summary>As if nothing had been shown.</summary>
    public void Initialization()
    {
        Release();
        curTriggerType = TriggerType.None;
    }

    /// <summary>The step on the screen asks for this card, or there is none. Who is to drag it may not tap it.</summary>
    public bool Allows(int hero, bool isDragged = false) =>
        !isDoing || headIndex == hero && curTriggerType != TriggerType.C_HERO && (isDragged || curTriggerType != TriggerType.S_SKILL);

    /// <summary>Or the captain's skill, which would take the energy that a hero needs.</summary>
    public bool AllowsCaptain => !isDoing || curTriggerType == TriggerType.TEAMSKILL;

    /// <summary>And this fighter on the field.</summary>
    public bool AllowsFighter(int character) => !isDoing || headIndex == character && curTriggerType == TriggerType.C_HERO;

    /// <summary>Something has happened to a hero of the player, by the place of its card, or to a fighter, by the number that the fight gave him.</summary>
    public void Trigger(TriggerType ttype, int hero)
    {
        if (isDoing)
        {
            if (ttype is TriggerType.ClickSkillS or TriggerType.N_SKILL_CLOSE or TriggerType.S_SKILL_CLOSE or TriggerType.DEAD or TriggerType.C_HERO_CLOSE && hero == headIndex)
                Finish();
            return;
        }

        curTriggerType = ttype;
        if (ttype == TriggerType.DEAD)
            dataList.Remove(dataList.Find(step => step.HeroIndex == hero)!);
        else if (TargetOf(ttype, hero) is { } target && dataList.Find(step => step.HeroIndex == -1 || step.HeroIndex == hero) is { } found)
        {
            headIndex = hero;
            fighter = ttype == TriggerType.C_HERO ? mSceneAI!.Field.GetCharacter(hero) : null;
            if (TABLE.IsInvalid(found.Row.StoryID))
                Point();
            else
                Tell(found.Row.StoryID, Point);
            if (found.Times < Unlimited && --found.Times <= 0)
                dataList.Remove(found);

            void Point() => Begin(target, found.Row.GuideContentKey, found.Row.IsConstraint, isGreat: ttype == TriggerType.S_SKILL);
        }
    }

    Node? TargetOf(TriggerType ttype, int hero) => ttype switch
    {
        TriggerType.N_SKILL or TriggerType.S_SKILL => itemList.ElementAtOrDefault(hero)?.Node,
        TriggerType.C_HERO => mSceneAI?.Field.GetCharacter(hero)?.Node,
        _ => null,
    };

    /// <summary>Leads to one button of the display, after a word about it.</summary>
    public void TriggerM(TriggerType ttype, SceneAI_BattleAuto sceneai, int storyid, Node? button)
    {
        mSceneAI = sceneai;
        switch (ttype)
        {
            case TriggerType.SPEEDUP when !isDoing:
                Begin(button, "BattleGuide.Desc06_Text", holds: false, isGreat: false);
                break;
            case TriggerType.BATTLEAUTO or TriggerType.TEAMSKILL when !isDoing && button is not null:
                curTriggerType = ttype;
                Tell(storyid, () => Begin(button, ttype == TriggerType.TEAMSKILL ? "BattleGuide_Captain" : "BattleGuide_Auto", holds: true, isGreat: false));
                break;
            case TriggerType.SPEEDUPCLOSE or TriggerType.BATTLEAUTOCLOSE or TriggerType.TEAMSKILLCLOSE:
                Initialization();
                break;
        }
    }

    protected override void Update(Time time)
    {
        Follow();
        if (recordTime is null || (recordTime -= time.Unscaled) > 0)
            return;
        recordTime = null;
        skipButton.Node.Active = isDoing;
    }

    /// <summary>The fight waits for a story, and the step begins behind it.</summary>
    void Tell(int story, Action begin)
    {
        isDoing = Node.Active = true;
        mMask.Node.Active = touchSprite.Active = touchSprite2.Active = describeRoot.Active = false;
        Run(TellFirst());

        IEnumerator<Wait> TellFirst()
        {
            mSceneAI!.Clock.Hold(this);
            UIManager.Instance.Open<UI_Story>(panel => panel.SetStoryData(story));
            try
            {
                while (UIManager.Instance.IsOpen(UITYPE.UI_Story))
                    yield return Wait.EndOfFrame;
            }
            finally
            {
                // A press that began before the story may have made it needless, and the fight goes on.
                UIManager.Instance.CloseUI(UITYPE.UI_Story);
            }

            mSceneAI.Clock.Release(this);
            begin();
        }
    }

    void Begin(Node? target, string? text, bool holds, bool isGreat)
    {
        isDoing = true;
        if (holds)
            mSceneAI?.Clock.Hold(this);
        pointedAt = target;
        Node.Active = mMask.Node.Active = true;
        touchSprite.Active = !isGreat;
        touchSprite2.Active = isGreat;
        describeRoot.Active = !string.IsNullOrEmpty(text);
        describeRoot.Position = describeRoot.Position with { Y = fighter is null ? AboveCards : AboveHeads };
        labelDescribe.Text = LanguageManager.GetValue(text ?? "");
        recordTime = showmaxtime;
        Follow();
    }

    void Follow()
    {
        if (pointedAt.Exists())
            mMask.Node.WorldPosition = touchSprite.WorldPosition = touchSprite2.WorldPosition =
                fighter is null ? pointedAt.WorldPosition : new Vector3(mSceneAI!.Field.OnScreen(fighter), 0);
    }

    void Finish()
    {
        Release();
        if (dataList.Count == 0)
            endEvent?.Invoke(id);
    }

    /// <summary>What comes next has become impossible.</summary>
    public void GiveUp()
    {
        dataList.Clear();
        Finish();
    }

    void Release()
    {
        (isDoing, pointedAt, fighter, headIndex, recordTime) = (false, null, null, -1, null);
        mSceneAI?.Clock.Release(this);
        skipButton.Node.Active = Node.Active = false;
    }

    void SkipNewPlayerGuid()
    {
        dataList.Clear();
        Initialization();
        Skipped?.Invoke();
    }
}
