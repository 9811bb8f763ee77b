#include "modules/records/StockKey.h"
#include "panes/hongkong/HKFigures.h"
#include "panes/hongkong/HKViews.h"
#include "panes/tick/board/TickScrollWnd.h"
#include "platform/controls/ControlLook.h"
#include "ui/style/Colors.h"

namespace {

class CTickQuoteHKModule_1Wnd : public CTickScrollWnd {
public:
    void OnSymbolChanged() override
    {
        if (GetStockKey())
            GetStockKey()->UpdateDBData(DBBlock::FinishedDays);
        m_firstRow = 0;
        Recompose();
    }

protected:
    // Lists the figures. The rows share the whole height. Those that don't fit can be scrolled to.
    void Compose(CBoard& board, const CStockKey& symbol) override
    {
        const std::vector<LabelledCell> rows = MakeHKQuoteRows(symbol, GetColors());
        const int count = static_cast<int>(rows.size());
        CRect line = GetClientRect().Deflated(SIDE_MARGIN, 1);
        const int height = std::clamp(line.Height() / count, GetRowHeight(), GetRowHeight() * 3 / 2);
        const int rowsInView = std::clamp(line.Height() / height, 1, count);
        m_firstRow = SetScrollState(count, rowsInView, m_firstRow);
        m_needsScrollBar = rowsInView < count;
        if (m_needsScrollBar)
            line.right = GetContentRect().right;

        line.bottom = line.top + height;
        for (int row = m_firstRow; row < m_firstRow + rowsInView; ++row, line.OffsetRect(0, height)) {
            CRect rest = line;
            board.AddText(TakeLeft(rest, GetTextFont().CalcTextSize(rows[row].label).cx), rows[row].label,
                          GetColor(Color::QuoteTitle), GetTextFont());
            board.AddFigure(rest, rows[row].cell, GetDigitFont());
        }
    }

    void OnContentShown(bool shown) override { CTickScrollWnd::OnContentShown(shown && m_needsScrollBar); }
    void CreateButtons() override {}
    void ScrollTo(int position) override { m_firstRow = position; }

private:
    int m_firstRow = 0;
    bool m_needsScrollBar = false;
};

}  // namespace

std::unique_ptr<CTickChildWnd> MakeHKQuoteList()
{
    return std::make_unique<CTickQuoteHKModule_1Wnd>();
}
