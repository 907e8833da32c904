using System.Globalization;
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

    const string Aside = ".damaged";
    const int KeyLength = 32;

    /// <summary>The file as it was one change ago. Whoever loses the guest account in it loses the game.</summary>
    const string Before = ".before";

    static readonly JsonSerializerOptions Format = new() { WriteIndented = true, NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals };

    readonly string? file;
    Content content = new();

    // Twice, as a damaged key would cost the guest account like a damaged file.
    readonly string[] keyFiles = [];

    /// <summary>What could not be read gives way to the first file that is written in its place, and is kept: somebody may mend it.</summary>
    readonly HashSet<string> unread = [];
    readonly Action<string>? report;
    byte[]? key;
    bool changed;

    /// <summary>Kept in memory only.</summary>
    public Settings()
    {
    }

    /// <param name="report">Told what could not be read.</param>
    public Settings(string folder, Action<string> report)
    {
        this.report = report;
        file = Path.Combine(folder, "settings.json");
        keyFiles = [Path.Combine(folder, "settings.key"), Path.Combine(folder, "settings.key.copy")];
        var isStored = Take();
        var isSealed = key is null && content.Secrets.Count > 0;
        if (isSealed)
            unread.Add(file);
        IsLost = isSealed || !isStored && unread.Count > 0;
        IsNew = !isStored && !IsLost;
    }

    /// <summary>No file could be read, or no secret: the player begins anew.</summary>
    public bool IsLost { get; }

    /// <summary>Nothing was stored in this folder yet: what was set ends with the game.</summary>
    public bool IsNew { get; private set; }

    /// <summary>What was set must not wait until settings are written anyway.</summary>
    public bool IsUrgent { get; set; }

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

    /// <summary>
    /// Makes what a folder has once, such as its guest account, and stores it in a new one at once. Of two games that begin there
    /// together the second takes what the first has made, as whoever writes last would cost the other one its account.
    /// </summary>
    public void Found(Action make)
    {
        using var claim = IsNew ? Claim() : null;
        if (claim is not null)
            IsNew = !Take();
        make();
        try
        {
            if (IsNew)
                Save();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            report?.Invoke(error.Message);
        }
    }

    /// <summary>Writes what changed. The old file stays whole until the new one is.</summary>
    public void Save()
    {
        if (!changed || file is null)
            return;
        foreach (var copy in keyFiles)
            if (key is not null && ReadKey(copy)?.SequenceEqual(key) != true)
                Replace(copy, key);
        Replace(file, JsonSerializer.SerializeToUtf8Bytes(content, Format));
        changed = IsNew = false;
    }

    /// <summary>Keeps others from founding anything here meanwhile, which takes them a second or two on a slow disk. Null where no file can be made.</summary>
    FileStream? Claim()
    {
        var claim = Path.ChangeExtension(file, "lock")!;
        for (var tries = 0; tries < 500; tries++)
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(file)!);
                return new(claim, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException) when (File.Exists(claim))
            {
                Thread.Sleep(10);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                break;
            }

        return null;
    }

    /// <summary>Goes on with what is stored. False where there is nothing, or nothing that can be read.</summary>
    bool Take()
    {
        var stored = Load(file!) ?? Load(file + Before);
        content = stored ?? content;
        key = Array.Find([.. keyFiles.Select(ReadKey)], Fits) ?? key;
        return stored is not null;
    }

    void Put<T>(Dictionary<string, T> values, string name, T value)
    {
        if (values.TryGetValue(name, out var old) && EqualityComparer<T>.Default.Equals(old, value))
            return;
        Delete(name);
        values[name] = value;
        changed = true;
    }

    Content? Load(string file) => Read(file) is { } bytes ? Parse(file, bytes) : null;

    Content? Parse(string file, byte[] bytes)
    {
        try
        {
            return JsonSerializer.Deserialize<Content>(bytes, Format) is { IsWhole: true } whole ? whole : throw new JsonException("a part of it is empty");
        }
        catch (JsonException error)
        {
            report?.Invoke($"{file} is damaged ({error.Message})");
            unread.Add(file);
            return null;
        }
    }

    byte[]? ReadKey(string file) => Read(file) is { Length: KeyLength } stored ? stored : null;

    /// <summary>Null where there is nothing, or nothing that can be read.</summary>
    byte[]? Read(string file)
    {
        try
        {
            return Path.Exists(file) ? File.ReadAllBytes(file) : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            if (unread.Add(file))
                report?.Invoke($"{file} cannot be read ({error.Message})");
            return null;
        }
    }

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

    void Replace(string path, byte[] bytes)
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

        PutAside(path);
        if (path == file && File.Exists(path))
        {
            PutAside(path + Before);
            File.Move(path, path + Before, overwrite: true);
        }

        File.Move(next, path, overwrite: true);
    }

    void PutAside(string path)
    {
        if (!unread.Contains(path))
            return;
        var (aside, count) = (path + Aside, 1);
        while (Path.Exists(aside))
            aside = string.Create(CultureInfo.InvariantCulture, $"{path}{Aside}{++count}");

        // Files as well as a folder that stands in the place of one.
        if (Path.Exists(path))
            Directory.Move(path, aside);
        unread.Remove(path);
    }
}
