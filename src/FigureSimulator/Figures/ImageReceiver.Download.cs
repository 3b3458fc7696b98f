using System.Buffers.Binary;
using System.Collections;
using Engine.Time;
using FigureSimulator.Toys;
using static DeviceSdk.OverTheAir.OADDefines;

namespace FigureSimulator.Figures;

internal sealed partial class ImageReceiver
{
    private Figure Figure => figure;

    /// <summary>The transfer of one image.</summary>
    private sealed class Download(ImageReceiver receiver, int length, int blockSize, bool isAssetPack)
    {
        private const double Patience = 0.25;
        private const int MostRepeats = 20;

        private readonly bool[] has = new bool[(length + blockSize - 1) / blockSize];
        private int missing = (length + blockSize - 1) / blockSize, next, heard, repeats;
        private int awaited = -1;
        private double begun, askedAt;
        private Routine? watch;

        private Trouble Trouble => receiver.Trouble;

        public byte[] Image { get; } = new byte[length];
        public bool IsAssetPack { get; } = isAssetPack;

        /// <summary>Whether the whole image has arrived without a fault.</summary>
        public bool IsChecked { get; private set; }

        public void Begin()
        {
            if (watch is not null) return;
            watch = Routine.Start(AskAgain());
            begun = Clock.Now;
            AskForNext();
        }

        public void End() => watch?.Stop();

        public void Take(byte[] packet)
        {
            var number = BinaryPrimitives.ReadUInt32LittleEndian(packet);
            var isExpected = watch is not null && number == awaited; // a block that came twice is not
            if (!isExpected || Trouble.Happens(Trouble.LosesPackets)) return;
            heard++;
            if (Trouble.LosesPowerAt == heard) receiver.Figure.Vanish();
            else if (Trouble.LosesLinkAt == heard) receiver.Figure.HangUp();
            else if (Trouble.FallsSilentAt == heard) receiver.Drop();
            if (receiver.download != this) return;

            var place = Image.AsSpan(awaited * blockSize);
            var data = packet.AsSpan(sizeof(uint));
            if (data.Length != Math.Min(blockSize, place.Length))
            {
                Finish(EOAD_STATUS_CODE_BUFFER_OFL);
                return;
            }
            data.CopyTo(place);
            if (Trouble.RemembersWronglyAt == heard) place[0] ^= 0x10;
            if (awaited == 0 && IsAssetPack && PackOrders.VersionIn(data) is { } version)
                receiver.Figure.Versions = receiver.Figure.Versions with { LastAttemptedAssetPack = version };
            has[awaited] = true;
            (awaited, repeats) = (-1, 0);
            if (--missing == 0) Finish(receiver.Check(this));
            else if (Trouble.SecondsLate() is > 0 and var late) Later.In(late, AskForNext);
            else AskForNext();
        }

        private void Finish(byte status)
        {
            watch?.Stop();
            IsChecked = status == EOAD_STATUS_CODE_DL_COMPLETE;
            receiver.Ask((uint)has.Length, status);
            if (!IsChecked) receiver.Drop();
        }

        private void AskForNext()
        {
            if (receiver.download != this || missing == 0) return;
            if (Trouble.BytesPerSecond > 0 && (has.Length - missing) * blockSize > (Clock.Now - begun) * Trouble.BytesPerSecond)
            {
                Loop.Next(Phase.Routines, AskForNext); // the figure is still writing
                return;
            }
            while (has[next]) next++;
            awaited = Trouble.Happens(Trouble.AsksOutOfOrder) ? Array.IndexOf(has, false, Trouble.Random.Next(next, has.Length)) : next;
            if (awaited < 0) awaited = next;
            Ask();
            if (Trouble.Happens(Trouble.RepeatsRequests)) Ask();
        }

        private void Ask()
        {
            askedAt = Clock.Now;
            if (!Trouble.Happens(Trouble.LosesPackets)) receiver.Ask((uint)awaited, EOAD_STATUS_CODE_SUCCESS);
        }

        /// <summary>A block that does not come is asked for again; without any answer the figure hangs up.</summary>
        private IEnumerator AskAgain()
        {
            while (true)
            {
                yield return Wait.Seconds(Patience);
                if (awaited < 0 || Clock.Now - askedAt < Patience) continue;
                if (++repeats <= MostRepeats) Ask();
                else
                {
                    receiver.Figure.HangUp();
                    yield break;
                }
            }
        }
    }
}
