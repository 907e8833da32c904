using Engine.Scene;

namespace Engine.Drawing.Backdrops;

/// <summary>Walks a figure to and fro, with a rest at both ends. Figures are drawn looking left.</summary>
sealed class Stroll(float way, float scale, float phase) : Component
{
    const string WalkClip = "walk2";
    const string RestClip = "idle";
    const float Speed = 26;
    const float ShortestRest = 2.5f;

    Figure? figure;
    float start;
    float place;
    float rest;
    bool comesBack;

    protected override void Created()
    {
        figure = Node.Get<Figure>();
        (start, rest) = (Node.Position.X, 1 + phase * 6);
        Face();
    }

    protected override void Update(Time time)
    {
        if (rest > 0)
        {
            if ((rest -= time.Delta) <= 0)
            {
                Face();
                figure?.Play(WalkClip, loops: true);
            }

            return;
        }

        place = Math.Clamp(place + (comesBack ? -Speed : Speed) * time.Delta, 0, way);
        Node.Position = new(start + place, Node.Position.Y, 0);
        if (place > 0 && place < way)
            return;
        comesBack = place > 0;
        rest = ShortestRest + phase * 5;
        figure?.Play(RestClip, loops: true);
    }

    void Face() => Node.Scale = new(comesBack ? scale : -scale, scale, 1);
}
