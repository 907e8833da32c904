using Engine.Scene;

namespace Engine.Ui.Layouts;

/// <summary>Keeps a text property at the value of its key when the language changes.</summary>
sealed class TranslatedText(Texts texts, string key, Action<string> apply) : Component
{
    protected override void Created()
    {
        Show();
        texts.Changed += Show;
        Own(new Subscription(() => texts.Changed -= Show));
    }

    void Show() => apply(texts[key]);
}
