using App.Utility;
using Engine.Controls;
using Engine.Injection;
using Foundation.Logging;

namespace App.Play.Recap;

public enum ReviewErrorCode { NoError = 0, StoreNotFound = 1, InvalidRequest = 2, InternalError = 3 }

/// <summary>Access to a store's dialog for reviews. The store decides whether the dialog is shown, and does not report it.</summary>
public interface IReviewManager
{
    Task<ReviewErrorCode> RequestReviewFlow();
    Task<ReviewErrorCode> LaunchReviewFlow();
}

/// <summary>Requests the review dialog of the store from which the app was installed. Errors are only logged.</summary>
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

/// <summary>Shows a dialog of its own, because no store for desktops offers a review dialog.</summary>
internal sealed class DeviceReviewManager : IReviewManager
{
    public Task<ReviewErrorCode> RequestReviewFlow() => Task.FromResult(ReviewErrorCode.NoError);

    public async Task<ReviewErrorCode> LaunchReviewFlow()
    {
        await Dialog.Ask("MOSK_REVIEW/Title".Localize(), "MOSK_REVIEW/Text".Localize(), "MOSK_REVIEW/Later".Localize(), "★ ★ ★ ★ ★");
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
