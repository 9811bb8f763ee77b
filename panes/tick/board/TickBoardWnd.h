#pragma once

#include "panes/tick/TickChildWnd.h"
#include "panes/tick/board/Board.h"

enum class OrderClick;

// A view that only describes what it shows, and leaves the painting to this class. Compose is called once a frame at
// most, and only what has changed since is painted.
class CTickBoardWnd : public CTickChildWnd {
public:
    void OnSymbolChanged() override { Recompose(); }
    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;
    void OnFontChanged() override { Recompose(); }
    void OnColorSetChanged() override;

    std::optional<int> HitTestCell(CPoint point) const { return m_board.HitTestCell(point); }  // the field at `point`

protected:
    static constexpr int SIDE_MARGIN = 3;

    virtual void Compose(CBoard& board, const CStockKey& symbol) = 0;
    // tells a derived view whether it shows content now; called after each Compose
    virtual void OnContentShown(bool /*shown*/) {}
    virtual void OnQuotePassed() {}  // called when the order form has taken a price from a cell
    // passes the value at `point` to the order form; false: there is none that it takes
    virtual bool PassCellToOrder(CPoint point, OrderClick click);
    void Recompose();  // calls Compose before the next paint

    const CFontRef& GetTextFont() const { return GetModeData().GetFont(FontKind::Text); }
    const CFontRef& GetDigitFont() const { return GetModeData().GetFont(FontKind::BoldDigits); }
    int GetRowHeight() const;
    COLORREF GetColor(int number) const;

    void PreSubclassWindow() override;
    void Draw(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnPaint();
    void OnSize(UINT type, int cx, int cy);
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnLButtonDblClk(UINT flags, CPoint point);

private:
    void UpdateBoard();

    CBoard m_board;
    bool m_isStale = true;
    bool m_isWaiting = false;  // whether the board still waited for data when it was last painted
};
