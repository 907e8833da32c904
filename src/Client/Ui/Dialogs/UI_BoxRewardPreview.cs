using Client.Modules;
using Engine.Motion;
using Engine.Scene;
using Microsoft.Xna.Framework;
using Shared.Net.Packets;
using Shared.Util;

namespace Client.Ui.Dialogs;

/// <summary>A treasure chest. A tap opens it, its rewards fly out one by one, and a tap after the last one closes it.</summary>
[Panel(UITYPE.UI_BoxRewardPreview, "Game/UI/EquipPanel/UI_BoxRewardPreview", Back = 2)]
public sealed partial class UI_BoxRewardPreview : UIBase
{
    const int MostCells = 14;

    readonly List<(int Id, int Count)> items = [];
    readonly List<(int Id, int Count)> additionalItems = [];
    Routine? opening;

    public void SetData(IReadOnlyList<ItemInfo> rewards, IReadOnlyList<ItemInfo>? extra = null) =>
        SetData([.. rewards.Select(r => new Int2(r.contentID, r.num))], extra is null ? null : [.. extra.Select(r => new Int2(r.contentID, r.num))]);

    public void SetData(IReadOnlyList<Int2> rewards, IReadOnlyList<Int2>? extra = null)
    {
        // Pieces that find no room together come as heaps, or the last kinds would not be seen at all.
        var comesInPieces = rewards.Concat(extra ?? []).Sum(static reward => IsHeap(reward) ? 1L : reward.field2) <= MostCells;
        Unpack(rewards, items);
        Unpack(extra ?? [], additionalItems);

        void Unpack(IReadOnlyList<Int2> rewards, List<(int, int)> cells)
        {
            foreach (var reward in rewards)
                if (comesInPieces && !IsHeap(reward))
                    cells.AddRange(Enumerable.Repeat((reward.field1, 1), Math.Max(reward.field2, 0)));
                else
                    cells.Add((reward.field1, reward.field2));
        }

        static bool IsHeap(Int2 reward) => new ItemBase(reward.field1).isCurrency;
    }

    public override void OnShow()
    {
        base.OnShow();
        tapToContinue.Text = LanguageManager.GetValue("Reward_Open");
    }

    public override bool GoBack()
    {
        Tap();
        return true;
    }

    protected override void Update(Time time)
    {
        if (Stage.Pointer.WentDown)
            Tap();
    }

    void Tap()
    {
        if (opening is null)
            opening = Run(PlayBoxAnimation());
        else if (!opening.IsRunning)
            CloseUI();
    }

    IEnumerator<Wait> PlayBoxAnimation()
    {
        tapToContinue.Node.Active = false;
        boxAniamtion.Play("animation2");
        yield return Wait.Seconds(0.35f);

        boxAniamtion.Play("animation3");
        glow.Active = true;
        Stage.PlaySound("openbox");
        box.Scale = new(1.15f, 0.85f, 1);
        box.ScaleTo(1, 0.3f).Eased(Ease.OutBack);
        box.MoveTo(new(0, -250, 0), 0.35f);
        yield return Wait.Seconds(0.25f);

        var count = Math.Min(items.Count + additionalItems.Count, MostCells);
        for (var i = 0; i < count; i++)
        {
            if (i == items.Count)
            {
                var banner = Run(ShowBanner());
                yield return Wait.For(banner);
            }

            var (id, size) = i < items.Count ? items[i] : additionalItems[i - items.Count];
            Throw(id, size, UI_GetAwardPrefab.PlaceOf(i, count));
            yield return Wait.Seconds(0.12f);
        }

        yield return Wait.Seconds(0.4f);
        tapToContinue.Text = LanguageManager.GetValue("Reward_Continue");
        tapToContinue.Node.Active = true;
    }

    void Throw(int id, int count, Vector3 place)
    {
        var reward = cell.New(group);
        reward.SetItemInfo(id, count);
        reward.Node.WorldPosition = box.WorldPosition;
        reward.Node.Scale = new(0.3f);
        reward.Node.MoveTo(place, 0.25f);
        reward.Node.ScaleTo(1, 0.32f).Eased(Ease.OutBack, 2.2f);
    }

    IEnumerator<Wait> ShowBanner()
    {
        var banner = additionaEffect.Node;
        var home = banner.Position;
        banner.Active = true;
        banner.Position = home - new Vector3(1250, 0, 0);
        banner.MoveTo(home, 0.3f).Eased(Ease.OutBack);
        yield return Wait.Seconds(1.1f);
        banner.MoveTo(home + new Vector3(1250, 0, 0), 0.3f).Eased(Ease.InBack);
        yield return Wait.Seconds(0.3f);
        banner.Active = false;
        banner.Position = home;
    }
}
