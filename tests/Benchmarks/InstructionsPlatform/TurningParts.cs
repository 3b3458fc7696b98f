/*
 * Measures the frame rate while the parts of one step turn in the full-screen parts panel. The
 * base class loads the set and builds the control factory with the services from here. Turn then
 * picks a step with enough different parts, opens the timeline view at it, finds the panel inside
 * that view and shows it full-screen. After a pause it counts the pictures of each of five seconds
 * and checks every rate on its own.
 */
using System.Diagnostics;
using Engine.Layout;
using Engine.Time;
using InstructionsPlatform.Agents;
using InstructionsPlatform.Loading;
using InstructionsPlatform.PartsPanel;
using InstructionsPlatform.Services;
using InstructionsPlatform.Settings;
using InstructionsPlatform.Themes;
using InstructionsPlatform.Timeline;
using InstructionsPlatform.TimelineView;
using ModelToolkit.Model;
using ModelToolkit.Ostrel;

namespace Benchmarks.InstructionsPlatform;

/// <summary>The parts of a step turn on a card as large as the screen, by the machine's clock.</summary>
internal sealed class TurningParts() : TurningView("81201")
{
    private const int Seconds = 5, Parts = 5;

    protected override DependencyContainer Services()
    {
        var services = new DependencyContainer();
        services.Bind<IAudioManager>(new AudioManager());
        services.Bind<IZorvOstrelService>(new ZorvOstrelService(15, new NoContentKeys()));
        // These settings are not persisted, so a run does not depend on what an earlier one chose.
        services.Bind<IPlatformAppSettingsController>(new PlatformAppSettingsController(PersistenceFactory.CreateNoPersistence(),
            static () => new() { brickPreview = false }));
        return services;
    }

    protected override async Task Turn(TimelineContext timeline)
    {
        // Equal bricks count once: six bricks in four groups are not enough. First throws if no
        // step fits, which ends the benchmark with an error.
        var step = timeline.TimelineData.Steps.First(static step =>
            !step.HasSticker && step.EopBricks.DistinctBy(SceneBrickExtensions.GetGroupKey).Count() >= Parts);
        var children = new ControlFactory(this, this);
        var view = children.Create<IBaseTimelineViewControl, TimelineOptions>(new()
        {
            AppSettings = new ZorvAppSettings(),
            FranchiseManager = new(FranchiseData.Default()),
            TimelineContext = timeline,
            SkuInfo = new() { Id = "81201" },
            TimelineSelectionFlags = new(null, null),
        }, new(), Canvas.New("Experience").Rect);
        view.GoToStep(step.Name!);
        await Frames.Delay(1);
        // The view creates the panel itself, so it is asked for by its type. This only works once
        // the view exists and has gone to the step.
        var panel = ((DebugRequestResponse<IControl>)children.HandleDebugRequest(
            new DebugRequestControlActiveInstance { Type = typeof(ElementOverviewControl) })!).Result as IElementOverviewControl;
        panel!.Show(ElementOverviewState.Fullscreen);
        await Frames.Delay(2);
        for (var second = 0; second < Seconds; second++)
        {
            var pictures = 0;
            var longest = 0.0;
            var begun = Stopwatch.GetTimestamp();
            var work = Environment.CpuUsage.TotalTime;
            // The start of a frame is taken anew after each picture, so the longest time is that
            // of a single frame and not a sum.
            for (var last = begun; Stopwatch.GetElapsedTime(begun).TotalSeconds < 1; last = Stopwatch.GetTimestamp(), pictures++)
            {
                await Frames.Next();
                longest = Math.Max(longest, Stopwatch.GetElapsedTime(last).TotalMilliseconds);
            }
            var rate = pictures / Stopwatch.GetElapsedTime(begun).TotalSeconds;
            // Only the average rate is checked; the longest frame is printed because an average
            // can hide a single stutter.
            Limits.Check(rate >= 30,
                $"  {Parts} parts: {rate:0} pictures a second (wanted: 30), the longest {longest:0} ms, " +
                    $"{(Environment.CpuUsage.TotalTime - work).TotalMilliseconds / pictures:0} ms of all processors each");
        }
    }
}
