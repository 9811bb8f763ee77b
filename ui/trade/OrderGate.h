// Judges whether an order, a change or a cancel was meant. Nothing that a press sends reaches the broker without it.
#pragma once

#include "modules/trade/logic/OrdersUnderWay.h"
#include "platform/windows/Messaging.h"

#include <optional>
#include <span>

class CWnd;

// COrderTicket: orders that the gate has let through, as they were shown, each with its CID. They count as under way
// for as long as the ticket lives. SendTradeOrders uses it up.
class COrderTicket {
public:
    // For orders that no press sends: touch orders that fire, and add-ins.
    static COrderTicket WithoutPress(const OrderArray& orders, int auth = AUTH_OPTION::New);

    COrderTicket(COrderTicket&& other) = default;
    ~COrderTicket();

    const std::vector<COrder>& GetOrders() const { return m_shown; }
    int GetAuth() const { return m_auth; }
    CWnd* GetWindow() const;                            // null: there was no press, or the window has gone
    bool IsConfirmed() const { return m_isConfirmed; }  // false: the user is asked before they leave
    // For orders that do not go to the broker yet, such as touch orders: asks like a sending, if it must be. `act`
    // comes as soon as the user agrees. The window may go meanwhile.
    void Confirm(const std::function<void()>& act) const;

    // Writes into the orders that were given to the gate: their owner keeps them until the sending has returned.
    void TellOutcomes(std::vector<COrder>& outcomes) const;

private:
    friend class COrderGate;

    COrderTicket(const OrderArray& orders, int auth, CWnd* window, bool isConfirmed);

    OrderArray m_given;
    std::vector<COrder> m_shown;
    int m_auth;
    HWND m_window;
    bool m_isConfirmed;
};

class COrderGate {
public:
    // When the user is asked: as the trade settings have it for the orders' market, always, or only in doubt. In a
    // ladder, where one press follows the other, a press after one that was not taken is refused instead.
    enum class Asks { AsSet, Always, InDoubt, InDoubtOnLadder };
    using Same = COrdersUnderWay::Same;

    // Sent to the window whose order was refused here or declined by the user, with a const CString* in LPARAM. Unless
    // the window answers TRUE, because it has a line of its own for the reason, that is shown where the user pressed.
    static constexpr UINT WM_ORDER_NOT_SENT = WM_APP + 106;

    // Call while the press or key is being handled. `shownAt` are the places in `window` that tell what is sent:
    // product, side, price, quantity, and the account where there are several. nullopt: the press was not meant, and
    // the window has been told.
    static std::optional<COrderTicket> Admit(CWnd& window, const OrderArray& orders, int auth,
                                             std::span<const CRect> shownAt, Asks asks = Asks::AsSet,
                                             Same same = Same::Side);
};
