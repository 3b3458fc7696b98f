using Engine.Storage;
using Engine.Time;
using LocalServices.Hosting;
using ModelToolkit.Assets;
using ModelToolkit.Storage;

namespace ModelToolkit.Tests.Assets;

public sealed class AssetTests : ContentTest
{
    [Fact]
    public void A_document_comes_from_the_web_once_and_then_from_disk_in_the_same_frame()
    {
        var address = Serve("a.json", "\uFEFF{\"a\":1}");
        var first = Json(address);
        Assert.Equal(EntityStatus.Complete, Load(first));
        Assert.Equal("{\"a\":1}", first.JsonText);

        using var offline = Services.Faults.Offline();
        DataDiskCache.DestroyInstance(); // as after a restart of the program
        var second = Json(address);
        var frame = -1L;
        Loop.Next(Phase.Routines, () => Operator.ScheduleSingle(second, (_, _) => frame = Clock.Frame, 1));
        HandClock.Advance(HandClock.FrameTime);
        Assert.Equal((Clock.Frame, "{\"a\":1}"), (frame, second.JsonText));
        Assert.Null(second.WebRequest);

        DataDiskCache.CachePreferences.DataAccessMethod = DataAccessMethod.CacheOnly;
        Assert.Equal(EntityStatus.FailedData, Load(Json(address + "?missing")));
    }

    [Fact]
    public void A_log_in_page_of_the_network_is_not_taken_for_a_document()
    {
        var (json, xml) = (Serve("a.json", "{}"), Serve("a.xml", "<!DOCTYPE a><a/>"));
        using (Services.Faults.On("content", "", new Fault.LogInPage()))
        {
            Assert.Equal(EntityStatus.FailedData, Load(Json(json)));
            Assert.Equal(EntityStatus.FailedData, Load(new XmlAsset(new() { FullUrl = xml, SaveToDisk = true })));
        }
        Assert.Empty(DataDiskCache.Instance.CacheEntries);
        Assert.Equal(EntityStatus.Complete, Load(Json(json)));
        Assert.Equal(EntityStatus.Complete, Load(new XmlAsset(new() { FullUrl = xml, SaveToDisk = true })));
        Assert.Equal(2, DataDiskCache.Instance.CacheEntries.Count);
    }

    [Fact]
    public void A_damaged_or_vanished_copy_is_downloaded_again()
    {
        var address = Serve("a.json", "[\"right\"]");
        Load(Json(address));
        foreach (var spoil in (Action<string>[])[file => File.WriteAllText(file, "[\"wrong\"]"), File.Delete])
        {
            spoil(DataDiskCache.Instance.GetEntryFilePath(address));
            var asset = Json(address);
            Assert.Equal(EntityStatus.Complete, Load(asset));
            Assert.Equal("[\"right\"]", asset.JsonText);
            Assert.True(DataDiskCache.Instance.Exists(address));
        }
        File.Delete(DataDiskCache.Instance.GetEntryFilePath(address));
        DataDiskCache.CachePreferences.DataAccessMethod = DataAccessMethod.CacheOnly;
        Assert.Equal(EntityStatus.FailedData, Load(Json(address)));
    }

    [Fact]
    public void A_lost_connection_is_tried_three_times_but_a_refusal_is_final()
    {
        var address = Serve("a.json", "{}");
        using (Services.Faults.On("content", "/files/a.json", new Fault.Cut(AfterBytes: 1), times: 2))
        {
            var asset = Json(address);
            Assert.Equal(EntityStatus.Complete, Load(asset));
            Assert.Equal((2, 160f), (asset.RetryAttempts, asset.Args.Timeout));
        }
        DataDiskCache.Instance.Delete(address);
        using (Services.Faults.Offline()) Assert.Equal(EntityStatus.FailedData, Load(Json(address)));
        foreach (var code in (int[])[403, 404, 500])
        {
            using var fault = Services.Faults.On("content", "/files", new Fault.Status(code));
            var asset = Json(address);
            Assert.Equal((EntityStatus.FailedNetwork, 0, (long)code), (Load(asset), asset.RetryAttempts, asset.responseCode));
        }
        Assert.True(Asset.AuthRequired);
        using (Services.Faults.On("content", "/files", new Fault.Status(204)))
            Assert.Equal(EntityStatus.FailedData, Load(Json(address)));
        var missing = Json(new Uri(Path.Combine(Folders.User, "missing.json")).AbsoluteUri);
        Assert.Equal((EntityStatus.FailedData, 1), (Load(missing), missing.RetryAttempts)); // it does not come by asking again
    }

    [Theory]
    [InlineData("""{"a":[1,2""")]
    [InlineData("""{"a":""")]
    [InlineData("""{"a":1}{""")]
    [InlineData("  ")]
    public void Half_a_document_is_not_kept(string text)
    {
        var asset = Json(Serve("half.json", text));
        Assert.Equal(EntityStatus.FailedData, Load(asset));
        Assert.False(DataDiskCache.Instance.Exists(asset.OriginalURL));
    }

    [Fact]
    public void A_slow_answer_meets_its_time_out()
    {
        var address = Serve("a.json", "{}");
        using var slow = Services.Faults.On("content", "/files", new Fault.Slow(30));
        var patient = Json(address, saved: false);
        Assert.Equal((EntityStatus.Complete, 0), (Load(patient), patient.RetryAttempts));
        var hasty = Json(address);
        hasty.Args.Timeout = 10; // the time-out doubles with each attempt: 10, 20, 40
        Assert.Equal((EntityStatus.Complete, 2), (Load(hasty), hasty.RetryAttempts));
    }

    [Theory]
    [InlineData("http://127.0.0.1/a/", "http://127.0.0.1/a?Platform=android")]
    [InlineData("http://127.0.0.1/a?b=c", "http://127.0.0.1/a?b=c&Platform=android")]
    public void Addresses_take_the_queries_that_have_a_value(string url, string address)
    {
        using var offline = Services.Faults.Offline();
        var asset = new JsonAsset(new() { FullUrl = url, Queries = new() { ["Revision"] = "", ["Platform"] = "android" } });
        Asset.RetryCount = 1;
        Load(asset);
        Assert.Equal(address, asset.OriginalURL);
        asset.Args.QueriesTuple = [("q", "1&2#3 ü!")];
        asset.Args.SuppressResponseCode = true;
        Load(asset);
        Asset.RetryCount = 3;
        var joint = url.Contains('?') ? '&' : '?';
        Assert.Equal(url.TrimEnd('/') + joint + "suppressResponseCodes=true&Platform=android&q=1%262%233%20ü!", asset.OriginalURL);
        Assert.Equal(EntityStatus.FailedData, Load(Json("no address")));
    }

    [Fact]
    public void A_document_is_sent_although_its_address_is_cached()
    {
        var address = $"{Services.AddressOf("content")}/posts/sent.json";
        var key = new OrderedDictionary<string, string> { ["X-ZEKO-EdgeAuth"] = Content.Keys.Issue() };
        DataDiskCache.Instance.SaveRawData(address, "{}"u8.ToArray());
        var sent = new JsonAsset(new()
        {
            FullUrl = address,
            OperationType = HTTPMethod.POST,
            SaveToDisk = true,
            CustomHeaders = key,
        }, "[\"news\"]", forceComplete: false);
        Assert.Equal(EntityStatus.Complete, Load(sent));
        var read = Json(address + "?new");
        Assert.Equal(EntityStatus.Complete, Load(read));
        Assert.Equal(("[\"news\"]", "[\"news\"]"), (sent.JsonText, read.JsonText));
        Assert.Equal("{}"u8, DataDiskCache.Instance.LoadRawBytes(address)!);
        // The text of other documents is replaced by the answer, and here the answer is empty.
        var asked = new XmlAsset(new() { FullUrl = address, OperationType = HTTPMethod.POST, CustomHeaders = key },
            "<question/>")
        { EntityStatus = EntityStatus.Init };
        Assert.Equal((EntityStatus.FailedData, "<question/>"), (Load(asked), asked.XmlText));
        Assert.Equal(EntityStatus.FailedData, Load(new AudioAsset(new() { FullUrl = address, OperationType = HTTPMethod.POST })));
        Assert.Contains("We don't support upload", Assert.Single(LoggedErrors.Take()).Text);
    }
}
