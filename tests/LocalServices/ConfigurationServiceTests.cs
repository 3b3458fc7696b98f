using LocalServices.Hosting;
using Newtonsoft.Json.Linq;

namespace LocalServices.Tests;

public sealed class ConfigurationServiceTests
{
    [Fact]
    public async Task Every_help_page_that_apps_are_told_of_opens()
    {
        var folder = Directory.CreateTempSubdirectory("services").FullName;
        await using (var host = await ServiceHost.Start(folder))
        {
            using var client = new HttpClient();
            client.DefaultRequestHeaders.Add("Accept-Language", "de");
            var told = JObject.Parse(await client.GetStringAsync(host.AddressOf("configuration") + "/apps/android"))
                .SelectTokens("..customvalues").First();
            var pages = new HashSet<string>();
            foreach (var link in (string[])["faq_link", "troubleshooting_link", "customerservice_link", "icp_link"])
                Assert.True(pages.Add(await client.GetStringAsync((string)told[link]!)));
            Assert.Contains("Fragen und Antworten", pages.First());
            Assert.EndsWith("/", (string?)told["videopath"]);
            // The app's language comes before the browser's, also on pages that are gone.
            Assert.Contains("Preguntas y respuestas", await client.GetStringAsync($"{told["faq_link"]}?ui_locales=es-ES"));
            using var lost = await client.GetAsync(new Uri(host.AddressOf("identity") + "/done?ui_locales=es-ES"));
            Assert.Contains("ya no existe", await lost.Content.ReadAsStringAsync());
        }
        Directory.Delete(folder, recursive: true);
    }
}
