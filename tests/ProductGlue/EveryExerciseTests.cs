using System.Text.RegularExpressions;
using Engine.Input;
using Engine.Machine;
using Engine.Objects;
using Engine.Storage;
using Engine.Time;
using InstructionsPlatform.Moments.Choices;
using InstructionsPlatform.Navigation;
using ProductGlue.Progress;

namespace ProductGlue.Tests;

/// <summary>Builds all paths that the sets' pages lead to, with the real model, panels and confetti.</summary>
public sealed class EveryExerciseTests : BuildingVisit
{
    [Theory]
    [MemberData(nameof(Paths))]
    public void Hasty_presses_build_every_model_to_its_end(string set, string model, string path)
    {
        Window.Open("Tests", offscreen: true);
        var visit = Begin(set, path, model);
        var hasEnded = false;
        visit.ExperienceExitBeginEvent += () =>
        {
            hasEnded = true;
            return Task.CompletedTask;
        };
        var slider = Scenes.FindAny<SliderControl>()!;
        for (var presses = 0; !hasEnded && Scenes.FindAny<ChoiceCardItem>() is null; presses++)
        {
            Assert.True(presses < 2000, $"It does not go on from {slider.GetProgressValue()}.");
            Hand.Strike((int)Key.Right);
            HandClock.Advance(presses % 5 * 0.1);
        }
        HandClock.Advance(5);
        var progress = new SkuProgressHelper(Guid.Empty.ToString()).GetProgress(set)!;
        Assert.True(progress.GetPath(model, path).IsCompleted());
    }

    public static TheoryData<string, string, string> Paths
    {
        get
        {
            var found = new TheoryData<string, string, string>();
            var addresses = Directory.GetFiles(Path.Combine(Folders.Packaged, "sets"), "set.json", SearchOption.AllDirectories)
                .SelectMany(file => Regex.Matches(File.ReadAllText(file), "\"zorvAddress\": \"(\\d+;[^;\"]+;[^\"]+)\"")
                    .Select(match => match.Groups[1].Value)).Distinct().Order();
            foreach (var address in addresses.Select(one => one.Split(';')))
                if (address[2] != "Duck or Boat") found.Add(address[0], address[1], address[2]);
            return found;
        }
    }
}
