using Engine.Ui.Layouts;

namespace Client.Ui;

// Scripts that the new layouts name, declared so that everything builds at once.
// Whoever writes one takes its line from here.
public sealed partial class UI_CommentItem : LayoutScript;
