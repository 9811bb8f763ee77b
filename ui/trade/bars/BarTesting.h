// For the tests of this folder: a client that is logged in to the embedded broker, and a window that sends as the
// frame.
#pragma once

#include "modules/quotes/Directory.h"
#include "modules/trade/logic/OrderUtil.h"
#include "modules/trade/logic/TradeFrameMessages.h"
#include "platform/controls/ComboBox.h"
#include "platform/drawing/Theme.h"
#include "platform/windows/WinApp.h"
#include "tests/support/Testing.h"
#include "tests/trading/TradingClient.h"
#include "ui/trade/OrderGate.h"

#include <json/json.h>

struct CSendingFrame : CTestWindow {
    using CTestWindow::CTestWindow;

    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message >= WM_USER)
            privateMessages.push_back({message, static_cast<int>(wParam)});
        if (message != WM_TRADE_FRAME || static_cast<int>(wParam) != TradeFrame::SendOrders)
            return CTestWindow::WindowProc(message, wParam, lParam);
        const COrderTicket ticket = std::move(*FromParam<COrderTicket>(lParam));
        std::vector<COrder> orders = ticket.GetOrders();
        DealMgr()->SendOrder(CTradeUtility::ArrayOf(orders), AUTH_OPTION::New, nullptr, this, nullptr, FALSE);
        ticket.TellOutcomes(orders);
        std::ranges::copy(orders, std::back_inserter(sent));
        return 1;
    }

    std::vector<COrder> sent;
    std::vector<Notice> privateMessages;
};

struct BrokerFixture {
    static constexpr const char* tsmc = "2330.TW";

    ~BrokerFixture() { DealMgr()->ForgetLastChoices(); }

    // What the broker's journal holds, past all modules.
    Json::Value Journal(const char* account = CTradingClient::stocks)
    {
        Json::Value all;
        Json::Reader().parse(client.Do("orders"), all);
        return all[account]["orders"];
    }

    CFreshDataFolder folder;
    CTradingClient client{DataFolder()};
    CSendingFrame frame{{1400, 140}};
};

inline void KeepPictures(CWnd& window, cstr name)
{
    for (const auto& [style, suffix] : {std::pair(ThemeStyle::White, "-white"), {ThemeStyle::Black, "-black"}}) {
        ApplyTheme(Theme::ForStyle(style));
        KeepPicture(window, name + suffix);
    }
}

// With the keys, as a user does.
inline void Choose(CWnd& form, int boxId, cstr word)
{
    auto& box = dynamic_cast<CComboBox&>(*form.GetDlgItem(boxId));
    const int wanted = box.FindStringExact(-1, word);
    REQUIRE_MESSAGE(wanted >= 0, word);
    box.SetFocus();
    for (int step = 0; step < box.GetCount() && box.GetCurSel() != wanted; ++step)
        PressKey(box.GetCurSel() < wanted ? VK_DOWN : VK_UP);
}

inline void TypeInto(CWnd& form, int fieldId, cstr text)
{
    Click(*form.GetDlgItem(fieldId));
    PressKey('A', WithControl);
    text.empty() ? PressKey(VK_DELETE) : TypeText(text);
}

// One more stroke of a key that is held down.
inline void RepeatKey(UINT key, UINT message = WM_KEYDOWN)
{
    CWnd::GetFocus()->PostMessage(message, key, MAKELPARAM(1, KF_REPEAT));
    PumpMessages();
}
