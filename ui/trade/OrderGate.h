// Decides whether the user really meant an order, a change or a cancel. Everything that a press sends to the broker
// goes through this.
#pragma once

#include "modules/trade/logic/OrdersUnderWay.h"
#include "platform/windows/Messaging.h"

#include <optional>
#include <span>

class CWnd;

// COrderTicket: orders that COrderGate has allowed, as the user saw them. As long as the ticket exists, the orders
// count as being sent. SendTradeOrders uses it up.
class COrderTicket {
public:
    // Makes a ticket for orders that are not sent by a press or key, such as triggered touch orders and orders from
    // add-ins.
    static COrderTicket WithoutPress(const OrderArray& orders, int auth = AUTH_OPTION::New);
    // Makes a ticket for orders of an add-in that the user must confirm. `window`: owns the question; may be null.
    static COrderTicket ToBeConfirmed(const OrderArray& orders, int auth, CWnd* window);

    COrderTicket(COrderTicket&& other) = default;
    ~COrderTicket();

    const std::vector<COrder>& GetOrders() const { return m_shown; }
    int GetAuth() const { return m_auth; }
    CWnd* GetWindow() const;  // null: the orders were not sent from a window, or it no longer exists
    bool IsConfirmed() const { return m_isConfirmed; }  // false: the user must be asked before the orders are sent
    // For orders that are stored instead of sent, such as touch orders. Asks the user if necessary, and calls `act` if
    // he agrees. The window may be gone by then.
    void Confirm(const std::function<void()>& act) const;

    // Copies the results into the orders that were passed to Admit. These must exist until the sending is over.
    void TellOutcomes(std::vector<COrder>& outcomes) const;

private:
    friend class COrderGate;

    using Time = COrdersUnderWay::Time;
    COrderTicket(const OrderArray& orders, int auth, CWnd* window, bool isConfirmed, std::optional<Time> pressedAt);

    OrderArray m_given;
    std::vector<COrder> m_shown;
    int m_auth;
    HWND m_window;
    bool m_isConfirmed;
};

class COrderGate {
public:
    // Asks: when the user is asked. AsSet: as in the trade settings. InDoubt: only if he may have made a mistake.
    // InDoubtOnLadder: the same, but a press just after an ignored one is refused.
    enum class Asks { AsSet, Always, InDoubt, InDoubtOnLadder };
    using Same = COrdersUnderWay::Same;

    // Sent to the window if its order was refused, or if the user has declined it. LPARAM: const CString*, the reason.
    // Unless the window returns TRUE, the reason is shown where the user has clicked.
    static constexpr UINT WM_ORDER_NOT_SENT = WM_APP + 106;

    // Checks orders that the user wants to send, and returns a ticket for them. Call this while handling his click or
    // key. `shownAt`: where `window` shows product, side, price, quantity and, if there are several, the account. If
    // another window covers one of these places, the user must confirm. nullopt: nothing may be sent, and the user has
    // been told.
    static std::optional<COrderTicket> Admit(CWnd& window, const OrderArray& orders, int auth,
                                             std::span<const CRect> shownAt, Asks asks = Asks::AsSet,
                                             Same same = Same::Side);
};
