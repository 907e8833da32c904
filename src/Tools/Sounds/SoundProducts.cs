using System.Text;
using Tools.Build;

namespace Tools.Sounds;

/// <summary>Plays each score below content/sounds into a sound of the same path below "Game/Sound".</summary>
public sealed class SoundProducts(ContentFolder content)
{
    const int Rate = 32000;
    const int Channels = 2;

    public IEnumerable<Product> Products()
    {
        var instruments = content.Full("sounds/instruments.json");
        return content.Files("sounds", "*.score").Select(score =>
        {
            var path = Path.ChangeExtension(Path.GetRelativePath(content.Full("sounds"), score), ".wav").Replace('\\', '/');
            return new Product($"sound {path}", [score, instruments], package =>
            {
                var rows = ContentJson.Read<Dictionary<string, Instrument>>(content, "sounds/instruments.json");
                using var file = package.Create($"Game/Sound/{path}");
                Write(file, new Synthesizer(Rate).Play(ScoreReader.Read(content, score, rows)));
            });
        });
    }

    static void Write(Stream file, short[] samples)
    {
        const int Format = 16;
        var size = samples.Length * sizeof(short);
        using var writer = new BinaryWriter(file, Encoding.ASCII, leaveOpen: true);
        writer.Write("RIFF"u8);
        writer.Write(4 + 8 + Format + 8 + size);
        writer.Write("WAVEfmt "u8);
        writer.Write(Format);
        writer.Write((short)1);
        writer.Write((short)Channels);
        writer.Write(Rate);
        writer.Write(Rate * Channels * sizeof(short));
        writer.Write((short)(Channels * sizeof(short)));
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(size);
        writer.Write(System.Runtime.InteropServices.MemoryMarshal.AsBytes(samples.AsSpan()));
    }
}
