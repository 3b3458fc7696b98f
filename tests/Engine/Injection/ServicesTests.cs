using Engine.Injection;
using Engine.Objects;
using Engine.Time;

namespace Engine.Tests.Injection;

public sealed class ServicesTests : IDisposable
{
    private static readonly List<string> calls = [];
    private readonly EngineRun run = EngineRun.StartByHand();

    public ServicesTests() => calls.Clear();
    public void Dispose() => run.Dispose();

    private sealed class Recipe(Action<Recipe> install) : Installer
    {
        public override void InstallBindings() => install(this);
        public new Binding<T> Bind<T>() where T : class => base.Bind<T>();
        public new void Decorate<TService, TDecorator>() where TService : class
            where TDecorator : class, TService => base.Decorate<TService, TDecorator>();
    }

    private static Services Open(Action<Recipe> install) => Services.Open(new Recipe(install));

    private interface IOne { object Partner { get; } }
    private interface ITwo { object Partner { get; } }

    private sealed class One : IOne, IInitialize, IDisposable
    {
        public object Partner { get; private set; } = null!;
        public void InjectDependencies(ITwo two) => Partner = two;
        public void Initialize() => calls.Add("one begins");
        public void Dispose() => calls.Add("one ends");
    }

    private sealed class Two : ITwo, IInitialize, IDisposable
    {
        public object Partner { get; private set; } = null!;
        private void InjectDependencies(IOne one) => Partner = one;
        public void Initialize()
        {
            calls.Add("two begins");
            throw new InvalidOperationException("endpoint missing");
        }
        public void Dispose()
        {
            calls.Add("two ends");
            throw new InvalidOperationException();
        }
    }

    private sealed class Three : IInitialize, IDisposable
    {
        public void Initialize() => calls.Add("three begins");
        public void Dispose() => calls.Add("three ends");
    }

    [Fact]
    public void Services_that_ask_for_each_other_are_whole_and_their_hooks_keep_the_order_of_the_bindings()
    {
        var services = Open(recipe =>
        {
            recipe.Bind<Two>().ToInterfaces();
            recipe.Bind<One>().ToInterfaces();
            recipe.Bind<Three>();
        });
        Assert.Equal(["two begins", "one begins", "three begins"], calls);
        var one = services.Get<IOne>();
        Assert.Same(one, ((ITwo)one.Partner).Partner);

        calls.Clear();
        services.Dispose();
        Assert.Equal(["three ends", "one ends", "two ends"], calls);
        Assert.Equal(2, LoggedErrors.Take().Length); // the second service fails at its beginning and at its end
    }

    private sealed record Named(string First, string Second, Three? Service, int Number = 5);

    private interface IPictures { string Get(); }
    private sealed class Pictures : IPictures { public string Get() => "picture"; }
    private sealed class Framed(IPictures inner) : IPictures
    {
        private IOne? one;
        private void InjectDependencies(IOne? some) => one = some;
        public string Get() => $"framed {inner.Get()} {one is null}";
    }

    private sealed class Tile(Pictures pictures, string name)
    {
        public string Text => name + pictures.Get();
    }

    [Fact]
    public void Arguments_absent_services_decorators_and_factories_reach_constructors()
    {
        var services = Open(recipe =>
        {
            recipe.Bind<Three>().From((Three?)null);
            recipe.Bind<Named>().With("a", "b").NewEachTime();
            recipe.Bind<Pictures>().ToSelfAndInterfaces();
            recipe.Decorate<IPictures, Framed>();
            recipe.Bind<Tile>().NewEachTime();
        });
        Assert.Equal(new Named("a", "b", null), services.Get<Named>());
        Assert.NotSame(services.Get<Named>(), services.Get<Named>());
        Assert.Equal("framed picture True", services.Get<IPictures>().Get());
        Assert.Same(services.Get<IPictures>(), services.Get<IPictures>());
        Assert.Equal("x picture", services.Get<Func<string, Tile>>()("x ").Text);
        Assert.Null(services.Find<One>());
    }

    private sealed class View : Component
    {
        public IOne? One;
        public bool HadServiceWhenCreated;
        private void InjectDependencies(IOne one) => One = one;
        protected override void Created() => HadServiceWhenCreated = One is not null;
    }

    [Fact]
    public void Components_have_their_services_before_they_are_created()
    {
        Scenes.Add("UI.plovo", () =>
        {
            new SceneObject("view").Add<View>();
            Open(recipe =>
            {
                recipe.Bind<View>().FromFound();
                recipe.Bind<One>().ToInterfaces();
                recipe.Bind<Two>().ToInterfaces();
            });
        });
        var load = Scenes.Load("UI");
        HandClock.Advance(HandClock.FrameTime);
        Assert.True(load.Task.IsCompletedSuccessfully);
        var view = Services.Current!.Get<View>();
        Assert.True(view.HadServiceWhenCreated);
        Assert.True(view.Copy().HadServiceWhenCreated);

        Scenes.Add("Next.plovo", () => { });
        Scenes.Load("Next");
        HandClock.Advance(HandClock.FrameTime);
        Assert.Null(Services.Current);
        Assert.Equal(["one begins", "two begins", "two ends", "one ends"], calls);
        Assert.Equal(2, LoggedErrors.Take().Length);
    }

    private sealed class Bare : Component;

    private sealed class Ticker : IEachFrame, ILateFrame
    {
        public string Ticks = "";
        public void EachFrame() => Ticks += "e";
        public void LateFrame() => Ticks += "l";
    }

    [Fact]
    public void A_later_container_knows_the_earlier_ones_services_and_frame_hooks_end_with_theirs()
    {
        var small = Open(recipe => recipe.Bind<Ticker>());
        var large = Open(recipe => recipe.Bind<Bare>().FromNewObject().AtOnce());
        var ticker = large.Get<Ticker>();
        Assert.NotNull(Scenes.FindAny<Bare>());
        HandClock.Advance(2 * HandClock.FrameTime);
        small.Dispose();
        Assert.Null(Services.Current);
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal("elel", ticker.Ticks);
    }

    [Fact]
    public void A_pool_hands_out_what_it_has_and_grows_when_all_is_in_use()
    {
        var made = 0;
        var pool = new Pool<View>("Pool", first: 2, growth: 3, make: home => new SceneObject($"{++made}", home).Add<View>());
        Assert.Equal(2, made);
        var taken = new[] { pool.Take(), pool.Take() };
        Assert.All(taken, item => Assert.True(item.IsActiveAndOn));
        pool.Take();
        Assert.Equal(5, made);

        taken[0].Object.MoveUnder(null);
        pool.Return(taken[0]);
        pool.Return(taken[0]);
        Assert.False(taken[0].IsActiveAndOn);
        Assert.Same(taken[0], pool.Take());
        Assert.NotSame(taken[0], pool.Take());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Installers_are_found_automatically(bool isPrepared)
    {
        var small = Services.OpenSmall();
        Assert.Null(small.Find<Later>());
        if (isPrepared)
        {
            var preparation = Services.PrepareLarge();
            Assert.True(HandClock.AdvanceUntil(() => preparation.IsCompletedSuccessfully));
            Assert.Same(small, Services.Current);
        }
        var large = Services.OpenLarge();
        Assert.Same(small.Get<FromStart>(), large.Get<Later>().Start);
        Assert.Null(large.Find<string>());
    }

    /// <summary>A nested installer must not be found automatically.</summary>
    private sealed class OwnInstaller : Installer
    {
        public override void InstallBindings() => Bind<string>().From("nobody should find this");
    }
}

internal sealed class FromStart;

internal sealed class Later(FromStart start)
{
    public FromStart Start => start;
}

internal sealed class SmallInstaller : Installer
{
    public override bool IsNeededAtStart => true;
    public override void InstallBindings() => Bind<FromStart>();
}

internal sealed class LargeInstaller : Installer
{
    public override void InstallBindings() => Bind<Later>();
}
