using Server.World;
using Shared.Net.Packets;
using Xunit;

namespace Game.Tests.Server;

/// <summary>What clients send is theirs to make up.</summary>
public sealed class HostileClientTests
{
    [Fact]
    public void Made_up_commands_break_nothing_and_leave_no_debts()
    {
        using var game = new TestWorld();
        Neighbours.Settle(game.World);
        var random = new Random(8);
        var rows = game.Tables.ItemMaterial.Select(row => row.ID).Concat(game.Tables.HeroBase.Select(row => row.Id)).Concat(game.Tables.PVEStage.Select(row => row.ID))
            .Concat(game.Tables.RandomShop.Select(row => row.ID)).ToArray();
        var commands = PacketCatalog.All.Where(packet => packet.Roles.HasFlag(PacketRoles.Request) && packet.Type.Name.StartsWith("CG", StringComparison.Ordinal)
            && packet.Type != typeof(CGEnterGameRequest) && packet.Type != typeof(CGSelectAvatarRequest)).ToList();
        game.Log.Clear();
        for (var round = 0; round < 20; round++)
            foreach (var command in commands)
            {
                var request = command.Create();
                foreach (var property in command.Type.GetProperties().Where(property => property.CanWrite))
                    if (MakeUp(property.PropertyType) is { } value)
                        property.SetValue(request, value);
                game.Session.Ask(request);
            }

        Assert.DoesNotContain(game.Log, line => line.Contains("Exception", StringComparison.Ordinal));
        Assert.All(game.Avatar.BagComponent.AllCells(), cell => Assert.True(cell.ItemCount > 0));
        Assert.All(new[] { game.Avatar.Gold, game.Avatar.Money, game.Avatar.Energy, game.Avatar.SkillPoint, game.Avatar.FriendGift }, amount => Assert.InRange(amount, 0, 10_000_000));

        object? MakeUp(Type type) => type switch
        {
            _ when type == typeof(int) => Number(),
            _ when type == typeof(long) => (long)Number(),
            _ when type == typeof(bool) => random.Next(2) == 0,
            _ when type == typeof(string) => random.Next(3) switch { 0 => "", 1 => "-1,0:x|", _ => "neighbour1" },
            { IsEnum: true } => Enum.ToObject(type, random.Next(-1, 9)),
            _ when type == typeof(List<int>) => Enumerable.Range(0, random.Next(9)).Select(_ => Number()).ToList(),
            _ => null,
        };

        int Number() => random.Next(4) switch { 0 => rows[random.Next(rows.Length)], 1 => random.Next(-3, 8), 2 => random.Next(2) == 0 ? int.MinValue : int.MaxValue, _ => random.Next(0, 500_000) };
    }
}
