using App.ZEKORootFacades;
using Engine.Devices;
using Engine.Injection;
using Foundation.Logging;

namespace App.Utility;

public enum ReviewErrorCode { NoError = 0, StoreNotFound = 1, InvalidRequest = 2, InternalError = 3 }

/// <summary>A store's own question for a review. The store decides whether it really asks, and tells nobody.</summary>
public interface IReviewManager
{
    Task<ReviewErrorCode> RequestReviewFlow();
    Task<ReviewErrorCode> LaunchReviewFlow();
}

/// <summary>Asks the store on which the app was bought to ask for a review. What fails is only logged.</summary>
public sealed class GooglePlayReviewPromptRequester(IReviewManager reviewManager)
{
    private readonly IMoskLogger logger = new MoskLogger<GooglePlayReviewPromptRequester>();

    public async Task RequestReviewPrompt()
    {
        if (await Step("Request", reviewManager.RequestReviewFlow)) await Step("Launch", reviewManager.LaunchReviewFlow);
    }

    private async Task<bool> Step(string name, Func<Task<ReviewErrorCode>> step)
    {
        try
        {
            var code = await step();
            if (code == ReviewErrorCode.NoError) return true;
            logger.Warning($"{name} flow operation for review on google play failed with error: {code}");
        }
        catch (Exception error) { logger.Warning($"{name} flow operation for review on google play failed with exception: {error}"); }
        return false;
    }
}

/// <summary>No store sells programs for desktops of this kind, so the device asks as one would.</summary>
internal sealed class DeviceReviewManager : IReviewManager
{
    public Task<ReviewErrorCode> RequestReviewFlow() => Task.FromResult(ReviewErrorCode.NoError);

    public async Task<ReviewErrorCode> LaunchReviewFlow()
    {
        await Host.Ask("MOSK_REVIEW/Title".Localize(), "MOSK_REVIEW/Text".Localize(), "MOSK_REVIEW/Later".Localize(), "★ ★ ★ ★ ★");
        return ReviewErrorCode.NoError;
    }
}

internal sealed class ReviewInstaller : Installer
{
    public override void InstallBindings()
    {
        Bind<DeviceReviewManager>().ToInterfaces();
        Bind<GooglePlayReviewPromptRequester>().NewEachTime();
    }
}
