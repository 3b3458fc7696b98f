using System.Collections;

namespace DeviceSdk.FirmwareUpgrade;

public static class SafeEnumerator
{
    /// <summary>The same routine, but an error in it ends it and goes to the handler.</summary>
    public static IEnumerator Create(IEnumerator routine, Action<Exception> onException)
    {
        while (true)
        {
            try
            {
                if (!routine.MoveNext()) yield break;
            }
            catch (Exception error)
            {
                onException(error);
                yield break;
            }
            yield return routine.Current;
        }
    }
}
