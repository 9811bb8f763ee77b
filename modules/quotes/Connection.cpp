#include "modules/quotes/Connection.h"

#include "modules/log/Log.h"
#include "modules/quotes/QuoteModule.h"
#include "simulator/host/EmbeddedServices.h"

BOOL NyDInitData()
{
    const std::shared_ptr<CEmbeddedServices> services = CEmbeddedServices::Shared();
    for (const std::string& complaint : services->Context().settings.Complaints())
        MainLog().Error("Embedded services: {}", complaint);
    return NyDInitData(std::shared_ptr<IQuoteFeed>(services, &services->Feed()));
}

BOOL NyDInitData(std::shared_ptr<IQuoteFeed> feed)
{
    CQuoteModule::Get().SetFeed(feed);
    return feed != nullptr;
}

BOOL NyDSInit(HWND window)
{
    if (!window || !CQuoteModule::Get().Feed())
        return FALSE;
    CQuoteModule::Get().notices.SetWindow(window);
    return TRUE;
}

void NyDSFini()
{
    CQuoteModule::Get().notices.SetWindow(nullptr);
}

void NyDFiniData()
{
    CQuoteModule::Get().SetFeed(nullptr);
}

BOOL NyDRTConnect()
{
    return CQuoteModule::Get().Connect();
}

void NyDRTDisconnect()
{
    CQuoteModule::Get().Disconnect();
}

NyDNotify NyDGetNotify(LPARAM handle)
{
    return CQuoteModule::Get().notices.Take(handle);
}

void NyDAddMsgDataNotify(int kind)
{
    CQuoteModule::Get().notices.Post({.event = NyDEvent::MsgData, .detail = NumberDetail{kind}});
}

int NyDGetServerDate()
{
    return AskFeed(&IQuoteFeed::Now).date;
}

int NyDGetServerTime()
{
    const TimeDetail now = AskFeed(&IQuoteFeed::Now);
    return now.date != 0 ? now.time : -1;
}

int NyDGetLongestLogoutDelaySecs()
{
    return AskFeed(&IQuoteFeed::LongestLogoutDelaySecs);
}

FrameSummary NyDGetFrameSummary()
{
    return CQuoteModule::Get().Frames();
}

void NyDAddTimerEvent(std::function<void(int date, int time)> callback)
{
    CQuoteModule::Get().onTimer.Set(std::move(callback));
}

void NyDRemoveTimerEvent()
{
    CQuoteModule::Get().onTimer.Set(nullptr);
}

void NyDAddMsgEvent(std::function<void(MessageKind kind, const CString& data)> callback)
{
    CQuoteModule::Get().onMessage.Set(std::move(callback));
}

void NyDRemoveMsgEvent()
{
    CQuoteModule::Get().onMessage.Set(nullptr);
}
