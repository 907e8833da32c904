using Client.Api;
using Client.Modules;
using Engine.Input;
using Engine.Scene;
using Shared.Tables;

namespace Client.Ui.Hero;

/// <summary>
/// Gives a hero potions. A tap gives one; whoever keeps pressing gives one after the other, sees at once what
/// comes of it, and the server hears of all of them together.
/// </summary>
sealed class PotionGiver : Behaviour, IPointerHandler
{
    const float HoldSeconds = 1;

    /// <summary>A quick display gives no more of them in a second than a usual one, which has one for each of its frames.</summary>
    const float Between = 0.014f;

    HeroGrowth growth;
    float wait;
    int given;
    bool isPressed;
    bool hasHeld;

    public HeroInfoData? Hero { get; set; }
    public int Potion { get; set; } = -1;

    /// <summary>Told where the hero would be by now, and how many potions are left.</summary>
    public Action<HeroGrowth, int>? Previewed { get; set; }

    /// <summary>Told how many the server was asked for.</summary>
    public Action<int>? Asked { get; set; }

    public PointerEvents Handles => PointerEvents.Down | PointerEvents.Up;

    int Value => ValueOf(Potion);

    /// <summary>The experience that a potion holds.</summary>
    public static int ValueOf(int potion) => GameTables.Current.ItemMaterial.GetElement(potion)?.paramValue ?? 0;

    public void Handle(PointerEvents what, Pointer pointer)
    {
        hasHeld &= what == PointerEvents.Up;
        if (what == PointerEvents.Up)
            Send();
        else if (Hero is not null && Value > 0)
            (isPressed, wait, given, growth) = (true, HoldSeconds, 0, HeroGrowth.Of(Hero));
    }

    protected override void Deactivated() => Send();

    protected override void Update(Time time)
    {
        if (!isPressed || (wait -= time.Unscaled) > 0)
            return;
        if (given >= GameCommon.GetItemNum(Potion) || growth.Room < Value)
        {
            Send();
            return;
        }

        (growth, given, hasHeld, wait) = (growth.Add(Value), given + 1, true, Math.Max(wait + Between, 0));
        Previewed?.Invoke(growth, GameCommon.GetItemNum(Potion) - given);
    }

    void Send()
    {
        isPressed = false;
        if (given > 0 && Hero is not null)
            Ask(Hero, Potion, given);
        given = 0;
    }

    void Ask(HeroInfoData hero, int potion, int count)
    {
        AClientApis.OnUseProp(hero.heroId, potion, count);
        Asked?.Invoke(count);
    }

    /// <summary>One potion. The tap that ends a longer press gives none.</summary>
    public void Tap()
    {
        if (hasHeld || Hero is not { } hero)
            return;
        var (potion, now) = (Potion, HeroGrowth.Of(hero));
        if (potion <= 0 || GameCommon.GetItemNum(potion) < 1)
            GameCommon.Refuse("CommonExpBookNotEnough");
        else if (now.Room <= 0)
            GameCommon.Refuse("CommonLevelError");
        else if (now.Room < Value)
            GameCommon.Confirm(LanguageManager.GetValue("HeroExpMax_Tips"), Give);
        else
            Give();

        void Give() => Ask(hero, potion, 1);
    }
}
