#pragma once

#include "platform/windows/Wnd.h"

#include <functional>
#include <map>

class CTradeBar;
class IMainFrame;
struct COrder;
enum class TradeAccounts;

// Trade windows that exist once in the whole program, not once for each main frame.
enum class TradeWindowKind { Book, Quota, OrderFolder, MessageCentre, MiniTrade, QuickTrade };

// Manages the window (or windows) of one TradeWindowKind, and creates it at first use.
class ITradeWindow {
public:
    virtual ~ITradeWindow() = default;

    // Opens the window. Called by its button or menu item, and only while a broker's service is logged in.
    virtual void Open(IMainFrame& frame) = 0;

    virtual bool IsOffered() const { return true; }

    // Fills the order into the window's form and shows the window; sends nothing. False: the window has no order form.
    virtual bool TakeOrder(const COrder&, IMainFrame&) { return false; }

    // Returns the order bar in the window; null until that is created, and for a window without one.
    virtual CTradeBar* GetBar() { return nullptr; }

    // Called when the user's trade accounts have changed, as after a login. After a logout the window is already
    // hidden.
    virtual void OnTradeAccounts(cstr /*tsid*/, TradeAccounts /*news*/) {}

    // Null until the window is created. Confirmation questions for orders from this window have it as their owner.
    virtual CWnd* GetWindow() { return nullptr; }
};

// Owns the trade windows that belong to no main frame, and tells them of logins. Each kind is registered by one line:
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

    CTradeWindows();  // create this object after TradeHub()->Create, and destroy it before TradeHub()->Fini
    ~CTradeWindows() override;

    // Returns the trade window of this kind. Null while no CTradeWindows exists, and for a kind that the program does
    // not have.
    static ITradeWindow* Find(TradeWindowKind kind);

    // Opens the window, or tells the user that he is not logged in to a broker.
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
