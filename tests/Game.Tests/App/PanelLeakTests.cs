using System.Runtime.CompilerServices;
using Engine.Scene;
using Xunit;

namespace Game.Tests.App;

public sealed class PanelLeakTests
{
    /// <summary>They lead somewhere by themselves.</summary>
    static readonly UITYPE[] SigningIn = [UITYPE.UI_Login, UITYPE.UI_CreateAvatar, UITYPE.UI_SelectServer, UITYPE.UI_SelectAvatar, UITYPE.UI_Notice, UITYPE.UI_StartCartoon];

    [Fact]
    public void A_thousand_openings_leave_neither_objects_nor_handlers()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        var windows = TestGame.Windows;
        var panels = Enum.GetValues<UITYPE>().Except(SigningIn).Where(type => windows.HasLayout(type) && !windows.IsOpen(type)).ToList();

        // Some panels introduce themselves the first time.
        OpenAll();
        OpenAll();
        var before = Count();
        for (var opened = 0; opened < 1000; opened += panels.Count)
            OpenAll();

        // What the city still read at first may have come to its end meanwhile.
        Assert.DoesNotContain(Count(), now => now.Value > before[now.Key]);
        Assert.Empty(game.Errors);

        void OpenAll()
        {
            foreach (var panel in panels)
            {
                Assert.True(windows.OpenUIWindow(panel));
                game.Step(2);
                windows.Push(panel);
                windows.Pop(UITYPE.UI_Story);
                game.Step();
                windows.CloseUI(panel);
                game.Step(2);
            }

            game.Step(60);
        }

        Dictionary<string, int> Count() => new()
        {
            ["components"] = game.Stage.Root.AllBelow<Component>().Count(), ["tweens"] = game.Stage.Tweens.Count, ["routines"] = game.Stage.Routines.Count,
            ["timers"] = Timers.Timer.Count, ["handlers"] = ModuleEventManager.Count, ["handlers of queued events"] = UEventListener.Instance.Count,
        };
    }

    /// <summary>Each holds its pictures, so a few hours of play would fill the memory with them.</summary>
    [Fact]
    public void Closed_panels_are_given_back()
    {
        using var game = new TestGame().Start();
        game.EnterCity();
        var windows = TestGame.Windows;
        var closed = Enum.GetValues<UITYPE>().Except(SigningIn).Where(type => windows.HasLayout(type) && windows.GetUIData(type) is { isKept: false } && !windows.IsOpen(type))
            .SelectMany(Leave).ToList();
        game.Step(60);
        GC.Collect();
        Assert.Equal([], closed.Where(static panel => panel.Object.IsAlive).Select(static panel => panel.Type));

        // Whoever changes their mind closes the second one while the first still fades out.
        [MethodImpl(MethodImplOptions.NoInlining)]
        IEnumerable<(UITYPE Type, WeakReference Object)> Leave(UITYPE type)
        {
            for (var i = 0; i < 2; i++)
            {
                windows.OpenUIWindow(type);
                game.Step();
                yield return (type, new(windows.GetUIData(type)!.uiObejct));
                windows.CloseUI(type);
            }
        }
    }
}
