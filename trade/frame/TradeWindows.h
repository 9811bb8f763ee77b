#pragma once

#include "platform/windows/Wnd.h"

#include <functional>
#include <map>

class IMainFrame;
struct COrder;
enum class TradeAccounts;

// The trade windows of which the whole program has one, or one family.
enum class TradeWindowKind { Book, Quota, OrderFolder, MessageCentre, MiniTrade, QuickTrade };

// Keeps the window or windows of one kind, and makes them when they are first wanted.
class ITradeWindow {
public:
    virtual ~ITradeWindow() = default;

    // Called by the window's button or menu item, and only while a broker's service is logged in.
    virtual void Open(IMainFrame& frame) = 0;

    virtual bool IsOffered() const { return true; }

    // An order surface fills in the order and shows itself; it sends nothing.
    virtual bool TakeOrder(const COrder&, IMainFrame&) { return false; }

    // Gets WM_TRADE_ACCOUNTS. Once the accounts have gone, the window is hidden already.
    virtual void OnTradeAccounts(cstr /*tsid*/, TradeAccounts /*news*/) {}

    // Null while there is no window. The window owns the confirmation of the orders that come from it.
    virtual CWnd* GetWindow() { return nullptr; }
};

// Owns the trade windows that belong to no main frame, and tells them of logins. A kind joins with one line:
//     const CTradeWindows::Registration<CTradeBookDlg> registration{TradeWindowKind::Book};
class CTradeWindows : public CWnd {
public:
    template <class Keeper>
    struct Registration {
        explicit Registration(TradeWindowKind kind)
        {
            Makers()[kind] = [] { return std::make_unique<Keeper>(); };
        }
    };

    CTradeWindows();  // create after TradeHub()->Create; destroy before TradeHub()->Fini
    ~CTradeWindows() override;

    // Null while there is no owner, and for a kind that the program does not have.
    static ITradeWindow* Find(TradeWindowKind kind);

    // Tells the user when he is not logged in to a broker.
    static void Open(TradeWindowKind kind, IMainFrame& frame);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    static std::map<TradeWindowKind, std::function<std::unique_ptr<ITradeWindow>()>>& Makers();

    void OnTradeAccounts(TradeAccounts news, const char* tsid);

    static inline CTradeWindows* s_owner = nullptr;
    std::map<TradeWindowKind, std::unique_ptr<ITradeWindow>> m_windows;
};
