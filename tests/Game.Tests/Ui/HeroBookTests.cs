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
        List<int> everybody = [.. GameTables.Current.HeroBase.Where(static hero => hero.Enable == 1).Select(static hero => hero.Id)];
        var first = Shown()[0];
        Assert.Equal(everybody[0], first);
        Assert.Equal(first, Chosen());

        Press("srbutton");
        var rare = Shown()[0];
        Assert.NotEqual(first, rare);
        Assert.Equal(rare, Chosen());
        Press("allbuton");
        Assert.Equal(rare, Chosen());
        book.Node.AllBelow<Scroll>().First().Position = Microsoft.Xna.Framework.Vector2.Zero;
        game.Step();
        Assert.Contains(everybody[^1], Shown());

        List<int> Shown() => [.. Entries().Select(static entry => entry.heroid)];
        int Chosen() => Assert.Single(Entries(), static entry => entry.selectImage.Node.Active).heroid;
        IEnumerable<UI_IllustratedHeroItem> Entries() => book.Node.AllBelow<UI_IllustratedHeroItem>().Where(static entry => entry.Node.Active);

        void Press(string name)
        {
            book.Node.AllBelow<Button>().Single(button => button.Node.Name == name).Click();
            game.Step();
        }
    }
}
