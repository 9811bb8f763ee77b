// Commands for the orders of a report.
#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/core/Geometry.h"

class CWnd;

// RowCommand: commands of a row's buttons and menu. Each number is also the id of the button's text.
namespace RowCommand {
enum : UINT {
    Cancel = 6901,
    ChangeQuantity = 6902,
    ChangePrice = 6903,
    Detail = 6914,
    CancelOverseas = 6918,
    Quota = 46609
};
}

bool IsOffered(UINT command, const COrder& order);

// Asks for the new quantity or price if needed, then sends the change or cancellation. Only cancellations may contain
// several orders. `shownAt`: places in the owner's window where the orders are named. If another window covers one of
// them, the user must confirm. The owner may be destroyed before this returns.
void RunOrderCommand(CWnd& owner, UINT command, std::vector<COrder> orders, const std::vector<CRect>& shownAt);
