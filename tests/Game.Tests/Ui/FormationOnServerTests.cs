using Client.Api;
using Client.Modules;
using Client.Modules.Hero;
using Client.Ui.Formation;
using Game.Tests.Api;
using Shared.Net.Packets;
using Xunit;

namespace Game.Tests.Ui;

public sealed class FormationOnServerTests
{
    const int FirstStage = 100100, Bram = 10106;

    [Fact]
    public async Task The_team_on_the_stones_goes_to_the_stage()
    {
        using var client = new ApiClient();
        await client.SignIn();
        using var screen = new PanelScreen();
        new HeroModule().RegisterProcessors();
        client.MakeAvatar("Bosun");
        client.OnServer($"hero {Bram}");
        while (!DataManager.Instance.heroTeamData.havaHeroList.ContainsKey(Bram))
            client.Expect(UEvents.HeroListEvent);

        Assert.True(GameCommon.OpenFormation(new(ForMationType.Pve, FirstStage)));
        screen.Step(2);
        var panel = screen.Windows.GetUIScript<UI_ForMationProcessors>()!;
        foreach (var hero in panel.haveFrontHeroList.Concat(panel.haveBackHeroList).Select(static place => place.heroId).Where(static hero => hero > 0).ToList())
            panel.AddHeroBattle(hero);

        // Nobody is left, so nothing is sent.
        panel.battleButton.Click();
        Assert.True(screen.Windows.IsOpen(UITYPE.UI_FunctionTip));
        panel.AddHeroBattle(Bram);
        panel.battleButton.Click();
        Assert.Equal(GCEnterLevelResult.EResult.Success, ((object[])client.Expect(UEvents.EnterLevelEvent)!)[0]);
        Assert.Equal([Bram, 0, 0, 0, 0, 0], AClientApis.myAvatar!.OnGetHeroQueue(0));
        Assert.Empty(client.Faults);
    }
}
