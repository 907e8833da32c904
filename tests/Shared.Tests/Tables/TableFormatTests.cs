/*
 * Checks the binary table format from both sides: files put together by hand fix the exact layout
 * and the error messages, and random rows for all the kinds in GameTables go through Pack, Unpack
 * and Read and back to text. Pack wraps a table in an archive, so Unpack must come before a kind's
 * Read. Random rows come from RandomRows and RandomCell, which follow the schema. CsCheck supplies
 * the seeds, so a failure can be repeated from its seed.
 */
using System.Globalization;
using System.Text;
using CsCheck;
using Shared.Tables;
using Shared.Util;

namespace Shared.Tests.Tables;

public class TableFormatTests
{
    static readonly string[] Words = ["", "a", "Gold coin", "浮空之港", "\\n", "+40%", "🏮 lamp"];

    /// <summary>
    /// The head is the number of rows, the number of index pairs and the length of the tag, four
    /// bytes each, then the tag. The length is fixed at 32, so a tag passed in must have 32
    /// characters.
    /// </summary>
    static byte[] Head(string tag, int rows, int indexPairs = 0) =>
        [.. BitConverter.GetBytes(rows), .. BitConverter.GetBytes(indexPairs), 32, 0, 0, 0, .. Encoding.ASCII.GetBytes(tag)];

    static byte[] Settings(int rows, string cells, string tag = ZOR_Table_BattleConfig.FILE_MD5_CODE, int indexPairs = 0) =>
        [.. Head(tag, rows, indexPairs), .. Convert.FromHexString(cells.Replace(" ", ""))];

    [Fact]
    public void Rows_are_read_back_to_back_in_file_order()
    {
        // The first eight bytes are one index pair, which is skipped. A string is its length in
        // bytes followed by its text, so 03000000 313530 is "150". The length FFFFFFFF is followed
        // by no text, and the spare byte AA at the end does no harm.
        var table = ZOR_Table_BattleConfig.Read(Settings(2, indexPairs: 1, cells:
            "05000000 06000000" +
            "07000000 01000000 61 03000000 313530 00000000" +
            "01000000 FFFFFFFF 01000000 62 00000000" +
            "AA"));

        Assert.Equal([7, 1], table.Select(row => row.Id));
        Assert.Equal([7, 1], table.Datas.Keys);
        // ToTab puts the key in front of the columns, so the id appears twice.
        Assert.Equal("7\t7\ta\t150\t\n", table.GetElement(7)!.ToTab());
        Assert.Equal("Description\nID\tId\tKey\tValue\tDescribe\nint\tint\tstring\tstring\tstring\n", table.GetElement(7)!.GetMethod());
        Assert.Null(table.GetElement(2));
    }

    /// <summary>
    /// In order: a foreign tag, an id used twice, a row missing, a string longer than the file,
    /// more rows than the file could hold, and two impossible numbers of index pairs. The last one
    /// matters because its size in bytes doesn't fit an int: int.MaxValue * 8 wraps round to -8.
    /// </summary>
    [Theory]
    [InlineData(1, "01000000 00000000 00000000 00000000", "68674d057ee7ab8a904a2ef706d9a110", 0, "文件BattleConfig版本验证失败")]
    [InlineData(2, "01000000 00000000 00000000 00000000 01000000 00000000 00000000 00000000", ZOR_Table_BattleConfig.FILE_MD5_CODE, 0, "文件BattleConfig有重复项 ID : 1")]
    [InlineData(2, "01000000 00000000 00000000 00000000", ZOR_Table_BattleConfig.FILE_MD5_CODE, 0, "bytes")]
    [InlineData(1, "01000000 00000000 00000000 FFFFFF7F", ZOR_Table_BattleConfig.FILE_MD5_CODE, 0, "bytes")]
    [InlineData(int.MaxValue, "01000000 00000000 00000000 00000000", ZOR_Table_BattleConfig.FILE_MD5_CODE, 0, "rows announced")]
    [InlineData(0, "", ZOR_Table_BattleConfig.FILE_MD5_CODE, -1, "bytes")]
    [InlineData(0, "", ZOR_Table_BattleConfig.FILE_MD5_CODE, int.MaxValue, "bytes")]
    public void Broken_files_are_refused_with_a_reason(int rows, string cells, string tag, int indexPairs, string reason)
    {
        var error = Assert.ThrowsAny<Exception>(() => ZOR_Table_BattleConfig.Read(Settings(rows, cells, tag, indexPairs)));
        Assert.Contains(reason, error.Message);
    }

    [Fact]
    public void Every_kind_of_table_comes_back_as_it_was_written() => Gen.Int.Sample(seed =>
    {
        foreach (var kind in GameTables.Kinds)
        {
            // Each kind starts again from the seed, so its rows don't depend on the kinds before
            // it.
            var rows = RandomRows(kind.Schema, new Random(seed));
            Assert.Equal(
                rows.Select(row => $"{row[0]}\t{string.Join('\t', row)}\n"),
                Read(kind, TableFile.Pack(kind.Schema, rows)).Select(row => row.ToTab()));
        }
    }, iter: 20);

    [Fact]
    public void Damaged_files_neither_crash_nor_exhaust_the_memory() => Gen.Int.Sample(seed =>
    {
        var random = new Random(seed);
        foreach (var kind in GameTables.Kinds)
        {
            // The archive is opened before the damage is done, so that the damage reaches the
            // table reader and not the unpacking.
            var bytes = TableFile.Unpack(new MemoryStream(TableFile.Pack(kind.Schema, RandomRows(kind.Schema, random))));
            if (random.Next(2) == 0)
                bytes = bytes[..random.Next(bytes.Length)];
            else
                bytes[random.Next(bytes.Length)] = (byte)random.Next(256);

            // The count is for this thread alone, so samples running on other threads don't
            // disturb it. A file of 1000 bytes may take 200,000 bytes of memory.
            var before = GC.GetAllocatedBytesForCurrentThread();
            // No exception is fine too, since a changed byte may still give a readable table.
            Assert.True(Record.Exception(() => kind.Read(bytes)) is null or IOException or InvalidDataException);

            // A row of blank columns takes more room than its bytes, but not without bounds.
            Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 100_000 + 100 * bytes.Length);
        }
    }, iter: 50);

    [Fact]
    public void Damaged_archives_are_refused()
    {
        var archive = TableFile.Pack(ZOR_Data_BattleConfig.Schema, [["1", "Speed", "2", ""]]);
        // Either the archive ends before the chosen place or one byte there is replaced, perhaps
        // by the same value. Unpacking may therefore succeed, and the sample fails only on an
        // exception of another type.
        Gen.Select(Gen.Int[0, archive.Length - 1], Gen.Byte, Gen.Bool).Sample((place, value, cut) =>
        {
            var bytes = cut ? archive[..place] : [.. archive[..place], value, .. archive[(place + 1)..]];
            try
            {
                TableFile.Unpack(new MemoryStream(bytes));
            }
            catch (Exception error) when (error is IOException or InvalidDataException)
            {
            }
        }, iter: 2000);
    }

    [Fact]
    public void Blank_cells_are_told_from_zero()
    {
        // Only the id is filled in, as the rest of the row is to show what blank cells turn into.
        string[] blank = ["1", .. Enumerable.Repeat("", ZOR_Data_SkillEffect.Schema.Columns.Count - 1)];
        var row = (ZOR_Data_SkillEffect)Read(GameTables.Kinds.First(kind => kind.Schema.Name == "SkillEffect"), TableFile.Pack(ZOR_Data_SkillEffect.Schema, [blank])).Single();

        Assert.True(TABLE.IsInvalid(row.HitEffectType) && TABLE.IsInvalid(row.FromEffectLifeTime) && TABLE.IsInvalid(row.FromOffset));
        Assert.True(TABLE.IsInvalid(row.Damage1) && row.ToBuffID.IsEmpty);
        // These columns turn a blank into a default of their own, not into the invalid mark.
        Assert.Equal((0, 1, new Float3(1, 1, 1)), (row.SortRule, row.PassEffectCount, row.FromEffectResourceScale));
        // For float the mark is a narrow band near -1: -1.0009 is inside, -1.001 outside. A pair
        // with just one part at int.MaxValue is still valid.
        Assert.False(TABLE.IsInvalid(0) || TABLE.IsInvalid(-1.001f) || TABLE.IsInvalid(new Int2(0, int.MaxValue)));
        Assert.True(TABLE.IsInvalid(-1.0009f));
    }

    [Fact]
    public void Columns_are_found_by_their_exact_name()
    {
        var hero = new ZOR_Data_HeroBase { Id = 10001, MaxHp = "hero_lv*10" };

        Assert.Equal("hero_lv*10", hero.GetText("MaxHp"));
        // Other case means an unknown column and gives null, while MaxStar throws, so callers meet
        // two different outcomes.
        Assert.Null(hero.GetText("maxhp"));
        Assert.Throws<InvalidDataException>(() => hero.GetText("MaxStar"));
    }

    static IEnumerable<ZOR_Data_Base> Read(TableKind kind, byte[] file) =>
        (IEnumerable<ZOR_Data_Base>)kind.Read(TableFile.Unpack(new MemoryStream(file)));

    /// <summary>
    /// Makes 0 to 4 rows with the ids -14, -7, 0 and 7. They must differ, as a repeated id is
    /// refused. The first column is the id, hence the Skip.
    /// </summary>
    static string[][] RandomRows(TableSchema schema, Random random) =>
    [
        .. Enumerable.Range(-2, random.Next(5)).Select(id => (string[])
            [(id * 7).ToString(CultureInfo.InvariantCulture), .. schema.Columns.Skip(1).Select(column => RandomCell(column, random))]),
    ];

    static string RandomCell(TableColumn column, Random random)
    {
        return column.IsList ? string.Join(',', Enumerable.Range(0, random.Next(4)).Select(_ => Item())) : Item();

        // Lists leave out the empty word, because a list of one empty text would be written just
        // like an empty list. The last digit of the type's name tells how many numbers a cell has:
        // Int3 gives three, joined by colons, and a name without such a digit gives one.
        string Item() => column.Type switch
        {
            CellType.Bool => random.Next(2) == 0 ? "False" : "True",
            CellType.String => Words[random.Next(column.IsList ? 1 : 0, Words.Length)],
            _ => string.Join(':', Enumerable.Range(0, column.Type.ToString()[^1] is >= '2' and <= '7' and var size ? size - '0' : 1).Select(_ => Number())),
        };

        // The range test relies on Int2 to Int7 standing together in the enum. Other numbers are
        // quarters, which a float holds exactly, so their text comes back unchanged.
        string Number() => column.Type is CellType.Int or >= CellType.Int2 and <= CellType.Int7
            ? random.Next(int.MinValue, int.MaxValue).ToString(CultureInfo.InvariantCulture)
            : (random.Next(-4000, 4000) / 4f).ToString(CultureInfo.InvariantCulture);
    }
}
