using Microsoft.Data.Sqlite;
using SQLitePCL;

namespace Server.Storage;

/// <summary>Changes that were taken for saved are gone, those of earlier commands too. Whoever knows them has to forget them.</summary>
public sealed class GroupLostException(Exception cause) : Exception("What was saved last could not be written", cause)
{
    public bool IsDiskFull => InnerException is SqliteException { SqliteErrorCode: raw.SQLITE_FULL };
}
