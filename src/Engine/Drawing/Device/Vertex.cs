using System.Runtime.InteropServices;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Engine.Drawing.Device;

/// <summary>A corner of a quad. Everything that changes how a graphic looks travels here, so that looks never split a draw call.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vertex : IVertexType
{
    public Vector3 Position;
    public Vector2 Uv;

    /// <summary>Multiplies the picture; premultiplied.</summary>
    public Color Tint;

    /// <summary>Replaces the picture's colour by the share in alpha; not premultiplied.</summary>
    public Color Fill;

    /// <summary>Which of the bound pictures; in a <see cref="Mesh"/>, which of its own.</summary>
    public byte Picture;

    public byte Grey;

    /// <summary>1 adds light to what lies behind instead of covering it.</summary>
    public byte Glow;

    /// <summary>1 keeps the vertex's own colour whatever the graphic is tinted with, such as the ink around letters.</summary>
    public byte OwnColor;

    public static readonly VertexDeclaration Declaration = new(
        new VertexElement(0, VertexElementFormat.Vector3, VertexElementUsage.Position, 0),
        new(12, VertexElementFormat.Vector2, VertexElementUsage.TextureCoordinate, 0),
        new(20, VertexElementFormat.Color, VertexElementUsage.Color, 0),
        new(24, VertexElementFormat.Color, VertexElementUsage.Color, 1),
        new(28, VertexElementFormat.Byte4, VertexElementUsage.TextureCoordinate, 1));

    readonly VertexDeclaration IVertexType.VertexDeclaration => Declaration;
}
