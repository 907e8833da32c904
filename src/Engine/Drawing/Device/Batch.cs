namespace Engine.Drawing.Device;

/// <summary>Neighbouring quads that go out in one draw call.</summary>
sealed class Batch
{
    /// <summary>Pictures that the shaders can choose from.</summary>
    public const int MostPictures = 8;

    public Scope Scope { get; private set; } = null!;
    public int First { get; private set; }
    public int Count { get; set; }
    public List<Picture> Pictures { get; } = new(MostPictures);

    public void Start(Scope scope, int first)
    {
        (Scope, First) = (scope, first);
        Pictures.Clear();
    }

    /// <summary>Takes all of them or none; an empty batch goes beyond the limit for a graphic that needs it.</summary>
    public bool TryTake(List<Picture> pictures, int limit)
    {
        var before = Pictures.Count;
        foreach (var picture in pictures)
            if (!Pictures.Contains(picture))
                Pictures.Add(picture);
        if (before == 0 && Pictures.Count > MostPictures)
            Pictures.RemoveRange(MostPictures, Pictures.Count - MostPictures);
        if (Pictures.Count <= limit || before == 0)
            return true;
        Pictures.RemoveRange(before, Pictures.Count - before);
        return false;
    }

    public bool Has(List<Picture> pictures)
    {
        foreach (var picture in pictures)
            if (!Pictures.Contains(picture))
                return false;
        return true;
    }

    public void GetSlots(List<Picture> pictures, Span<byte> slots)
    {
        for (var i = 0; i < pictures.Count; i++)
            slots[i] = (byte)Math.Max(Pictures.IndexOf(pictures[i]), 0);
    }
}
