using System.Globalization;
using System.Numerics;

namespace Shared.Model;

/// <summary>A place on a map.</summary>
public sealed class AMapData
{
    public const int InvalidMapID = 0;

    public int mapID { get; set; }
    public float mx { get; set; }
    public float my { get; set; }
    public float mz { get; set; }
    public float rotationX { get; set; }
    public float rotationY { get; set; }
    public float rotationZ { get; set; }
    public bool bMoving { get; set; }

    /// <summary>Which of several copies of the map.</summary>
    public int lineID { get; set; }

    /// <summary>Takes over the place, but neither rotation nor movement.</summary>
    public void CopyData(AMapData other) =>
        (lineID, mapID, mx, my, mz) = (other.lineID, other.mapID, other.mx, other.my, other.mz);

    public void Move(int mapID, float x, float y, float z, float rx, float ry, float rz)
    {
        this.mapID = mapID;
        (mx, my, mz) = (x, y, z);
        (rotationX, rotationY, rotationZ) = (rx, ry, rz);
    }

    public bool isSameMap(AMapData other) => mapID == other.mapID;

    /// <summary>Other maps are infinitely far away.</summary>
    public double Distance(AMapData other) =>
        isSameMap(other) ? Vector3.Distance(new(mx, my, mz), new(other.mx, other.my, other.mz)) : double.MaxValue;

    public override string ToString() => string.Create(CultureInfo.InvariantCulture, $"{mapID}:{mx},{my},{mz}");
}
