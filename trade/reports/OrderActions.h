// Commands for the orders of a report.
#pragma once

#include "modules/trade/logic/Order.h"
#include "platform/core/Geometry.h"

class CWnd;

// RowCommand: each number is also that of the string on the button.
namespace RowCommand {
enum : UINT { Cancel = 6901, ChangeQuantity = 6902, ChangePrice = 6903, Detail = 6914, CancelOverseas = 6918 };
}

bool IsOffered(UINT command, const COrder& order);

// Asks for the new quantity or price, then sends; a change is of one order. `shownAt` are the places in the owner that
// name the orders. The owner may be gone afterwards.
void RunOrderCommand(CWnd& owner, UINT command, std::vector<COrder> orders, const std::vector<CRect>& shownAt);
