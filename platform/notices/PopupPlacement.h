// Popups share one column at the edge of the desktop, whoever shows them.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

#include <optional>
#include <span>
#include <vector>

class CWnd;
class CXTPPopupControl;

// Which one is closed when the column is full: the oldest of the lowest rank.
enum class PopupRank { GivesWay, Stays };

// The bottom right corner for something of that size: at the origin, else above what is in its way, else in a further
// column to the left of that.
std::optional<CPoint> FindPopupCorner(CSize size, CPoint origin, std::span<const CRect> taken);

// The corners of one column from the origin up; fewer than the sizes where it ends.
std::vector<CPoint> StackPopups(std::span<const CSize> sizes, CPoint origin, std::span<const CRect> taken);

// No popup will lie over the window's controls, where that can be helped.
void KeepClearOfPopups(const CWnd& window);
void KeepTradedTableClear(const CWnd& table);  // the one that the user took his last price from

// For when such controls have moved under popups that are open.
void MovePopupsOffControls();

// Above the others that are open, and clear of pinned windows: one that covered a price ladder would take its clicks,
// and on going leave it a click that was meant for itself.
BOOL ShowPopupInCorner(CXTPPopupControl& popup, CWnd* notifyWindow, PopupRank rank = PopupRank::GivesWay);

// To where a popup of its size would go: for a window that opens while the user is about to order.
void MoveClearOfOrders(CWnd& window, const CRect& screen);
