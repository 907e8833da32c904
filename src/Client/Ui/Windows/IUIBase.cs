namespace Client.Ui.Windows;

public interface IUIBase
{
    void Refresh();
}
