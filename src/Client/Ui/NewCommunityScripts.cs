using Engine.Ui.Layouts;

namespace Client.Ui;

// Scripts that the layouts of guild, friends, tasks and stories name, declared so that everything builds at once.
// Whoever writes one takes its line from here.
public sealed partial class ChatInfo : LayoutScript;
public sealed partial class DailySignInPrefab : LayoutScript;
public sealed partial class GuildBadgeItem : LayoutScript;
public sealed partial class SigninPrefab : LayoutScript;
public sealed partial class UI_AssignmentItem : LayoutScript;
public sealed partial class UI_FriendItem : LayoutScript;
public sealed partial class UI_FriendReceiveItem : LayoutScript;
public sealed partial class UI_FriendRequestItem : LayoutScript;
public sealed partial class UI_FriendsBattleLogItem : LayoutScript;
public sealed partial class UI_GuildApplyItem : LayoutScript;
public sealed partial class UI_GuildBattleItem : LayoutScript;
public sealed partial class UI_GuildBattleRecordItem : LayoutScript;
public sealed partial class UI_GuildChallengeItem : LayoutScript;
public sealed partial class UI_GuildHumanItem : LayoutScript;
public sealed partial class UI_GuildSearchItem : LayoutScript;
public sealed partial class UI_GuildStartFightingItem : LayoutScript;
public sealed partial class UI_QualificationsCardItem : LayoutScript;
public sealed partial class UI_QualificationsItem : LayoutScript;
public sealed partial class UI_SevenIntegralItem : LayoutScript;
public sealed partial class UI_SevenTaskItem : LayoutScript;
