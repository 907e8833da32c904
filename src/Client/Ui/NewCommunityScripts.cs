using Engine.Ui.Layouts;

namespace Client.Ui;

// Scripts that the layouts of guild, friends, tasks and stories name, declared so that everything builds at once.
// Whoever writes one takes its line from here.
public sealed partial class DailySignInPrefab : LayoutScript;
public sealed partial class SigninPrefab : LayoutScript;
public sealed partial class UI_AssignmentItem : LayoutScript;
public sealed partial class UI_QualificationsCardItem : LayoutScript;
public sealed partial class UI_QualificationsItem : LayoutScript;
public sealed partial class UI_SevenIntegralItem : LayoutScript;
public sealed partial class UI_SevenTaskItem : LayoutScript;
