/*
 * Binds DelayedInvocation to its interfaces, with a new instance for each request.
 */
using Engine.Injection;
using Foundation.Timing;

namespace App.Utility;

internal sealed class DelayedInvocationInstaller : Installer
{
    public override void InstallBindings() => Bind<DelayedInvocation>().ToInterfaces().NewEachTime();
}
