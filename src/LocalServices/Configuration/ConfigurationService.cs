/*
 * Answers apps with a configuration document built from the stored settings, the addresses of the
 * other services and texts in the request's language. Map must run first, since it sets the
 * context and the page that everything else uses. Describe reads the settings anew for each
 * request, so a saved change shows in the next answer. On the settings page, Change stores a sent
 * form and Show displays the result; both go through Read and IsValid, so they judge a form alike.
 */
using LocalServices.Hosting;
using LocalServices.Identity;
using LocalServices.Pages;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Routing;

namespace LocalServices.Configuration;

/// <summary>
/// Tells apps where the services are and whether they may still run. The answer can be changed on the page at the service's
/// address.
/// </summary>
public sealed class ConfigurationService : ILocalService
{
    private const string File = "settings.json";
    private static readonly string[] reads = ["GET", "HEAD"];

    /// <summary>The help pages that grown-ups can open in their browser.</summary>
    private static readonly (string Link, string Topic)[] helpPages =
        [("faq_link", "Faq"), ("troubleshooting_link", "Troubleshooting"), ("customerservice_link", "CustomerService"),
            ("icp_link", "Icp")];

    private ServiceContext context = null!;

    /// <summary>Here the settings are changed, which can stop the app for everybody.</summary>
    private GrownUpPage page = null!;

    public string Name => "configuration";

    /// <summary>
    /// Nothing is cached here: each get reads the file, or gives the defaults if nothing is stored.
    /// Code that needs several values should take the object once.
    /// </summary>
    public ConfigurationSettings Settings
    {
        get => context.Read<ConfigurationSettings>(File) ?? new();
        set => context.Write(File, value);
    }

    public void Map(IEndpointRouteBuilder routes, ServiceContext context)
    {
        this.context = context;
        // The three field names must stay the same as the input names in Show and the keys in
        // Read.
        page = new(context.Other<IdentityService>(), context.Address, Show, Change, "minimum", "next", "kill");
        page.Map(routes);
        // The two numbers only have to be integers for the route to match; they are not used. The
        // platform arrives decoded and is escaped again for the new address.
        routes.MapMethods("/go/{platform}/{number:int}/{version:int}/", reads, (string platform) =>
            Results.Redirect($"{context.Address}/apps/{Uri.EscapeDataString(platform)}"));
        routes.MapMethods("/go/{number:int}/{version:int}/", reads, () => Results.Ok()); // asked only whether it is there
        // The platform is not looked at: the answer depends only on the settings and the request's
        // language.
        routes.MapMethods("/apps/{platform}", reads,
            (HttpRequest request) => IdentityService.Json(Describe(PageTexts.For(request))));
        // The topic gives both the path and the text keys: "Faq" is served at "/help/Faq" with
        // "FaqTitle" and "FaqText". A new entry therefore needs both texts.
        foreach (var (_, topic) in helpPages)
            routes.MapGet("/help/" + topic, (HttpRequest request) =>
            {
                var texts = PageTexts.For(request);
                return Page.Show(texts, texts[topic + "Title"], texts[topic + "Text"]);
            });
        routes.MapGet("/update", (HttpRequest request) =>
        {
            var texts = PageTexts.For(request);
            return Page.Show(texts, texts["UpdateTitle"], texts["UpdateHere"], WayToSettings(texts));
        });
    }

    private Markup WayToSettings(PageTexts texts) =>
        Markup.Of($"""<a class="button" href="{texts.Lead(context.Address + "/")}">{texts["SettingsTitle"]}</a>""");

    private object Describe(PageTexts texts)
    {
        // Read once, so that the whole answer comes from one saved state even if somebody saves
        // meanwhile.
        var settings = Settings;
        var customValues = new Dictionary<string, object>
        {
            ["zekoidclientid"] = IdentityService.Client,
            ["videopath"] = context.AddressOf<Content.ContentService>() + "/videos/",
            ["photos_link"] = context.AddressOf<Community.CommunityService>() + "/",
        };
        // Uses the same table as the routes in Map, so each link has its page.
        foreach (var (link, topic) in helpPages) customValues[link] = $"{context.Address}/help/{topic}";
        // Zero or less means no override, and the key is then left out altogether.
        if (settings.AdultAge > 0) customValues["agegateoverride"] = settings.AdultAge;
        var configuration = new Dictionary<string, object>
        {
            ["@name"] = "Companion",
            ["@version"] = "1",
            ["@contentlanguage"] = texts.Locale,
            ["experience"] = "mosk",
            ["minimumversion"] = settings.MinimumVersion,
            ["killswitch"] = settings.KillSwitch,
            ["customvalues"] = customValues,
            ["endpoints"] = new
            {
                openidconfiguration = context.AddressOf<IdentityService>() + "/.well-known/openid-configuration",
                urlconfiguration = context.AddressOf<IdentityService>() + "/addresses",
                appstateservice = context.AddressOf<AppStates.AppStateService>() + "/",
                avatarservice = context.AddressOf<Avatars.AvatarService>() + "/",
                moskservice = context.AddressOf<Community.CommunityService>() + "/",
                vpcservice = context.AddressOf<Consent.ConsentService>() + "/",
            },
            ["commonconfigurations"] = new
            {
                appdialogue = new
                {
                    customvalues = new
                    {
                        warning = texts["StopTitle"],
                        minimumversiontext = texts["TooOld"],
                        killswitchtext = texts["Killed"],
                    }
                },
            },
        };
        // An empty new version turns the offer off. The app's own version is not compared here;
        // the answer only states the number.
        if (settings.NewVersion.Length > 0)
            configuration["softupgrade"] = new
            {
                minversion = settings.NewVersion,
                updatetitletext = texts["UpdateTitle"],
                updatebodytext = texts["UpdateText"],
                updatelink = texts.Lead(context.Address + "/update"),
                updateoktext = texts["Update"],
                updatecanceltext = texts["Later"],
            };
        return new { configuration };
    }

    /// <summary>
    /// An invalid form leaves the stored settings untouched and gives false.
    /// </summary>
    private bool Change(IFormCollection form)
    {
        var sent = Read(form);
        if (!IsValid(sent)) return false;
        Settings = sent;
        return true;
    }

    /// <summary>
    /// The field "minimum" tells whether the settings form was sent, since a browser leaves out an
    /// unticked "kill" box. Without it the stored settings come back unchanged. Values that the
    /// form lacks, such as AdultAge, are carried over by the copy.
    /// </summary>
    private ConfigurationSettings Read(IFormCollection form) => !form.ContainsKey("minimum") ? Settings : Settings with
    {
        MinimumVersion = form["minimum"].ToString().Trim(),
        NewVersion = form["next"].ToString().Trim(),
        KillSwitch = form["kill"] == "on",
    };

    /// <summary>
    /// Version needs two to four numbers: "1.2" passes, "3" does not. The minimum is required,
    /// while the new version may be empty.
    /// </summary>
    private static bool IsValid(ConfigurationSettings settings) => Version.TryParse(settings.MinimumVersion, out _)
        && (settings.NewVersion.Length == 0 || Version.TryParse(settings.NewVersion, out _));

    private IResult Show(PageTexts texts, IFormCollection form)
    {
        // After a faulty entry, these are the values as sent, so the form below shows them again
        // for correction instead of the stored ones.
        var (settings, isSent) = (Read(form), form.ContainsKey(GrownUpQuestion.Key));
        if (isSent && IsValid(settings)) return Page.Show(texts, texts["SettingsTitle"], texts["Saved"], WayToSettings(texts));
        var text = texts[isSent ? "VersionFault" : "SettingsText"];
        // The checkbox has no value attribute, so browsers send "on" when it is ticked, which is
        // what Read compares with.
        return Page.Show(texts, texts["SettingsTitle"], text, page.Form(texts, Markup.Of($"""
            <label>{texts["OldestVersion"]}<input name="minimum" required value="{settings.MinimumVersion}"></label>
            <label>{texts["NewVersion"]}<input name="next" value="{settings.NewVersion}"></label>
            <label class="check"><input type="checkbox"
                name="kill"{(settings.KillSwitch ? new Markup(" checked") : default)}>{texts["StopAll"]}</label>
            <button class="main">{texts["Save"]}</button>
            """)));
    }
}
