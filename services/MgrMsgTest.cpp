#include "services/MgrMsg.h"

#include "modules/trade/messages/MessageFeed.h"
#include "platform/testing/WindowTesting.h"
#include "tests/support/Testing.h"

namespace {

// Has a manager of its own, and writes down all that the manager tells its listeners.
class CListener : public CWnd, public ITradeDataUpdateEvent, private ISessionHost {
public:
    CListener()
    {
        CreateMessageWindow();
        REQUIRE(manager.InitPos(*this, *this));
        manager.AddListener(m_hWnd);
        manager.AddListener(static_cast<ITradeDataUpdateEvent*>(this));
    }
    ~CListener() override { manager.TermPre(); }

    CString Hear()
    {
        PumpMessages();
        return Join(std::exchange(m_heard, {}), " ");
    }

    CMgrMsg manager;

private:
    LRESULT WindowProc(UINT message, WPARAM kind, LPARAM lParam) override
    {
        if (message != WM_TRADE_MESSAGE || kind == CMgrMsg::CHANNELS_SETTLED)
            return CWnd::WindowProc(message, kind, lParam);
        const CMsgSymbol& symbol = *FromParam<const CMsgSymbol>(lParam);
        m_heard.push_back(kind == TradeMsgNotice::Channels
                              ? fmt::format("{}={}", symbol.messageId, symbol.state)
                              : fmt::format("[{}]{}", Join(symbol.rows, ","), symbol.IsChanged(0) ? "*" : ""));
        return 0;
    }

    void OnTradeDataUpdate(int, const CMsgSymbol& symbol) override
    {
        m_heard.push_back(PushRecord::Read(symbol.instantData).body.at(1));
    }

    void OnConnStateChanged(int) override {}
    void OnLineStateChanged(QuoteLine) override {}
    void TellUser(cstr) override {}
    void OnTradeSessionStarted(int, bool) override {}
    bool RunLoginDialog() override { return false; }
    bool IsLoginDialogShown() const override { return false; }
    bool AskToLogOut() override { return false; }
    void ShowLoginPrompt(cstr) override {}
    void ShowNotice(cstr, cstr text) override { m_heard.push_back(text); }
    void ShowLineNotice(cstr) override {}
    void ShowWarning(cstr) override {}
    void TakeAnnouncements(const std::vector<SystemMessage>&) override {}
    void ShowDelayWarning(const WarningDetail&) override {}
    void PostCommand(UINT) override {}

    std::vector<CString> m_heard;
};

}  // namespace

TEST_CASE("subscriptions are counted, and each gets the rows so far")
{
    CListener listener;
    CMgrMsg& manager = listener.manager;
    manager.ConnectRouterChannels({"R1"});
    AppendMessages("R1", "7", {"a"});
    CHECK(listener.Hear() == "R1=100");

    CHECK(!manager.AddMsgRef("R1", ""));
    CHECK(manager.AddMsgRef("R1", "7"));
    CHECK(manager.AddMsgRef("R1", "7"));
    CHECK(listener.Hear() == "[a] [a]*");

    manager.RemoveMsgRef("R1", "7");
    AppendMessages("R1", "7", {"b"});
    CHECK(listener.Hear() == "[a,b]");
    ReplaceMessages("R1", "7", {"c"});
    CHECK(listener.Hear() == "[] [c]");

    AppendMessages("R1", "7", {"d"});
    manager.RemoveMsgRef("R1", "7");
    manager.RemoveMsgRef("R1", "7");
    CHECK(listener.Hear() == "");
}

TEST_CASE("records that came before the channel was open are not lost")
{
    CListener listener;
    listener.manager.AddMsgRef("R1", "7");
    AppendMessages("R1", "7", {"a"});
    listener.manager.ConnectRouterChannels({"R1"});
    CHECK(listener.Hear() == "R1=100 [a]");
    listener.manager.DisconnectRouterChannels();
    CHECK(listener.Hear() == "[] R1=200");
}

TEST_CASE("the user is told when the broker answers nothing")
{
    CListener listener;
    listener.manager.ConnectRouterChannels({"R1"});
    SetMessageLine(BrokerLine::Lost);
    CHECK(listener.Hear() == "R1=100 R1=200");
    SetMessageLine(BrokerLine::Silent);
    CHECK(listener.Hear() == "R1=205 主動回報：伺服器無回應");
}

TEST_CASE("pushed records reach the listeners until their own service goes")
{
    CListener listener;
    listener.manager.ConnectService(0, {{.messageId = "M1", .messageKey = "7"}});
    listener.manager.ConnectService(1, {{.messageId = "M1", .messageKey = "8"}});
    listener.manager.DisconnectService(1);
    CHECK(listener.Hear() == "M1=100");

    // The texts write "=" between a field's number and its value, ";" between fields, and "|" between head and body.
    const std::pair<CString, const char*> cases[] = {
        {"3= M1 ;odd;4=7;4=8;5=a=b|1=filled", "filled"},
        {"3=M1;4=8|1=gone", ""},
        {"3=M1;4=7", ""},
        {"|3=M1;4=7", ""},
    };
    for (auto [record, heard] : cases) {
        INFO(record);
        for (const auto& [shown, sent] : {std::pair{'|', '\x05'}, {'=', '\x06'}, {';', '\x07'}})
            record.Replace(shown, sent);
        PushMessage("M1", "7", record);
        CHECK(listener.Hear() == heard);
    }
}
