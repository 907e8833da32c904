using Client.Battle.View;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Tables;

namespace Client.Battle.Hud;

/// <summary>
/// The band that calls out an ultimate. The fight waits for it: whoever casts meanwhile joins the combo, which starts the wait
/// anew, and in the end all of its members appear once more. The simulator counts the same seconds.
/// </summary>
public sealed partial class CutIn : LayoutScript
{
    const float Wait = 2, Spacing = 0.5f, LeaveTime = 0.21f, FlashTime = 0.15f;
    const float SlideTime = 0.2f;

    /// <summary>The tallest drawing that the band has room for, in canvas units, and the line on which its middle belongs.</summary>
    const float Tallest = 470, Middle = -235;

    static readonly Color Plain = new(165, 139, 255);

    readonly List<Call> members = [];
    readonly Queue<Call> joining = [], next = [];
    Vector3 home;
    float drawingSize;
    int side;
    float wait, space;
    int flashed;

    /// <summary>The fight waits.</summary>
    public bool IsActing { get; private set; }

    /// <summary>How many skills the open combo has; 0 while none can be joined.</summary>
    public int ComboLevel => IsActing && wait > 0 ? members.Count + joining.Count : 0;

    /// <summary>Says that a combo of so many skills is over.</summary>
    public Action<int>? Ended { get; set; }

    protected override void Created()
    {
        home = Node.Position;
        side = Math.Sign(home.X);
        drawingSize = drawing.Node.Scale.Y;
    }

    /// <summary>An ultimate that opens a combo, or stands alone. During another one it waits for its end.</summary>
    public void Open(BattleExCharacter caster, int skill)
    {
        var call = new Call(caster, skill, 0);
        if (IsActing)
        {
            next.Enqueue(call);
            return;
        }

        IsActing = true;
        Node.Active = true;
        Begin(call);
        Slide(home.X + side * 1350, home.X, Ease.OutCubic);
    }

    /// <summary>An ultimate that joins the open combo.</summary>
    /// <param name="atOnce">The player has just ordered it and wants to see it.</param>
    public void Join(BattleExCharacter caster, int skill, int level, bool atOnce)
    {
        if (!IsActing)
            return;
        joining.Enqueue(new(caster, skill, level));
        if (atOnce)
            space = 0;
    }

    /// <param name="seconds">Of the fight.</param>
    public void Advance(float seconds)
    {
        if (!IsActing)
            return;
        space -= seconds;
        if (joining.Count > 0)
        {
            if (space > 0)
                return;
            var call = joining.Dequeue();
            members.Add(call);
            (wait, space) = (Wait, Spacing);
            Show(call);
            Stamp(call.Level);
            return;
        }

        wait -= seconds;
        if (wait > 0 || Flash())
            return;
        if (next.TryDequeue(out var opener))
            Begin(opener);
        else
            End();
    }

    /// <summary>Goes without a word, as when the wave is over.</summary>
    public void Stop()
    {
        joining.Clear();
        next.Clear();
        members.Clear();
        IsActing = false;
        Node.Active = false;
    }

    void Begin(Call opener)
    {
        members.Clear();
        members.Add(opener);
        (wait, space, flashed) = (Wait, Spacing, 0);
        comboLevel.Node.Active = comboSaving.Node.Active = false;
        Show(opener);
    }

    /// <summary>All members once more, the last one first; false when that is over.</summary>
    bool Flash()
    {
        if (members.Count < 2)
            return wait > -LeaveTime;
        var due = (int)(-wait / FlashTime);
        if (due >= members.Count)
            return false;
        for (; flashed <= due; flashed++)
            Show(members[members.Count - 1 - flashed]);
        return true;
    }

    void End()
    {
        IsActing = false;
        var size = members.Count;
        members.Clear();
        Slide(Node.Position.X, -side * 1000, Ease.InCubic).Then(() => Node.Active = IsActing);
        Ended?.Invoke(size);
    }

    Tween Slide(float from, float to, Ease ease)
    {
        Stage.Tweens.Kill(Node);
        Node.Position = home with { X = from };
        return Node.Animate(SlideTime, t => Node.Position = home with { X = MathHelper.Lerp(from, to, t) }).Eased(ease).InRealTime();
    }

    void Show(Call call)
    {
        var hero = call.Caster.Hero;
        var row = GameTables.Current.HeroBase.GetElement(hero.contentID);
        heroName.Text = LanguageManager.GetValue(row?.NameKey);
        skillName.Text = LanguageManager.GetValue(GameTables.Current.SkillBase.GetElement(call.Skill)?.NameKey);
        band.Color = ColorOf(call.Skill);
        var path = GameCommon.GetModelDrawResource(hero.contentID, hero.skinID);
        var figure = path == "" ? null : UIManager.Instance.Assets.GetFigure(path);
        drawing.Node.Active = figure is not null;
        heroHead.Node.Active = figure is null;
        if (figure is null)
            GameCommon.SetSprite(heroHead, row?.BustResourcePath, GameCommon.GetBustResource(hero.contentID, hero.skinID));
        else
            Draw(figure);
    }

    /// <summary>That of the element whose lights the skill shows, deep enough for white letters.</summary>
    static Color ColorOf(int skill)
    {
        if (BattleTables.Of(GameTables.Current).FindSkill(skill) is { } row)
            foreach (var (effect, _) in row.Effects)
                if (SkillLook.Of(effect) is { } look)
                    return Color.Lerp(look.Color, Plain, Math.Max(0, Math.Min(look.Color.R, look.Color.G) - 150) / 100f);
        return Plain;
    }

    void Draw(FigureData figure)
    {
        drawing.Data = figure;
        drawing.Restart();
        var middle = drawing.GetBone("zhongxin").Position;
        var size = Math.Min(drawingSize, Tallest / Math.Max(drawing.GetBone("touding").Position.Y, 1));
        drawing.Node.Scale = new(side * size, size, 1);
        drawing.Node.Position = new(-middle.X * side * size, Middle - middle.Y * size, 0);
    }

    void Stamp(int level)
    {
        GameCommon.SetSprite(comboLevel, UI_BattleMain.ComboPicture(level), native: true);
        GameCommon.SetSprite(comboSaving, UI_BattleMain.SavingPicture(level), native: true);
        foreach (var (picture, size) in new[] { (comboLevel, 1.7f), (comboSaving, 1) })
        {
            picture.Node.Active = true;
            picture.Node.Scale = new(size * 2.2f);
            picture.Node.ScaleTo(size, 0.15f).Eased(Ease.InCirc).InRealTime();
        }
    }

    readonly record struct Call(BattleExCharacter Caster, int Skill, int Level);
}
