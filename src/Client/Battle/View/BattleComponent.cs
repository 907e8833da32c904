using System.Diagnostics;
using System.Globalization;
using Client.Battle.Flow;
using Engine.Assets;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Battle;
using Shared.Battle.Characters;
using Shared.Battle.Script;
using Shared.Model;
using Shared.Net.Packets;
using Shared.Tables;

namespace Client.Battle.View;

/// <summary>
/// The battlefield: places, fighters and all that flies between them. It shows records and knows neither modes nor panels;
/// who wants to know what happened listens.
/// </summary>
public sealed partial class BattleComponent : Component
{
    /// <summary>Of a frame, for work that the loading screen covers.</summary>
    static readonly TimeSpan Share = TimeSpan.FromMilliseconds(10);

    const string AnyPlace = "Game/Scene/BattleQuay";

    /// <summary>Effects of any fight, whatever its skills.</summary>
    static readonly string[] Common = ["dust", "heavy", "critical", "last", "death", "victory", "baojinbi", "043_mubiao_h", "043_mubiao_l"];

    readonly OrderedDictionary<int, BattleExCharacter> characters = [];
    readonly Dictionary<BattleExCharacter, Node> bars = [];
    readonly Dictionary<string, Sprite> signs = [];

    /// <summary>What every fight shows, read once for all that follow one another.</summary>
    readonly HashSet<Atlas> kept = [];
    IReadOnlyList<int> places = [];
    Fight fight = null!;

    /// <summary>Where battle time comes from; everything on the field runs at its pace.</summary>
    public BattleClock Clock { get; set; } = new();

    /// <summary>Everybody on the field by character id, the fallen too.</summary>
    public IReadOnlyDictionary<int, BattleExCharacter> Characters => characters;

    /// <summary>The same to walk in every frame, which leaves no garbage.</summary>
    internal OrderedDictionary<int, BattleExCharacter>.ValueCollection Fighters => characters.Values;

    public BattleExCharacter? GetCharacter(int character) => characters.GetValueOrDefault(character);

    internal BEXScriptCharacter? UnitOf(int character) => fight.UnitOf(character);

    /// <summary>Where the fight is simulated here.</summary>
    internal BEX_ScriptMaker? Simulator => fight?.Teams.heroAInit is [var hero, ..] ? fight.UnitOf(hero.charid)?.mMaker : null;

    /// <summary>Every record, after it was shown.</summary>
    public event Action<BEXScript_ActionBase>? Shown;

    /// <summary>Loads places and fighters of a fight and keeps ready what its skills will need. Everybody stands outside the picture afterwards.</summary>
    public IEnumerator<Wait> Load(Fight fight, IReadOnlyList<int> places)
    {
        Clear();
        ForgetEnding();
        (this.fight, this.places, IsOver) = (fight, places, false);
        Stage.Tweens.Kill(barHome);
        ShowBars(0);
        (wave, isNewWave, fought) = (fight.Wave, true, null);
        var place = PlaceOf(places, fight.Wave);
        yield return Fetch(fight.Teams.heroAInit.Concat(fight.Teams.heroBInit), place, "fx", "signs", "Game/UIAtlas/BuffIcon");
        kept.Add(UIManager.Instance.Assets.GetAtlas("fx"));
        ShowPlace(place);
        FindSigns();
        Seat();
        for (var steps = Prepare(); steps.MoveNext();)
            yield return steps.Current;

        // However long the loading screen stays, nobody has arrived before they all walk in.
        foreach (var character in characters.Values)
            character.Enter(Aside, float.PositiveInfinity);
        Follow(float.PositiveInfinity);
        RefreshFocus();
        Run(LookAhead());
    }

    /// <summary>Who has won a wave gathers for the next one.</summary>
    public void Regroup()
    {
        numbers.FadeAll();
        foreach (var hero in fight.Teams.heroAInit)
            if (GetCharacter(hero.charid) is { } character && Shared.Util.Int2.TryParse(hero.rawPosition, out var cell))
                character.Regroup(cell);
    }

    /// <summary>Seats the fighters who have come with a new wave and takes the fallen enemies away.</summary>
    public IEnumerator<Wait> LoadWave(Fight fight)
    {
        this.fight = fight;
        (wave, isNewWave) = (fight.Wave, fight.Wave != wave);
        skills.Clear();
        foreach (var gone in characters.Values.Where(c => !IsSeated(c.charId)).ToList())
            Remove(gone);
        foreach (var character in characters.Values)
            if (character.IsDead && character.Node.Active)
                character.Leave();
        yield return Fetch(fight.Teams.heroAInit.Concat(fight.Teams.heroBInit));
        Seat();
        for (var steps = Prepare(); steps.MoveNext();)
            yield return steps.Current;
        RefreshFocus();
    }

    /// <summary>Adds somebody in the middle of a fight, such as a summoned unit.</summary>
    public BattleExCharacter Add(HeroInfo hero, BATTLE_SIDE side, float maxHp)
    {
        var character = new Node($"{hero.charid} {hero.contentID}", Stand).Add(new BattleExCharacter
        {
            charId = hero.charid, Hero = hero, Side = side, Field = this, mCharaData = new() { MaxHp = maxHp, Hp = hero.lastHp >= 1 ? Math.Min(hero.lastHp, maxHp) : maxHp },
        });
        characters[hero.charid] = character;
        character.Simulated = fight.UnitOf(hero.charid);
        character.mCharaData.Initialize(hero, character.Simulated, fight.EnergyOf(side));
        var row = GameTables.Current.HeroBase.GetElement(hero.contentID);
        var size = row is null ? Vector3.One : new(row.ModelScale.field1, row.ModelScale.field2, row.ModelScale.field3);
        character.Sign = UIManager.Instance.Assets.GetAtlas("signs").Find(hero.contentID.ToString(CultureInfo.InvariantCulture));
        character.Dress(CachePoolManager.Instance.GetModel(GameCommon.GetModelResource(hero.contentID, hero.skinID), AssetsType.HeroModel, hero.contentID), size);
        if (character.Figure is null)
            Stage.Failed(new FileNotFoundException($"Hero {hero.contentID} has no figure"), nameof(BattleComponent));
        GiveBar(character, side);
        return character;
    }

    /// <summary>The small picture of what helps or harms somebody, by the name that his buff gives.</summary>
    internal Sprite? SignOf(string icon) => signs.GetValueOrDefault(icon);

    void FindSigns()
    {
        foreach (var icon in GameTables.Current.SkillBuff.SelectMany(static row => row.Icon))
            if (!signs.ContainsKey(icon) && ResourcesManager.Instance.GetUIAtlasResources("Game/UIAtlas/BuffIcon", icon) is { } picture)
                signs.Add(icon, picture);
    }

    /// <summary>In the colour of who he fights for: the player or the enemy.</summary>
    void GiveBar(BattleExCharacter character, BATTLE_SIDE side)
    {
        if (bars.Remove(character, out var last))
            last.Destroy();
        var bar = UIManager.Instance.Build($"Game/UI/BattleUI/UI_BattleHpPanel{(side == OwnSide ? BATTLE_SIDE.A : BATTLE_SIDE.B)}", barHome);
        bar.Get<UI_BattleHpPanel>()!.SetData(character);
        bars.Add(character, bar);
    }

    /// <summary>Gives everything back to the pool.</summary>
    public void Clear()
    {
        foreach (var character in characters.Values.ToList())
            Remove(character);
        skills.Clear();
        ClearEffects();
    }

    protected override void Created() => Build();

    protected override void Update(Time time)
    {
        field.Pace = Clock.Pace;
        numbers.AddsUp = Clock.Speed > 1;
        FadeFlare(time.Unscaled);
        Return();
        SpreadOut(time.Delta * Clock.Pace);
    }

    protected override void LateUpdate(Time time)
    {
        foreach (var (character, bar) in bars)
        {
            // Bars stand still while heads nod.
            var top = character.Top;
            bar.Position = new(MathF.Round(top.X), MathF.Round(top.Y + 12), 0);
            bar.Active = !character.IsDead && character.mCharaData.Hp > 0 && character.Body.Active;
        }

        PlaceArrows();
        Sort();
        Follow(time.Delta * Clock.Pace);
    }

    protected override void Destroyed() => Clear();

    /// <summary>Who stands higher up stands behind.</summary>
    void Sort()
    {
        var standing = Stand.Children;
        for (var i = 1; i < standing.Count; i++)
            if (standing[i].Position.Y > standing[i - 1].Position.Y + 0.5f)
                standing[i].SiblingIndex = i - 1;
    }

    void Seat()
    {
        foreach (var (heroes, side) in new[] { (fight.Teams.heroAInit, BATTLE_SIDE.A), (fight.Teams.heroBInit, BATTLE_SIDE.B) })
            foreach (var hero in heroes)
            {
                var isNew = !characters.TryGetValue(hero.charid, out var character);
                if (isNew)
                {
                    character = Add(hero, side, MaxHpOf(hero));

                    // The enemies of a later wave wait where the heroes run to.
                    character.Shift = new(fight.Wave > 0 && side == BATTLE_SIDE.B ? back.Width : 0, 0);
                }

                if (Shared.Util.Int2.TryParse(hero.rawPosition, out var cell))
                {
                    if (isNew)
                        character!.SetCenterGrid(cell);
                    else if (isNewWave)
                        character!.Regroup(cell);
                }

                if (fight.UnitOf(hero.charid) is { } unit)
                    character!.mCharaData.Hp = unit.mData.hp;
            }
    }

    /// <summary>Makes the effects of everybody's skills and the figures whom they call, as many in a frame as the loading screen can spare.</summary>
    IEnumerator<Wait> Prepare()
    {
        // Heroes of one element share their effects, and a team may strike at once.
        const int Copies = 4, MostCopies = 12;
        var learned = characters.Values.Select(static c => c.Hero.lSkills.Select(static skill => skill.skillID)
            .Concat(GameTables.Current.HeroBase.GetElement(c.Hero.contentID)?.AttackList.AsEnumerable() ?? []).Distinct().ToList()).ToList();
        var all = learned.SelectMany(static skills => skills).Distinct().ToList();
        var effects = learned.SelectMany(skills.EffectsOf).CountBy(static effect => effect).ToList();
        var captains = new[] { BATTLE_SIDE.A, BATTLE_SIDE.B }.Select(side => fight.CaptainOf(side)?.mData.mSuperSkill?.tableID ?? 0);
        var omens = skills.OmensOf(all.Concat(captains));
        var sounds = skills.SoundsOf(all).Concat(BattleVoices.Common).ToList();
        var heard = Fetch([], sounds.Select(BattleVoices.PathOf));

        var start = Stopwatch.GetTimestamp();
        foreach (var (effect, copies) in effects.Select(static effect => (effect.Key, Math.Clamp(effect.Value * 2, Copies, MostCopies))).Concat(omens.Effects.Select(static effect => (effect, 1))))
        {
            CachePoolManager.Instance.InCache(PathOf(effect), copies, AssetsType.EffectModel, 0);
            if (Stopwatch.GetElapsedTime(start) < Share)
                continue;
            yield return Wait.NextFrame;
            start = Stopwatch.GetTimestamp();
        }

        yield return heard;
        foreach (var sound in sounds)
            skills.Voices.ClipOf(sound);
        foreach (var called in skills.CalledBy(all))
            yield return Wait.For(CoroutineManagerMonoBehaviour.DoCoroutine(
                CachePoolManager.Instance.AsyncInCache(GameCommon.GetModelResource(called), 1, AssetsType.HeroModel, called)));

        // Large pictures have pages of their own, which come neither with the sheet nor with the copies. They arrive while everybody walks in, and so do the voices.
        _ = Fetch([], effects.Select(static effect => effect.Key).Concat(Common).Select(PathOf).Concat(omens.Pictures)
            .Concat(characters.Values.SelectMany(static c => BattleVoices.TakesOf(c.Hero.contentID)).Select(BattleVoices.PathOf)));
    }

    /// <summary>Fetches the figures and places of later waves while the first one fights.</summary>
    IEnumerator<Wait> LookAhead()
    {
        yield return Fetch(fight.Coming, fight.Coming.SelectMany(static hero => BattleVoices.TakesOf(hero.contentID)).Select(BattleVoices.PathOf)
            .Concat(places.Select((_, wave) => PlaceOf(places, wave))));
    }

    /// <summary>Reads figures and whatever else is asked for all at once; one after the other would take many times as long.</summary>
    static Wait Fetch(IEnumerable<HeroInfo> heroes, params IEnumerable<string> others) => Wait.For(UIManager.Instance.Assets.Load(
        [.. heroes.Select(static hero => GameCommon.GetModelResource(hero.contentID, hero.skinID)).Where(static path => path != "").Concat(others).Distinct()]).Task);

    /// <summary>Where nobody simulates: the record's own value.</summary>
    internal static float MaxHpOf(HeroInfo hero) => Math.Max(BattleUnits.ValueOf(hero, HeroAttr.MaxHp), 1);

    bool IsSeated(int character) => fight.Teams.heroAInit.Exists(h => h.charid == character) || fight.Teams.heroBInit.Exists(h => h.charid == character);

    void Remove(BattleExCharacter character)
    {
        if (Selected == character)
            Select(character);
        characters.Remove(character.charId);
        if (bars.Remove(character, out var bar))
            bar.Destroy();

        // What belongs to the pool must not end with him.
        for (var side = 0; side < focus.Length; side++)
            if (focus[side] == character)
                Despawn(focusMarks.AsSpan(side * 2, 2));
        TakeFrom(character);
        character.Undress();
        character.Node.DestroyNow();
    }

    /// <summary>The scenery in which a wave is fought.</summary>
    internal static string PlaceOf(IReadOnlyList<int> places, int wave) =>
        places.Count > 0 && GameTables.Current.SceneList.GetElement(places[Math.Min(wave, places.Count - 1)]) is { LevelName: not "" } row ? row.LevelName : AnyPlace;
}
