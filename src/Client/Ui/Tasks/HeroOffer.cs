using Engine.Scene;
using Shared.Tables;

namespace Client.Ui.Tasks;

/// <summary>The hero at the end of a long road, who can be exchanged for another one until then.</summary>
sealed class HeroOffer(Label name, Node place, Action askForAnother)
{
    bool isWaiting;
    int shown;

    public void Exchange()
    {
        if (isWaiting)
            return;
        isWaiting = true;
        askForAnother();
    }

    /// <summary>The answer is there, or will not come any more.</summary>
    public void Forget() => isWaiting = false;

    /// <returns>Whether it is somebody else than before.</returns>
    public bool Show(int hero)
    {
        if (GameTables.Current.HeroBase.GetElement(hero) is not { } row)
            return false;
        name.Text = LanguageManager.GetValue(row.NameKey);
        if (hero == shown)
            return false;
        shown = hero;
        place.GetOrAdd<FigurePlace>().Show(hero);
        return true;
    }
}
