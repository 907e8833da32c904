/*
 * Checks the exact text that JsonHelper writes, what it accepts when reading, and a round trip
 * through XML. The tests use Step, whose Next member makes a chain and so allows nesting of any
 * depth.
 */
using System.Text.Json;
using Shared.Util;

namespace Shared.Tests.Util;

public sealed class JsonHelperTests
{
    [Fact]
    public void Writes_one_member_a_line_and_reads_it_back()
    {
        var step = new Step { Name = "say \"a\": 英雄", Cells = [new(1, 2)], Next = new() { Time = 1.5f } };
        var text = JsonHelper.SerializeObject(step);

        var lines = """
            {
            	"Name":"say \"a\": 英雄",
            	"Time":0,
            	"Cells":[
            		{
            			"field1":1,
            			"field2":2
            		}
            	],
            	"Next":{
            		"Name":"",
            		"Time":1.5,
            		"Cells":[],
            		"Next":null
            	}
            }
            """;
        // The line breaks of the literal depend on how the source is saved, so they are changed to
        // those of the platform.
        Assert.Equal(lines.ReplaceLineEndings(), text);
        // Step has no equality by value, so the copy is compared through its text.
        Assert.Equal(text, JsonHelper.SerializeObject(JsonHelper.DeserializeObject(text, typeof(Step))));
    }

    [Fact]
    public void Reads_null_as_the_default_of_a_value()
    {
        // Null stands for 0 in the float and in the first number of the pair, and the outer Step
        // keeps working after it.
        var step = (Step)JsonHelper.DeserializeObject("""{"Time":null,"Next":{"Time":null,"Cells":[{"field1":null,"field2":3}]}}""", typeof(Step));
        Assert.Equal(0, step.Time);
        Assert.Equal([new Int2(0, 3)], step.Next!.Cells);
        // Member names need quotes.
        Assert.Throws<JsonException>(() => JsonHelper.DeserializeObject("{Time:1}", typeof(Step)));
    }

    [Theory]
    [InlineData(25, true)]
    [InlineData(26, false)]
    public void Refuses_deep_nesting(int levels, bool written)
    {
        var step = new Step { Cells = null! };
        // Starts at 1 because the innermost step is already one level. Cells is null so that lists
        // add no levels of their own.
        for (var i = 1; i < levels; i++)
            step = new() { Next = step, Cells = null! };
        Assert.Equal(written, Record.Exception(() => JsonHelper.SerializeObject(step)) is null);
    }

    [Fact]
    public void Xml_comes_back()
    {
        // The angle brackets must be escaped, or they would be read as a tag.
        var step = new Step { Name = "英雄 <1>", Cells = [new(1, 2)] };
        var copy = (Step)JsonHelper.XMLDeserializeObject(JsonHelper.XMLSerializeObject(step, typeof(Step)), typeof(Step))!;
        Assert.Equal((step.Name, step.Cells[0]), (copy.Name, copy.Cells[0]));
    }

    /// <summary>
    /// The data is in public fields, which System.Text.Json skips unless told otherwise, so these
    /// tests also show that fields are included.
    /// </summary>
    public sealed class Step
    {
        public string Name = "";
        public float Time;
        public List<Int2> Cells = [];
        public Step? Next;
    }
}
