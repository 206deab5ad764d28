/*
 * Checks the path-finding flags of a building and then the spaces that refer to them by id,
 * dropping entries that cannot be used. CheckAStar runs both passes over one set of ids, which
 * CheckFlag fills and CheckSpace consults, so the flags must come first. Flags with a missing or
 * repeated id get a new one; spaces lose the ids that are not in the set.
 */
using Tovin.Foundation;

namespace Tovin.Scenes.Serialisation;

public partial class SerializerVersion2Tools
{
    /// <summary>Checks a building's path-finding flags, and the spaces that list them.</summary>
    public void CheckAStar(Dictionary<string, object?> obj)
    {
        if (DicTools.GetValueList(obj, "aStarFlags") is not { } flags)
        {
            Report("No AStar data", obj, DataError.NoAStar);
            return;
        }
        var ids = new HashSet<int>();
        var place = 0;
        KeepOnly(flags, entry =>
        {
            // A null entry is kept unchecked and takes up a place, so place stays the index that
            // the next kept entry will have.
            var isKept = entry is null || CheckFlag(obj, entry, place, ids);
            place += isKept ? 1 : 0;
            return isKept;
        });
        KeepOnly(DicTools.GetValueList(obj, "aStarSpace"), entry => CheckSpace(obj, entry, ids));
    }

    /// <summary>
    /// These count as bad data in one entry, which is then refused. Other exceptions go up to
    /// FailureOf and cost the building its whole component.
    /// </summary>
    private static bool IsConversionFailure(Exception exception) => exception is FormatException or InvalidCastException or OverflowException;

    private bool CheckFlag(Dictionary<string, object?> building, object entry, int place, HashSet<int> ids)
    {
        if (entry is not Dictionary<string, object?> flag)
            return Reject("Invalid Flag", building, DataError.CorruptedAStarFlag, new InvalidCastException("The flag is not a JSON object."));
        var id = DicTools.GetValueInt32(flag, "ID", -1);
        // The first flag with an id keeps it and a later one is renumbered, so spaces that list
        // the id mean the first.
        if (!ids.Add(id) || id == -1)
        {
            Report("Invalid Flag ID", flag, DataError.AStarFlagID);

            // Counted down from the top, where no real id lies; a flag that was removed may have had this place.
            var spare = int.MaxValue - place;
            // If a flag at place 0 got 2147483647 and was then removed, the next one to need an id
            // is also at place 0, finds that number taken and gets 2147483646.
            while (!ids.Add(spare))
                spare--;
            flag["ID"] = (long)spare;
        }
        return CheckFlagPosition(flag) && CheckFlagFloor(flag);
    }

    private bool CheckFlagPosition(Dictionary<string, object?> flag)
    {
        try
        {
            // The pattern fails on null as well, so a missing position is refused just like one of
            // 2 or 4 numbers.
            if (DicTools.GetValueListAsFloatArray(flag, "p") is not { Length: 3 } position)
                return Reject("Invalid Flag Position (Count)", flag, DataError.AStarFlagPosition);
            return position.All(float.IsFinite) || Reject("Invalid Flag Position (Infinity/NaN)", flag, DataError.AStarFlagPosition);
        }
        catch (Exception exception) when (IsConversionFailure(exception))
        {
            return Reject("Invalid Flag Position (crash)", flag, DataError.CorruptedAStarFlag, exception);
        }
    }

    private bool CheckFlagFloor(Dictionary<string, object?> flag)
    {
        try
        {
            // The fallback -1 stands for a missing floor, so a stored -1 is refused too.
            return DicTools.GetValueInt32(flag, "f", -1) != -1 || Reject("Invalid Flag Floor", flag, DataError.AStarFlagPosition);
        }
        catch (Exception exception) when (IsConversionFailure(exception))
        {
            return Reject("Invalid Flag Floor (crash)", flag, DataError.CorruptedAStarFlag, exception);
        }
    }

    private bool CheckSpace(Dictionary<string, object?> building, object? entry, HashSet<int> ids)
    {
        if (entry is not Dictionary<string, object?> space)
            return Reject("Crash when reading space", building, DataError.CorruptedAStarSpace, new InvalidCastException("The space is not a JSON object."));
        try
        {
            // Thrown to reach the catch below, so a missing list is refused in the same way as one
            // that cannot be converted.
            var listed = DicTools.GetValueListAsIntArray(space, "flags") ?? throw new FormatException("The space has no list of flags.");
            // Reject returns false, which both reports an unknown id and filters it out: with ids
            // 3 and 5 known, [3, 8, 5] becomes [3, 5]. The space is kept even if nothing remains.
            var known = Array.FindAll(listed, id => ids.Contains(id) || Reject("Flag pointed at doesn't exist", space, DataError.CorruptedAStarSpace));
            if (known.Length < listed.Length)
                Store(space, "flags", known);
            return true;
        }
        catch (Exception exception) when (IsConversionFailure(exception))
        {
            return Reject("Crash when reading flags", space, DataError.CorruptedAStarSpace, exception);
        }
    }
}
