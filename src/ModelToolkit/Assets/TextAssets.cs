using System.Text;
using System.Text.RegularExpressions;
using Engine.Storage;
using Engine.Web;
using Foundation.Logging;
using Foundation.Text;
using ModelToolkit.Storage;
using Newtonsoft.Json;

namespace ModelToolkit.Assets;

/// <summary>A document that is kept as its text.</summary>
public abstract class TextAsset(AssetArgs args) : Asset(args)
{
    // Taken over when the answer as a whole is good: a second attempt may have to send the old text again.
    private string? received;

    internal string? Text { get; private protected set; }
    protected override bool CanUpload => true;

    /// <summary>Fails when the text is no document of this kind.</summary>
    private protected abstract void Check(string text);
    private protected abstract string WrongDataMessage { get; }

    internal void SetText(string text) => Text = text;

    public override void UnloadResources()
    {
        Text = null;
        EntityStatus = EntityStatus.Init;
    }

    protected override void CreateRequest(string url) => WebRequest = new WebCall(new HttpMethod(Args.OperationType.ToString()), url);

    protected override byte[]? GetPostData() => Text is null ? null : Encoding.UTF8.GetBytes(Text);

    protected override void PrepareContent(byte[] answer)
    {
        received = null;
        var text = Decode(answer);
        // A network may answer with its log-in page instead.
        Check(text);
        received = text;
    }

    protected override bool OnFinishedSuccessful()
    {
        // Cached texts were checked when they were downloaded.
        if (HasCachedData) received = DataDiskCache.Instance.LoadRawBytes(OriginalURL) is { } bytes ? Decode(bytes) : null;
        if (string.IsNullOrEmpty(received))
        {
            RecordWrong(WrongDataMessage);
            return false;
        }
        (Text, received) = (received, null);
        return true;
    }

    private static string Decode(byte[] bytes) => Encoding.UTF8.GetString(bytes).TrimStart('\uFEFF');
}

public sealed class XmlAsset : TextAsset
{
    public XmlAsset(AssetArgs args) : base(args) { }

    /// <summary>Without a text, only a packaged file can still be fetched.</summary>
    public XmlAsset(AssetArgs args, string? xmlText) : base(args)
    {
        Text = xmlText;
        if (xmlText is not null) EntityStatus = EntityStatus.Complete;
        else MarkedInvalid = !args.FullUrl.StartsWith(Folders.Packaged, StringComparison.Ordinal);
    }

    public string? XmlText => Text;

    public override string GetHumanifiedName() => "XML";

    private protected override string WrongDataMessage =>
        $"Wrong XML data for ID {(Args.ID != "" ? Args.ID : Args.Queries?.FirstOrDefault().Value)}";

    private protected override void Check(string text)
    {
        using var reader = text.ReadXml();
        while (reader.Read()) { }
    }
}

public sealed class JsonAsset : TextAsset
{
    public JsonAsset(AssetArgs args) : base(args) { }

    /// <summary>A text that is not forced to be complete is there to be sent.</summary>
    public JsonAsset(AssetArgs args, string? jsonText, bool forceComplete) : base(args)
    {
        Text = jsonText;
        if (jsonText is null) MarkedInvalid = true;
        else if (forceComplete) EntityStatus = EntityStatus.Complete;
    }

    public string? JsonText => Text;

    /// <summary>The content of a document that is one JSON text.</summary>
    public string UnescapedJsonText => Regex.Unescape(Text ?? "\"\"")[1..^1];

    private protected override string WrongDataMessage => $"Wrong JSON data with ID: {Args.ID}";
    private protected override string? NoContentMessage => "There is no such BI on the selected environment";

    // A text that was sent stays, whatever the answer is.
    protected override void PrepareContent(byte[] answer)
    {
        if (Args.OperationType != HTTPMethod.POST) base.PrepareContent(answer);
    }

    protected override bool OnFinishedSuccessful()
    {
        if (Args.OperationType != HTTPMethod.POST || WebRequest is null) return base.OnFinishedSuccessful();
        ZEKOLogger.LogDebug("ModelSDK.JsonAsset", "Post request completed successfully");
        return true;
    }

    private protected override void Check(string text)
    {
        using var reader = new JsonTextReader(new StringReader(text));
        var isEmpty = true;
        while (reader.Read()) isEmpty = false;
        // The reader takes the end of the text for the end of the document.
        if (isEmpty || reader.Depth > 0) throw new JsonException("The document is not complete.");
    }
}
