using Engine.Motion;
using Engine.Scene;

namespace Client.Ui.Stories;

/// <summary>Writes line after line on its label, each letter by letter, from the moment at which the label is shown. Layouts set the lines.</summary>
public sealed class DialogueControlComponment : ComponentBase
{
    Routine? typing;
    int index = -1;

    /// <summary>Text keys, in playing order.</summary>
    public IReadOnlyList<string> LanguageKeys { get; set; } = [];

    /// <summary>Seconds for each letter.</summary>
    public float delayBetweenSymbols { get; set; } = 0.01f;

    /// <summary>Seconds that a complete line stays.</summary>
    public float space { get; set; } = 1;

    /// <summary>Of which one by chance accompanies new letters.</summary>
    public IReadOnlyList<string> typeSoundEffects { get; set; } = [];

    /// <summary>Shown or hidden after the last line.</summary>
    public Node? obj { get; set; }
    public bool isActive { get; set; } = true;
    public Node? obj1 { get; set; }
    public bool isActive1 { get; set; } = true;

    protected override void Activated()
    {
        (index, isComplete) = (-1, false);
        ChangeDialogueContent();
    }

    protected override void Deactivated() => typing?.Stop();

    /// <summary>Begins the next line, or ends after the last.</summary>
    public void ChangeDialogueContent()
    {
        typing?.Stop();
        var label = Node.Get<Label>()!;
        if (++index < LanguageKeys.Count)
        {
            label.Text = LanguageManager.GetValue(LanguageKeys[index]);
            typing = Run(Type(label));
            return;
        }

        OnComplete();
        label.Text = "";
        isComplete = true;
        Enabled = false;
    }

    public override void OnComplete()
    {
        obj?.Active = isActive;
        obj1?.Active = isActive1;
    }

    IEnumerator<Wait> Type(Label label)
    {
        label.MostVisible = 0;
        for (var typed = 0f; label.MostVisible <= label.LetterCount; typed += Stage.Time.Delta)
        {
            var visible = (int)(typed / delayBetweenSymbols);
            if (visible != label.MostVisible && typeSoundEffects.Count > 0)
                Stage.PlaySound(typeSoundEffects[Random.Shared.Next(typeSoundEffects.Count)]);
            label.MostVisible = visible;
            yield return Wait.NextFrame;
        }

        yield return Wait.Seconds(space);
        ChangeDialogueContent();
    }
}
