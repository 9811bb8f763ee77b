#pragma once

#include "platform/windows/Styles.h"

#include <functional>

class CDC;
class CWnd;

// Range, position, geometry and look of a flat scroll bar, for the bars of windows and for CScrollBar.
class CScrollBarTrack {
public:
    using Report = std::function<void(UINT code, int position)>;

    explicit CScrollBarTrack(int bar)
        : m_vertical(bar == SB_VERT)
    {
    }

    // SetInfo sets the values that info.fMask names, and keeps the position in range. True: anything has changed.
    bool SetInfo(const SCROLLINFO& info);
    const SCROLLINFO& GetInfo() const { return m_info; }
    int GetLimit() const;
    bool CanScroll() const { return GetLimit() > m_info.nMin; }

    CRect GetThumbRect(const CRect& bar) const;
    bool SetHot(bool hot);  // `hot` tells whether the mouse is over the bar; returns true if that has changed
    void Draw(CDC& dc, const CRect& bar, COLORREF ground) const;

    // Follows a press until the button is released, with `window` holding the capture: drags the thumb or scrolls by
    // pages. `report` gets the SB_ codes and positions; `repaint` is called when the look has changed. Once the window
    // has gone, neither is called and this object is not touched.
    void Track(CWnd& window, const CRect& screenBar, CPoint screenPoint, const Report& report,
               const std::function<void()>& repaint);

private:
    void DragThumb(CWnd& window, const CRect& screenBar, CPoint screenPoint, const Report& report,
                   const std::function<void()>& repaint);
    void PageToPointer(CWnd& window, const CRect& screenBar, CPoint screenPoint, const Report& report);
    int Along(CPoint point) const { return m_vertical ? point.y : point.x; }
    int PositionOfThumbAt(const CRect& bar, int thumbStart) const;

    bool m_vertical;
    SCROLLINFO m_info;
    bool m_hot = false;
    bool m_dragging = false;
};

std::optional<UINT> ScrollCodeOf(UINT key);  // the SB_ code for a key that scrolls up or down

// The position to which an SB_ code scrolls; the caller keeps it in range.
int ScrollPositionAfter(UINT code, int from, int thumb, int line, int page, int last);
