using Client.Api;
using Client.App;
using Client.Ui.Core;
using Client.Ui.Hero;
using Client.Ui.Tasks;
using Shared.Model;
using Shared.Net.Packets;

namespace Client.Modules.Login;

/// <summary>What the player's own parameters set off.</summary>
public sealed partial class LoginStartProcessor
{
    int lastPlayerLevel = -1;

    void ReceiveParamUpdate(List<ParamUpdate> parameters)
    {
        foreach (var parameter in parameters)
        {
            switch (ParamNameDefs.GetDef(parameter.paramHash))
            {
                case ParamNameDefs.NewCommerStatus: Game.newPlayerInitia = true; break;
                case ParamNameDefs.CanSevenDayCheck: Game.loginAwardInitia = true; break;
                case ParamNameDefs.Level: OnLevel(AClientApis.myAvatar!.Level); break;
            }
        }
    }

    void OnLevel(int level)
    {
        var isRise = lastPlayerLevel >= 0 && level != lastPlayerLevel && level >= 2;
        lastPlayerLevel = level;
        if (!isRise)
            return;

        NewPlayerGuideManager.Instance.SetLevelGuideInfo(level);
        if (SceneManager.Instance.IsBattleScene())
        {
            Game.isShowPlayerPanel = true;
        }
        else
        {
            UIManager.Instance.OpenUIWindow(UITYPE.UI_HeroUpgrade);
            UIManager.Instance.GetUIScript<UI_HeroUpgradeProcessors>(UITYPE.UI_HeroUpgrade)?.ShowPlayerLevelUpPanel();
        }

        NotifyManager.Instance.OnTrigger(NOTIYFY_TYPE.OnPlayerUpgrade);
        DispatchEvent(CommonEvent.PlayerUpgradeEvent);
    }
}
