/*
 * Turns typed values into the texts that a command carries; the factory method that the caller
 * picks decides the encoding, and the private subclasses carry it out in Encode.
 */
using System.Text;

namespace Bridges.Bluetooth.TextProtocol;

/// <summary>
/// One parameter of a command. The protocol has no escaping, so values that may contain any character are sent as base64.
/// </summary>
public abstract class Parameter
{
    /// <summary>
    /// The text goes out unchanged, so use this only for values that cannot contain the protocol's
    /// own separators; anything else belongs in String.
    /// </summary>
    public static Parameter ID(string v) => new IDParameter(v);
    public static Parameter String(string v) => new StringParameter(v);
    public static Parameter Bytes(byte[] v) => new BytesParameter(v);
    public static Parameter Bool(bool v) => new BoolParameter(v);
    public static Parameter Int(int v) => new IntParameter(v);

    public abstract string Encode();

    private sealed class IDParameter(string v) : Parameter
    {
        public override string Encode() => v;
    }

    private sealed class StringParameter(string v) : Parameter
    {
        /// <summary>
        /// The base64 is made from the UTF-8 bytes, for example "Hi" becomes "SGk=".
        /// </summary>
        public override string Encode() => Convert.ToBase64String(Encoding.UTF8.GetBytes(v));
    }

    private sealed class BytesParameter(byte[] v) : Parameter
    {
        public override string Encode() => Convert.ToBase64String(v);
    }

    private sealed class BoolParameter(bool v) : Parameter
    {
        public override string Encode() => v ? "T" : "F";
    }

    private sealed class IntParameter(int v) : Parameter
    {
        /// <summary>
        /// The invariant culture keeps the digits and the minus sign independent of the device's
        /// language.
        /// </summary>
        public override string Encode() => v.ToString(System.Globalization.CultureInfo.InvariantCulture);
    }
}
