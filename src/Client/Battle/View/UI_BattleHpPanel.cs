using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>A fighter's health above his head, with the signs of what helps and harms him.</summary>
public sealed partial class UI_BattleHpPanel : LayoutScript
{
    const int MostSigns = 4;

    /// <summary>What was lost or won stays to be seen for a moment.</summary>
    const float Wait = 1;
    const float Catch = 0.25f;

    readonly List<Sign> signs = [], shown = new(MostSigns);

    /// <summary>Signs come and go all the time.</summary>
    readonly Stack<Sign> spare = new([new(), new(), new(), new()]);
    BattleExCharacter character = null!;
    int shownChange;
    float front = 1, rest = 1;
    float current = 1;
    float since = Wait + Catch;

    public void SetData(BattleExCharacter whose) => character = whose;

    /// <summary>By now it is known with how much he has come, which is no loss.</summary>
    protected override void Started()
    {
        front = rest = current = Share;
        Show();
    }

    /// <summary>For whoever is raised again all health is a gain.</summary>
    protected override void Deactivated()
    {
        if (character is not { IsDead: true })
            return;
        front = rest = current = 0;
        Show();
    }

    /// <summary>Of health; a fighter without any has none left.</summary>
    float Share => character.mCharaData is { MaxHp: > 0 } data ? Math.Clamp(data.Hp / data.MaxHp, 0, 1) : 0;

    /// <summary>Once the fight has gone on, so that what happens is seen in the same frame.</summary>
    protected override void LateUpdate(Time time)
    {
        if (character is null)
            return;
        var share = Share;
        if (share != current)
        {
            // A loss shows at once and leaves a light remainder; a gain is announced by one that the bar then fills. The last
            // one is over by then: blow upon blow would add up to a remainder that never goes.
            (front, rest) = share < current ? (share, current) : (current, share);
            (current, since) = (share, 0);
        }

        if (since < Wait + Catch)
        {
            since += time.Unscaled;
            var step = since < Wait ? 0 : Math.Min(time.Unscaled / Math.Max(Wait + Catch - since + time.Unscaled, 0.001f), 1);
            front += (current - front) * step;
            rest += (current - rest) * step;
            Show();
        }

        if (shownChange != character.mCharaData.BuffChanges)
            ShowBuffs();
        foreach (var sign in shown)
            sign.OnUpdate(time.Unscaled);
    }

    void Show()
    {
        barHp.FillAmount = front;
        barHpbackImage.FillAmount = rest;
    }

    /// <summary>One sign for each kind, the newest last, and room for the last few.</summary>
    void ShowBuffs()
    {
        shownChange = character.mCharaData.BuffChanges;
        foreach (var sign in signs)
            sign.IsCarried = false;
        foreach (var buff in character.mCharaData.ShownBuffs)
            if (buff.Left > 0 && GameTables.Current.SkillBuff.GetElement(buff.Id) is { } row)
                foreach (var icon in row.Icon)
                    if (character.Field.SignOf(icon) is { } picture)
                        SignOf(picture).IsCarried = true;

        for (var i = signs.Count - 1; i >= 0; i--)
        {
            if (signs[i].IsCarried)
                continue;
            spare.Push(signs[i]);
            signs.RemoveAt(i);
        }

        shown.Clear();
        for (var i = Math.Max(signs.Count - MostSigns, 0); i < signs.Count; i++)
            shown.Add(signs[i]);
        buffIconTemplate.Fill(shown, static (cell, sign) =>
        {
            (cell.Sprite, sign.Cell) = (sign.Picture, cell);
            sign.Place();
        });
    }

    Sign SignOf(Sprite picture)
    {
        foreach (var sign in signs)
            if (sign.Picture == picture)
                return sign;
        if (!spare.TryPop(out var added))
            added = new();
        added.Show(picture);
        signs.Add(added);
        return added;
    }

    /// <summary>Comes large, so that it is noticed, and finds its place in the row.</summary>
    sealed class Sign
    {
        const float Arrival = 0.5f, Large = 1.8f;

        float age;

        public Sprite? Picture { get; private set; }
        public bool IsCarried { get; set; }
        public Image? Cell { get; set; }

        public void Show(Sprite picture) => (Picture, Cell, age) = (picture, null, 0);

        public void OnUpdate(float delta)
        {
            if (age >= Arrival)
                return;
            age += delta;
            Place();
        }

        public void Place() => Cell?.Node.Scale = new(MathHelper.Lerp(Large, 1, Ease.InOutBack.At(Math.Min(age / Arrival, 1))));
    }
}
