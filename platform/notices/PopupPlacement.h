// Popups stand side by side above the status bar, whoever shows them: there they cover the ends of lists that tell the
// same.
#pragma once

#include "platform/core/Types.h"

#include <limits>

class CWnd;
class CXTPPopupControl;
struct CRect;

// Which one is closed when there are too many: the oldest of the lowest rank.
enum class PopupRank { GivesWay, Stays, MustBeSeen };

// No popup will lie over a window that orders are given in, or over so much of its left side; only one that stays does
// for a moment where there is no other place.
void KeepClearOfPopups(const CWnd& orderWindow, int leftPart = std::numeric_limits<int>::max());
// Menus, and tables that prices are taken from: a popup lies there only when there is no other place, and goes soon.
void SpareFromPopups(const CWnd& window);

// For when such windows have come, moved or gone.
void ArrangePopups();

// Beside the others that are open. One that covered a price ladder would take its clicks, and on going leave it a click
// that was meant for itself.
BOOL ShowPopupInCorner(CXTPPopupControl& popup, CWnd* notifyWindow, PopupRank rank = PopupRank::GivesWay);

// To where a popup of its size would go: for a window that opens while the user is about to order.
void MoveClearOfOrders(CWnd& window, const CRect& screen);
bool HidesPinnedWindow(const CWnd& window);  // such as a price ladder
bool IsUnderPinnedWindow(const CWnd& window);
