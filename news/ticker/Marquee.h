#pragma once

#include "platform/controls/ToolTipCtrl.h"
#include "ui/style/FontSize.h"

#include <deque>

class CColorSet;

// CMarqueeItem: an entry of a ticker, made of texts side by side.
class CMarqueeItem {
public:
    struct Piece {
        CString text;  // a piece without text takes no room
        COLORREF color = 0;
        int gapBefore = 0;  // pixels between this piece and the one to its left
        FontKind font = FontKind::Text;
        bool isHot = false;  // true: the piece can be clicked, and the ticker stops while the mouse is over it
        std::optional<COLORREF> ground = {};
    };

    virtual ~CMarqueeItem() = default;

    // Returns the texts of the item. Called when the item joins the band, and again for other fonts or colours.
    virtual std::vector<Piece> Compose(const CColorSet& colors) const = 0;

    // These functions concern the pieces that the user can click.
    virtual bool IsLink() const { return false; }  // true: hot pieces are underlined under the mouse
    virtual CString GetToolTipText() const { return {}; }
    // Called when the user clicks a piece. A double click calls it twice, first with `isDouble` false.
    virtual void OnClick(CWnd& /*ticker*/, bool /*isDouble*/) {}
};

// A ticker: a band of items that runs from right to left. The user can drag it. It has a timer only while it runs.
// Context menus are left to its parent.
class CMarquee : public CWnd {
public:
    // The numbers are stored in the user's settings, so they must not change.
    enum Speed { Fast = 1, Medium, Slow };

    BOOL Create(CWnd* parent, UINT id);  // creates the ticker hidden and paused

    void SetSpeed(int speed);  // ignores values that are not in Speed
    void SetFonts(const CFontSize& fonts);
    void SetPaused(bool isPaused);
    void Reset();  // removes all items; the next ones come in at the right edge
    void Tick();   // moves the band by one step

    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override;

protected:
    // Returns the next item for the band, when there is room for one more; null when there is none.
    virtual std::unique_ptr<CMarqueeItem> NextItem() = 0;

    std::shared_ptr<CMarqueeItem> GetItemAt(CPoint point) const;  // the item with a clickable piece at `point`

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct PlacedPiece : CMarqueeItem::Piece {
        int left = 0;  // the distance of the piece from the item's left edge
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
    CFontSize m_fonts;  // m_chosenFonts, made smaller until they fit into the window
    int m_speed = Medium;
    bool m_isPaused = true;

    std::optional<CPoint> m_mouse;  // the position of the mouse while it is over the window
    std::shared_ptr<CMarqueeItem> m_hovered;
    std::shared_ptr<CMarqueeItem> m_pressed;
    bool m_isDoubleClick = false;
    std::optional<int> m_dragX;
    CToolTipCtrl m_tips;
};
