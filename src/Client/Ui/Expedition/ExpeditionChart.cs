using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Model;

namespace Client.Ui.Expedition;

/// <summary>The islands, the roads that are known between them, and the airship.</summary>
public sealed partial class ExpeditionChart : LayoutScript
{
    const float FlightSeconds = 1.5f, FlightDelay = 0.3f, ArrivalSeconds = 0.6f, Lean = 6;

    /// <summary>Islands are large: resting places keep together in the middle between them.</summary>
    const float LargestStep = 0.17f;

    readonly Dictionary<int, UI_ExpeditionPointItem> points = [];

    /// <summary>Told the island or resting place that the player has tapped.</summary>
    public Action<int>? Tapped { get; set; }

    protected override void Created()
    {
        foreach (var (slot, island) in buildingItems.Index())
            island.placeButton.Clicked = () => Tapped?.Invoke(slot);
    }

    /// <param name="isAutomatic">Nothing asks to be tapped.</param>
    public void Show(Voyage voyage, bool isAutomatic)
    {
        var choices = voyage.Choices;
        foreach (var (slot, island) in buildingItems.Index())
            island.Show(slot, voyage, isChoice: !isAutomatic && choices.ContainsKey(slot), isAutomatic);
        foreach (var (slot, box) in boxrewardItem.Index())
            box.SetData(DataManager.Instance.expeditionData.lYuanZhengs.Find(place => place.slot == slot), voyage.IsCleared(slot));
        ShowRoads([.. voyage.Roads]);
        foreach (var (id, point) in points)
            point.Show(voyage.IsCleared(id), isCalling: !isAutomatic && (choices.ContainsKey(id) || id == voyage.Point && choices.Count == 0), isFighting: isAutomatic && id == voyage.Point);
    }

    void ShowRoads(List<(int From, int To)> roads)
    {
        lineImagePrefab.Fill(roads, (line, road) => line.SetData(buildingItems[road.From].Node.Position, buildingItems[road.To].Node.Position));
        points.Clear();
        pointItemPrefab.Fill([.. roads.SelectMany(static road => Enumerable.Range(0, road.To - road.From).Select(place => (road.From, road.To, place)))], (point, at) =>
        {
            var id = ExpeditionRoads.PointOf(at.From, at.To, at.place);
            points[id] = point;
            var count = at.To - at.From;
            var share = 0.5f + (at.place - (count - 1) / 2f) * Math.Min(1f / (count + 1), LargestStep);
            point.Node.Position = Vector3.Lerp(buildingItems[at.From].Node.Position, buildingItems[at.To].Node.Position, share);
            point.piontButton.Clicked = () => Tapped?.Invoke(id);
        });
    }

    Node? PlaceOf(int point) => point >= 0 && point < buildingItems.Length ? buildingItems[point].Node : points.GetValueOrDefault(point)?.Node;

    /// <summary>The ship comes in from the left and lies where it was left.</summary>
    public void Arrive(int point)
    {
        if (PlaceOf(point) is not { } place)
            return;
        Stage.Tweens.Kill(linkMoveObject);
        linkMoveObject.Rotation = Vector3.Zero;
        ShowShip(point, isComing: true);
        linkMoveObject.MoveTo(place.Position, ArrivalSeconds).Eased(Ease.OutCubic);
    }

    /// <summary>Shows the point where the ship lies.</summary>
    /// <param name="isComing">It is still out of sight.</param>
    public void ShowShip(int point, bool isComing)
    {
        if (PlaceOf(point) is not { } place)
            return;
        dragMap.SetTargetPos(place);
        linkMoveObject.Position = place.Position - new Vector3(isComing ? Node.Rect!.Width / 2 : 0, 0, 0);
    }

    /// <summary>Whoever has seen enough of the present flight is there at once.</summary>
    public void Land() => Stage.Tweens.Complete(linkMoveObject);

    /// <summary>Flies to a point of the chart and tells when the ship is there.</summary>
    public void Fly(int point, Action arrived)
    {
        Stage.Tweens.Complete(linkMoveObject);
        if (PlaceOf(point) is not { } place)
        {
            arrived();
            return;
        }

        Stage.PlaySound("sail");
        dragMap.Move(place);
        var (start, end) = (linkMoveObject.Position, place.Position);
        var lean = end.X >= start.X ? -Lean : Lean;
        linkMoveObject.Animate(FlightSeconds, share =>
        {
            linkMoveObject.Position = Vector3.Lerp(start, end, share);
            airship.Rotation = new(0, 0, lean * MathF.Sin(share * MathF.PI));
        }).Eased(Ease.InOutSine).Delayed(FlightDelay).Then(arrived);
    }
}
