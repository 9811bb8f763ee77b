#pragma once

#include "modules/trade/TradeMessages.h"
#include "modules/trade/logic/DealMgr.h"
#include "modules/trade/logic/OrderPrompts.h"
#include "platform/core/Guarded.h"
#include "platform/testing/WindowTesting.h"

class CEmbeddedServices;

// Keeps the orders that WM_ORDER_RESULTS brings.
struct CResultWindow : CWnd {
    CResultWindow() { CreateMessageWindow(); }
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

    std::vector<COrder> orders;
};

// A client without windows: starts the modules on a paused market, logs in, and keeps all that it is told.
class CTradingClient : public CWnd {
public:
    static constexpr const char* stocks = "SIM0-0000001";
    static constexpr const char* futures = "SIM0-1000001";
    using Fields = std::map<int, CString>;  // the fields of a pushed report, by tag

    struct Prompts : IOrderPrompts {
        void Confirm(const OrderArray&, OrderAction, CWnd*, std::stop_token, const std::function<void()>& send) override
        {
            if (answer())
                send();
        }
        void ShowProblem(cstr text, CWnd*) override { problems.push_back(text); }

        std::function<bool()> answer = [] { return true; };
        std::vector<CString> problems;
    };

    // `settings`: lines of embedded.ini
    explicit CTradingClient(const Path& folder, cstr user = "demo", cstr settings = {});
    ~CTradingClient() override;

    ITSResultLogin TradeLogin(cstr user, cstr password = "demo1234");
    void TradeLogout();
    std::string Do(cstr command);  // runs a command of the embedded services; fails the test unless the answer is "ok"

    // Makes a limit order. Its account is the one that can trade the symbol.
    static COrder NewOrder(cstr id, char side, double price, int quantity);
    static double PriceOf(cstr id, int priceType);
    int Send(COrder& order, int auth = AUTH_OPTION::New) { return Send({&order}, auth); }
    int Send(const OrderArray& orders, int auth = AUTH_OPTION::New);
    static int SendFrom(CWnd& owner, const OrderArray& orders, bool isConfirmed);

    TSResultPtr Ask(const TSRequestPtr& request, cstr accountId = stocks);
    std::vector<COrder> Orders(cstr accountId = stocks);
    HoldingSlots Held(cstr tradeCode);
    std::vector<Fields> TakeReports();

    std::shared_ptr<CEmbeddedServices> services;
    ITSObject* service = nullptr;
    const std::shared_ptr<Prompts> prompts = std::make_shared<Prompts>();

    int quoteEvents = 0;
    std::optional<int> loginResult;
    std::vector<TradeNotice> notices;
    std::vector<TradeMsgNotice> messages;
    CResultWindow failures, lateResults;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    // CReports: gets the pushed reports, on a thread of the broker's link. As a base of the client it would be half
    // destroyed by the time NyTMFini stops them.
    struct CReports : ITradeMsgEvent {
        BOOL TradeMsgNotify(int kind, LPARAM handle) override;
        Guarded<std::vector<CString>> texts;
    };

    CString m_user;
    CReports m_reports;
};
