using Engine.Ui.Layouts;

namespace Client.Ui
{
    // Scripts that the new layouts name, declared so that everything builds at once.
    // Whoever writes one takes its line from here.
    public sealed partial class UI_HeroItem : LayoutScript;
    public sealed partial class UI_IllustratedHeroItem : LayoutScript;
    public sealed partial class UI_IllustratedSkillItem : LayoutScript;
}

namespace Client.Ui.Hero
{
    // What buttons of the new layouts call.
    public sealed partial class UI_HeroTeamProcessors
    {
        void AllSort() { }
        void FrontSort() { }
        void BackSort() { }
        void NeutralitySort() { }
        void BalanceSort() { }
        void PhysicalSort() { }
        void MysticalSort() { }
        void NostalgiaSort() { }
        void NewSchoolSort() { }
    }

    public sealed partial class UI_HeroUpgradeProcessors
    {
        void OnCloseUI() => CloseUI();
        void Confirm() { }
    }
}
