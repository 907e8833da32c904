using System.Globalization;
using Shared.Util;

namespace Tools.Tables;

/// <summary>Finds what the evaluator forgives: it takes unknown names and stray characters for nothing.</summary>
static class Formulas
{
    /// <summary>What is wrong with the formula, or null.</summary>
    public static string? Fault(string formula, IReadOnlyCollection<string> variables)
    {
        if (formula.FirstOrDefault(c => !char.IsLetterOrDigit(c) && !"+-*/^()._ ".Contains(c)) is var stray and not '\0')
            return $"Formula {formula} holds a stray {stray}";

        var depth = 0;
        if (formula.Any(c => (depth += c == '(' ? 1 : c == ')' ? -1 : 0) < 0) || depth != 0)
            return $"Formula {formula} has brackets without a partner";

        var nodes = new FormulaStringFx(formula).formulaNodeList;
        for (var i = 0; i < nodes.Count; i++)
        {
            var isOperator = FormulaStringFx.GetPriority(nodes[i].Value) > 0;
            if (isOperator != (i % 2 == 1) || isOperator && i == nodes.Count - 1)
                return $"Formula {formula} lacks a number or operator";
        }

        return Operands(formula).FirstOrDefault(name => !variables.Contains(name, StringComparer.OrdinalIgnoreCase)) is { } unknown
            ? $"Formula {formula} uses the unknown {unknown}"
            : null;
    }

    /// <summary>The names in a formula, in lower case.</summary>
    public static IEnumerable<string> Operands(string formula) => new FormulaStringFx(formula).formulaNodeList
        .Select(node => node.Value)
        .Where(text => FormulaStringFx.GetPriority(text) == 0 && !float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out _));
}
