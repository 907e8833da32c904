namespace Client.Modules.TradeUnion;

/// <summary>Keeps how far the guild has come on its voyage, for the hall and the map.</summary>
public sealed class TradeUnionProcessor(Module module) : BaseProcessor(module)
{
    protected override void OnInit() => Listen<GetGuildLevelInfoEvent>(static answer => DataManager.Instance.pveStageData.guildLevelInfo = answer.levelInfo);
}
