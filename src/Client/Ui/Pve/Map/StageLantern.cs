using Client.Api;
using Engine.Motion;
using Engine.Ui;
using Engine.Ui.Layouts;
using Shared.Model;
using Shared.Tables;

namespace Client.Ui.Pve.Map;

public enum LanternLight { Dark, Next, Won }

/// <summary>A stage on the map: a lantern that is lit once the stage is won, with its stars at its foot.</summary>
public sealed partial class StageLantern : LayoutScript
{
    const float JumpSeconds = 0.18f, StarSeconds = 0.3f, BetweenStars = 0.15f, LightSeconds = 0.25f, FlareSeconds = 0.9f;

    public ZOR_Data_PVEStage? Row { get; private set; }
    public LanternLight Light { get; private set; }
    public int Stars { get; private set; }

    /// <summary>It stands at the end of a chapter.</summary>
    public bool IsBoss { get; private set; }

    public Action<StageLantern>? Tapped { get; set; }

    protected override void Created() => Node.Get<Button>()!.Clicked = () =>
    {
        lantern.Node.Hop(10, JumpSeconds);
        Tapped?.Invoke(this);
    };

    public void SetData(ZOR_Data_PVEStage? row, bool isBoss, bool isNext)
    {
        (Row, IsBoss) = (row, isBoss);
        Node.Parent!.Active = row is not null;
        var record = row is null ? null : AClientApis.myAvatar?.GetLevelInfo(row.ID);
        Stars = record?.levelStar ?? 0;
        Light = record is not null ? LanternLight.Won : isNext ? LanternLight.Next : LanternLight.Dark;
        Show(Stars);
    }

    /// <summary>Stands for a stop of the guild's voyage, which all its members win together.</summary>
    public void SetData(LanternLight light, bool isBoss)
    {
        (Row, IsBoss, Light, Stars) = (null, isBoss, light, light == LanternLight.Won ? Chapters.AllStars : 0);
        Node.Parent!.Active = true;
        Show(Stars);
    }

    /// <summary>Marks a stage that was not won yet as the one to play.</summary>
    public void SetNext(bool isNext)
    {
        Light = isNext ? LanternLight.Next : LanternLight.Dark;
        Show(0);
        if (isNext)
            lantern.Node.Spring(1.2f, LightSeconds);
    }

    /// <summary>Shows so many stars; without any the lantern is not lit.</summary>
    public void Show(int count)
    {
        var isLit = Light == LanternLight.Won && count > 0;
        GameCommon.SetSprite(lantern, "ui/lantern-" + (IsBoss, isLit) switch
        {
            (true, true) => "boss",
            (true, false) => "boss-dark",
            (false, true) => "done",
            _ => Light == LanternLight.Dark ? "dark" : "next",
        });
        stars.Node.Active = Light == LanternLight.Won;
        GameCommon.ShowStars(starObjList, count);
    }

    /// <summary>Lets new stars land and the lantern light up.</summary>
    /// <param name="before">Stars that the player has seen already.</param>
    /// <returns>Seconds until it is lit.</returns>
    public float Celebrate(int before)
    {
        for (var i = before; i < Stars; i++)
        {
            var star = starObjList[i].Node;
            After(BetweenStars * (i - before), () =>
            {
                star.Active = true;
                star.Spring(0, StarSeconds);
            });
        }

        var lit = BetweenStars * (Stars - before - 1) + StarSeconds;
        After(lit, () =>
        {
            Show(Stars);
            lantern.Node.Spring(1.25f, LightSeconds);
        });
        return lit;
    }

    /// <summary>Lights up brightly once more, with the whole chapter.</summary>
    public void Flare()
    {
        Show(Stars);
        lantern.Node.Spring(1.5f, FlareSeconds);
        glow.Node.Active = true;
        var color = glow.Color;
        glow.Node.Animate(FlareSeconds, t => (glow.Node.Scale, glow.Color) = (new(0.5f + t), color * (1 - t)))
            .Then(() => (glow.Node.Active, glow.Color) = (false, color));
    }
}
