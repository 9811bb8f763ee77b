/*
 * Lists a stock's odd-lot trades of the day, or its trial matches, under a title with two radio
 * buttons. The chosen mode is kept in the mode data and decides which series the rows read; a
 * click changes it and then takes the path of a new symbol. Once the last trade is from the
 * closing auction and the window is high enough, that trade leaves the list and is pinned below
 * it, followed by a line with the fixed-price volume. Row count, list rectangle and closing block
 * all depend on HasPinnedRow, so that they agree.
 */
#include "panes/tick/odd/TickTSOddWnd.h"

#include "app/symbols/SymbolText.h"
#include "modules/records/StockKey.h"
#include "panekit/framework/PageView.h"
#include "panes/tick/board/Tables.h"
#include "panes/tick/odd/OddLots.h"
#include "platform/core/Calendar.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_TRADES = 64801;         // 成交
constexpr UINT IDS_TRIAL_MATCHES = 64816;  // 試撮
constexpr UINT IDS_PRICE_GAP = 40050;      // 價差
constexpr UINT IDS_SHARES = 37588;         // 股數
constexpr UINT IDS_TRIAL_SHARES = 64819;   // 試撮股數
constexpr UINT IDS_TOTAL_SHARES = 64818;   // 總股數
constexpr UINT IDS_FIXED_PRICE = 64820;    // 整股盤後定價
constexpr UINT IDS_SHEETS = 39176;         // 張
constexpr UINT IDS_NO_TRIALS_YET = 23276;  // 尚無試撮資料

constexpr int CLOSING_AUCTION = Hms(143000);
constexpr int CLOSING_BLOCK_LINES = 2;
constexpr int FEWEST_LIST_LINES = 2;

// Trial matches get no column for the total. The price gap uses the column of Field::Basis, whose
// text COddRows::MakeCell replaces.
std::vector<TradeColumn> MakeOddColumns(int series)
{
    const bool isTrial = series == TickSeries::OddTrialMatches;
    std::vector<TradeColumn> columns = MakeTradeColumns({Field::Time, Field::Bid, Field::Ask, Field::Last});
    columns.push_back({Field::Basis, LoadString(IDS_PRICE_GAP)});
    columns.push_back({Field::Volume, LoadString(isTrial ? IDS_TRIAL_SHARES : IDS_SHARES)});
    if (!isTrial)
        columns.push_back({Field::TotalVolume, LoadString(IDS_TOTAL_SHARES)});
    return columns;
}

class COddRows : public CSeriesRows {
public:
    COddRows(CStockKey& symbol, int series, std::function<bool()> hasRoomToPin)
        : CSeriesRows(symbol, series, MakeOddColumns(series))
        , m_hasRoomToPin(std::move(hasRoomToPin))
    {
    }

    // The pinned trade is the last record, so it is taken off the end: 10 records give 9 rows
    // while it is pinned.
    int GetCount() const override { return CSeriesRows::GetCount() - HasPinnedRow(); }

    CString GetEmptyText() const override
    {
        return m_series == TickSeries::OddTrialMatches ? LoadString(IDS_NO_TRIALS_YET) : CSeriesRows::GetEmptyText();
    }

    bool HasPinnedRow() const override
    {
        // Asks the base class for the count, since GetCount of this class calls HasPinnedRow and
        // the two would recurse without end. The check for an empty series must come before the
        // last record is read.
        const int count = CSeriesRows::GetCount();
        return m_series == TickSeries::OddTrades && count > 0 && GetValue(count - 1, Field::Time) >= CLOSING_AUCTION
               && m_hasRoomToPin();
    }

    QuoteCell MakeCell(int row, int field, const CColorSet& colors) const override
    {
        QuoteCell cell = CSeriesRows::MakeCell(row, field, colors);
        if (field == Field::Volume || field == Field::TotalVolume)
            cell.text = FormatShares(GetValue(row, field));
        else if (field == Field::Basis)
            cell.text = m_symbol.FormatField(Field::OddPriceGap, GetPriceGap(row));
        return cell;
    }

protected:
    Lot GetLot() const override { return Lot::Odd; }

private:
    // The price difference between board lots and odd lots at the time of the row.
    int GetPriceGap(int row) const
    {
        // A gap that came with the record wins. Otherwise it is the last price of board lots at
        // that time minus the price of the odd lots: 100 and 101 give -1.
        if (const int sent = GetValue(row, Field::Basis); sent != NO_VALUE)
            return sent;
        const int boardLot = FindBoardLotIndex(m_symbol, GetValue(row, Field::Time));
        return CStockAttr::CalcPriceDiff(m_symbol.GetTickField(TickSeries::Trades, boardLot, Field::Last),
                                         GetValue(row, Field::Last));
    }

    std::function<bool()> m_hasRoomToPin;
};

const TickView<CTickTSOddWnd> view{TickKind::OddTrades, IsCommonStock};

}  // namespace

const MessageMap CTickTSOddWnd::s_messages{&CTickTSWnd::s_messages,
                                           {
                                               {WM_CTLCOLOR, &CTickTSOddWnd::OnCtlColor},
                                               {Command{ID_TRADES, ID_TRIAL_MATCHES}, &CTickTSOddWnd::OnModeButton},
                                           }};

void CTickTSOddWnd::OnShowContent(bool shown)
{
    if (!shown && GetStockKey())
        GetStockKey()->RemoveTickID(TickSeries::OddTrialMatches);
    CTickTSWnd::OnShowContent(shown);
}

std::unique_ptr<CTradeRows> CTickTSOddWnd::MakeRows(CStockKey& symbol)
{
    const int series = GetModeData().m_oddTSSimulate ? TickSeries::OddTrialMatches : TickSeries::OddTrades;
    // Evaluated on each call, so the answer follows the size of the window. With pinned rows 20
    // high, 80 is too little room and 81 is enough. The function holds a pointer to this window,
    // so the rows must not use it once the window is gone.
    return std::make_unique<COddRows>(symbol, series, [this] {
        const int room = GetContentRect().bottom - GetTitleRect().bottom;
        return room > (CLOSING_BLOCK_LINES + FEWEST_LIST_LINES) * GetPinnedRowHeight();
    });
}

CRect CTickTSOddWnd::GetListRect() const
{
    CRect list = GetContentRect();
    list.top = GetTitleRect().bottom;
    if (GetRows() && GetRows()->HasPinnedRow())
        list.bottom -= CLOSING_BLOCK_LINES * GetPinnedRowHeight();
    return list;
}

void CTickTSOddWnd::Compose(CBoard& board, const CStockKey& symbol)
{
    CRect line = GetTitleRect();
    line.right -= GetModeButtonsWidth();
    AddWords(board, line,
             GetSymbolDisplayText(symbol.GetID(), ShownId::Yes) + " " + GetTickKindCaption(TickKind::OddTrades),
             GetColor(Color::TSTitle), GetTextFont());
    AddStatusMark(board, line, symbol, Lot::Odd, {GetColors(), GetTextFont(), GetDigitFont()});
    CTickTSWnd::Compose(board, symbol);
    if (GetRows() && GetRows()->HasPinnedRow())
        AddClosingBlock(board, symbol);
}

void CTickTSOddWnd::CreateButtons()
{
    CTickTSWnd::CreateButtons();
    m_trades.SetNoFocus();
    // WS_GROUP on the first button only puts both into one group, in which checking one clears the
    // other.
    m_trades.Create(LoadString(IDS_TRADES), WS_CHILD | WS_GROUP | BS_AUTORADIOBUTTON, {}, this, ID_TRADES);
    m_trialMatches.SetNoFocus();
    m_trialMatches.Create(LoadString(IDS_TRIAL_MATCHES), WS_CHILD | BS_AUTORADIOBUTTON, {}, this, ID_TRIAL_MATCHES);
}

void CTickTSOddWnd::OnContentShown(bool shown)
{
    CTickTSWnd::OnContentShown(shown);
    CRect title = GetTitleRect();
    const int width = GetModeButtonsWidth() / 2;
    // Goes from right to left: trial matches take the right edge, trades the place beside them.
    // The check compares the mode with the button, so exactly one of the two is on.
    for (CButton* button : {&m_trialMatches, &m_trades}) {
        button->MoveWindow(TakeRight(title, width));
        button->SetCheck(GetModeData().m_oddTSSimulate == (button == &m_trialMatches));
        button->ShowWindow(shown && width > 0 ? SW_SHOWNA : SW_HIDE);
    }
}

HBRUSH CTickTSOddWnd::OnCtlColor(CDC* dc, CWnd* /*control*/, UINT /*kind*/)
{
    dc->SetTextColor(GetColor(Color::Title));
    // The system uses the brush after this call has returned, so a member has to own it.
    m_ground = CBrush(GetColor(Color::BG));
    return m_ground;
}

void CTickTSOddWnd::OnModeButton(UINT id)
{
    // Stored before OnSymbolChanged, because MakeRows and OnContentShown read it.
    GetModeData().m_oddTSSimulate = id == ID_TRIAL_MATCHES;
    GetHost().MarkPageModified(Modified::View);
    OnSymbolChanged();
}

CRect CTickTSOddWnd::GetTitleRect() const
{
    CRect title = GetContentRect();
    title.bottom = title.top + GetRowHeight() + Measure::cellPadding;
    return title;
}

int CTickTSOddWnd::GetModeButtonsWidth() const
{
    // Both buttons get the width of the wider one: 30 and 36 with a padding of 4 give 80. In a
    // narrower title the result is 0, which hides the buttons and leaves the whole line to the
    // caption.
    const int width =
        2 * (std::max(m_trades.GetIdealSize().cx, m_trialMatches.GetIdealSize().cx) + Measure::cellPadding);
    return width <= GetTitleRect().Width() ? width : 0;
}

void CTickTSOddWnd::AddClosingBlock(CBoard& board, const CStockKey& symbol) const
{
    const CRect pinned = GetPinnedRowRect();
    for (const int y : {pinned.top, pinned.bottom})
        board.AddBox({pinned.left, y, pinned.right, y + 1}, GetColor(Color::GroupInfoBorder));

    // One row height below the pinned row; GetListRect keeps the list clear of both lines.
    CRect line = pinned + CSize(0, pinned.Height());
    const CString lots = symbol.GetFieldText(Field::AfterHoursVolume) + "(" + LoadString(IDS_SHEETS) + ")";
    // TakeLeft cuts the left half off `line`, so the next text gets the right half.
    board.AddText(TakeLeft(line, line.Width() / 2), LoadString(IDS_FIXED_PRICE), GetColor(Color::Title), GetTextFont(),
                  DT_CENTER);
    board.AddText(line, lots, GetColor(Color::Title), GetTextFont(), DT_CENTER);
}
