using Engine.Ui.Layouts;

namespace Client.Ui;

// Scripts of the contests, declared so that everything builds at once.
// Whoever writes one takes its line from here.
public sealed partial class UI_RealTimeBattleChatInfo : LayoutScript;
public sealed partial class UI_RealTimeRankItem : LayoutScript;
public sealed partial class UI_RealTimeTopVideosItem : LayoutScript;
