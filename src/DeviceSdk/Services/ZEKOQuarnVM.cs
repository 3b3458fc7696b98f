using DeviceSdk.Commands;
using DeviceSdk.Devices;
using DeviceSdk.Messages;

namespace DeviceSdk.Services;

public interface IZEKOBaseVM : IZEKOService;

/// <summary>The small interpreter inside some hubs, which runs programs by itself.</summary>
public sealed class ZEKOQuarnVM : ZEKOService, IZEKOBaseVM
{
    public enum Mode
    {
        Status = 0,
        Canvas = 1,
        Variable = 2,
    }

    public ZEKOQuarnVM(Builder builder) : base(builder)
    {
        UpdateInputFormat(DefaultInputFormat with { Mode = (int)Mode.Status });
        UpdateInputFormat(DefaultInputFormat with { Mode = (int)Mode.Variable });
    }

    public override string ServiceName => "QuarnVM";

    public abstract class VMCommand : ZEKOServiceCommand
    {
        protected VMCommand() => MayBeReplaced = false;
        public override IReadOnlyCollection<IOType> SupportedIOTypes => [IOType.ZEIOTypeQuarnVM];
    }

    public sealed class SelectCanvasCommand : VMCommand
    {
        public int CanvasId { get; set; }
        protected internal override CommandPayload MakeCommandPayload() => WriteMode((int)Mode.Canvas, (byte)CanvasId);
    }

    public sealed class SetVariableCommand : VMCommand
    {
        public byte Address { get; set; }
        public int Data { get; set; }

        protected internal override CommandPayload MakeCommandPayload() =>
            WriteMode((int)Mode.Variable, new PayloadBuilder().Put(Address).PutInt32(Data).GetBytes());
    }

    public sealed class SubscribeToVariableCommand : VMCommand
    {
        public byte Address { get; set; }
        protected internal override CommandPayload MakeCommandPayload() => WriteMode((int)Mode.Variable, Address);
    }

    public sealed class TriggerStripCommand : VMCommand
    {
        public byte StripId { get; set; }
        protected internal override CommandPayload MakeCommandPayload() => WriteMode((int)Mode.Status, StripId);
    }
}
