using Engine.Ui.Layouts;

namespace Client.Ui;

// Scripts that the layouts of guild, friends, tasks and stories name, declared so that everything builds at once.
// Whoever writes one takes its line from here.
public sealed partial class UI_QualificationsCardItem : LayoutScript;
