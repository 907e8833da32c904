using Engine.Scene;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>A fighter's health above his head, with the signs of what helps and harms him.</summary>
public sealed partial class UI_BattleHpPanel : LayoutScript
{
    const int MostSigns = 4;

    /// <summary>What was lost or won stays to be seen for a moment.</summary>
    const float Wait = 1;
    const float Catch = 0.25f;

    readonly List<Sprite> signs = new(MostSigns);
    BattleExCharacter character = null!;
    int shownChange;
    float front = 1, rest = 1;
    float current = 1;
    float since = Wait + Catch;

    public void SetData(BattleExCharacter whose)
    {
        character = whose;
        front = rest = current = Share;
        Show();
    }

    /// <summary>Of health; a fighter without any has none left.</summary>
    float Share => character.mCharaData is { MaxHp: > 0 } data ? Math.Clamp(data.Hp / data.MaxHp, 0, 1) : 0;

    protected override void Update(Time time)
    {
        if (character is null)
            return;
        var share = Share;
        if (share != current)
        {
            // A loss shows at once and leaves a light remainder; a gain is announced by one that the bar then fills.
            if (share < current)
                front = share;
            else
                rest = Math.Max(rest, share);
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
    }

    void Show()
    {
        barHp.FillAmount = front;
        barHpbackImage.FillAmount = rest;
    }

    /// <summary>One sign for each kind, and room for the last few.</summary>
    void ShowBuffs()
    {
        shownChange = character.mCharaData.BuffChanges;
        signs.Clear();
        foreach (var buff in character.mCharaData.ShownBuffs)
            if (GameTables.Current.SkillBuff.GetElement(buff.Id) is { } row)
                foreach (var icon in row.Icon)
                    if (signs.Count < MostSigns && character.Field.SignOf(icon) is { } picture && !signs.Contains(picture))
                        signs.Add(picture);
        buffIconTemplate.Fill(signs, static (sign, picture) => sign.Sprite = picture);
    }
}
