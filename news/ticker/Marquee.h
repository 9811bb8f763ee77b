#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "ui/style/FontSize.h"

#include <deque>

class CColorSet;

// CMarqueeItem: an entry of a ticker, made of texts side by side.
class CMarqueeItem {
public:
    struct Piece {
        CString text;  // an empty one takes no room
        COLORREF color = 0;
        int gapBefore = 0;  // pixels
        FontKind font = FontKind::Text;
        bool isHot = false;  // the band waits under the mouse, and takes clicks
        std::optional<COLORREF> ground = {};
    };

    virtual ~CMarqueeItem() = default;

    // Called when the item joins the band, and again for other fonts or colours.
    virtual std::vector<Piece> Compose(const CColorSet& colors) const = 0;

    // Clicks on the hot pieces
    virtual bool IsLink() const { return false; }  // true: hot pieces are underlined under the mouse
    virtual CString GetToolTipText() const { return {}; }
    virtual void OnClick(CWnd& /*ticker*/, bool /*isDouble*/) {}  // a double one follows a single one
};

// A ticker: a band of items that runs from right to left, and that the user can drag. It has a timer only while it
// runs. Context menus go to its parent.
class CMarquee : public CWnd {
public:
    // The numbers are stored.
    enum Speed { Fast = 1, Medium, Slow };

    BOOL Create(CWnd* parent, UINT id);  // hidden and paused

    void SetSpeed(int speed);  // ignores values that are no Speed
    void SetFonts(const CFontSize& fonts);
    void SetPaused(bool isPaused);
    void Reset();  // the band starts anew at the right edge
    void Tick();   // a step of the timer

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    // Called when the band has room for one more item. Null: there is none now.
    virtual std::unique_ptr<CMarqueeItem> NextItem() = 0;

    std::shared_ptr<CMarqueeItem> GetItemAt(CPoint point) const;  // the item whose hot piece is there

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct PlacedPiece : CMarqueeItem::Piece {
        int left = 0;  // the distance from the left edge of the item
        int right = 0;
    };

    struct PlacedItem {
        std::shared_ptr<CMarqueeItem> item;
        std::vector<PlacedPiece> pieces = {};
        int width = 0;
    };

    // Messages
    void OnPaint();
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);
    void OnMouseMove(UINT flags, CPoint point);
    void OnLButtonUp(UINT flags, CPoint point);
    void OnMouseLeave();
    void OnCancelMode();
    BOOL OnSetCursor();
    void FitFonts();
    void RemeasureAll();

    void Measure(PlacedItem& placed);
    void ScrollBy(int pixels);
    void AppendItems();
    void TrimScrolledItems();
    void SetHovered(std::shared_ptr<CMarqueeItem> item);
    void DrawItem(CDC& dc, const PlacedItem& placed, int left) const;
    CRect GetBandRect() const;

    std::deque<PlacedItem> m_items;
    int m_left = 0;  // left edge of the first item, in the window
    CFontSize m_chosenFonts;
    CFontSize m_fonts;  // no larger than the window
    int m_speed = Medium;
    bool m_isPaused = true;

    std::optional<CPoint> m_mouse;  // while the pointer is over the window
    std::shared_ptr<CMarqueeItem> m_hovered;
    std::shared_ptr<CMarqueeItem> m_pressed;
    bool m_isDoubleClick = false;
    std::optional<int> m_dragX;
    CToolTipCtrl m_tips;
};
