/*
 * Splits the reading of the large set into stages and prints the time, allocated bytes and gen 0
 * collections of each, for versions 7 and 9. The first two stages are plain XML reading to compare
 * with; "bricks" and "model" start from a tree loaded once beforehand, while "all" starts from the
 * bytes.
 */
using System.Xml.Linq;
using System.Xml;
using InstructionsLibrary;
using InstructionsLibrary.Reading;
using InstructionsLibrary.DerivedData;
namespace Benchmarks.InstructionsLibrary;
internal sealed class TmpBenchmark : IBenchmark
{
    public void Run()
    {
        foreach (var v in new[]{7,9}) {
        // Write is private and found by its name, so renaming it still compiles but fails here.
        var file = (byte[])typeof(InstructionFileBenchmark).GetMethod("Write", System.Reflection.BindingFlags.NonPublic|System.Reflection.BindingFlags.Static)!.Invoke(null, [v])!;
        // Sixty calls warm up first. Measure then makes 15 timed calls and one untimed, hence the
        // division by 16.
        void M(string n, Action a){ for(int i=0;i<60;i++) a(); var g=GC.CollectionCount(0); var b=GC.GetAllocatedBytesForCurrentThread(); a(); b=GC.GetAllocatedBytesForCurrentThread()-b; g=GC.CollectionCount(0); var t=Measure.Milliseconds(a, 15); g=GC.CollectionCount(0)-g; Console.WriteLine($"{v} {n,-12} {t:0.0} ms  {b/1e6:0.0} MB  gen0 {g/16.0:0.0}"); }
        M("xdoc", () => XDocument.Load(new MemoryStream(file)));
        M("reader", () => { using var r = XmlReader.Create(new MemoryStream(file), new XmlReaderSettings{DtdProcessing=DtdProcessing.Ignore, IgnoreWhitespace=true}); while(r.Read()){} });
        M("tree", () => Element.LoadDocument(new MemoryStream(file)));
        var root = Element.LoadDocument(new MemoryStream(file)).Child("QBXF")!;
        M("bricks", () => LoaderFactory.Create(root).CreateModel(root));
        M("model", () => LoaderFactory.Create(root).CreateBuildingExperience(root));
        M("all", () => BuildingExperienceFactory.Create(new MemoryStream(file), out _));
        }
    }
}
