#pragma once

#include "panes/tick/TickChildWnd.h"
#include "panes/tick/board/Board.h"

// A view that says what it shows and leaves the painting to this class. However many events come, it is asked once
// a frame, and only what differs from its last answer is painted.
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
    virtual void OnContentShown(bool /*shown*/) {}  // called after each Compose, and when there is nothing to compose
    virtual void OnQuotePassed() {}                 // the order entry has taken a cell's price
    virtual bool PassCellToOrder(CPoint point, BOOL checkOnly);  // false: no price stands there
    void Recompose();                                            // composes the board anew before the next paint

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
    bool m_isWaiting = false;  // whether the board was waiting when it was last painted
};
