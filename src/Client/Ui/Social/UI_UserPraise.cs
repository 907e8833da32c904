using System.Globalization;
using Client.Api;

namespace Client.Ui.Social;

/// <summary>Asks how the player likes it here. Whoever is happy is invited to say so in public, where there is a page for that.</summary>
[Panel(UITYPE.UI_UserPraise, "Game/UI/UserPraise/UI_UserPraise", Back = 2)]
public sealed partial class UI_UserPraise : UIBase
{
    const int Happy = 4;

    int selectStar;

    public override void OnInit()
    {
        for (var i = 0; i < starsButton.Length; i++)
        {
            var star = i + 1;
            starsButton[i].Clicked = () => Choose(star);
        }

        sendButton.Clicked = Send;
        closeButton.Clicked = () =>
        {
            CloseUI();
            AClientApis.OnStarApplication(0);
            FaceBookAnalyticsaManager.OnEvent_Rate(false, "null");
            if (!UIManager.Instance.IsOpen(UITYPE.UI_NewPlayerGuide) && UIManager.Instance.OpenUIWindow(UITYPE.UI_NewPlayerGuide))
                NewPlayerGuideManager.Instance.SetGuideInfo();
        };
        Choose(selectStar);
    }

    void Choose(int star)
    {
        selectStar = star;
        GameCommon.ShowStars(stars, star);
        sendButton.Interactable = star > 0;
    }

    void Send()
    {
        AClientApis.OnStarApplication(selectStar);
        if (selectStar >= Happy && GameCommon.reviewPage != "")
        {
            GameCommon.OpenSecondUI(LanguageManager.GetValue("UserPraise_Content"), "", [new("CommonGoTo", () =>
            {
                CloseUI();
                WebPage.Open(GameCommon.reviewPage);
            }), new("CommonCancel", CloseUI)]);
            return;
        }

        if (selectStar < Happy)
            FaceBookAnalyticsaManager.OnEvent_Rate(true, selectStar.ToString(CultureInfo.InvariantCulture));
        CloseUI();
        GameCommon.Tell("Praise_Thanks", TipsType.Reward);
    }
}
