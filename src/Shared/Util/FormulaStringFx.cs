using System.Collections.Concurrent;
using System.Globalization;
using System.Runtime.CompilerServices;

namespace Shared.Util;

/// <summary>
/// A formula text of the tables, parsed once and evaluated with named variables as often as needed.
/// It never fails: an operation on what is neither a number nor a known variable gives 0.
/// Every result is rounded to seven significant digits, as the values that the tables were balanced with.
/// </summary>
public sealed class FormulaStringFx
{
    /// <summary>What one pair of brackets adds to a priority.</summary>
    public const int priorityMax = 4;

    // Tables hold a few thousand formulas; texts put together at run time must not pile up beyond that.
    const int CacheLimit = 20000;

    // A stack of a known size costs nothing to set up. Hardly any formula needs more.
    const int ShallowDepth = 8;

    static readonly ConcurrentDictionary<string, FormulaStringFx> Cache = new();

    readonly Step[] steps;
    readonly int depth;

    public FormulaStringFx(string? formatString)
    {
        lastFormatString = formatString ?? "";
        formulaNodeList = Parse(lastFormatString);
        steps = Plan(formulaNodeList);
        depth = steps.Count(step => step.Kind == StepKind.Push);
    }

    enum StepKind : byte
    {
        Push,
        Add,
        Subtract,
        Multiply,
        Divide,
        Power,
    }

    /// <summary>Text of an operand or operator and its priority.</summary>
    public readonly record struct FormulaNode(int Key, string Value);

    public string lastFormatString { get; }

    public IReadOnlyList<FormulaNode> formulaNodeList { get; }

    /// <summary>The formula of a text, parsed at its first use.</summary>
    public static FormulaStringFx Get(string? text)
    {
        if (Cache.TryGetValue(text ?? "", out var formula))
            return formula;
        if (Cache.Count >= CacheLimit)
            Cache.Clear();
        return Cache.GetOrAdd(text ?? "", key => new(key));
    }

    public static int GetPriority(char c) => c switch
    {
        '+' or '-' => 1,
        '*' or '/' => 2,
        '^' => 3,
        '(' or ')' => priorityMax,
        _ => 0,
    };

    public static int GetPriority(string text) => text.Length == 1 ? GetPriority(text[0]) : 0;

    public static float GetOperactorFinal(string s1, string ope, string s2) =>
        GetPriority(ope) is 0 or priorityMax ? 0 : Apply(KindOf(ope), Number(s1), Number(s2));

    /// <summary>Evaluates with a table of its own; who evaluates often keeps <see cref="FormulaVariables"/> instead.</summary>
    public float GetData(IEnumerable<KeyValuePair<string, float>> dict) => GetData(new FormulaVariables(dict));

    public float GetData(FormulaVariables dict)
    {
        Span<float> stack = depth <= ShallowDepth ? stackalloc float[ShallowDepth] : new float[depth];
        var top = 0;
        var value = 0f;
        foreach (ref readonly var step in steps.AsSpan())
        {
            var (left, right) = (value, step.Number);
            if (step.Place >= 0)
                right = dict[step.Place];
            else if (step.Place == Step.OnStack)
                (left, right) = (stack[--top], value);

            if (step.Kind == StepKind.Push)
            {
                stack[top++] = value;
                value = right;
                continue;
            }

            value = Apply(step.Kind, left, right);
        }

        return float.IsNaN(value) ? 0 : value;
    }

    static List<FormulaNode> Parse(string text)
    {
        // A sign is understood at the start and after a bracket only.
        var formula = string.Concat(text.ToLowerInvariant().Split(' ', '\n', '\t')).Replace("(-", "(0-").Replace("(+", "(0+");
        if (formula is ['-' or '+', ..])
            formula = "0" + formula;
        formula = string.Concat(formula.Where(c => GetPriority(c) > 0 || char.IsLetterOrDigit(c) || c is '.' or '_'));

        var nodes = new List<FormulaNode>();
        var brackets = 0;
        for (var start = 0; start < formula.Length;)
        {
            var end = start;
            while (end < formula.Length && GetPriority(formula[end]) == 0)
                end++;
            if (end == start)
                end++;

            var part = formula[start..end];
            start = end;
            if (part is "(" or ")")
                brackets += part == "(" ? priorityMax : -priorityMax;
            else
                nodes.Add(new(GetPriority(part) + brackets, part));
        }

        return nodes;
    }

    /// <summary>
    /// Finds out once what is applied to what: higher priorities first, equal ones from the left.
    /// An operator that lacks an operand gives 0 and leaves an operator to its right in place, so that 2*-3 is -3.
    /// </summary>
    static Step[] Plan(IEnumerable<FormulaNode> formula)
    {
        var nodes = formula.Select(PlannedNode.From).ToList();
        foreach (var key in formula.Select(node => node.Key).Where(key => key != 0).Distinct().OrderDescending())
        {
            int at;
            while (nodes.Count > 2 && (at = nodes.FindIndex(node => node.Key == key && node.Operator != null)) >= 0)
            {
                var first = Math.Max(at - 1, 0);
                var last = at + 1 < nodes.Count && nodes[at + 1].Operator == null ? at + 1 : at;
                var complete = first < at && at < last && nodes[first].Operator == null;
                var steps = complete
                    ? Join(nodes[first].Steps, nodes[at].Operator!.Value, nodes[last].Steps)
                    : [new(StepKind.Push, Step.Constant, 0)];

                nodes[first] = new(nodes[first].Key, null, steps);
                nodes.RemoveRange(first + 1, last - first);
            }
        }

        return nodes.Count > 0 ? nodes[0].Steps : [];
    }

    static Step[] Join(Step[] left, StepKind operation, Step[] right) => right is [var operand]
        ? [.. left, operand with { Kind = operation }]
        : [.. left, .. right, new(operation, Step.OnStack, 0)];

    static StepKind KindOf(string operation) => operation switch
    {
        "+" => StepKind.Add,
        "-" => StepKind.Subtract,
        "*" => StepKind.Multiply,
        "/" => StepKind.Divide,
        _ => StepKind.Power,
    };

    static float Number(string text) =>
        float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && float.IsFinite(number)
            ? number
            : float.NaN;

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static float Apply(StepKind kind, float left, float right)
    {
        var value = kind switch
        {
            StepKind.Add => left + right,
            StepKind.Subtract => left - right,
            StepKind.Multiply => left * right,
            StepKind.Divide => right == 0 ? 0 : left / right,
            _ => float.IsNaN(left) || float.IsNaN(right) ? 0 : (float)Math.Pow(left, right),
        };
        return float.IsNaN(value) ? 0 : SevenDigits.Round(value);
    }

    /// <summary>An operator, or an operand with the steps that compute it.</summary>
    readonly record struct PlannedNode(int Key, StepKind? Operator, Step[] Steps)
    {
        public static PlannedNode From(FormulaNode node)
        {
            if (GetPriority(node.Value) > 0)
                return new(node.Key, KindOf(node.Value), []);

            var number = Number(node.Value);
            return new(node.Key, null, float.IsNaN(number)
                ? [new(StepKind.Push, FormulaVariables.PlaceOf(node.Value), 0)]
                : [new(StepKind.Push, Step.Constant, number)]);
        }
    }

    /// <summary>Puts a number on the stack or applies one to the top: a variable by its place, a constant or the top itself.</summary>
    readonly record struct Step(StepKind Kind, int Place, float Number)
    {
        public const int Constant = -1;
        public const int OnStack = -2;
    }
}
