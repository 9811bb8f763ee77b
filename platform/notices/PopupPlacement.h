// Popups share the corner of the desktop, whoever shows them.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

#include <span>

class CWnd;
class CXTPPopupControl;

// The bottom right corner for a popup of that size: at the origin, else above those in its way, else in a further
// column to their left. The origin again when the screen is full.
CPoint FindPopupCorner(CSize size, CPoint origin, std::span<const CRect> taken);

// No popup will lie over the window's controls, where that can be helped.
void KeepClearOfPopups(const CWnd& window);

// For when such controls have moved under popups that are open.
void MovePopupsOffControls();

// It keeps clear of all that were shown this way and are still open, and of pinned windows: one that covered a price
// ladder would take its clicks, and on going leave it a click that was meant for itself.
BOOL ShowPopupInCorner(CXTPPopupControl& popup, CWnd* notifyWindow);
