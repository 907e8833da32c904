using System.Globalization;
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
/// always be read; those of one fighter make room for one another.
/// </summary>
public sealed partial class UI_BattleNumbers : LayoutScript
{
    const float Grow = 0.1f, Settle = 0.12f, Rise = 0.8f, Fade = 0.25f, Life = 1;
    const float Height = 50;

    /// <summary>Where the numbers of one fighter fly to, so that none covers another.</summary>
    static readonly Vector2[] Fan = [new(0, 0), new(-76, -4), new(76, 0), new(-38, 34), new(40, 36), new(-112, 30), new(114, 32), new(0, 68)];

    /// <summary>So many of each kind are there from the beginning, with the letters that they will need.</summary>
    const int AtHand = 4;
    const string Letters = "+-0123456789";

    readonly List<Number> flying = new(32);
    readonly Dictionary<Template<Label>, Stack<Label>> idle = [];

    /// <param name="value">What was lost; a gain when it is below 0.</param>
    public void Show(BattleExCharacter character, DAMAGE_TYPE type, float value, Vector2 place)
    {
        var isCritical = type is DAMAGE_TYPE.HP_CRITICAL or DAMAGE_TYPE.MP_CRITICAL && value >= 0;
        Put(character, LookOf(type, value), TextOf(type, value), place, isCritical);
    }

    /// <summary>A word of its own, such as the name of what a curse has done.</summary>
    public void Show(BattleExCharacter character, string word, Vector2 place) => Put(character, dodgeText, word, place, false);

    protected override void Started()
    {
        foreach (var look in new[] { normalText, criticalText, balancesText, addBloodText, shieldText })
        {
            idle[look] = new(AtHand * 2);
            for (var i = 0; i < AtHand; i++)
                Run(Rehearse(look));
        }
    }

    protected override void Update(Time time)
    {
        for (var i = flying.Count - 1; i >= 0; i--)
        {
            var number = flying[i];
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

    void Put(BattleExCharacter character, Template<Label> look, string text, Vector2 place, bool isCritical)
    {
        if (!idle.TryGetValue(look, out var labels))
            idle.Add(look, labels = []);
        if (!labels.TryPop(out var label))
            label = New(look);
        label.Text = text;
        label.Node.Active = true;
        label.Node.SiblingIndex = int.MaxValue;

        // Those of one fighter fan out; when all places are taken the oldest has faded.
        var taken = 0;
        foreach (var other in flying)
            if (other.Character == character && other.Age < Life - Fade)
                taken |= 1 << other.Seat;
        var seat = 0;
        while (seat < Fan.Length - 1 && (taken >> seat & 1) != 0)
            seat++;
        var number = new Number { Character = character, Look = look, Label = label, Seat = seat, From = place + new Vector2(0, 8), Peak = isCritical ? 1.9f : 1.4f };
        Place(number);
        flying.Add(number);
    }

    static void Place(Number number)
    {
        var node = number.Label.Node;
        var rise = 1 - MathF.Pow(1 - Math.Min(number.Age / Rise, 1), 3);
        node.Position = new(number.From + new Vector2(0, Height * rise) + Fan[number.Seat] * (rise * number.Peak / 1.4f), 0);
        node.Scale = new(number.Age < Grow ? MathHelper.Lerp(0.2f, number.Peak, number.Age / Grow)
            : MathHelper.Lerp(number.Peak, 1, Math.Min((number.Age - Grow) / Settle, 1)));
        var color = number.Label.Color;
        number.Label.Color = new(color, Math.Min((Life - number.Age) / Fade, 1));
    }

    Template<Label> LookOf(DAMAGE_TYPE type, float value) => type switch
    {
        DAMAGE_TYPE.MISS => dodgeText,
        DAMAGE_TYPE.MUDEKI or DAMAGE_TYPE.IMMUNE_DAMAGE => immuneDamageText,
        DAMAGE_TYPE.SHIELD => shieldText,
        DAMAGE_TYPE.HP_PLUSNORMAL => balancesText,
        _ when value < 0 => addBloodText,
        DAMAGE_TYPE.HP_CRITICAL or DAMAGE_TYPE.MP_CRITICAL => criticalText,
        _ => normalText,
    };

    static string TextOf(DAMAGE_TYPE type, float value)
    {
        var amount = (value < 0 && type != DAMAGE_TYPE.SHIELD ? "+" : "-") + ((int)Math.Abs(value)).ToString(CultureInfo.InvariantCulture);
        return type switch
        {
            DAMAGE_TYPE.MISS => LanguageManager.GetValue("Battle_Miss"),
            DAMAGE_TYPE.MUDEKI or DAMAGE_TYPE.IMMUNE_DAMAGE => LanguageManager.GetValue("Battle_AddImmuneDamage"),
            DAMAGE_TYPE.GAINEFFECT => LanguageManager.GetValue("Battle_AddGainEffect"),
            DAMAGE_TYPE.DEBUFFSEFFECT => LanguageManager.GetValue("Battle_AddReductionEffect"),
            DAMAGE_TYPE.HP_CRITICAL => LanguageManager.GetValue("Battle_AddViolentAttack") + amount,
            _ => amount,
        };
    }

    struct Number
    {
        public BattleExCharacter Character;
        public Template<Label> Look;
        public Label Label;
        public Vector2 From;
        public float Age, Peak;
        public int Seat;
    }
}
