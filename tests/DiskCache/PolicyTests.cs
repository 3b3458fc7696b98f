/*
 * Tests the eviction policies first on fixed entries and then inside a real store. A policy gets
 * the entries and a capacity and returns those to evict; the store calls it after a write or from
 * its polling. `Orders` feeds two theories with the same policies, and tests that depend on time
 * move the clock by hand.
 */
using DiskCache.Policies;
using DiskCache.Store;
using Engine;
using Engine.Time;

namespace DiskCache.Tests;

public sealed class PolicyTests
{
    private static readonly DateTime day = new(2026, 5, 4, 12, 0, 0, DateTimeKind.Local);

    /// <summary>
    /// An entry with fixed values; `Refresh` does nothing, so the shared `entries` stay the same
    /// for each policy.
    /// </summary>
    private sealed record Entry(string Key, ulong Size, int Accessed, ulong CreationTime, ulong AccessCount) : ICacheEntry<string>
    {
        public DateTime LastAccessed => day.AddSeconds(Accessed);
        public void Refresh() { }
    }

    // Each of the three orders differs: a was used last, b is the newest, c was read most often.
    private static readonly Entry[] entries = [new("a", 10, 3, 1, 2), new("b", 10, 1, 3, 1), new("c", 10, 2, 2, 3)];

    /// <summary>
    /// The string lists the keys from the first kept to the first evicted. For `LruCachePolicy` the
    /// access times 3, 2, 1 belong to a, c, b, hence "acb"; `FifoCachePolicy` keeps the newest, so
    /// the creation times 3, 2, 1 give "bca".
    /// </summary>
    public static TheoryData<ICachePolicy<string>, string> Orders => new()
    {
        { new LruCachePolicy<string>(), "acb" },
        { new MruCachePolicy<string>(), "bca" },
        { new FifoCachePolicy<string>(), "bca" },
        { new LifoCachePolicy<string>(), "acb" },
        { new LfuCachePolicy<string>(), "cab" },
        { new MfuCachePolicy<string>(), "bac" },
    };

    [Theory, MemberData(nameof(Orders), DisableDiscoveryEnumeration = true)]
    public void Each_policy_keeps_the_front_of_its_order(ICachePolicy<string> policy, string order)
    {
        for (var kept = 1; kept <= 3; kept++)
        {
            // The extra 9 bytes are one too few for another entry of 10: a capacity of 19 keeps
            // one entry, 29 two and 39 all three.
            var expired = policy.GetExpiredEntries(entries, (ulong)kept * 10 + 9).Select(entry => entry.Key);
            // Expired entries are reported in the order in which they were added.
            Assert.Equal(order[kept..].Order(), expired.Select(key => key[0]));
        }
        // The walk ends at the first entry that does not fit, even when a smaller one follows.
        Entry[] equal = [new("x", 10, 0, 0, 0), new("y", 300, 0, 0, 0), new("z", 5, 0, 0, 0)];
        // The three tie in each order and so keep their given sequence. x takes 10 of 100 bytes
        // and y with 300 ends the walk, so z goes too, although 15 bytes would fit.
        Assert.Equal(["y", "z"], policy.GetExpiredEntries(equal, 100).Select(entry => entry.Key));
        Assert.Throws<ArgumentNullException>("entries", () => policy.GetExpiredEntries(null!, 0));
        Assert.StartsWith("The maximum storage capacity must be non-zero.",
            Assert.Throws<ArgumentOutOfRangeException>("maximumStorageCapacity", () => policy.GetExpiredEntries([], 0)).Message);
    }

    [Fact]
    public void Time_spans_evict_whatever_the_capacity()
    {
        using var run = EngineRun.StartByHand();
        var now = (ulong)new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds();
        // Creation times are Unix seconds. An age of exactly 60 is still kept, and a time in the
        // future must not wrap round to a huge unsigned age.
        Entry[] ages = [new("old", 1, 0, now - 61, 0), new("edge", 1, 0, now - 60, 0), new("ahead", 1, 0, now + 5, 0)];
        Assert.Equal(["old"], new FixedTimespanCachePolicy<string>(TimeSpan.FromSeconds(60)).GetExpiredEntries(ages, 100)
            .Select(entry => entry.Key));

        var (read, unread) = (new CacheEntry<string>("read", 1), new CacheEntry<string>("unread", 1));
        HandClock.Advance(50);
        read.Refresh();
        HandClock.Advance(20);
        // After 70 seconds "unread" has been idle for all of them, but "read" for just 20, so only
        // the first exceeds the 60.
        Assert.Equal([unread], new SlidingTimespanCachePolicy<string>(TimeSpan.FromSeconds(60)).GetExpiredEntries([unread, read], 100));

        var error = Assert.Throws<ArgumentOutOfRangeException>("timeSpan",
            () => new SlidingTimespanCachePolicy<string>(TimeSpan.FromSeconds(-1)));
        Assert.StartsWith("Expiration time spans must be non-negative and non-zero. The given timespan was instead -00:00:01",
            error.Message);
    }

    [Theory, MemberData(nameof(Orders), DisableDiscoveryEnumeration = true)]
    public void A_full_store_evicts_just_what_its_policy_names(ICachePolicy<string> policy, string order)
    {
        using var run = EngineRun.StartByHand();
        using var folder = new CacheFolder();
        // All steps together advance the clock by less than a day, so polling never evicts and
        // each removal comes from `Set`.
        using var cache = new DiskCache<string>(folder.Path, policy, 300, pollingInterval: TimeSpan.FromDays(1));
        string[] expected = [];
        var evicted = new List<string>();
        // Runs inside the event for the new or changed entry, before the store evicts, and so asks
        // the policy about the same entries that the store will pass to it.
        void Ask(object? sender, ICacheEntry<string> added) =>
            expected = [.. policy.GetExpiredEntries(cache.EntryLookup.Values, cache.MaximumStorageCapacity)
                .Select(entry => entry.Key).Order()];
        cache.EntryAdded += Ask;
        cache.EntryUpdated += Ask;
        cache.EntryRemoved += (_, entry) => evicted.Add(entry.Key);
        var random = new Random(order[0]);
        for (var step = 0; step < 300; step++)
        {
            expected = [];
            evicted.Clear();
            // Takes the last two characters, " 7" or "13", which gives 20 possible keys.
            var key = $"{step} {random.Next(20)}"[^2..];
            // The step at the end makes each content unique.
            cache.Set(key, new string('x', random.Next(1, 60)) + step);
            Assert.Equal(expected, evicted.Order());
            // Creation times count whole seconds, so more than one second must pass for two
            // entries to differ.
            HandClock.Advance(1.1);
            // Gives all entries different access counts, as equal ones could be evicted in any order.
            foreach (var read in (string[])[key, cache.EntryLookup.Keys.ElementAtOrDefault(random.Next(5)) ?? key])
            {
                // The key just written may itself have been evicted.
                if (!cache.EntryLookup.TryGetValue(read, out var entry)) continue;
                // Reads one to eight times, then goes on until no other entry has the same count;
                // the entry itself is included in `Count`, hence the comparison with 1.
                for (var i = random.Next(1, 9); i > 0
                    || cache.EntryLookup.Values.Count(other => other.AccessCount == entry.AccessCount) > 1; i--) cache.Get(read);
                HandClock.Advance(1.1);
            }
        }
    }

    [Fact]
    public async Task The_store_evicts_after_a_write_and_by_itself()
    {
        using var run = EngineRun.StartByHand();
        using var folder = new CacheFolder();
        using (var small = folder.Open(capacity: 10))
        {
            small.Set("a", "12345");
            HandClock.Advance(1);
            small.Set("b", "1234");
            HandClock.Advance(1);
            small.Get("a");
            HandClock.Advance(1);
            // 5 + 4 + 3 bytes exceed 10. b has gone unused the longest, and without it 8 bytes
            // remain.
            small.Set("c", "123");
            Assert.Equal(["a", "c"], small.EntryLookup.Keys.Order());
        }

        using var cache = new DiskCache<string>(folder.Path, new SlidingTimespanCachePolicy<string>(TimeSpan.FromSeconds(30)), 1000);
        cache.Set("passing", "value");
        var gone = new TaskCompletionSource();
        // `TrySetResult` tolerates further removals, where `SetResult` would throw on the second.
        cache.EntryRemoved += (_, _) => gone.TrySetResult();
        // The test makes no more calls to the cache, so only its own polling can remove the entry.
        Assert.True(HandClock.AdvanceUntil(() => gone.Task.IsCompleted, atMost: 100_000));
        await gone.Task;
        Assert.Empty(cache.EntryLookup);
    }
}
