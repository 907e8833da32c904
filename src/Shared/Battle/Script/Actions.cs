using Shared.Util;

namespace Shared.Battle.Script;

// The one-letter names are the members of the script's JSON, written in the order of the fields.

/// <summary>A character walks to another cell.</summary>
public sealed partial class BEXScript_ActionMove() : BEXScript_Action<BEXScript_ActionMove.CodeClass>(BATTLEEX_SCRIPTTYPE.M, new() { t = 0.1f })
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int i;
        /// <summary>Start cell.</summary>
        public Int2 s;
        /// <summary>End cell.</summary>
        public Int2 e;
        /// <summary>Seconds the walk takes.</summary>
        public float t;
    }
}

/// <summary>A hit, a heal or the tick of a buff, as the target took it.</summary>
public sealed partial class BEXScript_ActionDamage() : BEXScript_Action<BEXScript_ActionDamage.CodeClass>(BATTLEEX_SCRIPTTYPE.H, new() { a = -1, b = -1, f = "", v = -1 })
{
    public partial struct CodeClass : IPayload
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
    }
}

/// <summary>A character starts an attack or a triggered skill.</summary>
public sealed partial class BEXScript_ActionNormalSkill() : BEXScript_Action<BEXScript_ActionNormalSkill.CodeClass>(BATTLEEX_SCRIPTTYPE.N, new() { i = -1, a = -1, s = 1, e = "" })
{
    public partial struct CodeClass : IPayload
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
    }
}

/// <summary>A character or a team starts an ultimate.</summary>
public sealed partial class BEXScript_ActionSuperSkill() : BEXScript_Action<BEXScript_ActionSuperSkill.CodeClass>(BATTLEEX_SCRIPTTYPE.S, new() { i = -1, p = 1, h = 1, a = -1, s = 1, z = 1 })
{
    public partial struct CodeClass : IPayload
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
    }
}

/// <summary>A buff was given or cleared; one that runs out leaves no record.</summary>
public sealed partial class BEXScript_ActionBuff() : BEXScript_Action<BEXScript_ActionBuff.CodeClass>(BATTLEEX_SCRIPTTYPE.B, new() { i = -1, a = -1, m = 1, c = -1 })
{
    public partial struct CodeClass : IPayload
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
    }
}

/// <summary>A skill effect shows on a character.</summary>
public sealed partial class BEXScript_ActionEffect() : BEXScript_Action<BEXScript_ActionEffect.CodeClass>(BATTLEEX_SCRIPTTYPE.E, new() { i = -1, a = -1 })
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Mark of the cast.</summary>
        [WrittenAsText] public int m;
        /// <summary>Skill effect.</summary>
        public int i;
        /// <summary>Skill level.</summary>
        public int l;
        /// <summary>Character.</summary>
        public int a;
    }
}

/// <summary>A character falls.</summary>
public sealed partial class BEXScript_ActionDie() : BEXScript_Action<BEXScript_ActionDie.CodeClass>(BATTLEEX_SCRIPTTYPE.C, new() { a = -1, i = -1 })
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>DIE_TYPE.</summary>
        public int k;
        /// <summary>Killer, or the buff.</summary>
        public int i;
        /// <summary>Direction of the killing blow.</summary>
        public Int2 d;
    }
}

/// <summary>A projectile leaves its shooter.</summary>
public sealed partial class BEXScript_ActionFlyItem() : BEXScript_Action<BEXScript_ActionFlyItem.CodeClass>(BATTLEEX_SCRIPTTYPE.F, new() { a = -1, b = -1, i = -1 })
{
    public partial struct CodeClass : IPayload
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
    }
}

/// <summary>A skill carries its caster to a cell for a while.</summary>
public sealed partial class BEXScript_ActionSkillMove() : BEXScript_Action<BEXScript_ActionSkillMove.CodeClass>(BATTLEEX_SCRIPTTYPE.Y, new() { a = -1, i = -1 })
{
    public partial struct CodeClass : IPayload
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
    }
}

/// <summary>A skill puts a character on another cell at once.</summary>
public sealed partial class BEXScript_ActionSkillWarp() : BEXScript_Action<BEXScript_ActionSkillWarp.CodeClass>(BATTLEEX_SCRIPTTYPE.W, new() { a = -1, i = -1 })
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>Skill effect.</summary>
        public int i;
        /// <summary>Start cell.</summary>
        public Int2 s;
        /// <summary>End cell.</summary>
        public Int2 e;
    }
}

/// <summary>A character plays a named animation.</summary>
public sealed partial class BEXScript_ActionAnimation() : BEXScript_Action<BEXScript_ActionAnimation.CodeClass>(BATTLEEX_SCRIPTTYPE.A, new() { a = -1, i = -1, n = "" })
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>Skill.</summary>
        public int i;
        /// <summary>Animation.</summary>
        public string? n;
    }
}

/// <summary>A character turns.</summary>
public sealed partial class BEXScript_ActionDirection() : BEXScript_Action<BEXScript_ActionDirection.CodeClass>(BATTLEEX_SCRIPTTYPE.D, new() { a = -1 })
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>FaceDir.</summary>
        public int d;
    }
}

/// <summary>A sound of a skill effect, picked from its list.</summary>
public sealed partial class BEXScript_ActionSound() : BEXScript_Action<BEXScript_ActionSound.CodeClass>(BATTLEEX_SCRIPTTYPE.K, new() { p = -1, i = -1 })
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int p;
        /// <summary>1 from the list of the start, 2 from the list of the hit.</summary>
        public int k;
        /// <summary>Skill effect.</summary>
        public int i;
        /// <summary>Place in that list.</summary>
        public int d;
    }
}

/// <summary>A character waits.</summary>
public sealed partial class BEXScript_ActionIdle() : BEXScript_Action<BEXScript_ActionIdle.CodeClass>(BATTLEEX_SCRIPTTYPE.I, new() { t = 0.1f })
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int i;
        /// <summary>Cell.</summary>
        public Int2 p;
        /// <summary>Seconds.</summary>
        public float t;
    }
}

/// <summary>A cast ends.</summary>
public sealed partial class BEXScript_ActionSkillStop() : BEXScript_Action<BEXScript_ActionSkillStop.CodeClass>(BATTLEEX_SCRIPTTYPE.T, new() { a = -1, i = -1, m = -1 })
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Caster.</summary>
        public int a;
        /// <summary>Skill.</summary>
        public int i;
        /// <summary>Mark of the cast.</summary>
        public int m;
    }
}

/// <summary>The screen shakes.</summary>
public sealed partial class BEXScript_ActionShake() : BEXScript_Action<BEXScript_ActionShake.CodeClass>(BATTLEEX_SCRIPTTYPE.V, default)
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Seconds.</summary>
        public float l;
        /// <summary>Strength across.</summary>
        public float x;
        /// <summary>Strength up.</summary>
        public float y;
    }
}

/// <summary>Both pools of team energy.</summary>
public sealed partial class BEXScript_ActionCP() : BEXScript_Action<BEXScript_ActionCP.CodeClass>(BATTLEEX_SCRIPTTYPE.P, default)
{
    public partial struct CodeClass : IPayload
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
    }
}

/// <summary>A skill effect marks a cell.</summary>
public sealed partial class BEXScript_ActionEffectTarget() : BEXScript_Action<BEXScript_ActionEffectTarget.CodeClass>(BATTLEEX_SCRIPTTYPE.O, new() { a = -1, i = -1 })
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>Skill effect.</summary>
        public int i;
        /// <summary>Column.</summary>
        public int x;
        /// <summary>Row.</summary>
        public int y;
    }
}

/// <summary>A summoned unit appears.</summary>
public sealed partial class BEXScript_ActionBeckons() : BEXScript_Action<BEXScript_ActionBeckons.CodeClass>(BATTLEEX_SCRIPTTYPE.L, new() { a = -1, b = -1, i = -1, l = -1, v = 1 })
{
    public partial struct CodeClass : IPayload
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
    }
}

/// <summary>A character reacts to a hit.</summary>
public sealed partial class BEXScript_ActionHitShowEffect() : BEXScript_Action<BEXScript_ActionHitShowEffect.CodeClass>(BATTLEEX_SCRIPTTYPE.R, new() { a = -1, b = -1, i = -1, d = -1, f = "" })
{
    public partial struct CodeClass : IPayload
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
    }
}

/// <summary>A buff changes the energy of a team.</summary>
public sealed partial class BEXScript_ActionSideBuff() : BEXScript_Action<BEXScript_ActionSideBuff.CodeClass>(BATTLEEX_SCRIPTTYPE.Q, new() { i = -1, a = -1 })
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Buff.</summary>
        public int i;
        /// <summary>Side.</summary>
        public int a;
        /// <summary>Energy gained; negative is lost.</summary>
        public int l;
    }
}

/// <summary>The battle clock; the first record of every step.</summary>
public sealed partial class BEXScript_ActionTime() : BEXScript_Action<BEXScript_ActionTime.CodeClass>(BATTLEEX_SCRIPTTYPE.X, default)
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Seconds left.</summary>
        public float a;
        /// <summary>Seconds gone.</summary>
        public float r;
    }
}

/// <summary>A fallen character stands up again.</summary>
public sealed partial class BEXScript_ActionResurrection() : BEXScript_Action<BEXScript_ActionResurrection.CodeClass>(BATTLEEX_SCRIPTTYPE.RE, new() { a = -1 })
{
    public partial struct CodeClass : IPayload
    {
        /// <summary>Character.</summary>
        public int a;
        /// <summary>HP afterwards.</summary>
        public float d;
        /// <summary>Cell.</summary>
        public Int2 p;
    }
}

/// <summary>A blow missed.</summary>
public sealed partial class BEXScript_ActionDodge() : BEXScript_Action<BEXScript_ActionDodge.CodeClass>(BATTLEEX_SCRIPTTYPE.DO, new() { a = -1, b = -1 })
{
    public partial struct CodeClass : IPayload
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
    }
}
