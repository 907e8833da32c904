using Shared.Util;

namespace Shared.Battle.Script;

public enum BATTLEEX_SCRIPTTYPE { Z, M, H, N, S, B, E, C, F, Y, W, A, D, K, I, T, V, P, O, L, R, Q, U, X, RE, DO }

public enum BATTLEEX_DAMAGETYPE { N, S, B }

/// <summary>One visible event of a battle, stamped with the step in which it happened.</summary>
public abstract class BEXScript_ActionBase(BATTLEEX_SCRIPTTYPE kind)
{
    /// <summary>Kind of the record.</summary>
    public readonly BATTLEEX_SCRIPTTYPE k = kind;

    /// <summary>Step number, -1 until the record enters a battle.</summary>
    public int t = -1;

    /// <summary>The payload as JSON text; empty until somebody asks for it with <see cref="ToScript"/>.</summary>
    public string s = "";

    public void ToScript() => s = BattleScript.PayloadText(this);

    public void SetCodeClass(string text) => BattleScript.ReadPayload(this, text);

    internal abstract void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct;
}

/// <summary>A record with its payload, which each kind describes once for both writing and reading.</summary>
public abstract class BEXScript_Action<TCode>(BATTLEEX_SCRIPTTYPE kind, TCode code) : BEXScript_ActionBase(kind)
    where TCode : struct, IPayload
{
    public TCode mCode = code;

    internal sealed override void Visit<TVisitor>(ref TVisitor fields) => mCode.Visit(ref fields);
}

/// <summary>The fields of a record. The build adds the visit.</summary>
public interface IPayload
{
    /// <summary>Hands every field to the visitor, in the order in which they are declared.</summary>
    void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct;
}

public interface IPayloadVisitor
{
    void Field(ReadOnlySpan<byte> name, ref int value);
    void Field(ReadOnlySpan<byte> name, ref float value);
    void Field(ReadOnlySpan<byte> name, ref bool value);
    void Field(ReadOnlySpan<byte> name, ref string? value);
    void Field(ReadOnlySpan<byte> name, ref Int2 cell);
    void Field(ReadOnlySpan<byte> name, ref BATTLEEX_DAMAGETYPE value);

    /// <summary>For a field that is <see cref="WrittenAsTextAttribute"/>.</summary>
    void NumberText(ReadOnlySpan<byte> name, ref int value);
}

/// <summary>Marks a number that the script holds as text.</summary>
[AttributeUsage(AttributeTargets.Field)]
sealed class WrittenAsTextAttribute : Attribute;
