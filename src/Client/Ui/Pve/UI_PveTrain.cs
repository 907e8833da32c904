using Client.Ui.Formation;
using Shared.Tables;
using Shared.Util;

namespace Client.Ui.Pve;

/// <summary>Invites to a fight with heroes on loan: whoever the player is collecting, and the guests of these two weeks.</summary>
[Panel(UITYPE.UI_PveTrain, "Game/UI/PveMap/UI_PveTrain")]
public sealed partial class UI_PveTrain : UIBase
{
    public override void OnInit()
    {
        closeButton.Clicked = CloseUI;
        enterButton.Clicked = () => GameCommon.OpenFormation(FormationRequest.Training(Guests()));
    }

    static List<int> Guests() =>
    [
        .. GameTables.Current.HeroBase.Where(static hero => !GameCommon.IsHaveHero(hero.Id) && GameCommon.GetItemNum(hero.HeroFragmentId) > 0).Select(static hero => hero.Id)
            .Concat(GameTables.Current.TrailHero.Where(static guest => guest.month == ApiDateTime.TwoWeekIndex1to12).Select(static guest => guest.heroID)).Distinct(),
    ];
}
