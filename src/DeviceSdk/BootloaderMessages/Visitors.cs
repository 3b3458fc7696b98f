namespace DeviceSdk.BootloaderMessages;

public interface DownstreamMessage_Visitor<T>
{
    void handle_EraseFlashReq(EraseFlashReq message, T arg);
    void handle_ProgramFlashData(ProgramFlashData message, T arg);
    void handle_StartAppReq(StartAppReq message, T arg);
    void handle_InitiateLoaderReq(InitiateLoaderReq message, T arg);
    void handle_GetInfoReq(GetInfoReq message, T arg);
    void handle_GetChecksumReq(GetChecksumReq message, T arg);
    void handle_GetFlashStateReq(GetFlashStateReq message, T arg);
    void handle_Disconnect(Disconnect message, T arg);
}

public interface UpstreamMessage_Visitor<T>
{
    void handle_EraseFlashResp(EraseFlashResp message, T arg);
    void handle_ProgramFlashDone(ProgramFlashDone message, T arg);
    void handle_InitiateLoaderResp(InitiateLoaderResp message, T arg);
    void handle_GetInfoResp(GetInfoResp message, T arg);
    void handle_GetChecksumResp(GetChecksumResp message, T arg);
    void handle_GetFlashStateResp(GetFlashStateResp message, T arg);
}

public abstract class Abstract_DownstreamMessage_Visitor<T> : DownstreamMessage_Visitor<T>
{
    public virtual void handle_EraseFlashReq(EraseFlashReq message, T arg) { }
    public virtual void handle_ProgramFlashData(ProgramFlashData message, T arg) { }
    public virtual void handle_StartAppReq(StartAppReq message, T arg) { }
    public virtual void handle_InitiateLoaderReq(InitiateLoaderReq message, T arg) { }
    public virtual void handle_GetInfoReq(GetInfoReq message, T arg) { }
    public virtual void handle_GetChecksumReq(GetChecksumReq message, T arg) { }
    public virtual void handle_GetFlashStateReq(GetFlashStateReq message, T arg) { }
    public virtual void handle_Disconnect(Disconnect message, T arg) { }
}

public abstract class Abstract_UpstreamMessage_Visitor<T> : UpstreamMessage_Visitor<T>
{
    public virtual void handle_EraseFlashResp(EraseFlashResp message, T arg) { }
    public virtual void handle_ProgramFlashDone(ProgramFlashDone message, T arg) { }
    public virtual void handle_InitiateLoaderResp(InitiateLoaderResp message, T arg) { }
    public virtual void handle_GetInfoResp(GetInfoResp message, T arg) { }
    public virtual void handle_GetChecksumResp(GetChecksumResp message, T arg) { }
    public virtual void handle_GetFlashStateResp(GetFlashStateResp message, T arg) { }
}
