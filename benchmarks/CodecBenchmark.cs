/*
 * Compares the packet codec with MessagePack on the same made-up data: a list of 100 heroes and an
 * update of 600 parameters. Run builds the packets, converts them to the Packed classes through
 * their From methods, and encodes each form once to have bodies for decoding. Then it times both
 * codecs in batches made by Repeat. The Copy methods build the same objects without a codec, so
 * that their memory can be taken off the codec's garbage.
 */
using System.Buffers;
using System.Globalization;
using MessagePack;
using Shared.Net.Packets;

namespace Bench;

/// <summary>The two packets that a player waits for at login, against MessagePack on classes of the same shape.</summary>
public static class CodecBenchmark
{
    public static void Run(Report report)
    {
        var heroes = new GCHeroListInform { lHeroes = [.. Enumerable.Range(0, 100).Select(Hero)] };
        var update = new GCParamUpdateList { lParamList = [.. Enumerable.Range(0, 600).Select(Param)] };
        var packedHeroes = new PackedHeroes { Heroes = [.. heroes.lHeroes.Select(PackedHero.From)] };
        var packedUpdate = new PackedUpdate { Params = [.. update.lParamList.Select(PackedParam.From)] };

        // The bodies are made once, outside the timing, so decoding is measured without any
        // encoding.
        var heroBody = heroes.DoWrite();
        var updateBody = update.DoWrite();
        var writer = new PacketWriter();
        // Starts with 1,048,576 bytes and is used again for every run, as the packet writer is, so
        // growing a buffer should not weigh on either side.
        var packed = new ArrayBufferWriter<byte>(1 << 20);
        byte[] packedHeroBody = MessagePackSerializer.Serialize(packedHeroes), packedUpdateBody = MessagePackSerializer.Serialize(packedUpdate);

        void Encode()
        {
            writer.Clear();
            writer.Write(heroes);
            writer.Write(update);
        }

        void Decode()
        {
            // Reads into a new packet each time, as a received one would be, so making the objects
            // is part of the decoding time and garbage.
            new PacketReader(heroBody).ReadBody(new GCHeroListInform());
            new PacketReader(updateBody).ReadBody(new GCParamUpdateList());
        }

        void Pack()
        {
            // Only sets the count back and leaves the old bytes, which spares clearing the buffer
            // in each run.
            packed.ResetWrittenCount();
            MessagePackSerializer.Serialize(packed, packedHeroes);
            MessagePackSerializer.Serialize(packed, packedUpdate);
        }

        void Unpack()
        {
            MessagePackSerializer.Deserialize<PackedHeroes>(packedHeroBody);
            MessagePackSerializer.Deserialize<PackedUpdate>(packedUpdateBody);
        }

        var (encode, pack) = Report.Compare(Repeat(Encode), Repeat(Pack));
        var (decode, unpack) = Report.Compare(Repeat(Decode), Repeat(Unpack));
        // The times are in milliseconds for 50 runs: 25 ms times 1000 divided by 50 is 500 µs for
        // one run of both packets.
        report.Add("core.codec.encode", encode * 1000 / Repeats, "µs", "MessagePack", pack * 1000 / Repeats);
        report.Add("core.codec.decode", decode * 1000 / Repeats, "µs", "MessagePack", unpack * 1000 / Repeats);
        report.Add("core.codec", (encode + decode) * 1000 / Repeats, "µs", "MessagePack", (pack + unpack) * 1000 / Repeats);

        // Measures the objects alone, so that what remains after the subtraction is what the codec
        // allocates besides its result. The copies must therefore allocate what decoding has to: a
        // list or string that they leave out would be charged to the codec.
        var objects = Report.AllocatedBytes(() =>
        {
            Copy(heroes);
            Copy(update);
        });
        report.Add("core.codec.garbage", Report.AllocatedBytes(Encode) + Report.AllocatedBytes(Decode) - objects, "bytes", "none", 0);
    }

    // Long enough to be measured well.
    const int Repeats = 50;

    /// <summary>
    /// Returns a new action that runs the given one 50 times, so whoever times it has to divide by
    /// Repeats.
    /// </summary>
    static Action Repeat(Action action) => () =>
    {
        for (var i = 0; i < Repeats; i++)
            action();
    };

    /// <summary>
    /// Everything follows from the index, so each run sees equal data. The remainders keep values
    /// in a range, such as quality from 1 to 12, while others grow with the index, up to a
    /// fightPower of 97,723 for hero 99.
    /// </summary>
    static HeroInfo Hero(int i) => new()
    {
        contentID = 10001 + i,
        quality = 1 + i % 12,
        star = 1 + i % 7,
        level = 1 + i % 100,
        fightPower = 1000 + 977 * i,
        lastHp = -1,
        lParams = [.. Enumerable.Range(0, 10).Select(Param)],
        lSkills = [.. Enumerable.Range(0, 5).Select(n => new SkillInfo { skillID = 300000 + 10 * i + n, skillLevel = 1 + n, skillCD = n })],
        lEquips = [1, 2, 3, 4, 5, 6],
        lEquipEnhances = [10, 20, 30, 40, 50, 60],
        exp = 12345 * i,
        maxExp = 99999,
        iStationType = i % 3,
        maxHp = 54321 + i,
        statBoosts = [1, 2, 3],
        totalSkillCost = 20,
        validSkillCost = 12,
        equipedSkills = [300001, 300002, 300003],
        skinID = i % 5,
    };

    /// <summary>
    /// The multiplication comes before the mask, which keeps the lower 16 bits: index 8 gives
    /// 71,271 and so 5,735. The invariant culture keeps the text the same on every machine, such as
    /// "1234.5" for index 1.
    /// </summary>
    static ParamUpdate Param(int i) =>
        new() { paramHash = 7919 * (i + 1) & 0xFFFF, paramValue = (i * 1234.5f).ToString("G7", CultureInfo.InvariantCulture) };

    // What the decoded objects take when they are made without a codec.
    static GCHeroListInform Copy(GCHeroListInform packet)
    {
        var copy = new GCHeroListInform();
        Copy(packet.lHeroes, copy.lHeroes, hero =>
        {
            // Numbers lie inside the object and take no memory of their own, so they are not
            // copied; only lists, their items and strings matter here. An empty SkillInfo is as
            // large as a filled one for the same reason.
            var hero2 = new HeroInfo();
            Copy(hero.lParams, hero2.lParams, Copy);
            Copy(hero.lSkills, hero2.lSkills, _ => new SkillInfo());
            Copy(hero.lEquips, hero2.lEquips, n => n);
            Copy(hero.lEquipEnhances, hero2.lEquipEnhances, n => n);
            Copy(hero.statBoosts, hero2.statBoosts, n => n);
            Copy(hero.equipedSkills, hero2.equipedSkills, n => n);
            return hero2;
        });
        return copy;
    }

    static GCParamUpdateList Copy(GCParamUpdateList packet)
    {
        var copy = new GCParamUpdateList();
        Copy(packet.lParamList, copy.lParamList, Copy);
        return copy;
    }

    /// <summary>
    /// Handing over the old string would allocate nothing, so its characters are copied into a new
    /// one. The hash is left out, being a plain number.
    /// </summary>
    static ParamUpdate Copy(ParamUpdate param) => new() { paramValue = new string(param.paramValue.AsSpan()) };

    static void Copy<T>(List<T> from, List<T> to, Func<T, T> copy)
    {
        // Making room at once avoids the arrays that a growing list would leave behind and that
        // would raise the measured size of the objects.
        to.EnsureCapacity(from.Count);
        foreach (var item in from)
            to.Add(copy(item));
    }
}

/// <summary>
/// With whole numbers as keys, MessagePack writes an object as an array and a key is the position
/// in it, so no names are part of the body.
/// </summary>
[MessagePackObject]
public sealed class PackedHeroes
{
    [Key(0)] public List<PackedHero> Heroes { get; set; } = [];
}

[MessagePackObject]
public sealed class PackedUpdate
{
    [Key(0)] public List<PackedParam> Params { get; set; } = [];
}

[MessagePackObject]
public sealed class PackedParam
{
    [Key(0)] public int Hash { get; set; }
    [Key(1)] public string Value { get; set; } = "";

    public static PackedParam From(ParamUpdate param) => new() { Hash = param.paramHash, Value = param.paramValue };
}

[MessagePackObject]
public sealed class PackedSkill
{
    [Key(0)] public int Id { get; set; }
    [Key(1)] public int Level { get; set; }
    [Key(2)] public float Cooldown { get; set; }
}

/// <summary>
/// From leaves Place, BattleSide, RawPosition, CharacterId and TotalOutputDamage at their defaults.
/// They keep their positions in the array and are written all the same.
/// </summary>
[MessagePackObject]
public sealed class PackedHero
{
    [Key(0)] public int ContentId { get; set; }
    [Key(1)] public int Quality { get; set; }
    [Key(2)] public int Star { get; set; }
    [Key(3)] public int Level { get; set; }
    [Key(4)] public int FightPower { get; set; }
    [Key(5)] public int LastHp { get; set; }
    [Key(6)] public List<PackedParam> Params { get; set; } = [];
    [Key(7)] public List<PackedSkill> Skills { get; set; } = [];
    [Key(8)] public List<int> Equips { get; set; } = [];
    [Key(9)] public List<int> EquipEnhances { get; set; } = [];
    [Key(10)] public int Exp { get; set; }
    [Key(11)] public int MaxExp { get; set; }
    [Key(12)] public int Place { get; set; }
    [Key(13)] public int BattleSide { get; set; }
    [Key(14)] public int StationType { get; set; }
    [Key(15)] public string RawPosition { get; set; } = "";
    [Key(16)] public int CharacterId { get; set; }
    [Key(17)] public int TotalOutputDamage { get; set; }
    [Key(18)] public int MaxHp { get; set; }
    [Key(19)] public List<int> StatBoosts { get; set; } = [];
    [Key(20)] public int TotalSkillCost { get; set; }
    [Key(21)] public int ValidSkillCost { get; set; }
    [Key(22)] public List<int> EquippedSkills { get; set; } = [];
    [Key(23)] public int SkinId { get; set; }

    /// <summary>
    /// The lists of numbers are the hero's own, not copies, so a change to one would show in both
    /// forms. Parameters and skills are converted into new lists, because their items have another
    /// class here.
    /// </summary>
    public static PackedHero From(HeroInfo hero) => new()
    {
        ContentId = hero.contentID,
        Quality = hero.quality,
        Star = hero.star,
        Level = hero.level,
        FightPower = hero.fightPower,
        LastHp = hero.lastHp,
        Params = [.. hero.lParams.Select(PackedParam.From)],
        Skills = [.. hero.lSkills.Select(s => new PackedSkill { Id = s.skillID, Level = s.skillLevel, Cooldown = s.skillCD })],
        Equips = hero.lEquips,
        EquipEnhances = hero.lEquipEnhances,
        Exp = hero.exp,
        MaxExp = hero.maxExp,
        StationType = hero.iStationType,
        MaxHp = hero.maxHp,
        StatBoosts = hero.statBoosts,
        TotalSkillCost = hero.totalSkillCost,
        ValidSkillCost = hero.validSkillCost,
        EquippedSkills = hero.equipedSkills,
        SkinId = hero.skinID,
    };
}
