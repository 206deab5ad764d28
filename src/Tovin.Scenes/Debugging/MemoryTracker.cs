/*
 * Compares two censuses of the loaded scene elements and writes the difference as a text or CSV
 * report. SnapshotReferenceMemoryState keeps a census in a static field;
 * CompareMemoryStateToSnapshot takes a fresh one, matches the two by id and by name, and leaves
 * the stored one in place, so several comparisons can share one baseline. A census holds only
 * names and numbers, never the elements, so it keeps none of them alive.
 */
using System.Runtime.CompilerServices;
using Tovin.Scenes.Atlases;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Debugging;

/// <summary>Finds what stays in memory: note the scene's elements, do something, then write what has come and gone into a file.</summary>
public static class MemoryTracker
{
    private static readonly string Rule = new('#', 66);
    private static readonly string Dashes = new('-', 66);

    /// <summary>
    /// Starts empty, so a comparison without a snapshot lists every element as new and gives the
    /// full sizes as deltas.
    /// </summary>
    private static Census m_snapshot = new([], 0, 0, 0);
    /// <summary>
    /// Counts from 0 again in each process, so a new run overwrites reports of the same number in
    /// that directory.
    /// </summary>
    private static int m_nFileNumber;

    public static void SnapshotReferenceMemoryState() => m_snapshot = TakeCensus();

    /// <summary>Writes "MemStats_00.txt", then "MemStats_01.txt" and so on, into the working directory.</summary>
    public static void CompareMemoryStateToSnapshot(bool bFindObjectsLost, bool bFormatCSV)
    {
        var now = TakeCensus();
        var oldIds = m_snapshot.entries.Select(entry => entry.id).ToHashSet();
        var oldNames = m_snapshot.entries.Select(entry => entry.name).ToHashSet();
        var newById = Array.FindAll(now.entries, entry => !oldIds.Contains(entry.id));
        // Leaves out a new element that shares its name with an old one: a second "Tree" is listed
        // by ID but not here.
        var newByName = Array.FindAll(now.entries, entry => !oldNames.Contains(entry.name));
        // Stays empty unless asked for, and the delta at the end then counts the new objects
        // alone.
        Entry[] lost = bFindObjectsLost ? [.. m_snapshot.entries.ExceptBy(now.entries.Select(entry => entry.id), entry => entry.id)] : [];

        using var file = File.CreateText($"MemStats_{m_nFileNumber++:00}.txt");
        WriteHead(file, now);
        var header = bFormatCSV ? "Type;ID;Name;Genration;Memory" : "";
        WriteBlock(file, "New objects (by ID)", header, newById, entry => entry.AsNew(bFormatCSV));
        WriteBlock(file, "New objects (by name)", header, newByName, entry => entry.AsNew(bFormatCSV));
        if (bFindObjectsLost)
            WriteBlock(file, "Objects lost", bFormatCSV ? "Type;ID;Name" : "", lost, entry => entry.AsLost(bFormatCSV));
        file.WriteLine($"\nDelta objects : {newById.Length - lost.Length}");
    }

    private static void WriteHead(StreamWriter file, Census now)
    {
        file.WriteLine(Rule);
        file.WriteLine($"Added {m_snapshot.entries.Length} objects");
        file.WriteLine(Rule);
        file.WriteLine($"Profiler.usedHeapSize={now.usedHeapSize}, delta={now.usedHeapSize - m_snapshot.usedHeapSize}");
        file.WriteLine($"GC.TotalCommittedBytes={now.managedHeapSize}, delta={now.managedHeapSize - m_snapshot.managedHeapSize}");
        file.WriteLine($"GC.GetTotalMemory={now.managedUsedSize}, delta={now.managedUsedSize - m_snapshot.managedUsedSize}");
        file.WriteLine("MemoryDump :");
    }

    private static void WriteBlock(StreamWriter file, string title, string header, Entry[] entries, Func<Entry, string> describe)
    {
        file.WriteLine($"\n{title} : {entries.Length}");
        file.WriteLine(Dashes);
        // Each description brings its own leading line break, so the header, even an empty one,
        // keeps a line to itself.
        file.WriteLine(header + string.Concat(entries.Select(describe)));
    }

    private static Census TakeCensus()
    {
        // The collection also unloads the assets that nothing uses any more.
        var used = GC.GetTotalMemory(forceFullCollection: true);
        // Runs after the forced collection, so the generations are those the survivors have
        // reached, and the entries built here are not in the total already measured.
        var entries = Scene.current.FindAllLoaded<SceneElement>()
            .Select(element => new Entry(element.GetType().Name, element.instanceId, element.name, GC.GetGeneration(element), DataSize(element)));
        // The first size is the working set of the whole process, not of a heap.
        return new Census([.. entries], Environment.WorkingSet, GC.GetGCMemoryInfo().TotalCommittedBytes, used);
    }

    /// <summary>The runtime tells no object's size: this counts the bytes of what can be large, vertices and pixels.</summary>
    private static long DataSize(SceneElement element) => element switch
    {
        Mesh mesh => SizeOf(mesh.vertices) + SizeOf(mesh.normals) + SizeOf(mesh.uv) + SizeOf(mesh.uv2) + SizeOf(mesh.colors) + SizeOf(mesh.triangles),
        RgbTexture texture => 3L * texture.width * texture.height,
        _ => 0,
    };

    /// <summary>
    /// Counts the elements alone, without the array's own header: 1000 ints give 4000.
    /// </summary>
    private static long SizeOf<T>(T[] values) => values.LongLength * Unsafe.SizeOf<T>();

    private sealed record Census(Entry[] entries, long usedHeapSize, long managedHeapSize, long managedUsedSize);

    private sealed record Entry(string type, int id, string name, int generation, long size)
    {
        /// <summary>
        /// The CSV fields must keep the order of the header in CompareMemoryStateToSnapshot.
        /// </summary>
        public string AsNew(bool csv) =>
            csv ? $"\n{type};{id};{name};{generation};{size}" : $"\n+ {type} [{id}] --> {name} generation : {generation} mem : {size}";

        public string AsLost(bool csv) => csv ? $"\n{type};{id};{name}" : $"\n - {type} [{id}] --> {name}";
    }
}
