using System.Diagnostics;
using Microsoft.Xna.Framework.Graphics;

namespace Engine.Drawing.Device;

/// <summary>Pictures on their way to the graphics card, a little with each frame so that none is late.</summary>
sealed class Uploads
{
    static readonly TimeSpan Budget = TimeSpan.FromMilliseconds(6);

    readonly Queue<(Picture Picture, TaskCompletionSource Done)> waiting = [];
    volatile bool drawing;

    /// <summary>There is a window; without one nobody needs the pixels.</summary>
    public bool IsDrawing => drawing;

    /// <summary>Any thread. Done at once while nothing draws.</summary>
    public Task Add(Picture picture)
    {
        lock (waiting)
        {
            if (!drawing)
                return Task.CompletedTask;
            var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
            waiting.Enqueue((picture, done));
            return done.Task;
        }
    }

    /// <summary>From now on pixels are needed.</summary>
    public void Begin(GraphicsDevice device)
    {
        // A processor would unpack them again for every pixel that it draws.
        if (!drawing)
            (Picture.StaysPacked, drawing) = (!Renderer.IsProcessor && ReadsBlocks(device), true);
    }

    /// <summary>True when something was sent.</summary>
    public bool Run(GraphicsDevice device)
    {
        Begin(device);

        // The first step may have to wait until the card has drawn the last frame, which says nothing about the next steps.
        long? start = null;
        while (start is null || Stopwatch.GetElapsedTime(start.Value) < Budget)
        {
            (Picture Picture, TaskCompletionSource Done) next;
            lock (waiting)
                if (!waiting.TryPeek(out next))
                    return start is not null;
            var isSent = next.Picture.Send(device);
            start ??= Stopwatch.GetTimestamp();
            if (!isSent)
                continue;
            lock (waiting)
                waiting.Dequeue();
            next.Done.SetResult();
        }

        return true;
    }

    static bool ReadsBlocks(GraphicsDevice device)
    {
        try
        {
            using var attempt = new Texture2D(device, 4, 4, false, SurfaceFormat.Dxt5);
            return true;
        }
        catch (NotSupportedException)
        {
            return false;
        }
    }
}
