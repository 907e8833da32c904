/*
 * Carries small groups of int or float values as record structs: two are equal when their types
 * and all fields match, and assignment copies them, so changing a copy leaves the source alone.
 */
#pragma warning disable IDE0161
namespace Shared.Util { }

namespace Shared.Tables
{
    // Stand-ins until the tuple types of Shared.Util are in place.
    public record struct Int2(int field1, int field2);

    public record struct Int4(int field1, int field2, int field3, int field4);

    public record struct Int6(int field1, int field2, int field3, int field4, int field5, int field6);

    public record struct Float2(float field1, float field2);

    public record struct Float3(float field1, float field2, float field3);

    public record struct Float4(float field1, float field2, float field3, float field4);
}
