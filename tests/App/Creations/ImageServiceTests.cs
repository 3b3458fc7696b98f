using System.Diagnostics.CodeAnalysis;
using App.AccountService;
using App.Creations.SocialContent;
using Engine.Pictures;
using Newtonsoft.Json.Linq;

namespace App.Tests.Creations;

public sealed class ImageServiceTests
{
    [Theory]
    [InlineData("https://community.example/pictures/1", true)]
    [InlineData("https://community.example.com/pictures/1", false)]
    [InlineData("https://community.example@elsewhere.example/1", false)]
    [InlineData("http://community.example/pictures/1", false)]
    public async Task The_users_token_goes_to_the_communitys_own_server_only(string picture, bool isOwn)
    {
        var web = new Web();
        await new ImageService(null!, web, null!, new Configuration()).FetchImage(picture, useAuthorization: true);
        Assert.Equal([(picture, isOwn)], web.Asked);
    }

    private sealed class Web : IHttpServiceFacade
    {
        public readonly List<(string, bool)> Asked = [];

        public Task<T?> Post<T>(string baseEndPoint, string endPoint, JToken data, bool useAuthorization, Action? refused) =>
            throw new NotSupportedException();
        public Task<T?> Get<T>(string baseEndPoint, string endPoint, bool useAuthorization) => throw new NotSupportedException();

        public Task<Texture?> GetTexture(string url, bool useAuthorization)
        {
            Asked.Add((url, useAuthorization));
            return Task.FromResult<Texture?>(null);
        }
    }

    private sealed class Configuration : IConfigurationManagerFacade
    {
        public bool GetCustomApplicationValue(string urlIdentifier, [NotNullWhen(true)] out JToken? url) => (url = null) is not null;
        public bool GetApplicationEndpoint(string urlIdentifier, [NotNullWhen(true)] out JToken? url) =>
            (url = urlIdentifier == "moskservice" ? "https://community.example/" : null) is not null;
    }
}
