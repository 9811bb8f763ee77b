#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "trade/options/OptionChain.h"

class CFontRef;

// The column of strikes (or months) between calls and puts. Each row has markers for the contracts beside it.
class CStrikeColumnWnd : public CWnd {
public:
    // Sent to the parent, with a Notice, when the user clicks a row or double-clicks a marker.
    static constexpr int CLICKED = 1;
    static constexpr int MARKER_DBLCLK = 2;

    struct Spot {
        int row = -1;                           // the row that was hit, counted from the top of the window; -1: none
        std::optional<OptionSide> marker = {};  // the marker that was hit; nullopt: the row's label
        bool operator==(const Spot&) const = default;
    };
    struct Notice {
        NMHDR hdr;
        Spot spot;
    };

    struct Row {
        CString label;
        CString call = {};  // symbols of the row's contracts; a side without a contract has no marker
        CString put = {};
        bool isAtTheMoney = false;
        bool operator==(const Row&) const = default;
    };
    struct Content {
        const CFontRef* font = nullptr;
        int rowHeight = 0;
        bool areCallsLeft = false;
        std::vector<Row> rows = {};
        int moneyLine = -1;  // the row below the line that marks the underlying's price; -1: none
        bool operator==(const Content&) const = default;
    };

    static int GetMarkerWidth(const CFontRef& font);

    void SetContent(Content content);
    Spot HitTest(CPoint point) const;
    CRect GetSpotRect(const Spot& spot) const;

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnPaint();
    void OnMouseMove(UINT flags, CPoint point);
    void OnMouseLeave() { SetHotSpot({}); }
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnColorSetChanged() { Invalidate(); }

    cstr GetSymbol(int row, OptionSide side) const;
    CRect GetRowRect(int row) const;
    void DrawRow(CDC& dc, int row);
    void SetHotSpot(const Spot& spot);
    void Notify(int code, const Spot& spot);

    Content m_content;
    Spot m_hotSpot;
    CToolTipCtrl m_tips;
};
