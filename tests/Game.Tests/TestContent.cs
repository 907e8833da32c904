using System.Runtime.CompilerServices;
using Shared.Tables;
using Tools.Tables;

namespace Game.Tests;

/// <summary>The game's own tables, straight from where people write them.</summary>
static class TestContent
{
    public static string Project { get; } = Path.GetFullPath(Path.Combine(Here(), "../../.."));

    static readonly Lazy<GameTables> tables = new(() => TableContent.Load(Path.Combine(Project, "content")));

    public static GameTables Tables => tables.Value;

    static string Here([CallerFilePath] string path = "") => path;
}
