/*
 * Checks the book of heroes and the team window: which heroes a filter leaves, who is chosen then
 * and where the list stands. Each test starts a game, logs in, opens the windows and presses their
 * filter buttons, with a frame after each press so that the lists can be filled again. The
 * expected heroes come from the game's tables.
 */
using Client.Ui.Hero;
using Engine.Ui;
using Game.Tests.App;
using Shared.Tables;
using Xunit;

namespace Game.Tests.Ui;

public sealed class HeroBookTests
{
    [Fact]
    public void The_book_shows_everybody_and_turns_to_whom_a_mark_leaves()
    {
        using var game = new TestGame().Start();
        TestGame.LogIn("7");
        UIManager.Instance.OpenUIWindow(UITYPE.UI_HandBookButton);
        game.Step(2);
        var book = UIManager.Instance.GetUIScript<UI_IllustratedBandBook>()!;
        // Enabled heroes in the order of the table, which is also the order that the book must
        // keep at both ends.
        List<int> everybody = [.. GameTables.Current.HeroBase.Where(static hero => hero.Enable == 1).Select(static hero => hero.Id)];
        var first = Shown()[0];
        Assert.Equal(everybody[0], first);
        Assert.Equal(first, Chosen());

        // This filter hides the hero chosen so far, so the choice must pass to the first one left.
        // Going back to everybody hides nobody, and the choice stays.
        Press("srbutton");
        var rare = Shown()[0];
        Assert.NotEqual(first, rare);
        Assert.Equal(rare, Chosen());
        Press("allbuton");
        Assert.Equal(rare, Chosen());
        // Zero is the lower end of the list, where the last hero must come into view.
        book.Node.AllBelow<Scroll>().First().Position = Microsoft.Xna.Framework.Vector2.Zero;
        game.Step();
        Assert.Contains(everybody[^1], Shown());

        List<int> Shown() => [.. Entries().Select(static entry => entry.heroid)];
        // Single also fails when two entries are marked as chosen or none is.
        int Chosen() => Assert.Single(Entries(), static entry => entry.selectImage.Node.Active).heroid;
        IEnumerable<UI_IllustratedHeroItem> Entries() => book.Node.AllBelow<UI_IllustratedHeroItem>().Where(static entry => entry.Node.Active);

        void Press(string name)
        {
            book.Node.AllBelow<Button>().Single(button => button.Node.Name == name).Click();
            game.Step();
        }
    }

    [Fact]
    public void Whoever_has_looked_further_down_sees_another_choice_of_heroes_from_its_beginning()
    {
        using var game = new TestGame().Start();
        TestGame.LogIn("7");
        var (team, book) = (UIManager.Instance.Open<UI_HeroTeamProcessors>()!, UIManager.Instance.Open<UI_IllustratedBandBook>()!);
        game.Step(2);
        // Moves both lists to their lower end, zero. After a filter they must stand at 1 again,
        // the upper end.
        team.scrollView.Position = book.heroScroll.Position = default;
        game.Step();
        team.filters[1].Node.Get<Button>()!.Click();
        book.rbutton.Click();
        game.Step();
        Assert.Equal((1, 1), (team.scrollView.Position.Y, book.heroScroll.Position.Y));
    }
}
