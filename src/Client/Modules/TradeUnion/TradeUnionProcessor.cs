namespace Client.Modules.TradeUnion;

/// <summary>Keeps how far the guild has come on its voyage, for the hall and the map, and marks the way to those who knock.</summary>
public sealed class TradeUnionProcessor(Module module) : BaseProcessor(module)
{
    protected override void OnInit()
    {
        Listen<GetGuildLevelInfoEvent>(static answer => DataManager.Instance.pveStageData.guildLevelInfo = answer.levelInfo);
        Listen<ViewJoinListEvent>(static answer => MarkDoor(answer.lMateInfo.Count > 0));
        Listen<GuildInfoReceivedEvent>(static answer =>
        {
            if (answer.guildInfo is null)
                MarkDoor(false);
        });
    }

    static void MarkDoor(bool isKnocked) => RedTipsManager.Instance.AddTipsTypeState(nameof(RedTipsType.GuildDoor), isKnocked);
}
