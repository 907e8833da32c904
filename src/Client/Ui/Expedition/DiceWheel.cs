using Engine.Motion;
using Engine.Scene;
using Engine.Ui.Layouts;
using Microsoft.Xna.Framework;
using Shared.Tables;

namespace Client.Ui.Expedition;

/// <summary>The ship's wheel, which decides how far the voyage goes: steps on most of its fields, presents on the others.</summary>
public sealed partial class DiceWheel : LayoutScript
{
    const int Fields = 10;
    const float Field = 360f / Fields, SpinSeconds = 4, RiseSeconds = 0.24f, Rise = 80;

    Tween? spin;

    /// <summary>It was pushed, and has not shown yet what was thrown.</summary>
    public bool IsSpinning { get; private set => skipButton.Interactable = field = value; }

    protected override void Created()
    {
        (skipButton.GreyWhenOff, skipButton.Interactable) = (false, false);
        skipButton.Clicked = () => spin?.Complete();
    }

    /// <summary>Comes up with the fields of the present weather.</summary>
    public void Show(int difficulty, int throwsLeft)
    {
        SetThrows(throwsLeft);
        if (Node.Active)
            return;
        rouletteTrans.Rotation = Vector3.Zero;
        foreach (var (item, face) in rouletteRewardItems.Zip(GameTables.Current.YuanZhengDice.Where(face => face.Difficulty == difficulty)))
            item.SetData(face);
        onceAgainforwardButton.Node.Active = true;
        againText.Text = LanguageManager.GetValue("Chart_Roll");
        Node.Active = true;
        var home = wheel.Position;
        wheel.Position = home - new Vector3(0, Rise, 0);
        wheel.MoveTo(home, RiseSeconds).Eased(Ease.OutBack);
    }

    public void SetThrows(int left) => rouletteCountText.Text = GameCommon.Format("Expedition_Tips07", left);

    /// <summary>From now on the server knows where it will stop, and nobody else.</summary>
    public void Push() => IsSpinning = true;

    /// <summary>What was thrown is told all the same, as the server has given it already.</summary>
    public void Hide()
    {
        IsSpinning = false;
        Stage.Tweens.Complete(wheel);
        Node.Active = false;
        spin?.Complete();
    }

    /// <summary>Turns until the pointer stands over what was thrown. A tap on the wheel does not wait.</summary>
    public void Spin(ZOR_Data_YuanZhengDice face, Action stopped)
    {
        spin?.Kill();
        onceAgainforwardButton.Node.Active = false;
        foreach (var item in rouletteRewardItems)
            item.SetSelectState(false);
        var (start, end, ticks) = (rouletteTrans.Rotation.Z % 360, AngleOf(face.ID), 0);
        spin = rouletteTrans.Animate(SpinSeconds, share =>
        {
            var angle = MathHelper.Lerp(start, end, share);
            rouletteTrans.Rotation = new(0, 0, angle);
            if ((int)(angle / Field) is var passed && passed == ticks)
                return;
            ticks = passed;
            Stage.PlaySound("tick");
        }).Eased(Ease.InOutQuad).Then(() =>
        {
            Array.Find(rouletteRewardItems, item => item.rewardId == face.ID)?.SetSelectState(true);
            onceAgainforwardButton.Node.Active = TABLE.IsInvalid(face.move) || face.move < 1;
            againText.Text = LanguageManager.GetValue("Chart_Again");
            IsSpinning = false;
            stopped();
        });
    }

    /// <summary>Each weather has ten faces in the order of the fields. The wheel always makes about four turns.</summary>
    static float AngleOf(int face)
    {
        var field = (face - 1) % Fields;
        return -(4 * 360 + Field * (field < Fields / 2 ? field : field - Fields));
    }
}

/// <summary>A field of the wheel.</summary>
public sealed partial class UI_RouletteItem : LayoutScript
{
    bool isMove;

    public int rewardId { get; private set; } = -1;

    public void SetData(ZOR_Data_YuanZhengDice face)
    {
        rewardId = face.ID;
        isMove = !TABLE.IsInvalid(face.move) && face.move > 0;
        rewardGroup.Node.Active = !isMove;
        reward.Fill(isMove ? [] : [.. face.reward]);
        rouletteItemText.Text = isMove ? GameCommon.Format("Expedition_Tips05", face.move) : "";
        selectingContent.Text = isMove ? GameCommon.Format("Expedition_Tips06", face.move) : "";
        SetSelectState(false);
    }

    public void SetSelectState(bool on)
    {
        selectImage.Node.Active = on;
        selectingContent.Node.Active = on && isMove;
        normalContent.Active = !on || !isMove;
    }
}
