using System.Reflection;

namespace Client.Ui.Windows;

/// <summary>The registry: one record for every panel of the game.</summary>
public static class UIResources
{
    internal static readonly IReadOnlyDictionary<PanelBar, ResourceType[]> Bars = new Dictionary<PanelBar, ResourceType[]>
    {
        [PanelBar.Standard] = [ResourceType.Diamonds, ResourceType.Money, ResourceType.Stamina],
        [PanelBar.Diamonds] = [ResourceType.Diamonds],
        [PanelBar.Draw] = [ResourceType.Diamonds, ResourceType.BlueShadowCard, ResourceType.PurpleShadowCard, ResourceType.JinShadowCard],
        [PanelBar.Shop] = [ResourceType.Diamonds, ResourceType.Money, ResourceType.BlueShadowCard, ResourceType.PurpleShadowCard, ResourceType.JinShadowCard],
    };

    // Records carry living objects, so each start of the game gets fresh ones.
    public static void LoadUIResources(UIManager manager)
    {
        foreach (var type in typeof(UIResources).Assembly.GetTypes())
            if (type.GetCustomAttribute<PanelAttribute>() is { } panel)
                manager.RegisterUIWindow(panel.Type, panel.NewRecord());

        // Panels that only an update may bring a layout for.
        Register(UITYPE.UI_RealTimeBattleChooseHero, "Game/UI/RealTimeBattle/UI_RealTimeBattleChooseHero");
        Register(UITYPE.UI_NationalActivity, "Game/UI/Activity/UI_NationalActivity");
        Register(UITYPE.UI_NationalActivityPath, "Game/UI/Activity/UI_NationalActivityPath");
        Register(UITYPE.UI_QualificationsSystemPath, "Game/UI/Qualifications/UI_QualificationsSystemPath");

        void Register(UITYPE type, string layout) => manager.RegisterUIWindow(type, new PanelAttribute(type, layout).NewRecord());
    }
}
