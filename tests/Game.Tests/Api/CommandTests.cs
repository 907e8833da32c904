using System.Reflection;
using Client.Api;
using Shared.Net.Packets;
using Xunit;

namespace Game.Tests.Api;

public sealed class CommandTests : IDisposable
{
    // These connect, sign in or send nothing; the last two are never answered.
    static readonly string[] Others =
    [
        nameof(AClientApis.Init), nameof(AClientApis.SetOffLineAvatarDate), nameof(AClientApis.OnGate), nameof(AClientApis.OnSDKLogin),
        nameof(AClientApis.OnNormalLogin), nameof(AClientApis.OnPrivateChatHistory), "OnSetTrigger", "OnDisableTrigger",
    ];

    readonly ApiClient client = new();

    public void Dispose() => client.Dispose();

    [Fact]
    public async Task Every_request_is_answered_and_its_answer_understood()
    {
        await client.SignIn();
        Assert.Empty((List<AvatarInfo>)client.Expect(UEvents.AvatarListEvent)!);
        client.MakeAvatar("Walker");
        Assert.Equal("Walker", AClientApis.myAvatar?.AvatarName);

        // Some requests are for members of a guild.
        AClientApis.myAvatar!.CurGuildID = "guild";
        var operations = typeof(AClientApis).GetMethods(BindingFlags.Public | BindingFlags.Static)
            .Where(operation => !operation.IsSpecialName && !Others.Contains(operation.Name))
            // Once somebody chatted, the history is known without asking.
            .OrderBy(operation => operation.Name != nameof(AClientApis.OnChatHistory));
        foreach (var operation in operations)
        {
            operation.Invoke(null, [.. operation.GetParameters().Select(parameter => Value(parameter.ParameterType))]);
            var request = PacketCatalog.Find((int)client.Expect(UEvents.SendPacketEvent, because: operation.Name)!)!;
            if (PacketCatalog.All.SingleOrDefault(packet => packet.Type == request.Answer) is { Id: var id })
                client.Expect(UEvents.ReceivePacketEvent, value => id.Equals(value), operation.Name);
        }

        Assert.Empty(client.Faults);
    }

    static object Value(Type type) =>
        type == typeof(string) ? "a"
        : type == typeof(IReadOnlyCollection<KeyValuePair<int, int>>) ? new[] { KeyValuePair.Create(1, 1) }
        : type == typeof(IReadOnlyDictionary<int, int>) ? new Dictionary<int, int>()
        : type.IsGenericType ? Array.CreateInstance(type.GenericTypeArguments[0], 0)
        : Activator.CreateInstance(type)!;
}
