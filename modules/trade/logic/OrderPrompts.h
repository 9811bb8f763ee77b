#pragma once

#include "modules/trade/logic/Order.h"

#include <stop_token>

class CWnd;

// Returns a reason of the caller's own not to send the orders; nullopt: none. Called again after the confirmation.
using OrderCheck = std::function<std::optional<CString>()>;

// The questions and messages to the user while orders are sent. `owner` may be null.
class IOrderPrompts {
public:
    virtual ~IOrderPrompts() = default;

    // Asks for a confirmation in a modal dialog, and calls `send` as soon as the user agrees. Requesting `withdrawn`
    // closes the dialog without sending.
    virtual void Confirm(const OrderArray& orders, OrderAction action, CWnd* owner, std::stop_token withdrawn,
                         const std::function<void()>& send) = 0;
    virtual void ShowProblem(cstr text, CWnd* owner) = 0;
};
