namespace Client.Ui.Tasks;

/// <summary>How a task stands. Clam: its reward waits.</summary>
public enum TaskState { Normal = 0, Finish = 1, Go = 2, Clam = 3, Lock = 4 }
