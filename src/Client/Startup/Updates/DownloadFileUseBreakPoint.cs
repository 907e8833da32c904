using System.Globalization;
using System.Security.Cryptography;
using Engine.Assets;
using Shared.Util;

namespace Client.Startup.Updates;

/// <summary>
/// Fetches a file into a folder. The old file stays until the new one has arrived whole and is the one that was announced.
/// The owner calls <see cref="OnUpdate"/> once a frame, which also reports the result.
/// </summary>
public sealed class DownloadFileUseBreakPoint
{
    public delegate void DownloadCallback(bool succeeded, string fileName, string error);

    const int DigestLength = 32;

    readonly string mFileName;
    readonly DownloadCallback mCallBack;
    readonly Transfer transfer = new();
    readonly CancellationTokenSource end = new();
    readonly Task work;
    bool finished;

    /// <param name="localVersion">The file is fetched only if this is lower than <paramref name="serverVersion"/>.</param>
    /// <param name="md5">What the file has to be; anything but a digest is not compared.</param>
    /// <param name="most">Bytes that it may have.</param>
    public DownloadFileUseBreakPoint(string url, string localPath, string fileName, DownloadCallback callback, long localVersion, long serverVersion, string md5 = "", long most = long.MaxValue)
    {
        (mFileName, mCallBack) = (fileName, callback);
        work = localVersion >= serverVersion ? Task.CompletedTask
            : FileSource.IsInside(fileName) ? Task.Run(() => Fetch(url, Path.Combine(localPath, fileName), md5, most))
            : Task.FromException(new InvalidDataException($"\"{fileName}\" leads out of the game's folder"));
    }

    /// <summary>From 0 to 1.</summary>
    public float percent => work.IsCompletedSuccessfully ? 1 : transfer.Fraction;

    /// <summary>It was not the network: this device is full or does not allow the file.</summary>
    public bool DiskFailed => work.Exception?.InnerException is IOException or UnauthorizedAccessException;

    public void OnUpdate()
    {
        if (finished || !work.IsCompleted)
            return;
        finished = true;
        var error = work.Exception?.InnerException?.Message ?? "";
        AOutput.Log(error == "" ? $"Download succeed. {mFileName}" : $"Download of {mFileName} failed: {error}");
        mCallBack(error == "", mFileName, error);
    }

    /// <summary>Gives up: nothing is written or reported any more.</summary>
    public void Destroy()
    {
        finished = true;
        end.Cancel();
    }

    async Task Fetch(string url, string target, string md5, long most)
    {
        // A name of its own: a transfer that was given up may still hold on to its file.
        var next = $"{target}.{Guid.NewGuid():N}.new";
        Directory.CreateDirectory(Path.GetDirectoryName(target)!);
        try
        {
            await using (var file = new FileStream(next, FileMode.CreateNew))
            {
                await transfer.Run($"{url}?t={DateTimeOffset.Now.DateTime.Ticks.ToString(CultureInfo.InvariantCulture)}", file, end.Token, most: most).ConfigureAwait(false);
                file.Flush(flushToDisk: true);
                file.Position = 0;
                var digest = Convert.ToHexString(await MD5.HashDataAsync(file).ConfigureAwait(false));
                if (md5.Length == DigestLength && md5.All(char.IsAsciiHexDigit) && !digest.Equals(md5, StringComparison.OrdinalIgnoreCase))
                    throw new InvalidDataException("It is not the file that was announced");
            }

            end.Token.ThrowIfCancellationRequested();
            File.Move(next, target, overwrite: true);
        }
        finally
        {
            File.Delete(next);
        }
    }
}
