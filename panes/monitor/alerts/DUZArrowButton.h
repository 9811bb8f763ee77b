#pragma once

#include "platform/controls/ControlLook.h"
#include "platform/controls/XTButton.h"

// An arrow button that scrolls the columns of a table one step in its direction.
class DUZArrowButton : public CXTButton {
public:
    explicit DUZArrowButton(Direction side)
        : m_side(side)
    {
        SetXButtonStyle(BS_XT_SEMIFLAT, FALSE);
    }

    void DrawItem(DRAWITEMSTRUCT* item) override
    {
        DrawChevron(*item->pDC, item->rcItem, m_side, DrawFlatFace(*item->pDC, item->rcItem, GetButtonState()));
    }

private:
    const Direction m_side;
};
