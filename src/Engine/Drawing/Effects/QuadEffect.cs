using System.Text;
using Microsoft.Xna.Framework;
using Microsoft.Xna.Framework.Graphics;

namespace Engine.Drawing.Effects;

/// <summary>
/// The shaders for <see cref="Vertex"/>. MonoGame's effect container holds plain GLSL for this platform,
/// so it is written here instead of running the shader compiler at build time.
/// </summary>
sealed class QuadEffect : Effect
{
    const string VertexShader = """
        #version 110
        uniform vec4 vs_uniforms_vec4[4];
        uniform vec4 posFixup;
        attribute vec4 position;
        attribute vec2 uv;
        attribute vec4 tint;
        attribute vec4 fill;
        attribute vec4 look;
        varying vec2 vUv;
        varying vec4 vTint;
        varying vec4 vFill;
        varying vec3 vLook;
        void main()
        {
            vec4 p = vec4(position.xyz, 1.0);
            gl_Position = vec4(dot(p, vs_uniforms_vec4[0]), dot(p, vs_uniforms_vec4[1]), dot(p, vs_uniforms_vec4[2]), dot(p, vs_uniforms_vec4[3]));
            gl_Position.y *= posFixup.y;
            gl_Position.z = gl_Position.z * 2.0 - gl_Position.w;
            vUv = uv;
            vTint = tint;
            vFill = fill;
            vLook = look.xyz;
        }
        """;

    const string PixelShaderEnd = """
            c *= vTint;
            c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.30, 0.59, 0.11))), vLook.y);
            c.rgb = mix(c.rgb, vFill.rgb * c.a, vFill.a);
            c.a *= 1.0 - vLook.z;
            gl_FragColor = c;
        }
        """;

    readonly EffectParameter[] rows;
    readonly EffectParameter[] pictures;

    public QuadEffect(GraphicsDevice device) : base(device, Compose())
    {
        rows = [.. Enumerable.Range(0, 4).Select(i => Parameters[$"row{i}"])];
        pictures = [.. Enumerable.Range(0, Batch.MostPictures).Select(i => Parameters[$"picture{i}"])];
    }

    public void SetCamera(in Matrix m)
    {
        rows[0].SetValue(new Vector4(m.M11, m.M21, m.M31, m.M41));
        rows[1].SetValue(new Vector4(m.M12, m.M22, m.M32, m.M42));
        rows[2].SetValue(new Vector4(m.M13, m.M23, m.M33, m.M43));
        rows[3].SetValue(new Vector4(m.M14, m.M24, m.M34, m.M44));
    }

    /// <summary>Sending a picture binds it behind the device's back, so the device has to bind all of them again.</summary>
    public void BindAnew()
    {
        for (var i = 0; i < Batch.MostPictures; i++)
            GraphicsDevice.Textures[i] = null;
    }

    public void Apply(List<Picture> used)
    {
        if (used.Exists(static picture => !picture.IsSent))
            BindAnew();
        for (var i = 0; i < used.Count; i++)
            pictures[i].SetValue(used[i].Upload(GraphicsDevice));
        Techniques[used.Count - 1].Passes[0].Apply();
    }

    // One pixel shader for each number of pictures, so that simple batches do not pay for the choice.
    static string PixelShader(int count)
    {
        var text = new StringBuilder("#version 110\n");
        for (var i = 0; i < count; i++)
            text.Append($"uniform sampler2D ps_s{i};\n");
        text.Append("varying vec2 vUv;\nvarying vec4 vTint;\nvarying vec4 vFill;\nvarying vec3 vLook;\nvoid main()\n{\n    vec4 c;\n");
        for (var i = 0; i < count; i++)
            text.Append(i < count - 1 ? $"    if (vLook.x < {i}.5) c = texture2D(ps_s{i}, vUv); else\n" : $"    c = texture2D(ps_s{i}, vUv);\n");
        return text.Append(PixelShaderEnd).ToString();
    }

    static byte[] Compose()
    {
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write("MGFX"u8);
        writer.Write((byte)10); // container version
        writer.Write((byte)0); // OpenGL
        writer.Write(0x51554144); // key under which the device remembers it

        writer.Write(1);
        writer.Write("vs_uniforms_vec4");
        writer.Write((short)64);
        writer.Write(4);
        for (var i = 0; i < 4; i++)
        {
            writer.Write(i);
            writer.Write((ushort)(i * 16));
        }

        writer.Write(Batch.MostPictures + 1);
        WriteShader(isVertex: true, VertexShader, 0);
        for (var count = 1; count <= Batch.MostPictures; count++)
            WriteShader(isVertex: false, PixelShader(count), count);

        writer.Write(4 + Batch.MostPictures);
        for (var i = 0; i < 4; i++)
        {
            WriteParameter(EffectParameterClass.Vector, EffectParameterType.Single, $"row{i}", 4);
            writer.Write(new byte[16]);
        }

        for (var i = 0; i < Batch.MostPictures; i++)
            WriteParameter(EffectParameterClass.Object, EffectParameterType.Texture2D, $"picture{i}", 0);

        writer.Write(Batch.MostPictures);
        for (var count = 1; count <= Batch.MostPictures; count++)
        {
            writer.Write($"pictures{count}");
            writer.Write(0); // annotations
            writer.Write(1); // passes
            writer.Write("");
            writer.Write(0);
            writer.Write(0); // vertex shader
            writer.Write(count); // pixel shader
            writer.Write(false); // blend, depth and raster states: as the device has them
            writer.Write(false);
            writer.Write(false);
        }

        writer.Write("MGFX"u8);
        return stream.ToArray();

        void WriteShader(bool isVertex, string source, int samplers)
        {
            writer.Write(isVertex);
            var code = Encoding.ASCII.GetBytes(source);
            writer.Write(code.Length);
            writer.Write(code);
            writer.Write((byte)samplers);
            for (var i = 0; i < samplers; i++)
            {
                writer.Write((byte)0); // two-dimensional
                writer.Write((byte)i); // texture slot
                writer.Write((byte)i); // sampler slot
                writer.Write(false);
                writer.Write($"ps_s{i}");
                writer.Write((byte)(4 + i)); // parameter
            }

            writer.Write((byte)(isVertex ? 1 : 0));
            if (isVertex)
                writer.Write((byte)0);
            (string Name, VertexElementUsage Usage, int Index)[] attributes = isVertex
                ? [("position", VertexElementUsage.Position, 0), ("uv", VertexElementUsage.TextureCoordinate, 0), ("tint", VertexElementUsage.Color, 0),
                    ("fill", VertexElementUsage.Color, 1), ("look", VertexElementUsage.TextureCoordinate, 1)]
                : [];
            writer.Write((byte)attributes.Length);
            foreach (var (name, usage, index) in attributes)
            {
                writer.Write(name);
                writer.Write((byte)usage);
                writer.Write((byte)index);
                writer.Write((short)0); // location, found by name
            }
        }

        void WriteParameter(EffectParameterClass kind, EffectParameterType type, string name, int columns)
        {
            writer.Write((byte)kind);
            writer.Write((byte)type);
            writer.Write(name);
            writer.Write(""); // semantic
            writer.Write(0); // annotations
            writer.Write((byte)(columns > 0 ? 1 : 0));
            writer.Write((byte)columns);
            writer.Write(0); // elements
            writer.Write(0); // members
        }
    }
}
