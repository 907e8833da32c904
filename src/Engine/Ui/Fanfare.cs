using Engine.Scene;

namespace Engine.Ui;

/// <summary>Is heard whenever its node comes into sight. Where that rests behind something at first, so does the sound.</summary>
public sealed class Fanfare : Behaviour
{
    bool isDue;

    public string Sound { get; set; } = "";

    protected override void Activated() => isDue = true;

    protected override void Update(Time time)
    {
        if (!isDue || time.Delta <= 0)
            return;
        isDue = false;
        if (Sound != "")
            Stage.PlaySound(Sound);
    }
}
