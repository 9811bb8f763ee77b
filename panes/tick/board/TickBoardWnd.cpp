#include "panes/tick/board/TickBoardWnd.h"

#include "ui/style/ColorSet.h"

const MessageMap CTickBoardWnd::s_messages{&CTickChildWnd::s_messages,
                                           {
                                               {WM_PAINT, &CTickBoardWnd::OnPaint},
                                               {WM_SIZE, &CTickBoardWnd::OnSize},
                                           }};

void CTickBoardWnd::OnNyDDataNotify(int /*event*/, const NyDNotify&, bool changed)
{
    if (changed)
        Recompose();
}

void CTickBoardWnd::OnColorSetChanged()
{
    Recompose();
    RedrawWindow(nullptr, nullptr, RDW_INVALIDATE | RDW_ALLCHILDREN);
}

// One pixel is enough to be asked at the next frame.
void CTickBoardWnd::Recompose()
{
    m_isStale = true;
    InvalidateRect(CRect(0, 0, 1, 1));
}

int CTickBoardWnd::GetRowHeight() const
{
    return std::max(GetTextFont().GetHeight(), GetDigitFont().GetHeight()) + 1;
}

COLORREF CTickBoardWnd::GetColor(int number) const
{
    return GetColors().GetColor(number);
}

void CTickBoardWnd::Draw(CDC& dc)
{
    m_board.Draw(dc, GetColors());
}

void CTickBoardWnd::OnPaint()
{
    if (std::exchange(m_isStale, false))
        UpdateBoard();
    CTickChildWnd::OnPaint();
}

void CTickBoardWnd::OnSize(UINT /*type*/, int /*cx*/, int /*cy*/)
{
    Recompose();
    Invalidate();
}

void CTickBoardWnd::UpdateBoard()
{
    CBoard board;
    if (HasContent())
        Compose(board, *GetStockKey());
    OnContentShown(!board.IsEmpty());

    // A notice may stand in the place of an empty board.
    if (board.IsEmpty() || m_board.IsEmpty()) {
        Invalidate();
    } else {
        for (const CRect& change : board.FindChanges(m_board))
            InvalidateRect(change);
    }
    m_board = std::move(board);
}
