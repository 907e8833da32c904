/*
 * Collects the ".packets" files, reads them into one PacketSchema in order of path and lets
 * PacketCode turn the result into sources. The schema must have read every file before Resolve
 * runs, since types may refer to classes in other files, and PacketCode needs the kinds that
 * Resolve sets. Faults become compiler errors but do not stop the output.
 */
using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Text;

namespace Generators.Packets;

/// <summary>Turns the packet schema files into the packet classes and their catalogue.</summary>
[Generator]
public sealed class PacketGenerator : IIncrementalGenerator
{
    static readonly DiagnosticDescriptor SchemaError = new(
        "PACKET001", "Packet schema error", "{0}", "Packets", DiagnosticSeverity.Error, isEnabledByDefault: true);

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var files = context.AdditionalTextsProvider
            .Where(file => file.Path.EndsWith(".packets", StringComparison.Ordinal))
            .Select((file, cancellation) => (file.Path, Text: file.GetText(cancellation)?.ToString() ?? ""))
            .Collect();
        context.RegisterSourceOutput(files, Generate);
    }

    static void Generate(SourceProductionContext context, ImmutableArray<(string Path, string Text)> files)
    {
        if (files.IsEmpty)
            return;

        var schema = new PacketSchema();
        foreach (var (path, text) in files.OrderBy(file => file.Path, StringComparer.Ordinal))
            schema.Read(path, text);
        schema.Resolve();

        schema.Faults.ForEach(Report);
        // One source for each schema file that defines a class, named after the file without its
        // folder. File names must therefore differ between folders, as AddSource takes a name only
        // once.
        foreach (var file in schema.Classes.GroupBy(packet => packet.Place.Path))
            context.AddSource($"{System.IO.Path.GetFileNameWithoutExtension(file.Key)}.g.cs", PacketCode.Classes(file));
        context.AddSource("PacketCatalog.g.cs", PacketCode.Catalog(schema));

        void Report(SchemaException error)
        {
            // Place.Line already counts from zero, as LinePosition does.
            var start = new LinePosition(error.Place.Line, 0);
            var place = Location.Create(error.Place.Path, default, new LinePositionSpan(start, start));
            context.ReportDiagnostic(Diagnostic.Create(SchemaError, place, error.Message));
        }
    }
}
