using Tools.Tables;
using Xunit;

namespace Game.Tests.Content;

public sealed class TraditionalChineseTests
{
    /// <summary>One simplified character for two traditional ones, told apart by the words around it.</summary>
    [Theory]
    [InlineData("皇后的头发在后面", "皇后的頭髮在後面")]
    [InlineData("发现{0}里外的<b>灯塔</b>", "發現{0}里外的<b>燈塔</b>")]
    [InlineData("Halyard 1.0", "Halyard 1.0")]
    public void Words_decide_about_their_characters(string simplified, string traditional) =>
        Assert.Equal(traditional, new TraditionalChinese(Path.Combine(TestContent.Project, "content")).Write(simplified));
}
