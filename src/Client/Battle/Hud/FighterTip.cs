using System.Globalization;
using Client.Battle.View;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Tables;

namespace Client.Battle.Hud;

/// <summary>What works on a touched fighter, beside him, for as long as he stands.</summary>
public sealed partial class FighterTip : LayoutScript
{
    const int MostLines = 5;

    /// <summary>Heights of what hangs above a head, and of the clock at the upper edge.</summary>
    const float OverBar = 56, Header = 64;

    readonly List<UI_BuffTip> lines = [];
    BattleComponent field = null!;
    int hp;

    public BattleExCharacter? Fighter { get; private set; }

    /// <summary>Null lets it go.</summary>
    public void Show(BattleExCharacter? whom, BattleComponent where)
    {
        (Fighter, field, hp) = (whom, where, -1);
        Node.Active = whom is not null;
        if (whom is null)
            return;
        fighterName.Text = LanguageManager.GetValue(GameTables.Current.HeroBase.GetElement(whom.Hero.contentID)?.NameKey);
        GameCommon.SetSprite(fighterBar, where.SideOf(whom) == where.OwnSide ? "ui/life-own" : "ui/life-foe");
        Refresh();
    }

    /// <summary>Every frame; what has not changed costs nothing.</summary>
    public void Refresh()
    {
        if (Fighter is not { } fighter)
            return;
        if (fighter.IsDead)
        {
            Show(null, field);
            return;
        }

        var data = fighter.mCharaData;
        if (hp != (int)data.Hp)
        {
            hp = (int)data.Hp;
            fighterLife.Text = string.Create(CultureInfo.InvariantCulture, $"{Math.Max(hp, 1)}/{(int)data.MaxHp}");
            fighterBar.FillAmount = data.Hp / Math.Max(data.MaxHp, 1);
        }

        // What works only once, such as a heal, would flicker.
        var count = 0;
        foreach (var buff in data.ShownBuffs)
        {
            if (buff.Left <= 0 || count == MostLines)
                continue;
            if (count == lines.Count)
                lines.Add(buffTip.New());
            lines[count].Node.Active = true;
            lines[count++].Show(buff);
        }

        for (var i = count; i < lines.Count; i++)
            lines[i].Node.Active = false;

        Follow(fighter);
    }

    /// <summary>Stands above his head, where nobody fights, or, when it has much to say, on that side of him where there is more room.</summary>
    void Follow(BattleExCharacter fighter)
    {
        var place = field.OnScreen(fighter);
        var size = Node.Rect!.Size;
        var most = new Vector2(Screen.Width - size.X, Screen.Height - size.Y) / 2 - new Vector2(12);
        var (x, y) = (place.X, field.OnScreen(fighter, "touding").Y + OverBar + size.Y / 2);
        if (y > most.Y - Header)
            (x, y) = (place.X + (place.X > 0 ? -1 : 1) * (size.X / 2 + 70), place.Y + 60);
        Node.Position = new(MathF.Round(Math.Clamp(x, -most.X, most.X)), MathF.Round(Math.Clamp(y, -most.Y, most.Y)), 0);
    }
}

/// <summary>One effect on a fighter.</summary>
public sealed partial class UI_BuffTip : LayoutScript
{
    int id = -1, seconds;

    public void Show(ShownBuff buff)
    {
        if (id != buff.Id && BattleTables.Of(GameTables.Current).FindBuff(buff.Id) is { Data: var row })
        {
            id = buff.Id;
            tipTitle.Text = LanguageManager.GetValue(row.NameKey);
            tipText.Text = LanguageManager.GetValue(row.DescriptionKey);
            GameCommon.SetSprite(tipIcon, "Game/UIAtlas/BuffIcon", row.Icon.FirstOrDefault());
            seconds = -1;
        }

        var left = float.IsFinite(buff.Left) ? (int)MathF.Ceiling(buff.Left) : 0;
        if (seconds == left)
            return;
        seconds = left;
        tipSeconds.Text = left > 0 ? GameCommon.Format("Battle_Seconds", left) : "";
    }
}
