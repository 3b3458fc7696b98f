using Engine;
using Engine.Time;
using Foundation.Caching;
using Foundation.Logging;

namespace Foundation.Tests.Caching;

public sealed class CacheTests : IDisposable
{
    private readonly EngineRun run = EngineRun.StartByHand();
    public void Dispose() => run.Dispose();

    [Fact]
    public void Both_caches_keep_the_first_value_and_refuse_none()
    {
        using var heard = new HeardLog(LogLevel.WARN);
        foreach (var cache in new ICache<string>[] { new Cache<string>(), new TimedCache<string>(600) })
        {
            Assert.Equal("one", cache.Set("a", "one"));
            Assert.Equal("two", cache.Set("a", "two"));
            Assert.Null(cache.Set("b", null));
            Assert.Equal("one", cache.Get("a"));
            Assert.False(cache.IsCached("b"));

            using var values = cache.Get(["a", "b"]).GetEnumerator();
            Assert.True(values.MoveNext());
            Assert.Equal("one", values.Current);
            Assert.Throws<KeyNotFoundException>(() => values.MoveNext());

            cache.Remove("a");
            Assert.Throws<KeyNotFoundException>(() => cache.Get("a"));
        }
        Assert.Equal(2, heard.Records.Count(record => record.Text == "[Set] Cache value is null. Value will not be cached. Key: b."));
        var sizes = new Cache<float>();
        sizes.Set("empty", 0);
        Assert.True(sizes.IsCached("empty"));
    }

    [Fact]
    public void Entries_live_until_their_second_and_can_then_be_set_anew()
    {
        var cache = new TimedCache<string>(600);
        cache.Set("asked", "old");
        cache.Set("taken", "old");
        HandClock.Advance(599);
        Assert.True(cache.IsCached("asked"));
        cache.Set("asked", "too early");
        HandClock.Advance(1.1);
        Assert.Null(cache.Get("taken"));
        Assert.Throws<KeyNotFoundException>(() => cache.Get("taken"));
        Assert.False(cache.IsCached("asked"));
        cache.Set("asked", "new");
        Assert.Equal("new", cache.Get("asked"));
    }
}
