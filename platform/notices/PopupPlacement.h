// Arranges the popups of the whole program side by side, as low on the screen as possible without covering what the
// user needs. They move by themselves when windows come, move or go.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

#include <limits>

class CWnd;
class CXTPPopupControl;

// PopupRank: when there are too many, the oldest popup of the lowest rank is closed.
enum class PopupRank { GivesWay, Stays, MustBeSeen };

// KeepClearOfPopups keeps popups off a window that orders are given in, or only off `part`, which begins at the
// window's top left corner. A popup of rank Stays or higher may cover it for a moment, when there is no other place.
constexpr int wholeExtent = std::numeric_limits<int>::max();
void KeepClearOfPopups(const CWnd& orderWindow, CSize part = {wholeExtent, wholeExtent});
// Keeps popups off an order form, except for the empty part right of its last control.
void KeepFormClearOfPopups(const CWnd& orderForm);
// Lets popups cover `window` only when there is no other place, and close soon. For menus, and for tables that prices
// are taken from.
void SpareFromPopups(const CWnd& window);

// Shows a popup beside the others that are open. It keeps clear of price ladders: it would take a click meant for the
// ladder, and a click meant for a popup that has just closed would hit the ladder.
BOOL ShowPopupInCorner(CXTPPopupControl& popup, CWnd* notifyWindow, PopupRank rank = PopupRank::GivesWay);

// Moves a window to where a popup of its size would go, so that it covers no order form. For a window that opens while
// the user is about to order.
void MoveClearOfOrders(CWnd& window, const CRect& screen);
bool HidesPinnedWindow(const CWnd& window);  // true: the window hides a pinned one, such as a price ladder
bool IsUnderPinnedWindow(const CWnd& window);
