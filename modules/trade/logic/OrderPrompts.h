#pragma once

#include "modules/trade/logic/Order.h"

#include <stop_token>

class CWnd;

// OrderCheck: a check that the caller adds to those of SendOrder. Returns the reason why the orders must not be sent,
// or nullopt. Called before the user is asked to confirm, and again when he has agreed.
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
