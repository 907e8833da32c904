using System.Globalization;
using Tools;
using Tools.Art;
using Tools.Battle;
using Tools.Build;
using Tools.Month;
using Tools.Tables;

var project = AppContext.BaseDirectory;
while (!File.Exists(Path.Combine(project, "Halyard.slnx")))
    project = Path.GetDirectoryName(project) ?? throw new DirectoryNotFoundException("The tools run from inside the project's folder.");

var package = Path.Combine(project, "out", "package");

switch (args)
{
    case ["build"]:
        return ContentBuild.Run(project, package);
    case ["build", var folder]:
        return ContentBuild.Run(project, folder);
    case ["play", .. var words]:
        return LocalGame.Play(project, words);
    case ["check"]:
        return ContentBuild.Check(project, package);
    case ["bundle", var folder, _, ..]:
        return ContentBuild.Run(project, package) is not 0 and var failed ? failed : Bundles.Write(package, folder, args[2..]);
    case ["look"]:
        ContactSheets.Write(Path.Combine(package, "assets"), Path.Combine(project, "out", "look"));
        return 0;
    case ["battle", .. var battle]:
        try
        {
            return BattleCommand.Run(TableContent.Load(Path.Combine(project, "content")), battle, Console.Out);
        }
        catch (Exception error) when (error is FormatException or InvalidDataException)
        {
            // A number that is none, or a hero that there is not.
            Console.Error.WriteLine(error.Message);
            return 2;
        }
    case ["balance", .. var stages]:
        return BalanceCommand.Run(TableContent.Load(Path.Combine(project, "content")), stages, Console.Out);
    case ["month", .. ([] or [_]) and var words] when int.TryParse(words.FirstOrDefault("1"), CultureInfo.InvariantCulture, out var seed):
        return MonthCommand.Run(TableContent.Load(Path.Combine(project, "content")), seed, Console.Out);
    default:
        Console.Error.WriteLine("""
            build [folder]   makes the game's package from content/ (default: out/package)
            play             starts the built game with a local server
            check            lists everything that is wrong with the content
            bundle FOLDER PATH...
                             packs assets, such as Game/Model/bram, for players who have an older package; the
                             server offers what lies in the folder "updates" of its data (out/server/updates)
            look             draws what is in the package to out/look, for people to check
            battle STAGE | HEROES HEROES [--level N] [--star N] [--seed N]
                             fights out a stage, or one line-up against another, and tells what happens;
                             a line-up is hero ids with commas, front row first
            balance [START...]
                             plays every stage whose id begins so with the team that a player has by then, and
                             prints the lowest level that wins beside the one that the player arrives with
            month [SEED]     plays the first thirty days of three kinds of captains, and prints what they reach on each,
                             where they stand still, and what piles up or is never used
            """);
        return 2;
}
