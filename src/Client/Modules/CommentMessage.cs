namespace Client.Modules;

/// <summary>What players say about a hero, as the comment service answers.</summary>
/// <param name="mine">What this player has said; null if nothing.</param>
public sealed record CommentMessage(CommentData[] hot, CommentData[] recent, CommentData? mine);

/// <param name="_id">Names the comment when it is voted on.</param>
/// <param name="oid">The author's avatar.</param>
/// <param name="Lv">The author's level.</param>
/// <param name="a">The author's name.</param>
/// <param name="c">The comment.</param>
/// <param name="myvote">"1" for, "-1" against, "0" for no vote.</param>
public sealed record CommentData(string _id, string oid, string Lv, string a, string c, string myvote, string voteUp, string voteDown);
