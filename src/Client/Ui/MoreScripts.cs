using Engine.Ui.Layouts;

namespace Client.Ui
{
    // Scripts that the new layouts name, declared so that everything builds at once.
    // Whoever writes one takes its line from here.
    public sealed partial class UI_IllustratedHeroItem : LayoutScript;
    public sealed partial class UI_IllustratedSkillItem : LayoutScript;
}

namespace Client.Ui.Hero
{
    // What buttons of the new layouts call.
    public sealed partial class UI_HeroUpgradeProcessors
    {
        void OnCloseUI() => CloseUI();
        void Confirm() { }
    }
}
