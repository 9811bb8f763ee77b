#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "ui/style/FontSize.h"

// The line above a quote table: the list's name with a button for the other lists of its category, and the column set's
// name with arrows that scroll the columns. A click reaches the parent as a control event, whose code is the Spot that
// was hit.
class CQuoteTitleBar : public CWnd {
public:
    enum Spot : int { None, ListName, ListChoice, ColumnSet, ScrollLeft, ScrollRight, SpotCount };

    struct Content {
        CFontSize font;
        CString listName;
        CString columnSetName;
        bool canChooseList = false;
        bool canScrollLeft = false;
        bool canScrollRight = false;
        bool operator==(const Content&) const = default;
    };

    static int GetHeight(const CFontSize& font);

    void SetContent(Content content);
    CRect GetSpotRect(Spot spot) const;  // where the user can click on `spot`; empty: it is not shown

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHotSpot(None); }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnColorSetChanged() { Invalidate(); }

    Spot HitTest(CPoint point) const;
    void SetHotSpot(Spot spot);

    Content m_content;
    Spot m_hotSpot = None;
    CToolTipCtrl m_tips;
};
