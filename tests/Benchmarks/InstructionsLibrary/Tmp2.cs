/*
 * Builds the model of the version 9 set 1,200 times from one tree loaded beforehand and prints
 * nothing, so nearly all its work is CreateBuildingExperience.
 */
using InstructionsLibrary;
using InstructionsLibrary.Reading;
namespace Benchmarks.InstructionsLibrary;
internal sealed class ProfBenchmark : IBenchmark
{
    public void Run()
    {
        var file = (byte[])typeof(InstructionFileBenchmark).GetMethod("Write", System.Reflection.BindingFlags.NonPublic|System.Reflection.BindingFlags.Static)!.Invoke(null, [9])!;
        var root = Element.LoadDocument(new MemoryStream(file)).Child("QBXF")!;
        for (int i=0;i<1200;i++) LoaderFactory.Create(root).CreateBuildingExperience(root);
    }
}
