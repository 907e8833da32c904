/*
 * The kind of value a parameter holds, which ParamSet.RegistParam hands to each new CParamBase.
 */
namespace Shared.Model;

public enum EParamType
{
    ParamType_Int = 0,
    ParamType_String = 1,
    ParamType_Int64 = 2,
    ParamType_Float = 3,
    ParamType_Double = 4,

    /// <summary>Kept as given, never converted.</summary>
    ParamType_Bson = 5,
    ParamType_Invalid = 6,
}
