using Engine.Assets;
using Engine.Host;
using Engine.Scene;
using Game.Tests.Road;
using Microsoft.Xna.Framework;
using Xunit;

namespace Game.Tests.EngineTests;

public sealed class RendererTests
{
    /// <summary>A resting screen draws with what was bound last, which sending another picture changes.</summary>
    [Fact]
    public void Pictures_on_their_way_to_the_card_are_not_shown_in_place_of_others() => WindowThread.Run(() =>
    {
        using var host = new DesktopHost(new Stage(), "Pictures", static host =>
        {
            var canvas = new Node("Canvas", host.Stage.Root);
            canvas.AddRect().SizeDelta = new(Screen.Width, Screen.Height);
            canvas.Add(new Canvas());
            canvas.Add(new Image { Sprite = new("white", Plain(255), new(0, 0, 4, 4), 1) });
        });
        for (var i = 0; i < 3; i++)
            host.RunOneFrame();
        var before = Draw();
        _ = host.Stage.Screen.Uploads.Add(Plain(90));
        Assert.Equal(before, Draw());

        Color Draw()
        {
            var middle = new Color[1];
            host.Renderer.Draw(host.Stage.Screen);
            host.GraphicsDevice.GetBackBufferData(new Rectangle((int)Screen.Width / 2, (int)Screen.Height / 2, 1, 1), middle, 0, 1);
            return middle[0];
        }
    });

    static Picture Plain(byte value) => new(new PageShape(4, 4, IsPacked: false), pixels => pixels.Fill(value));
}
