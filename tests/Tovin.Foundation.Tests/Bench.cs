namespace Tovin.Foundation.Tests;
public class Bench(ITestOutputHelper o)
{
    [Fact]
    public void Run()
    {
        var events = Enumerable.Range(0, 10000).Select(i => new Dictionary<string, object?> {
            ["id"]=(long)i, ["source_id"]=12L, ["title"]="Cours d'économie n° "+i, ["description"]="Une \"longue\" description\nsur deux lignes, avec des accents éàè "+i,
            ["start"]="2026-03-04T10:00:00+01:00", ["end"]="2026-03-04T12:00:00+01:00", ["all_day"]=false, ["color"]="#FF7F00", ["energy"]=0.35, ["location"]=null,
            ["tags"]=new List<object?>{1L,2L,3L}, ["recurrence"]=new Dictionary<string,object?>{["freq"]="weekly",["interval"]=1L,["until"]=null}, ["created_at"]="2026-01-01T00:00:00Z", ["updated_at"]="2026-01-01T00:00:00Z"}).ToList();
        for (int k=0;k<4;k++){
        var sw=System.Diagnostics.Stopwatch.StartNew(); var text=JSON.Serialize(events); var w=sw.ElapsedMilliseconds; sw.Restart(); var a0=GC.GetAllocatedBytesForCurrentThread(); JSON.Deserialize(text); 
        o.WriteLine($"{text.Length} write {w} read {sw.ElapsedMilliseconds} ms alloc {(GC.GetAllocatedBytesForCurrentThread()-a0)/1000000} MB");
        sw.Restart(); System.Text.Json.JsonDocument.Parse(text); o.WriteLine("stj doc "+sw.ElapsedMilliseconds);}
    }
}
