#pragma once

#include "modules/trade/logic/Order.h"

#include <stop_token>

class CWnd;

// A further reason not to send the orders, if there is one. Asked for again after the confirmation.
using OrderCheck = std::function<std::optional<CString>()>;

// What sending orders has to ask or tell the user. The owner may be null.
class IOrderPrompts {
public:
    virtual ~IOrderPrompts() = default;

    // Modal. Ends as declined as soon as `withdrawn` is asked for. `send` is called as soon as the user agrees.
    virtual void Confirm(const OrderArray& orders, OrderAction action, CWnd* owner, std::stop_token withdrawn,
                         const std::function<void()>& send) = 0;
    virtual void ShowProblem(cstr text, CWnd* owner) = 0;
};
