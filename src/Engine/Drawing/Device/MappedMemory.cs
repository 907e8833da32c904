using System.IO.MemoryMappedFiles;

namespace Engine.Drawing.Device;

/// <summary>
/// Memory for large data outside the collected heap. The system has it back as soon as it is not needed; the heap would
/// keep it, as there is hardly ever a reason to collect while people play.
/// </summary>
sealed unsafe class MappedMemory : IDisposable
{
    readonly MemoryMappedFile memory;
    readonly MemoryMappedViewAccessor view;
    readonly int size;

    public MappedMemory(int size) : this(MemoryMappedFile.CreateNew(null, size), size, MemoryMappedFileAccess.ReadWrite)
    {
    }

    /// <summary>Takes up only what is looked at. To be read, not written.</summary>
    public MappedMemory(FileStream file)
        : this(MemoryMappedFile.CreateFromFile(file, null, 0, MemoryMappedFileAccess.Read, HandleInheritability.None, leaveOpen: true), (int)file.Length, MemoryMappedFileAccess.Read)
    {
    }

    MappedMemory(MemoryMappedFile memory, int size, MemoryMappedFileAccess access) => (this.memory, this.size, view) = (memory, size, memory.CreateViewAccessor(0, size, access));

    public byte* Start => (byte*)view.SafeMemoryMappedViewHandle.DangerousGetHandle() + view.PointerOffset;

    public Span<byte> Bytes => new(Start, size);

    public void Dispose()
    {
        view.Dispose();
        memory.Dispose();
    }
}
