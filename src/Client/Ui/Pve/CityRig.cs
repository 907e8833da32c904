using Engine.Input;
using Engine.Scene;
using Microsoft.Xna.Framework;

namespace Client.Ui.Pve;

/// <summary>
/// A camera that glides over the city: one path gives its place from left to right, another how near it is. Drags push it
/// and it settles by itself. Without paths it ignores everything.
/// </summary>
public abstract class CityRig : Component
{
    const float Friction = 3;
    const float VerticalSpeed = 3;
    const float Rest = 1e-10f;

    Vector3 lastDelta;

    /// <summary>How long the frame of the last step was. The city glides on as fast as it was dragged, however long those after it are.</summary>
    float lastTime;
    bool isDragged;

    public ZOR_Path? horizontalPath { get; set; }
    public ZOR_Path? verticalPath { get; set; }

    /// <summary>Carries the camera.</summary>
    public Node? mainItem { get; set; }
    public Camera? mainCamera { get; private set; }

    /// <summary>Shows the live duels and the arena.</summary>
    public Camera? main2dCamera { get; set; }
    public float speed { get; set; } = 0.7f;

    /// <summary>Where the city is first seen from.</summary>
    public float FirstHorizontal { get; set; } = 0.24f;

    /// <summary>Whatever the player drags where there is nothing else.</summary>
    public Node? dragObejct { get; set; }

    public Node? horizontalItem => horizontalPath?.moveItem;
    public Node? verticalItem => verticalPath?.moveItem;

    protected override void Started()
    {
        SetPathPercentHorizontal(FirstHorizontal);
        SetPathPercentVertical(0);
        UpdateMainItem();
        mainCamera = mainItem?.GetBelow<Camera>();
        dragObejct?.Add(new PointerListener { DragBegun = UpdatapeedStart, Dragged = UpdateCamera, DragEnded = UpdataSpeedEnd });
    }

    public void SetPathPercentHorizontal(float share) => horizontalPath?.Seek(Math.Clamp(share, 0, 1));
    public void SetPathPercentVertical(float share) => verticalPath?.Seek(Math.Clamp(share, 0, 1));
    public void AddPathPercentHorizontal(float share) => SetPathPercentHorizontal((horizontalPath?.percent ?? 0) + share);
    public void AddPathPercentVertical(float share) => SetPathPercentVertical((verticalPath?.percent ?? 0) + share);

    public void UpdatapeedStart(Pointer pointer) => horizontalPath?.UpdatapeedStart();
    public void UpdataSpeedEnd(Pointer pointer) => horizontalPath?.UpdataPeedEnd();

    public void UpdateCamera(Pointer pointer)
    {
        if (pointer.Delta != Vector2.Zero)
            (lastDelta, isDragged) = (new(pointer.Delta, 0), true);
    }

    /// <summary>Looks at a place of the paths.</summary>
    public void SetPosition(Vector3 position)
    {
        SetPathPercentHorizontal(GetHorizontalPer(position.X));
        SetPathPercentVertical(GetVerticalPer(position.Z));
        UpdateMainItem();
    }

    public float GetHorizontalPer(float x) => ShareAt(horizontalPath, x, static point => point.X);
    public float GetVerticalPer(float z) => ShareAt(verticalPath, z, static point => point.Z);

    public void UpdateMainItem()
    {
        if (mainItem is null || horizontalItem is not { } across || verticalItem is not { } along)
            return;
        Vector3 from = across.WorldPosition, to = along.WorldPosition;
        mainItem.WorldPosition = new(from.X, (from.Y + to.Y) / 2, to.Z);
        mainItem.Rotation = new(along.Rotation.X, mainItem.Rotation.Y, across.Rotation.Z);
    }

    protected override void LateUpdate(Time time)
    {
        if (horizontalPath is { fullvalue: not 0 } path)
        {
            UpdateMainItem();
            if (!path.isfull)
                lastDelta = Vector3.Zero;
        }

        if (lastDelta.LengthSquared() < Rest)
            return;

        // The ground stays under the finger, also under a resting one. What is left of the last step is for the time after it.
        var way = lastDelta;
        if (isDragged)
        {
            lastTime = Math.Max(time.Delta, 0.001f);
        }
        else
        {
            lastDelta *= 1 - Math.Min(time.Delta * Friction, 1);
            if (horizontalPath is { isfull: true })
                return;
            way = lastDelta * (time.Delta / lastTime);
        }

        isDragged = false;
        AddPathPercentHorizontal(speed * -way.X / Screen.Width);
        AddPathPercentVertical(speed * -way.Y / Screen.Width * VerticalSpeed);
        UpdateMainItem();
    }

    static float ShareAt(ZOR_Path? path, float place, Func<Vector3, float> along)
    {
        if (path?.mPath?.Points is not { Count: > 0 } points || place <= along(points[0]))
            return 0;
        if (place >= along(points[^1]))
            return 1;
        var share = 0f;
        for (var i = 1; i < points.Count; i++)
        {
            float from = along(points[i - 1]), to = along(points[i]), part = Vector3.Distance(points[i - 1], points[i]) / path.totalpath;
            if (place > from && place <= to)
                return share + (place - from) / (to - from) * part;
            share += part;
        }

        return share;
    }
}

/// <summary>Looks at the city in depth.</summary>
public sealed class CityCamera : CityRig
{
    static CityCamera? cityCamera;

    /// <summary>That of the present city; one that ignores everything while there is none.</summary>
    public static CityCamera Instance => cityCamera.Exists() ? cityCamera : new Node(nameof(CityCamera)).Add<CityCamera>();

    protected override void Created() => cityCamera = this;

    // Whoever is known here keeps the whole city in memory, also during battles.
    protected override void Destroyed() => cityCamera = cityCamera == this ? null : cityCamera;
}

/// <summary>Looks at a flat part of the city, where it has one.</summary>
public sealed class City2DCamera : CityRig
{
    static City2DCamera? cityCamera;

    public static City2DCamera Instance => cityCamera.Exists() ? cityCamera : new Node(nameof(City2DCamera)).Add<City2DCamera>();

    protected override void Created() => cityCamera = this;
    protected override void Destroyed() => cityCamera = cityCamera == this ? null : cityCamera;
}
