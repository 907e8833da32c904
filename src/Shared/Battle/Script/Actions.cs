using Shared.Util;

namespace Shared.Battle.Script;

// The one-letter names are the members of the script's JSON, in the order in which they are written.

/// <summary>A character walks to another cell.</summary>
public sealed class BEXScript_ActionMove() : BEXScript_Action<BEXScript_ActionMove.CodeClass>(BATTLEEX_SCRIPTTYPE.M, new() { t = 0.1f })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int i;
        /// <summary>Start cell.</summary>
        public Int2 s;
        /// <summary>End cell.</summary>
        public Int2 e;
        /// <summary>Seconds the walk takes.</summary>
        public float t;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("i"u8, ref i);
            fields.Field("s"u8, ref s);
            fields.Field("e"u8, ref e);
            fields.Field("t"u8, ref t);
        }
    }
}

/// <summary>A hit, a heal or the tick of a buff, as the target took it.</summary>
public sealed class BEXScript_ActionDamage() : BEXScript_Action<BEXScript_ActionDamage.CodeClass>(BATTLEEX_SCRIPTTYPE.H, new() { a = -1, b = -1, f = "", v = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Ordinary hit, skill hit or buff.</summary>
        public BATTLEEX_DAMAGETYPE k;
        /// <summary>Attacker, or the buff for buff damage.</summary>
        public int a;
        /// <summary>Target.</summary>
        public int b;
        /// <summary>Critical.</summary>
        public bool c;
        /// <summary>HP lost; negative heals.</summary>
        public float d;
        /// <summary>Extra HP lost.</summary>
        public float e;
        /// <summary>Name of the attack attribute.</summary>
        public string? f;
        /// <summary>HP of the target afterwards.</summary>
        public float g;
        /// <summary>Immunity that cancelled the hit.</summary>
        public int j;
        /// <summary>Combo level.</summary>
        public int v;
        /// <summary>Shield left when it took the whole hit, else the shield used up.</summary>
        public float h;
        /// <summary>The hit landed.</summary>
        public bool i;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("k"u8, ref k);
            fields.Field("a"u8, ref a);
            fields.Field("b"u8, ref b);
            fields.Field("c"u8, ref c);
            fields.Field("d"u8, ref d);
            fields.Field("e"u8, ref e);
            fields.Field("f"u8, ref f);
            fields.Field("g"u8, ref g);
            fields.Field("j"u8, ref j);
            fields.Field("v"u8, ref v);
            fields.Field("h"u8, ref h);
            fields.Field("i"u8, ref i);
        }
    }
}

/// <summary>A character starts an attack or a triggered skill.</summary>
public sealed class BEXScript_ActionNormalSkill() : BEXScript_Action<BEXScript_ActionNormalSkill.CodeClass>(BATTLEEX_SCRIPTTYPE.N, new() { i = -1, a = -1, s = 1, e = "" })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Skill.</summary>
        public int i;
        /// <summary>Caster.</summary>
        public int a;
        /// <summary>Skill level.</summary>
        public int l;
        /// <summary>Length in seconds.</summary>
        public float t;
        /// <summary>Speed factor.</summary>
        public float s;
        /// <summary>Help point, never set.</summary>
        public string? e;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("i"u8, ref i);
            fields.Field("a"u8, ref a);
            fields.Field("l"u8, ref l);
            fields.Field("t"u8, ref t);
            fields.Field("s"u8, ref s);
            fields.Field("e"u8, ref e);
        }
    }
}

/// <summary>A character or a team starts an ultimate.</summary>
public sealed class BEXScript_ActionSuperSkill() : BEXScript_Action<BEXScript_ActionSuperSkill.CodeClass>(BATTLEEX_SCRIPTTYPE.S, new() { i = -1, p = 1, h = 1, a = -1, s = 1, z = 1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Skill.</summary>
        public int i;
        /// <summary>Side of the caster.</summary>
        public int p;
        /// <summary>CharacterType of the caster.</summary>
        public int h;
        /// <summary>Caster.</summary>
        public int a;
        /// <summary>Skill level.</summary>
        public int l;
        /// <summary>Length in seconds.</summary>
        public float t;
        /// <summary>Speed factor.</summary>
        public float s;
        /// <summary>1 active skill, 2 awaken skill.</summary>
        public int z;
        /// <summary>Combo level of the caster.</summary>
        public int c;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("i"u8, ref i);
            fields.Field("p"u8, ref p);
            fields.Field("h"u8, ref h);
            fields.Field("a"u8, ref a);
            fields.Field("l"u8, ref l);
            fields.Field("t"u8, ref t);
            fields.Field("s"u8, ref s);
            fields.Field("z"u8, ref z);
            fields.Field("c"u8, ref c);
        }
    }
}

/// <summary>A buff was given or cleared; one that runs out leaves no record.</summary>
public sealed class BEXScript_ActionBuff() : BEXScript_Action<BEXScript_ActionBuff.CodeClass>(BATTLEEX_SCRIPTTYPE.B, new() { i = -1, a = -1, m = 1, c = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Buff when given, buff group when cleared.</summary>
        public int i;
        /// <summary>Holder.</summary>
        public int a;
        /// <summary>Buff level.</summary>
        public int l;
        /// <summary>1 given, 2 cleared.</summary>
        public int m;
        /// <summary>Giver.</summary>
        public int c;
        /// <summary>Hit count.</summary>
        public int o;
        /// <summary>Combo factor of the giver.</summary>
        public float b;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("i"u8, ref i);
            fields.Field("a"u8, ref a);
            fields.Field("l"u8, ref l);
            fields.Field("m"u8, ref m);
            fields.Field("c"u8, ref c);
            fields.Field("o"u8, ref o);
            fields.Field("b"u8, ref b);
        }
    }
}

/// <summary>A skill effect shows on a character.</summary>
public sealed class BEXScript_ActionEffect() : BEXScript_Action<BEXScript_ActionEffect.CodeClass>(BATTLEEX_SCRIPTTYPE.E, new() { i = -1, a = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Mark of the cast, written as text.</summary>
        public int m;
        /// <summary>Skill effect.</summary>
        public int i;
        /// <summary>Skill level.</summary>
        public int l;
        /// <summary>Character.</summary>
        public int a;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.NumberText("m"u8, ref m);
            fields.Field("i"u8, ref i);
            fields.Field("l"u8, ref l);
            fields.Field("a"u8, ref a);
        }
    }
}

/// <summary>A character falls.</summary>
public sealed class BEXScript_ActionDie() : BEXScript_Action<BEXScript_ActionDie.CodeClass>(BATTLEEX_SCRIPTTYPE.C, new() { a = -1, i = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>DIE_TYPE.</summary>
        public int k;
        /// <summary>Killer, or the buff.</summary>
        public int i;
        /// <summary>Direction of the killing blow.</summary>
        public Int2 d;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("k"u8, ref k);
            fields.Field("i"u8, ref i);
            fields.Field("d"u8, ref d);
        }
    }
}

/// <summary>A projectile leaves its shooter.</summary>
public sealed class BEXScript_ActionFlyItem() : BEXScript_Action<BEXScript_ActionFlyItem.CodeClass>(BATTLEEX_SCRIPTTYPE.F, new() { a = -1, b = -1, i = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Shooter.</summary>
        public int a;
        /// <summary>Side of the shooter.</summary>
        public int d;
        /// <summary>Target, -1 for a whole team.</summary>
        public int b;
        /// <summary>Skill effect.</summary>
        public int i;
        /// <summary>Start cell.</summary>
        public Int2 s;
        /// <summary>End cell.</summary>
        public Int2 e;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("d"u8, ref d);
            fields.Field("b"u8, ref b);
            fields.Field("i"u8, ref i);
            fields.Field("s"u8, ref s);
            fields.Field("e"u8, ref e);
        }
    }
}

/// <summary>A skill carries its caster to a cell for a while.</summary>
public sealed class BEXScript_ActionSkillMove() : BEXScript_Action<BEXScript_ActionSkillMove.CodeClass>(BATTLEEX_SCRIPTTYPE.Y, new() { a = -1, i = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>Skill effect.</summary>
        public int i;
        /// <summary>Start cell.</summary>
        public Int2 s;
        /// <summary>End cell.</summary>
        public Int2 e;
        /// <summary>Seconds.</summary>
        public float t;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("i"u8, ref i);
            fields.Field("s"u8, ref s);
            fields.Field("e"u8, ref e);
            fields.Field("t"u8, ref t);
        }
    }
}

/// <summary>A skill puts a character on another cell at once.</summary>
public sealed class BEXScript_ActionSkillWarp() : BEXScript_Action<BEXScript_ActionSkillWarp.CodeClass>(BATTLEEX_SCRIPTTYPE.W, new() { a = -1, i = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>Skill effect.</summary>
        public int i;
        /// <summary>Start cell.</summary>
        public Int2 s;
        /// <summary>End cell.</summary>
        public Int2 e;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("i"u8, ref i);
            fields.Field("s"u8, ref s);
            fields.Field("e"u8, ref e);
        }
    }
}

/// <summary>A character plays a named animation.</summary>
public sealed class BEXScript_ActionAnimation() : BEXScript_Action<BEXScript_ActionAnimation.CodeClass>(BATTLEEX_SCRIPTTYPE.A, new() { a = -1, i = -1, n = "" })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>Skill.</summary>
        public int i;
        /// <summary>Animation.</summary>
        public string? n;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("i"u8, ref i);
            fields.Field("n"u8, ref n);
        }
    }
}

/// <summary>A character turns.</summary>
public sealed class BEXScript_ActionDirection() : BEXScript_Action<BEXScript_ActionDirection.CodeClass>(BATTLEEX_SCRIPTTYPE.D, new() { a = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>FaceDir.</summary>
        public int d;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("d"u8, ref d);
        }
    }
}

/// <summary>A sound of a skill effect, picked from its list.</summary>
public sealed class BEXScript_ActionSound() : BEXScript_Action<BEXScript_ActionSound.CodeClass>(BATTLEEX_SCRIPTTYPE.K, new() { p = -1, i = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int p;
        /// <summary>1 from the list of the start, 2 from the list of the hit.</summary>
        public int k;
        /// <summary>Skill effect.</summary>
        public int i;
        /// <summary>Place in that list.</summary>
        public int d;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("p"u8, ref p);
            fields.Field("k"u8, ref k);
            fields.Field("i"u8, ref i);
            fields.Field("d"u8, ref d);
        }
    }
}

/// <summary>A character waits.</summary>
public sealed class BEXScript_ActionIdle() : BEXScript_Action<BEXScript_ActionIdle.CodeClass>(BATTLEEX_SCRIPTTYPE.I, new() { t = 0.1f })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int i;
        /// <summary>Cell.</summary>
        public Int2 p;
        /// <summary>Seconds.</summary>
        public float t;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("i"u8, ref i);
            fields.Field("p"u8, ref p);
            fields.Field("t"u8, ref t);
        }
    }
}

/// <summary>A cast ends.</summary>
public sealed class BEXScript_ActionSkillStop() : BEXScript_Action<BEXScript_ActionSkillStop.CodeClass>(BATTLEEX_SCRIPTTYPE.T, new() { a = -1, i = -1, m = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Caster.</summary>
        public int a;
        /// <summary>Skill.</summary>
        public int i;
        /// <summary>Mark of the cast.</summary>
        public int m;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("i"u8, ref i);
            fields.Field("m"u8, ref m);
        }
    }
}

/// <summary>The screen shakes.</summary>
public sealed class BEXScript_ActionShake() : BEXScript_Action<BEXScript_ActionShake.CodeClass>(BATTLEEX_SCRIPTTYPE.V, default)
{
    public struct CodeClass : IPayload
    {
        /// <summary>Seconds.</summary>
        public float l;
        /// <summary>Strength across.</summary>
        public float x;
        /// <summary>Strength up.</summary>
        public float y;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("l"u8, ref l);
            fields.Field("x"u8, ref x);
            fields.Field("y"u8, ref y);
        }
    }
}

/// <summary>Both pools of team energy.</summary>
public sealed class BEXScript_ActionCP() : BEXScript_Action<BEXScript_ActionCP.CodeClass>(BATTLEEX_SCRIPTTYPE.P, default)
{
    public struct CodeClass : IPayload
    {
        /// <summary>Energy of side A.</summary>
        public float a;
        /// <summary>Energy of side B.</summary>
        public float b;
        /// <summary>Maximum of side A.</summary>
        public float c;
        /// <summary>Maximum of side B.</summary>
        public float d;
        /// <summary>Growth of side A per second.</summary>
        public float e;
        /// <summary>Growth of side B per second.</summary>
        public float f;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("b"u8, ref b);
            fields.Field("c"u8, ref c);
            fields.Field("d"u8, ref d);
            fields.Field("e"u8, ref e);
            fields.Field("f"u8, ref f);
        }
    }
}

/// <summary>A skill effect marks a cell.</summary>
public sealed class BEXScript_ActionEffectTarget() : BEXScript_Action<BEXScript_ActionEffectTarget.CodeClass>(BATTLEEX_SCRIPTTYPE.O, new() { a = -1, i = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>Skill effect.</summary>
        public int i;
        /// <summary>Column.</summary>
        public int x;
        /// <summary>Row.</summary>
        public int y;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("i"u8, ref i);
            fields.Field("x"u8, ref x);
            fields.Field("y"u8, ref y);
        }
    }
}

/// <summary>A summoned unit appears.</summary>
public sealed class BEXScript_ActionBeckons() : BEXScript_Action<BEXScript_ActionBeckons.CodeClass>(BATTLEEX_SCRIPTTYPE.L, new() { a = -1, b = -1, i = -1, l = -1, v = 1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Summoner.</summary>
        public int a;
        /// <summary>Summoned unit.</summary>
        public int b;
        /// <summary>Skill effect.</summary>
        public int i;
        /// <summary>State, always 0.</summary>
        public int c;
        /// <summary>Start cell.</summary>
        public Int2 s;
        /// <summary>End cell.</summary>
        public Int2 e;
        /// <summary>Formation slot.</summary>
        public int l;
        /// <summary>Skill level.</summary>
        public int v;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("b"u8, ref b);
            fields.Field("i"u8, ref i);
            fields.Field("c"u8, ref c);
            fields.Field("s"u8, ref s);
            fields.Field("e"u8, ref e);
            fields.Field("l"u8, ref l);
            fields.Field("v"u8, ref v);
        }
    }
}

/// <summary>A character reacts to a hit.</summary>
public sealed class BEXScript_ActionHitShowEffect() : BEXScript_Action<BEXScript_ActionHitShowEffect.CodeClass>(BATTLEEX_SCRIPTTYPE.R, new() { a = -1, b = -1, i = -1, d = -1, f = "" })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Character hit.</summary>
        public int a;
        /// <summary>Attacker.</summary>
        public int b;
        /// <summary>Never set.</summary>
        public int i;
        /// <summary>Cell afterwards.</summary>
        public Int2 s;
        /// <summary>HitShowType.</summary>
        public int d;
        /// <summary>Parameter of the reaction.</summary>
        public string? f;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("b"u8, ref b);
            fields.Field("i"u8, ref i);
            fields.Field("s"u8, ref s);
            fields.Field("d"u8, ref d);
            fields.Field("f"u8, ref f);
        }
    }
}

/// <summary>A buff changes the energy of a team.</summary>
public sealed class BEXScript_ActionSideBuff() : BEXScript_Action<BEXScript_ActionSideBuff.CodeClass>(BATTLEEX_SCRIPTTYPE.Q, new() { i = -1, a = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Buff.</summary>
        public int i;
        /// <summary>Side.</summary>
        public int a;
        /// <summary>Energy gained; negative is lost.</summary>
        public int l;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("i"u8, ref i);
            fields.Field("a"u8, ref a);
            fields.Field("l"u8, ref l);
        }
    }
}

/// <summary>The battle clock; the first record of every step.</summary>
public sealed class BEXScript_ActionTime() : BEXScript_Action<BEXScript_ActionTime.CodeClass>(BATTLEEX_SCRIPTTYPE.X, default)
{
    public struct CodeClass : IPayload
    {
        /// <summary>Seconds left.</summary>
        public float a;
        /// <summary>Seconds gone.</summary>
        public float r;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("r"u8, ref r);
        }
    }
}

/// <summary>A fallen character stands up again.</summary>
public sealed class BEXScript_ActionResurrection() : BEXScript_Action<BEXScript_ActionResurrection.CodeClass>(BATTLEEX_SCRIPTTYPE.RE, new() { a = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>HP afterwards.</summary>
        public float d;
        /// <summary>Cell.</summary>
        public Int2 p;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("d"u8, ref d);
            fields.Field("p"u8, ref p);
        }
    }
}

/// <summary>A blow missed.</summary>
public sealed class BEXScript_ActionDodge() : BEXScript_Action<BEXScript_ActionDodge.CodeClass>(BATTLEEX_SCRIPTTYPE.DO, new() { a = -1, b = -1 })
{
    public struct CodeClass : IPayload
    {
        /// <summary>Attacker.</summary>
        public int a;
        /// <summary>Target.</summary>
        public int b;
        /// <summary>Hit value of the attacker.</summary>
        public float h;
        /// <summary>Dodge value of the target.</summary>
        public float d;
        /// <summary>The roll, 0 to 99.</summary>
        public int s;

        public void Visit<TVisitor>(ref TVisitor fields) where TVisitor : struct, IPayloadVisitor, allows ref struct
        {
            fields.Field("a"u8, ref a);
            fields.Field("b"u8, ref b);
            fields.Field("h"u8, ref h);
            fields.Field("d"u8, ref d);
            fields.Field("s"u8, ref s);
        }
    }
}
