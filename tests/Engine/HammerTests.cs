using System.Numerics;
using Engine.Controls;
using Engine.Input;
using Engine.Layout;
using Engine.Motion;
using Engine.Objects;
using Engine.Tests.Layout;
using Engine.Time;

namespace Engine.Tests;

/// <summary>
/// Random input on a page of all controls while its objects are created, destroyed, moved and copied, also from inside their own
/// hooks.
/// Nothing may fail, and the hooks of each component must be called in their order.
/// </summary>
public sealed class HammerTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    private readonly Sheet sheet = new(1280, 800);
    private readonly List<string> faults = [];
    private static readonly StateTable dance = new StateTable().State("Dance", new Clip("Dance", 0.3f, loops: true).CallAt(0.1f, "none")
        .Pose(static (thing, time) => thing.Place.LocalScale = new(1 + time / 10)));
    private static Random random = new();
    private static Action<string> complain = static _ => { };

    public HammerTests() => complain = faults.Add;

    public void Dispose()
    {
        sheet.Dispose();
        run.Dispose();
    }

    /// <summary>Checks which hook may come next, and changes the scene at random in some of them.</summary>
    private sealed class Witness : Component
    {
        [Designed] public SceneObject? Partner;
        private bool isCreated, isEnabled, isStarted, isDestroyed;

        protected override void Created() => Step(!isCreated && !isDestroyed, ref isCreated, true);
        protected override void Enabled() => Step(isCreated && !isEnabled && !isDestroyed, ref isEnabled, true);
        protected override void Started() => Step(isEnabled && !isStarted, ref isStarted, true);
        protected override void EachFrame() => Step(isEnabled && isStarted, ref isStarted, true);
        protected override void Late() => Step(isEnabled && isStarted, ref isStarted, true);
        protected override void Disabled() => Step(isEnabled, ref isEnabled, false);
        protected override void Destroyed() => Step(isCreated && !isEnabled && !isDestroyed, ref isDestroyed, true);
        protected override void ChildrenChanged() => Step(isCreated && !isDestroyed, ref isCreated, true);
        protected override void SizeChanged() => Step(isEnabled, ref isCreated, true);

        private void Step(bool isRight, ref bool state, bool now, [System.Runtime.CompilerServices.CallerMemberName] string hook = "")
        {
            if (!isRight) complain($"{this}: {hook} out of turn");
            state = now;
            if (random.Next(12) == 0) Disturb(random.Next(3) == 0 ? Object : Any());
        }
    }

    private static SceneObject Any()
    {
        var all = Scenes.FindAll<Component>(Inactive.Include);
        return all.Count == 0 ? Page() : all[random.Next(all.Count)].Object;
    }

    private static SceneObject Page() => Lifecycle.Build(() =>
    {
        var page = Canvas.New("Page", random.Next(3) == 0 ? random.Next(3) : null).Object;
        var view = page.PutScrollView("View");
        view.Rect.Fill(40, 40, 40, 40);
        var list = view.Content!;
        for (var i = 0; i < 4; i++)
        {
            var card = list.Put<Shape>($"Card {i}", shape => (shape.Corners, shape.Shadow) = (24, 4)).Object;
            card.Add<Row>(row => row.Spacing = 8);
            card.Add<Mask>();
            card.Add<UiGroup>();
            card.Add<Witness>(witness => witness.Partner = list);
            card.Add<Particles>(particles => (particles.Burst, particles.Loops, particles.PlaysWhenEnabled) = (3, true, true));
            card.Add<StateAnimator>(animator => animator.Table = dance);
            card.PutLabel("Label", "Hello 你好");
            card.PutButton("Button", "Press", icon: LineIcon.Plus).Clicked += () => Disturb(Any());
            card.PutToggle("Toggle").Changed += _ => Disturb(Any());
            card.PutSlider("Slider").Changed += _ => Touch();
            card.PutTextInput("Input").Changed += _ => Touch();
            card.PutDropDown("Choice", ["One", "Two", "Three"]).Changed += _ => Disturb(Any());
        }
        return page;

        static void Touch()
        {
            if (random.Next(20) == 0) Disturb(Any());
        }
    });

    private static void Disturb(SceneObject thing)
    {
        switch (random.Next(16))
        {
            case 0: thing.Destroy(); break;
            case 1: thing.DestroyNow(); break;
            case 2 or 3 or 4: thing.Active = !thing.Active; break;
            case 5: if (thing.Components.Count > 0) thing.Components[random.Next(thing.Components.Count)].On ^= true; break;
            case 6: if (thing.Components.Count > 0) thing.Components[random.Next(thing.Components.Count)].Destroy(); break;
            case 7: if (CountBelow(thing) < 60) thing.Copy(random.Next(3) == 0 ? thing : thing.Parent); break;
            case 8: if (CountBelow(thing) < 60) thing.CopyAsleep(thing.Parent); break;
            case 9 or 10:
                var target = Any();
                if (!target.IsUnder(thing)) thing.MoveUnder(target);
                break;
            case 11: thing.ChildIndex = random.Next(-1, 6); break;
            case 12: thing.Add<Witness>(); break;
            case 13: new SceneObject("New", thing).Add<Witness>(); break;
            case 14: if (thing.Place is UiRect rect) rect.SlideTo(new(random.Next(100)), 0.2).WhenCompleted(() => Disturb(Any())); break;
            case 15: if (thing.Place is UiRect marked) marked.LayoutNow(); break;
        }
    }

    private static int CountBelow(SceneObject thing) => thing.AllBelow<Component>(Inactive.Include).Count;

    [Theory]
    [InlineData(1), InlineData(2), InlineData(3), InlineData(4), InlineData(5), InlineData(6), InlineData(7), InlineData(8)]
    public void Random_input_and_changes_cause_no_errors(int seed)
    {
        random = new(seed);
        Page();
        for (var round = 0; round < 400; round++)
        {
            Poke();
            if (round % 5 == 0) Disturb(Any());
            if (round % 50 == 0) WakeAll();
            HandClock.Advance(HandClock.FrameTime * random.Next(3));
            if (round % 40 == 0) sheet.Draw();
            foreach (var root in Scenes.Active.Roots) Check(root, null);
            faults.AddRange(LoggedErrors.Take().Select(static error => error.Text + error.Stack));
            if (faults.Count > 0) Assert.Fail($"Round {round}: " + string.Join('\n', faults.Take(3)));
            if (Scenes.FindAll<Component>(Inactive.Include).Count > 1500) foreach (var root in Scenes.Active.Roots.ToArray())
                root.Destroy();
        }
    }

    /// <summary>Activates all objects again, as otherwise there would soon be nothing left to touch.</summary>
    private static void WakeAll()
    {
        foreach (var component in Scenes.FindAll<Component>(Inactive.Include))
        {
            if (component.IsGone) continue;
            component.Object.Active = component.On = true;
        }
        if (Scenes.FindAll<Control>().Count < 20) Page();
    }

    private static void Poke()
    {
        var (at, finger) = (new Vector2(random.Next(1280), random.Next(800)), random.Next(-3, 3));
        switch (random.Next(7))
        {
            case 0 or 1: Hand.Press(at, finger); break;
            case 2: Hand.Move(at, finger); break;
            case 3: Hand.Release(at, finger); break;
            case 4: RawInput.WheelTurned(new(random.Next(-3, 4), random.Next(-3, 4)), at); break;
            case 5: RawInput.KeyDown(random.Next(4, 90)); RawInput.KeyUp(random.Next(4, 90)); break;
            case 6: Hand.Type("aé你\U0001F600"[random.Next(3)..]); break;
        }
        if (random.Next(50) == 0) RawInput.ReleaseAll();
        var controls = Scenes.FindAll<Control>();
        if (controls.Count > 0 && random.Next(3) == 0) Hand.Press(Hand.Middle(controls[random.Next(controls.Count)].Rect), finger);
        if (random.Next(3) == 0) Hand.Release(at, finger);
    }

    private void Check(SceneObject thing, SceneObject? parent)
    {
        if (thing.Parent != parent) faults.Add($"{thing} does not know its parent");
        if (thing.IsGone || thing.IsLeaving) faults.Add($"{thing} has gone and is still listed");
        if (thing.ActiveInScene != (thing.Active && (parent?.ActiveInScene ?? true)))
            faults.Add($"{thing} is not as active as it should be");
        foreach (var child in thing.Children) Check(child, thing);
    }
}
