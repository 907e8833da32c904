using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Windows;

/// <summary>Answers every touch, whatever lies below it. Open as long as the game runs.</summary>
[Panel(UITYPE.UI_TouchEffect, "Game/UI/SystemPrompt/UI_TouchEffect", Layer = UI_PRIORITY.SYSTEMPROMPT, IsKept = true, Back = 0)]
public sealed partial class UI_TouchEffect : UIBase
{
    /// <summary>More never show at once; the oldest gives way.</summary>
    const int MostTaps = 11;

    readonly Queue<Particles> taps = [];
    bool isDragging;

    public override void OnInit() => drageffectObject.Stop();

    protected override void Update(Time time)
    {
        var pointer = Stage.Pointer;
        if (pointer.WentDown)
            Tap(pointer.In(Node));
        if (pointer is { IsDown: true, Delta: var moved } && moved != Vector2.Zero)
        {
            drageffectObject.Node.Position = new(pointer.In(Node), 0);
            if (!isDragging)
                drageffectObject.Play();
            isDragging = true;
        }
        else if (isDragging && !pointer.IsDown)
        {
            drageffectObject.Stop();
            isDragging = false;
        }
    }

    void Tap(Vector2 place)
    {
        var effect = taps.Count == MostTaps || taps.TryPeek(out var oldest) && oldest.IsFinished ? taps.Dequeue() : toucheffectprefab.New();
        taps.Enqueue(effect);
        effect.Node.Position = new(place, 0);
        effect.Play();
    }
}
