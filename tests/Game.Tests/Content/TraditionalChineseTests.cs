using Tools.Tables;
using Xunit;

namespace Game.Tests.Content;

public sealed class TraditionalChineseTests
{
    /// <summary>One simplified character for two traditional ones, told apart by the words around it.</summary>
    [Theory]
    [InlineData("皇后的头发在后面", "皇后的頭髮在後面")]
    [InlineData("城里的<b>灯</b>照到{0}千里之外", "城裡的<b>燈</b>照到{0}千里之外")]
    [InlineData("知道里面的石英里有什么", "知道裡面的石英裡有什麼")]
    [InlineData("Halyard 1.0", "Halyard 1.0")]
    public void Words_decide_about_their_characters(string simplified, string traditional) =>
        Assert.Equal(traditional, new TraditionalChinese(Path.Combine(TestContent.Project, "content")).Write(simplified));
}
