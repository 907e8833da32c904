using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Engine.Assets;

/// <summary>
/// Small values that outlive the game, such as volumes. Secrets lie in the same file, encrypted with a key
/// that stands in a file of its own, so that a settings file can be shown or sent without giving them away.
/// </summary>
public sealed class Settings
{
    sealed record Content
    {
        public Dictionary<string, int> Ints { get; init; } = [];
        public Dictionary<string, float> Floats { get; init; } = [];
        public Dictionary<string, string> Texts { get; init; } = [];
        public Dictionary<string, byte[]> Secrets { get; init; } = [];

        [JsonIgnore]
        public bool IsWhole => Ints is not null && Floats is not null && Texts is not null && Secrets is not null && !Texts.ContainsValue(null!) && !Secrets.ContainsValue(null!);
    }

    const string Damaged = ".damaged";
    const int KeyLength = 32;

    /// <summary>The file as it was one change ago. Whoever loses the guest account in it loses the game.</summary>
    const string Before = ".before";

    static readonly JsonSerializerOptions Format = new() { WriteIndented = true, NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals };

    readonly string? file;
    readonly Content content;

    // Twice, as a damaged key would cost the guest account like a damaged file.
    readonly string[] keyFiles = [];
    byte[]? key;
    bool changed;

    /// <summary>Kept in memory only.</summary>
    public Settings() => content = new();

    /// <param name="report">Told when a damaged file had to be put aside.</param>
    public Settings(string folder, Action<string> report)
    {
        file = Path.Combine(folder, "settings.json");
        keyFiles = [Path.Combine(folder, "settings.key"), Path.Combine(folder, "settings.key.copy")];
        var isKnown = File.Exists(file);
        var stored = Load(file, report) ?? Load(file + Before, report);
        content = stored ?? new();
        key = Array.Find([.. keyFiles.Select(ReadKey)], Fits);
        IsLost = isKnown && stored is null || key is null && content.Secrets.Count > 0;
    }

    /// <summary>Nothing could be saved from damaged files, or no secret: the player begins anew.</summary>
    public bool IsLost { get; }

    public bool Has(string name) => content.Ints.ContainsKey(name) || content.Floats.ContainsKey(name) || content.Texts.ContainsKey(name) || content.Secrets.ContainsKey(name);

    public int GetInt(string name, int otherwise = 0) => content.Ints.GetValueOrDefault(name, otherwise);
    public float GetFloat(string name, float otherwise = 0) => content.Floats.GetValueOrDefault(name, otherwise);
    public string GetText(string name, string otherwise = "") => content.Texts.GetValueOrDefault(name, otherwise);

    /// <summary>The other value also where the key is not the one it was encrypted with.</summary>
    public string GetSecret(string name, string otherwise = "") =>
        key is not null && content.Secrets.TryGetValue(name, out var sealedText) ? Open(name, sealedText, key) ?? otherwise : otherwise;

    public void Set(string name, int value) => Put(content.Ints, name, value);
    public void Set(string name, float value) => Put(content.Floats, name, value);
    public void Set(string name, string value) => Put(content.Texts, name, value);

    public void SetSecret(string name, string value)
    {
        var text = Encoding.UTF8.GetBytes(value);
        int nonce = AesGcm.NonceByteSizes.MaxSize, tag = AesGcm.TagByteSizes.MaxSize;
        var sealedText = new byte[nonce + tag + text.Length];
        RandomNumberGenerator.Fill(sealedText.AsSpan(0, nonce));
        using var cipher = new AesGcm(key ??= RandomNumberGenerator.GetBytes(KeyLength), tag);
        cipher.Encrypt(sealedText.AsSpan(0, nonce), text, sealedText.AsSpan(nonce + tag), sealedText.AsSpan(nonce, tag), Encoding.UTF8.GetBytes(name));
        Put(content.Secrets, name, sealedText);
    }

    public void Delete(string name) =>
        changed |= content.Ints.Remove(name) | content.Floats.Remove(name) | content.Texts.Remove(name) | content.Secrets.Remove(name);

    /// <summary>Writes what changed. The old file stays whole until the new one is.</summary>
    public void Save()
    {
        if (!changed || file is null)
            return;
        foreach (var copy in keyFiles)
            if (key is not null && ReadKey(copy)?.SequenceEqual(key) != true)
                Replace(copy, key);
        Replace(file, JsonSerializer.SerializeToUtf8Bytes(content, Format), file + Before);
        changed = false;
    }

    void Put<T>(Dictionary<string, T> values, string name, T value)
    {
        if (values.TryGetValue(name, out var old) && EqualityComparer<T>.Default.Equals(old, value))
            return;
        Delete(name);
        values[name] = value;
        changed = true;
    }

    static Content? Load(string file, Action<string> report)
    {
        try
        {
            if (!File.Exists(file))
                return null;
            return JsonSerializer.Deserialize<Content>(File.ReadAllBytes(file), Format) is { IsWhole: true } content ? content : throw new JsonException("a part of it is empty");
        }
        catch (JsonException error)
        {
            report($"{file} is damaged ({error.Message})");
        }

        try
        {
            // Moved and not copied: the device may be full.
            File.Move(file, file + Damaged, overwrite: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            report($"{file} stays where it is: {error.Message}");
        }

        return null;
    }

    static byte[]? ReadKey(string file) => File.Exists(file) && File.ReadAllBytes(file) is { Length: KeyLength } stored ? stored : null;

    bool Fits(byte[]? candidate) =>
        candidate is not null && (content.Secrets.Count == 0 || content.Secrets.Any(secret => Open(secret.Key, secret.Value, candidate) is not null));

    static string? Open(string name, byte[] sealedText, byte[] key)
    {
        if (sealedText.Length < AesGcm.NonceByteSizes.MaxSize + AesGcm.TagByteSizes.MaxSize)
            return null;
        var nonce = sealedText.AsSpan(0, AesGcm.NonceByteSizes.MaxSize);
        var tag = sealedText.AsSpan(nonce.Length, AesGcm.TagByteSizes.MaxSize);
        var text = new byte[sealedText.Length - nonce.Length - tag.Length];
        try
        {
            using var cipher = new AesGcm(key, tag.Length);
            cipher.Decrypt(nonce, sealedText.AsSpan(nonce.Length + tag.Length), tag, text, Encoding.UTF8.GetBytes(name));
            return Encoding.UTF8.GetString(text);
        }
        catch (CryptographicException)
        {
            return null;
        }
    }

    /// <param name="before">Where the old content goes.</param>
    static void Replace(string path, byte[] bytes, string? before = null)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var next = path + ".new";
        File.Delete(next);
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using (var stream = new FileStream(next, options))
        {
            stream.Write(bytes);
            stream.Flush(flushToDisk: true);
        }

        if (before is not null && File.Exists(path))
            File.Move(path, before, overwrite: true);
        File.Move(next, path, overwrite: true);
    }
}
