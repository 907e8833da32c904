using System.Globalization;
using System.Runtime.InteropServices;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;

namespace Client.Battle.View;

/// <summary>What a number above a fighter stands for.</summary>
public enum DAMAGE_TYPE
{
    NONE = 0, TEXT = 1, MISS = 2, HP_NORMAL = 3, HP_CRITICAL = 4, MP_CRITICAL = 5, MP_NORMAL = 6, SHIELD = 7, MUDEKI = 8, BUFF = 9,
    HP_PLUSNORMAL = 10, GAINEFFECT = 11, DEBUFFSEFFECT = 12, SACRED_NORMAL = 13, IMMUNE_DAMAGE = 14,
}

/// <summary>
/// The numbers and words that fly up from fighters. They run in real time, whatever the speed of the battle, so that they can
/// always be read; those of one fighter make room for one another, and more than can be read add up.
/// </summary>
public sealed partial class UI_BattleNumbers : LayoutScript
{
    const float Grow = 0.1f, Settle = 0.12f, Rise = 0.8f, Fade = 0.25f, Life = 1;
    const float Height = 50;

    /// <summary>What follows a number so soon adds to it, and holds it for so long.</summary>
    const float Gathering = 0.4f, Pause = 0.15f;

    /// <summary>Nobody can read more than these on one fighter at a time; others of their kind add to them.</summary>
    const int Readable = 2;

    /// <summary>How far two numbers keep apart beside one another; above one another they may come closer, since letters do not fill their lines.</summary>
    const float Edge = 8, Slack = 0.14f;

    /// <summary>A face with the bar above it, as seen from the top of the head.</summary>
    static readonly Vector2 FacePlace = new(0, -20), FaceSize = new(56, 90);

    /// <summary>Numbers appear on the way to their places, so that those of one moment can be told apart at once.</summary>
    const float FirstShare = 0.7f;

    /// <summary>Where a number may fly to, the best place first: close above its fighter, rather higher than aside.</summary>
    static readonly Vector2[] Seats =
    [
        .. from x in Enumerable.Range(-8, 17) from y in Enumerable.Range(0, 14) select new Vector2(x * 22, y * 16) into seat
        orderby seat.Y + Math.Abs(seat.X) * 1.1f, seat.Y
        select seat,
    ];

    /// <summary>So many of each kind are there from the beginning, with the letters that they will need.</summary>
    const int AtHand = 4, Most = 64;
    const string Letters = "+-0123456789";

    readonly List<Number> flying = new(32);
    readonly Dictionary<Template<Label>, Stack<Label>> idle = [];

    /// <summary>More blows than anybody could read: those that follow each other closely on one fighter show as their sum.</summary>
    public bool AddsUp { get; set; }

    /// <param name="value">What was lost; a gain when it is below 0.</param>
    public void Show(DAMAGE_TYPE type, float value, BattleExCharacter whose)
    {
        // A scratch would read as nothing at all.
        if (!IsWord(type, value) && Math.Abs(value) < 1)
            return;

        var look = LookOf(type, value, whose);
        var joinsOthers = AddsUp || type == DAMAGE_TYPE.SHIELD || FreshOn(whose) >= Readable;
        if (!joinsOthers || !Add(type, value, whose, look))
            Put(new() { Type = type, Value = value, Whose = whose, Look = look });
    }

    /// <summary>Their fighters walk away from them.</summary>
    public void FadeAll()
    {
        foreach (ref var number in CollectionsMarshal.AsSpan(flying))
            (number.Age, number.Stay) = (Math.Max(number.Age, Life - Fade), 0);
    }

    int FreshOn(BattleExCharacter whose)
    {
        var count = 0;
        foreach (var number in flying)
            count += number.Whose == whose && number.Age < Gathering ? 1 : 0;
        return count;
    }

    /// <summary>Into a number that has just appeared, which then stays a little longer.</summary>
    bool Add(DAMAGE_TYPE type, float value, BattleExCharacter whose, Template<Label> look)
    {
        var isWord = IsWord(type, value);
        for (var i = flying.Count - 1; i >= 0; i--)
        {
            var number = flying[i];
            if (number.Whose != whose || number.Look != look || IsWord(number.Type, number.Value) != isWord || isWord && number.Type != type || number.Age >= Gathering || number.Stayed >= Life)
                continue;
            (number.Value, number.Stay) = (number.Value + value, Pause);
            if (!isWord)
                number.Label.Text = TextOf(number.Type, number.Value);
            flying[i] = number;
            return true;
        }

        return false;
    }

    /// <summary>A shield that is worth no number has held.</summary>
    static bool IsWord(DAMAGE_TYPE type, float value) =>
        type == DAMAGE_TYPE.SHIELD && value == 0 || type is DAMAGE_TYPE.MISS or DAMAGE_TYPE.MUDEKI or DAMAGE_TYPE.IMMUNE_DAMAGE or DAMAGE_TYPE.GAINEFFECT or DAMAGE_TYPE.DEBUFFSEFFECT;

    protected override void Started()
    {
        foreach (var look in new[] { normalText, woundText, criticalText, balancesText, addBloodText, shieldText })
        {
            idle[look] = new(Most);
            for (var i = 0; i < AtHand; i++)
                Run(Rehearse(look));
        }
    }

    protected override void Update(Time time)
    {
        for (var i = flying.Count - 1; i >= 0; i--)
        {
            var number = flying[i];
            if (number.Stay > 0 && number.Age > Grow + Settle)
                (number.Stay, number.Stayed) = (number.Stay - time.Unscaled, number.Stayed + time.Unscaled);
            else
                number.Age += time.Unscaled;
            if (number.Age >= Life)
            {
                number.Label.Node.Active = false;
                idle[number.Look].Push(number.Label);
                flying.RemoveAt(i);
                continue;
            }

            Place(number);
            flying[i] = number;
        }
    }

    /// <summary>Behind the loading screen: letters are painted when they are first drawn.</summary>
    IEnumerator<Wait> Rehearse(Template<Label> look)
    {
        var label = New(look);
        var color = label.Color;
        (label.Text, label.Color) = (Letters, Color.Transparent);
        yield return Wait.NextFrame;
        label.Color = color;
        label.Node.Active = false;
        idle[look].Push(label);
    }

    static Label New(Template<Label> look)
    {
        var label = look.New();
        label.Flies = true;
        return label;
    }

    void Put(Number number)
    {
        if (!idle.TryGetValue(number.Look, out var labels))
            idle.Add(number.Look, labels = new(Most));
        if (!labels.TryPop(out var label))
            label = New(number.Look);
        label.Text = TextOf(number.Type, number.Value);
        label.Node.Active = true;
        label.Node.SiblingIndex = int.MaxValue;

        (number.Label, number.From, number.Size) = (label, number.Whose.Top + new Vector2(0, 8), label.TextSize);
        number.From.Y = Math.Min(number.From.Y, number.Whose.Field.CeilingAt(number.From.X + number.Size.X / 2) - Height);
        number.Peak = number.Type is DAMAGE_TYPE.HP_CRITICAL or DAMAGE_TYPE.MP_CRITICAL && number.Value >= 0 ? 1.9f : 1.4f;
        number.Seat = FindSeat(number);
        Place(number);
        flying.Add(number);
    }

    /// <summary>The first free place in the picture, or the one where the least is covered.</summary>
    Vector2 FindSeat(in Number number)
    {
        var (field, best, least) = (number.Whose.Field, Vector2.Zero, float.MaxValue);
        foreach (var seat in Seats)
        {
            var x = number.From.X + seat.X;
            if (seat != Vector2.Zero && number.From.Y + seat.Y > field.CeilingAt(x + number.Size.X / 2) - Height || field.InPicture(number.From.X, seat.X, number.Size.X / 2) != x)
                continue;
            var covered = CoveredAt(number, seat);
            if (covered <= 0)
                return seat;
            if (covered < least)
                (best, least) = (seat, covered);
        }

        return best;
    }

    /// <summary>How much of other numbers, of whichever fighter, and of faces it would share a place with. Numbers that fade already make way.</summary>
    float CoveredAt(in Number number, Vector2 seat)
    {
        var sum = 0f;
        foreach (var other in flying)
        {
            if (other.Age < Life - Fade)
                sum += SharedBy(number.From + seat - other.From - other.Seat, number.Size, other.Size);
        }

        var place = number.From + new Vector2(0, Height) + seat;
        foreach (var fighter in number.Whose.Field.Fighters)
            if (!fighter.IsDead)
                sum += SharedBy(place - fighter.Top - FacePlace, number.Size, FaceSize);
        return sum;
    }

    static float SharedBy(Vector2 gap, Vector2 size, Vector2 other)
    {
        var width = (size.X + other.X) / 2 + Edge - Math.Abs(gap.X);
        var height = (size.Y + other.Y) * (0.5f - Slack / 2) - Math.Abs(gap.Y);
        return width > 0 && height > 0 ? width * height : 0;
    }

    static void Place(in Number number)
    {
        var node = number.Label.Node;
        var rise = 1 - MathF.Pow(1 - Math.Min(number.Age / Rise, 1), 3);
        node.Position = new(number.From + new Vector2(0, Height * rise) + number.Seat * MathHelper.Lerp(FirstShare, 1, rise), 0);
        node.Scale = new(number.Age < Grow ? MathHelper.Lerp(0.2f, number.Peak, number.Age / Grow)
            : MathHelper.Lerp(number.Peak, 1, Math.Min((number.Age - Grow) / Settle, 1)));
        var color = number.Label.Color;
        number.Label.Color = new(color, Math.Min((Life - number.Age) / Fade, 1));
    }

    Template<Label> LookOf(DAMAGE_TYPE type, float value, BattleExCharacter whose) => type switch
    {
        DAMAGE_TYPE.MISS => dodgeText,
        DAMAGE_TYPE.MUDEKI or DAMAGE_TYPE.IMMUNE_DAMAGE => immuneDamageText,
        DAMAGE_TYPE.SHIELD => shieldText,
        DAMAGE_TYPE.HP_PLUSNORMAL => balancesText,
        _ when value < 0 => addBloodText,
        DAMAGE_TYPE.HP_CRITICAL or DAMAGE_TYPE.MP_CRITICAL => criticalText,
        _ => whose.Field.SideOf(whose) == whose.Field.OwnSide ? woundText : normalText,
    };

    static string TextOf(DAMAGE_TYPE type, float value) => type switch
    {
        DAMAGE_TYPE.SHIELD when value == 0 => LanguageManager.GetValue("Battle_Blocked"),
        DAMAGE_TYPE.MISS => LanguageManager.GetValue("Battle_Miss"),
        DAMAGE_TYPE.MUDEKI or DAMAGE_TYPE.IMMUNE_DAMAGE => LanguageManager.GetValue("Battle_AddImmuneDamage"),
        DAMAGE_TYPE.GAINEFFECT => LanguageManager.GetValue("Battle_AddGainEffect"),
        DAMAGE_TYPE.DEBUFFSEFFECT => LanguageManager.GetValue("Battle_AddReductionEffect"),
        DAMAGE_TYPE.HP_CRITICAL => LanguageManager.GetValue("Battle_AddViolentAttack") + AmountOf(value),
        DAMAGE_TYPE.SHIELD => AmountOf(Math.Abs(value)),
        _ => AmountOf(value),
    };

    static string AmountOf(float value) => (value < 0 ? "+" : "-") + ((int)Math.Abs(value)).ToString(CultureInfo.InvariantCulture);

    struct Number
    {
        public DAMAGE_TYPE Type;
        public float Value;
        public BattleExCharacter Whose;
        public Template<Label> Look;
        public Label Label;
        public Vector2 From, Seat, Size;
        public float Age, Peak;

        /// <summary>Seconds that it still stands still because something was added, and all that it has stood.</summary>
        public float Stay, Stayed;
    }
}
