namespace Client.Ui.Core;

public interface IUIBase
{
    void Refresh();
}
