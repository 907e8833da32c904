/*
 * Checks a queue, dictionaries, a list and a bit field by calling them step by step and comparing
 * what they return. The tests share no state: each creates its own container, and the later steps
 * of a test depend on what the earlier ones left in it. BetterList is checked against a model
 * instead, by applying the same random steps to it and to a List.
 */
using CsCheck;
using Shared.Util;
using Shared.Util.LibUtils;

namespace Shared.Tests.Util;

public sealed class ContainerTests
{
    [Fact]
    public void Priority_queue_gives_the_smallest_first()
    {
        // The comparer is reversed, so "smallest" means first in its order: for 5 and 1 it gives 1
        // - 5 = -4, which puts 5 ahead.
        var queue = new PriorityQueueBase<int>(Comparer<int>.Create((a, b) => b - a));
        foreach (var item in new[] { 5, 1, 4, 1 })
            queue.Add(item);
        Assert.Equal(5, queue.GetMin());
        Assert.Equal([5, 4, 1, 1], Enumerable.Range(0, 4).Select(_ => queue.Remove()));
        Assert.Equal("The queue is empty.", Assert.Throws<InvalidOperationException>(() => queue.Remove()).Message);
    }

    [Fact]
    public void KWDictionary_keeps_its_keys_in_order()
    {
        // The initializer calls Add for each pair, so the second pair with key 1 must be dropped
        // without an exception.
        var map = new KWDictionary<int, string> { { 3, "a" }, { 1, "c" }, { 2, "b" }, { 1, "ignored" } };
        Assert.Equal([3, 1, 2], map.Keys);
        map.SortByKey();
        Assert.Equal("(1) = (c)\n(2) = (b)\n(3) = (a)", map.ToString());
        // Ordering by "a", "b", "c" turns the keys 1, 2, 3 into 3, 2, 1.
        map.SortByValue(string.CompareOrdinal);
        Assert.Equal([3, 2, 1], map.Keys);
        Assert.True(map.Remove(2));
        Assert.False(map.TryGetValue(2, out _));
        map[9] = "z";
        map.UpdateKeyList();
        Assert.Equal(3, map.Count);
    }

    [Fact]
    public void Dictionaries_refuse_a_second_equal_key()
    {
        var list = new ADictionary<int, string>();
        list.Add(5, "five");
        Assert.Equal("Already has a same key 5", Assert.Throws<ArgumentException>(() => list.Add(5, "")).Message);
        Assert.Null(list[6]);

        var pairs = new ATwoKeyDictionary<string, int>();
        pairs.Add("a", "b", 1);
        // Reads and writes through the swapped keys, so both orders must lead to one entry: 1
        // becomes 2.
        pairs["b", "a"]++;
        Assert.Equal(2, pairs["a", "b"]);
        Assert.Throws<ArgumentException>(() => pairs.Add("b", "a", 3));
        pairs.Remove("b", "a");
        Assert.Throws<KeyNotFoundException>(() => pairs["a", "b"]);
    }

    [Fact]
    public void BetterList_acts_like_a_list() =>
        Gen.Select(Gen.Int[0, 4], Gen.Int[-1, 6], Gen.Int[0, 5]).Array[0, 100].Sample(steps =>
        {
            var list = new BetterList<int?>();
            var model = new List<int?>();
            foreach (var (step, index, item) in steps)
            {
                switch (step)
                {
                    case 0:
                        list.Add(item);
                        model.Add(item);
                        break;
                    case 1:
                        list.Insert(index, item);
                        // BetterList appends when the index is negative or not below the count,
                        // where List would throw, so the model maps such an index to its end.
                        model.Insert(index >= 0 && index < model.Count ? index : model.Count, item);
                        break;
                    case 2:
                        Assert.Equal(model.Remove(item), list.Remove(item));
                        break;
                    case 3:
                        Assert.Equal(model.Count == 0 ? null : model[^1], list.Pop());
                        model = model.SkipLast(1).ToList();
                        break;
                    default:
                        // Halving makes neighbours such as 2 and 3 equal. OrderBy is stable, so
                        // Sort must keep equal items in their old order too. Items are 0 to 5 and
                        // never null, which allows the use of Value.
                        list.Sort((a, b) => a!.Value / 2 - b!.Value / 2);
                        model = [.. model.OrderBy(value => value / 2)];
                        break;
                }
            }

            // ToArray may return null for a list without items, which counts as empty here.
            Assert.Equal(model, list.ToArray() ?? []);
            Assert.False(list.Contains(null));
        });

    [Fact]
    public void Bit_field_grows_and_comes_back_from_its_text()
    {
        var bits = new CSBitFieldDynamic();
        bits.Set(40, true);
        // Sixteen hex digits show 64 bits, highest first. Bit 40 is the lowest bit of the eleventh
        // digit from the right.
        Assert.Equal("0000010000000000", bits.ToString());
        Assert.False(bits.FromString("1G"));
        Assert.True(bits.FromString("1f"));
        // The short text replaces only the low 32 bits, so bit 40 is still set. 1F sets bits 0 to
        // 4.
        Assert.Equal("000001000000001F", bits.ToString());
        Assert.True(bits.Test(4));
        Assert.False(bits.Test(1000));
    }
}
