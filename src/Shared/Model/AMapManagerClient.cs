/*
 * Applies move results to the owner's mapData and to a dictionary of the other avatars, keyed by
 * avatar id. ReceivedMoveData tells whether the mover is the owner or someone else, then hands the
 * entries of moveInfo to MoveOneAvatar, which creates missing avatars and moves each through its
 * own mapManagerClient. One lock guards the dictionary for readers and the network worker alike.
 */
using Shared.Net.Packets;

namespace Shared.Model;

/// <summary>Moves the avatar over its map and keeps the other avatars in sight. Moves arrive on a network worker.</summary>
public sealed class AMapManagerClient(AAvatarClient avatar) : ABaseComponent(avatar)
{
    const int FirstMap = 1;

    readonly Lock lockObject = new();
    readonly OrderedDictionary<string, AAvatarClient> dAvatars = [];

    public List<AAvatarClient> avatarsInSight
    {
        get
        {
            // Copied under the lock, so a caller can loop over the list while a move adds or
            // removes avatars.
            lock (lockObject)
                return [.. dAvatars.Values];
        }
    }

    public AAvatarClient? OnGetAvatar(string id)
    {
        lock (lockObject)
            return dAvatars.GetValueOrDefault(id);
    }

    public void OnRemoveAvatar(string id)
    {
        lock (lockObject)
            dAvatars.Remove(id);
    }

    public void Move(int mapID, float x, float y, float z, float rx, float ry, float rz, int moving)
    {
        // Must come before the move, which overwrites the place that is kept here.
        owner.orignalMapData.CopyData(owner.mapData);
        owner.mapData.Move(mapID, x, y, z, rx, ry, rz);
        owner.mapData.bMoving = moving == 1;
    }

    public void ReceivedMoveData(GCMoveResult result)
    {
        lock (lockObject)
        {
            var mover = result.movingAvatar;
            var isMe = mover is not null && mover.avatarID == owner.AvatarID;
            if (isMe && (result.mapID == AMapData.InvalidMapID || owner.AvatarID.Length == 0))
            {
                owner.mapData.mapID = FirstMap;
                return;
            }

            if (owner.mapData.mapID == AMapData.InvalidMapID)
                owner.mapData.mapID = FirstMap;

            if (isMe)
            {
                // Compared before Move overwrites the owner's mapID. Map 0 has become 1 by now, so
                // a result for map 1 keeps the avatars in sight and one for map 2 drops them.
                if (result.bOut == 1 || owner.mapData.mapID != result.mapID)
                    dAvatars.Clear();
                if (result.bOut == 1)
                    return;
                Move(mover!, result.mapID);
            }
            else if (mover is not null && result.bOut == 1 && dAvatars.Remove(mover.avatarID))
            {
                // Only a known avatar ends here; for an unknown one Remove yields false, nobody is
                // added, and moveInfo is still read.
                return;
            }
            else if (mover is not null && result.bOut == 0)
            {
                MoveOneAvatar(mover, result.mapID);
            }

            foreach (var info in result.moveInfo)
                MoveOneAvatar(info, result.mapID);
        }
    }

    void MoveOneAvatar(MoveAvatarInfo info, int mapID)
    {
        // Nobody can be found or removed without an id.
        if (info.avatarID.Length == 0)
            return;

        if (dAvatars.GetValueOrDefault(info.avatarID) is not { } avatar)
            dAvatars[info.avatarID] = avatar = new(owner.Rules);
        // Content 0 means not yet set up, so later moves skip reinit.
        if (avatar.ContentID == 0)
            avatar.reinit(info.avatarID, info.nickName, info.avatarContent);

        avatar.ContentID = info.avatarContent;
        avatar.mapManagerClient.Move(info, mapID);
        avatar.Level = info.avatarLevel;
        avatar.ownerID = info.ownerID;
    }

    void Move(MoveAvatarInfo info, int mapID) => Move(
        mapID, info.targetX, info.targetY, info.targetZ, info.rotationX, info.rotationY, info.rotationZ, info.bMoving);
}
