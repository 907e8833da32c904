namespace Client.Modules.TradeUnion;

public sealed class TradeUnionProcessor(Module module) : BaseProcessor(module);
