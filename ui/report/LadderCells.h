// The cells of a price ladder. The ladder sets their texts, colours and states.
#pragma once

#include "ui/report/ButtonCells.h"

class CQTReportItemText : public CXTPReportRecordItem {
public:
    struct Look {
        COLORREF ground = CLR_DEFAULT;
        COLORREF pressedGround = CLR_NONE;  // CLR_NONE: it takes no orders, and shows neither press nor pointer
        COLORREF hotFrame = CLR_NONE;
    };

    CQTReportItemText(Look look, cstr text);

    void SetPressed(bool pressed) { m_isPressed = pressed; }
    void SetHot(bool hot) { m_isHot = hot; }  // a click would order here
    void SetCurrentPrice(bool current) { m_isCurrentPrice = current; }
    void SetPriceUpDown(int change) { m_change = change; }  // its sign shows as an arrow

    void GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;
    void Draw(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override;

private:
    bool TakesOrders() const { return m_look.pressedGround != CLR_NONE; }

    Look m_look;
    int m_change = 0;
    bool m_isPressed = false;
    bool m_isHot = false;
    bool m_isCurrentPrice = false;
};

using CQTArgs = CArgs;
using CQTActionArgs = CActionArgs;

// A cross that cancels what waits at a price. While disabled it shows nothing, as most rows have nothing to cancel.
class CQTReportItemButton : public CVeltRecItemButton {
public:
    using CVeltRecItemButton::CVeltRecItemButton;

protected:
    void DrawButton(CDC& dc, const CRect& face, const CArgs& action) const override;
};
