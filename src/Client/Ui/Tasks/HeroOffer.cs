using Engine.Scene;
using Shared.Tables;

namespace Client.Ui.Tasks;

/// <summary>The hero at the end of a long road, who can be exchanged for another one until then.</summary>
sealed class HeroOffer(Label name, Node place, Action askForAnother)
{
    bool isWaiting;

    public void Exchange()
    {
        if (isWaiting)
            return;
        isWaiting = true;
        askForAnother();
    }

    /// <summary>No answer comes any more.</summary>
    public void Forget() => isWaiting = false;

    /// <returns>Whether there is such a hero.</returns>
    public bool Show(int hero)
    {
        isWaiting = false;
        if (GameTables.Current.HeroBase.GetElement(hero) is not { } row)
            return false;
        name.Text = LanguageManager.GetValue(row.NameKey);
        place.GetOrAdd<FigurePlace>().Show(hero);
        return true;
    }
}
