using App.Toys;
using App.Utility;
using DeviceSdk.Devices;
using ServiceSdk.Http;

namespace App.Tests.Utility;

public sealed class ResponseAndDeviceTests
{
    [Theory]
    [InlineData(200, true)]
    [InlineData(202, true)]
    [InlineData(204, false)] // the services never use this code for a success
    [InlineData(301, false)]
    public void Only_three_codes_are_a_success(int code, bool expected) =>
        Assert.Equal(expected, new HttpResponse(code).IsSuccessfulHttpRequest());

    [Fact]
    public void The_error_message_comes_from_the_exception_the_body_or_the_status_code()
    {
        Assert.Equal("no route", new HttpResponse(0, "body", Exception: new IOException("no route")).GetErrorMessage());
        Assert.Equal("body", new HttpResponse(500, "body", Exception: new IOException("")).GetErrorMessage());
        Assert.Equal("NotFound", new HttpResponse(404, "body").GetErrorMessage());
        Assert.Equal("599", new HttpResponse(599).GetErrorMessage());
    }

    [Theory]
    [InlineData(0x34, 0x12, 0x1234)]
    [InlineData(0x01, 0x81, -32511)]
    [InlineData(0, 0x12, -1)]
    [InlineData(255, 0x12, -1)]
    public void A_friendship_code_is_read_from_the_data_that_a_figure_advertises(byte lastNetwork, byte status, short expected)
    {
        var data = new ZEKOManufacturerData { LastNetwork = lastNetwork, Status = status };
        Assert.Equal(expected, FriendshipServiceAccess.GetFriendshipCodeFromManufacturerData(data));
        Assert.Equal(-1, ((IZEKODevice?)null).GetFriendshipCodeFromManufacturerData());
    }
}
