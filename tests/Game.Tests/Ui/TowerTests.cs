/*
 * Follows the tower window through a detour to the team and back, and then into a new month.
 * SetFloor changes the floor on the server and waits for the client; Arrive expects the tower's
 * info, which the window has to ask for anew each time it is entered or refreshed.
 */
using Client.Api;
using Client.Ui.Pve;
using Game.Tests.Api;
using Shared.Model;
using Xunit;

namespace Game.Tests.Ui;

public sealed class TowerTests
{
    [Fact]
    public void Whoever_steps_back_from_the_team_keeps_the_trick_and_hears_who_waits_in_a_new_month()
    {
        using var client = new ApiClient();
        using var screen = PanelScreen.Play(client, "Climber");
        SetFloor(12);
        var tower = screen.Windows.Open<UI_TowerProcessors>()!;
        Arrive();
        tower.skillItem2.selectButton.Click();

        tower.Push();
        screen.Windows.OpenUIWindow(UITYPE.UI_ForMation);
        screen.Step(2);
        screen.Windows.Pop(UITYPE.UI_ForMation);
        Arrive();
        Assert.True(tower.skillItem2.skillSelectImage.Node.Active);

        // If no info were requested for floor 0, the Expect in Arrive would not be met.
        SetFloor(0);
        tower.Refresh();
        Arrive();

        void SetFloor(int floor)
        {
            client.OnServer($"push {ParamNameDefs.TowerFloor} {floor}");
            client.Expect(UEvents.ResourcesUpdateEvent, _ => AClientApis.myAvatar!.TowerFloor == floor);
        }

        void Arrive()
        {
            screen.Step(2);
            client.Expect(UEvents.CmdGetTowerInfo);
            screen.Step();
        }
    }
}
