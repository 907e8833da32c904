/*
 * Fills the parts that the windows after a battle share, and opens the statistics for them. Show
 * reads the outcome from the current scene, picks the opponent who did the most damage, and passes
 * the player's own team to GrowUp for advice.
 */
using System.Globalization;
using Client.Battle.Flow;
using Engine.Ui.Layouts;
using Shared.Tables;

namespace Client.Battle.Results;

/// <summary>What the windows after a lost and after a watched battle have in common.</summary>
static class LostBattle
{
    /// <param name="isStubborn">The player has lost here before.</param>
    public static void Show(HeroItem strongest, Image role, Label share, Template<UI_HeroGrowUpItem> hint, bool isStubborn = false)
    {
        // Without a battle that has an outcome, the window's parts stay as they are.
        if (SceneManager.Instance.mSceneAI is not { Outcome.Result: var result } battle)
            return;
        var (own, other) = result.ByOwner(battle.Plan.Hud.OwnSide);
        // Whoever did no damage is left out, so best is null after a harmless fight, and the sum
        // that divides below is above zero.
        var best = other.After.Where(static hero => hero.totalOutputDamage > 0).MaxBy(static hero => hero.totalOutputDamage);
        // Damage stands in After, what the card draws in Before; charid ties the two together.
        var enemy = best is null ? null : other.Before.Find(hero => hero.charid == best.charid);
        strongest.Node.Active = role.Node.Active = enemy is not null;
        share.Text = "";
        if (enemy is not null)
        {
            strongest.SetData(enemy);
            GameCommon.SetHeroTypeSprite(role, GameTables.Current.HeroBase.GetElement(enemy.contentID)?.RoleType ?? 0);
            // 300 out of a team's 1200 becomes 25.00%. The sum runs in long, as several int totals
            // could overflow together.
            share.Text = string.Create(CultureInfo.InvariantCulture, $"{100.0 * best!.totalOutputDamage / other.After.Sum(static hero => (long)hero.totalOutputDamage):0.00}%");
        }

        hint.Fill(GrowUp.Hints(own.Before, battle.Plan.Team, isStubborn), static (card, way) => card.SetData(way.Hero, way.Type));
    }

    /// <summary>The fights of a match lie on pages, a single one has its own words.</summary>
    public static void ShowStatistics()
    {
        // A sheet that is already open is not opened again.
        if (SceneManager.Instance.mSceneAI is not { } battle || UIManager.Instance.IsOpen(UITYPE.UI_BattleSettlementData))
            return;
        UIManager.Instance.Open<UI_BattleSettlemnt>(sheet =>
        {
            if (battle.Results.Count > 1)
                sheet.ShowData(battle.Results);
            else
                sheet.ShowPVE();
        });
    }
}
