// Popups stand side by side as low as they cover nothing that the user needs, whoever shows them. They follow by
// themselves when windows come, move or go.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

#include <limits>

class CWnd;
class CXTPPopupControl;

// PopupRank: when there are too many, the oldest popup of the lowest rank is closed.
enum class PopupRank { GivesWay, Stays, MustBeSeen };

// No popup will lie over a window that orders are given in, or over so much of it from its top left corner; only one
// that stays does for a moment where there is no other place.
constexpr int wholeExtent = std::numeric_limits<int>::max();
void KeepClearOfPopups(const CWnd& orderWindow, CSize part = {wholeExtent, wholeExtent});
// Leaves the empty part at the right of the form's last control free for popups.
void KeepFormClearOfPopups(const CWnd& orderForm);
// Menus, and tables that prices are taken from: a popup lies there only when there is no other place, and goes soon.
void SpareFromPopups(const CWnd& window);

// Beside the others that are open. One that covered a price ladder would take its clicks, and on going leave it a click
// that was meant for itself.
BOOL ShowPopupInCorner(CXTPPopupControl& popup, CWnd* notifyWindow, PopupRank rank = PopupRank::GivesWay);

// To where a popup of its size would go: for a window that opens while the user is about to order.
void MoveClearOfOrders(CWnd& window, const CRect& screen);
bool HidesPinnedWindow(const CWnd& window);  // true: the window hides a pinned one, such as a price ladder
bool IsUnderPinnedWindow(const CWnd& window);
