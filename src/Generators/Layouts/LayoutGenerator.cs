/*
 * Finds the XML layouts and the classes with a base list, and writes a partial class for the
 * script classes that the layouts name. Initialize feeds both collections to Write, which reads
 * the themes into one LayoutParts before it parses the other layouts with it. Collect then walks
 * each parsed tree and fills a dictionary of members for each element with a class, and Source
 * merges the dictionaries of one class into its properties and a Bind override. A LayoutException
 * ends the work on its own file only, since Try turns it into a diagnostic.
 */
using System.Collections.Immutable;
using System.Text;
using Engine.Ui.Layouts;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Text;

namespace Generators.Layouts;

/// <summary>
/// Gives every script class that a layout names its typed members: one for each named element below it.
/// Generated lines point back to the layout file, so the compiler reports a wrong name or type there.
/// </summary>
[Generator]
public sealed class LayoutGenerator : IIncrementalGenerator
{
    static readonly DiagnosticDescriptor Fault = new("HAL001", "Layout", "{0}", "Layouts", DiagnosticSeverity.Error, true);

    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var files = context.AdditionalTextsProvider
            .Where(static f => f.Path.EndsWith(".xml"))
            .Select(static (f, cancel) => new LayoutFile(f.Path.Replace('\\', '/'), f.GetText(cancel)?.ToString() ?? ""))
            .Collect();
        // Looks at syntax alone, without binding types. A declaration without a base list is
        // passed over, because the generated part overrides Bind and calls base.Bind.
        var classes = context.SyntaxProvider
            .CreateSyntaxProvider(
                static (node, _) => node is ClassDeclarationSyntax { BaseList: not null },
                static (node, _) => new ClassName(((ClassDeclarationSyntax)node.Node).Identifier.Text, NamespaceOf(node.Node)))
            .Collect();
        context.RegisterSourceOutput(files.Combine(classes), static (output, input) => Write(output, input.Left, input.Right));
    }

    /// <summary>
    /// Ancestors come from the inside out, so the first hit is the innermost namespace, in block or
    /// file form. A class outside any namespace gives "", which Source and ElementTypeIn test for.
    /// </summary>
    static string NamespaceOf(SyntaxNode node) =>
        node.Ancestors().OfType<BaseNamespaceDeclarationSyntax>().FirstOrDefault()?.Name.ToString() ?? "";

    static void Write(SourceProductionContext output, ImmutableArray<LayoutFile> files, ImmutableArray<ClassName> classes)
    {
        // A partial class can have a base list on several declarations. Grouping by name keeps
        // ToDictionary from throwing on the repeated key, and the first namespace found counts.
        var namespaces = classes.GroupBy(c => c.Name).ToDictionary(g => g.Key, g => g.First().Namespace);
        var parts = new LayoutParts();
        var scripts = new SortedDictionary<string, List<Dictionary<string, Member>>>();
        foreach (var theme in files.Where(IsTheme).OrderBy(f => f.Path, System.StringComparer.Ordinal))
            Try(output, () => parts.AddTheme(theme.Path, theme.Text));
        foreach (var file in files.Where(f => !IsTheme(f)).OrderBy(f => f.Path, System.StringComparer.Ordinal))
            Try(output, () => Collect(parts.Parse(file.Path, file.Text), null, scripts, namespaces));

        foreach (var script in scripts)
            output.AddSource(script.Key + ".Layout.cs", Source(script.Key, script.Value, namespaces));
    }

    /// <summary>
    /// Relies on Initialize having turned backslashes into slashes: "ui\theme\a.xml" matches only
    /// as "ui/theme/a.xml".
    /// </summary>
    static bool IsTheme(LayoutFile file) => file.Path.Contains("/theme/");

    static void Try(SourceProductionContext output, System.Action action)
    {
        try
        {
            action();
        }
        catch (LayoutException fault)
        {
            var line = new LinePosition(System.Math.Max(fault.Line - 1, 0), 0);
            output.ReportDiagnostic(Diagnostic.Create(Fault, Location.Create(fault.File, default, new LinePositionSpan(line, line)), fault.Fault));
        }
    }

    /// <summary>An element's name belongs to the nearest script above it.</summary>
    static void Collect(LayoutElement element, Dictionary<string, Member>? scope, SortedDictionary<string, List<Dictionary<string, Member>>> scripts, Dictionary<string, string> namespaces)
    {
        var type = element["class"];
        // An element with both a name and a class becomes a member of the script above it, and
        // only then opens a scope of its own. Without a script above, the name is passed over.
        if (element["name"] is { } name && scope is not null)
        {
            if (!SyntaxFacts.IsValidIdentifier(name))
                throw element.Error($"\"{name}\" cannot be a member's name");
            var member = new Member(type ?? element.Type, element["template"] == "true", element.File, element.Line);
            if (scope.TryGetValue(name, out var other))
            {
                if (other.Type != member.Type || other.IsTemplate || member.IsTemplate)
                    throw element.Error($"{name} is both {other.Type} and {member.Type}");
                // The second element of a name makes the member an array: two of type Button named
                // "slot" give one Button[] slot. Types must match, and a template's name cannot be
                // shared within a scope.
                other.IsArray = true;
            }
            else
            {
                scope.Add(name, member);
            }
        }

        if (type is not null)
        {
            scope = new Dictionary<string, Member>();
            if (!scripts.TryGetValue(type, out var layouts))
                scripts.Add(type, layouts = new List<Dictionary<string, Member>>());
            layouts.Add(scope);
        }

        foreach (var child in element.Children)
            Collect(child, scope, scripts, namespaces);
        // Runs after the children, so a fault further down is the one reported. Removing the class
        // keeps Source from writing a partial class that has no other half.
        if (type is not null && !namespaces.ContainsKey(type))
        {
            scripts.Remove(type);
            throw element.Error("class", $"there is no class {type}, or it has no base such as UIBase");
        }
    }

    static string Source(string script, List<Dictionary<string, Member>> layouts, Dictionary<string, string> namespaces)
    {
        var members = new SortedDictionary<string, Member>(System.StringComparer.Ordinal);
        foreach (var pair in layouts.SelectMany(l => l))
        {
            // Merges the layouts of one class. A "slot" that occurs once in one layout and twice
            // in another becomes an array for both.
            if (members.TryGetValue(pair.Key, out var known))
                known.IsArray |= pair.Value.IsArray;
            else
                members.Add(pair.Key, pair.Value);
        }

        var text = new StringBuilder("#nullable enable\nusing Engine.Scene;\nusing Engine.Ui;\nusing Engine.Ui.Layouts;\n\n");
        var home = namespaces.TryGetValue(script, out var found) ? found : "";
        if (home != "")
            text.Append($"namespace {home};\n\n");
        text.Append($"partial class {script}\n{{\n");
        foreach (var pair in members)
        {
            // A class that serves several layouts may lack an element in some of them.
            var optional = layouts.Any(l => !l.ContainsKey(pair.Key));
            var type = pair.Value.TypeIn(namespaces);
            // Both #line and the element's line count from one, so no shift is needed here, unlike
            // in Try.
            text.Append($"#line {pair.Value.Line} \"{Path.GetFullPath(pair.Value.File)}\"\n");
            // The @ is needed because IsValidIdentifier lets keywords through, so an element may
            // be named "event". An array starts out empty and so needs no question mark when a
            // layout lacks it.
            text.Append($"    public {type}{(optional && !pair.Value.IsArray ? "?" : "")} @{pair.Key} {{ get; private set; }} = {(pair.Value.IsArray ? "[]" : "null!")};\n");
        }

        // Ends the mapping to the layout, so that errors in Bind are shown in the generated
        // source.
        text.Append("#line default\n\n    protected override void Bind(LayoutNames names)\n    {\n        base.Bind(names);\n");
        foreach (var pair in members)
        {
            var optional = layouts.Any(l => !l.ContainsKey(pair.Key));
            var read = pair.Value.IsArray ? "All" : pair.Value.IsTemplate ? "Template" : optional ? "Maybe" : "One";
            text.Append($"        @{pair.Key} = names.{read}<{pair.Value.ElementTypeIn(namespaces)}>(\"{pair.Key}\");\n");
        }

        return text.Append("    }\n}\n").ToString();
    }

    sealed record LayoutFile(string Path, string Text);

    /// <summary>
    /// Compares by value, as a record, so the incremental pipeline can see that an edit inside a
    /// class body changed nothing that matters here.
    /// </summary>
    sealed record ClassName(string Name, string Namespace);

    sealed class Member(string type, bool isTemplate, string file, int line)
    {
        public string Type { get; } = type;
        public bool IsTemplate { get; } = isTemplate;
        public bool IsArray { get; set; }
        public string File { get; } = file;
        public int Line { get; } = line;

        /// <summary>
        /// A class found in the project is written in full, so that its namespace needs no using:
        /// Shop in Game.Ui gives global::Game.Ui.Shop. Other names stay bare and depend on the
        /// usings that Source writes at the top.
        /// </summary>
        public string ElementTypeIn(Dictionary<string, string> namespaces) =>
            namespaces.TryGetValue(Type, out var home) && home != "" ? $"global::{home}.{Type}" : Type;

        public string TypeIn(Dictionary<string, string> namespaces)
        {
            var type = ElementTypeIn(namespaces);
            return IsTemplate ? $"Template<{type}>" : IsArray ? type + "[]" : type;
        }
    }
}
