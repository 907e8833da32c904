using Tools.Build;
using Tools.Sounds;
using Xunit;

namespace Game.Tests.Content;

public sealed class ScoreTests
{
    [Fact]
    public void A_tune_without_chords_swells_from_its_first_note_to_its_last()
    {
        var file = Path.GetTempFileName();
        try
        {
            File.WriteAllText(file, "drum force 0.2 swell 1 tune c3:0.1 c3 - c3:0.2");
            var notes = ScoreReader.Read(new ContentFolder(Path.GetTempPath()), file, new Dictionary<string, Instrument> { ["drum"] = new() }).Notes;
            Assert.Equal([0.2, 0.36, 0.68], notes.Select(static note => Math.Round(note.Force, 2)));
        }
        finally
        {
            File.Delete(file);
        }
    }
}
