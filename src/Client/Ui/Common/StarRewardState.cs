namespace Client.Ui.Common;

/// <summary>Whether a chapter's star box was, cannot yet or can be claimed.</summary>
public enum StarRewardState { None, HaveReceived, UnableReceive, CanReceive }
