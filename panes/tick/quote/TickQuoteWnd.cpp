/*
 * Lays out and paints the quote panel: fields in an upper and a lower part, the bar of inner and
 * outer trades, the buttons for the market's scope, brokers and the book. A new symbol sets the
 * layout, the layout and window size give the geometry, and Compose places the parts from that
 * geometry, each part moving the row down for the next. The geometry also holds the fonts, so it
 * must be renewed after a change of symbol, size or font. The scope lives in the page's settings,
 * and values are made afresh from it at each repaint.
 */
#include "panes/tick/quote/TickQuoteWnd.h"

#include "modules/records/StockKey.h"
#include "panekit/framework/PaneWnd.h"
#include "panes/tick/board/Tables.h"
#include "panes/tick/quote/BookLayout.h"
#include "panes/tick/quote/BrokerTable.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/numbers/NumberTexts.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDB_WHOLE_MARKET = 7620;
constexpr UINT IDB_WITHOUT_WARRANTS = 7668;
constexpr int WHOLE_MARKET_WIDTH = 32;
constexpr int WITHOUT_WARRANTS_WIDTH = 64;

constexpr int GAP = Measure::cellPadding;
// room for the widest label, in Chinese characters; VALUE_DIGITS: for the widest value, in digits
constexpr int LABEL_LETTERS = 7;
constexpr int VALUE_DIGITS = 16;

void StepDown(CRect& row)
{
    row.OffsetRect(0, row.Height());
}

}  // namespace

static const TickView<CTickQuoteWnd> view{TickKind::Quote};

const MessageMap CTickQuoteWnd::s_messages{&CTickBoardWnd::s_messages,
                                           {
                                               {WM_CREATE, &CTickQuoteWnd::OnCreate},
                                               {WM_SIZE, &CTickQuoteWnd::OnSize},
                                               {Command{ID_WHOLE_MARKET}, &CTickQuoteWnd::OnWholeMarket},
                                               {Command{ID_WITHOUT_WARRANTS}, &CTickQuoteWnd::OnWithoutWarrants},
                                           }};

void CTickQuoteWnd::OnSymbolChanged()
{
    // Without a symbol the layout stays empty, which makes Compose return before it uses the
    // geometry.
    const PanelLayout before = std::exchange(m_layout, {});
    if (CStockKey* symbol = GetStockKey()) {
        m_layout = MakeLayout(*symbol);
        for (const int series : CPanelValues::GetSeriesToFollow(*symbol))
            symbol->UpdateTick(series);
    }
    UpdateGeometry();
    // The height that the panel asks for depends on its layout, so the regions are arranged again,
    // but only when the layout differs. Most likely two stocks in a row need no such step.
    if (m_layout != before)
        GetHost().LayoutRegions();
}

// Updates the panel after an event. The panel of an option or a future also depends on the underlying.
void CTickQuoteWnd::OnNyDDataNotify(int event, const NyDNotify& notice, bool changed)
{
    const CStockKey* symbol = GetStockKey();
    // The check for an empty name keeps a notice without a symbol from matching a symbol that has
    // no underlying.
    const bool isOfUnderlying = symbol && !notice.symbol.empty() && notice.symbol == symbol->GetSpotID();
    CTickBoardWnd::OnNyDDataNotify(event, notice, changed || isOfUnderlying);
}

void CTickQuoteWnd::OnFontChanged()
{
    UpdateGeometry();
}

// The height that the panel asks for. Its rows spread only if enough height is left for the chart.
int CTickQuoteWnd::GetNeededHeight(CSize room) const
{
    const std::optional<PanelGeometry> geometry = CalcLayout({CPoint(), room}, PanelAim::SpareHeight);
    // Asks for 70% of the room, but within the least and the full height of the rows. With limits
    // of 200 and 350, a room of 400 gives 281 and a room of 600 gives 351.
    return geometry ? std::clamp(room.cy * 7 / 10, geometry->leastBottom, geometry->bottom) + 1 : 0;
}

PanelLayout CTickQuoteWnd::MakeLayout(const CStockKey& symbol) const
{
    return GetPanelLayout(symbol);
}

QuoteCell CTickQuoteWnd::MakeCell(const CStockKey& symbol, int field) const
{
    return CPanelValues(symbol, GetScope(), GetColors()).MakeCell(field);
}

void CTickQuoteWnd::Compose(CBoard& board, const CStockKey& symbol)
{
    if (m_layout.IsEmpty())
        return;
    CRect row = m_geometry.firstUpperRow;
    AddFields(board, m_layout.upper, row);
    board.AddBox(m_geometry.divider, GetColor(Color::InactiveBorder));

    // The lower part starts at its own place, which may be beside the upper part and not below it.
    row = m_geometry.firstLowerRow;
    if (m_layout.hasInOutBar) {
        AddInOutBar(board, row, CPanelValues(symbol, GetScope(), GetColors()).GetInnerShare(GetLot()),
                    {GetColors(), *m_geometry.textFont, *m_geometry.digitFont});
        StepDown(row);
    }
    if (m_layout.hasMarketButtons)
        PlaceMarketButtons(row);
    AddFields(board, m_layout.lower, row);

    const QuoteCellStyle style{GetColors(), *m_geometry.textFont, *m_geometry.digitFont};
    if (m_layout.hasBrokers)
        AddBrokerTable(board, symbol, ReadBrokerQuotes(symbol), style, row, GetClientRect().bottom);
    if (m_layout.bookLevels > 0) {
        // One row is taken off for the heads: 120 pixels left at a row height of 20 give 5 levels.
        // The lower limit of 1 prevents a division by zero, and the clamp below turns a negative
        // result into 0.
        const int levelsInView = (GetClientRect().bottom - row.top) / std::max<int>(row.Height(), 1) - 1;
        CBookLayout(board, symbol, ReadBook(symbol, GetLot()), style)
            .AddSideBySide(row, std::clamp(levelsInView, 0, m_layout.bookLevels));
    }
}

void CTickQuoteWnd::OnContentShown(bool shown)
{
    // Buttons are child windows and not part of the painted board, so they have to be hidden
    // separately. SW_SHOWNA shows them without activating them.
    for (CTickButton* button : {&m_wholeMarket, &m_withoutWarrants})
        button->ShowWindow(shown && m_layout.hasMarketButtons ? SW_SHOWNA : SW_HIDE);
}

void CTickQuoteWnd::OnQuotePassed()
{
    if (CPaneWnd* pane = GetHostPane(); pane && GetStockKey())
        pane->SetPageSymbol(GetStockKey()->GetID(), FALSE, TRUE, {}, 0);
}

int CTickQuoteWnd::OnCreate(CREATESTRUCT*)
{
    m_wholeMarket.Create(this, ID_WHOLE_MARKET, IDB_WHOLE_MARKET, WHOLE_MARKET_WIDTH);
    m_withoutWarrants.Create(this, ID_WITHOUT_WARRANTS, IDB_WITHOUT_WARRANTS, WITHOUT_WARRANTS_WIDTH);
    return 0;
}

void CTickQuoteWnd::OnSize(UINT type, int cx, int cy)
{
    // The base class handles the new size first, and the geometry is then worked out from the new
    // client area.
    CTickBoardWnd::OnSize(type, cx, cy);
    UpdateGeometry();
}

void CTickQuoteWnd::AddFields(CBoard& board, const std::vector<int>& fields, CRect& row) const
{
    // Fields are listed column by column: with 12 fields in two columns, field 0 stands beside
    // field 6. The length must be a multiple of the columns, or the fields left over are not
    // placed.
    const std::size_t rowCount = fields.size() / m_layout.columns;
    // Two characters' width separates the columns: a row of 420 with characters of 20 gives 190
    // for each.
    const int pairWidth = (row.Width() - 2 * m_geometry.textFont->GetCjkWidth()) / 2;
    // In a wide panel each value stays near its label, unless the fields fill the whole window.
    const int widest = m_layout.isSpread ? row.Width()
                                         : LABEL_LETTERS * m_geometry.textFont->GetCjkWidth()
                                               + VALUE_DIGITS * m_geometry.digitFont->GetDigitWidth();
    const auto narrowed = [widest](CRect place) {
        place.right = std::min(place.right, place.left + widest);
        return place;
    };
    for (std::size_t index = 0; index < rowCount; ++index, StepDown(row)) {
        // The first row is placed even if it does not fit. On return, the row stands where the
        // first omitted fields would have been.
        if (index > 0 && row.bottom > GetClientRect().bottom)
            return;
        CRect rest = row;
        AddField(board, narrowed(m_layout.columns == 1 ? rest : TakeLeft(rest, pairWidth)), fields[index]);
        if (m_layout.columns > 1)
            AddField(board, narrowed(TakeRight(rest, pairWidth)), fields[index + rowCount]);
    }
}

// Adds a label and its value. If they don't both fit, the label is cut.
void CTickQuoteWnd::AddField(CBoard& board, CRect place, int field) const
{
    if (field == NO_FIELD)
        return;
    const CString label = m_layout.GetLabel(field, GetStockKey()->GetSymbolType());
    if (m_layout.sectionTitles.contains(field)) {
        // A section title has no value. Its frame is two nested boxes, the inner one in the
        // background colour, which leaves a border of 1 pixel.
        const CRect frame = TakeLeft(place, m_geometry.textFont->CalcTextSize(label).cx + 2 * GAP);
        board.AddBox(frame, GetColor(Color::TickOddBorder));
        board.AddBox(frame.Deflated(1, 1), GetColor(Color::BG));
        return board.AddText(frame, label, GetColor(Color::QuoteTitle), *m_geometry.textFont, DT_CENTER);
    }
    QuoteCell cell = MakeCell(*GetStockKey(), field);
    const int valueWidth =
        MeasureQuoteCell(cell, {GetColors(), *m_geometry.digitFont, *m_geometry.digitFont}) - 2 * GAP;
    // The value gets its room first. In a place of 100 with a value of 70, a label of 50 is cut to
    // 30; a value wider than the place leaves the label 0.
    const int labelWidth = std::clamp(place.Width() - valueWidth, 0, m_geometry.textFont->CalcTextSize(label).cx);
    board.AddText(TakeLeft(place, labelWidth), label, GetColor(Color::QuoteTitle), *m_geometry.textFont);
    // The label has been taken off by now, so the mouse finds the field only over the value.
    board.AddCellPlace(place, field);
    if (IsTextField(field))
        board.AddText(place, cell.text, cell.color, *m_geometry.textFont, DT_RIGHT);
    else
        board.AddFigure(place, std::move(cell), *m_geometry.digitFont);
}

// Runs at each composing, so position and check marks follow the geometry and the scope without
// further calls.
void CTickQuoteWnd::PlaceMarketButtons(CRect& row)
{
    CRect rest(row.left, row.top, row.right, row.top + std::max(row.Height(), MARKET_BUTTON_HEIGHT));
    m_wholeMarket.MoveWindow(TakeLeft(rest, WHOLE_MARKET_WIDTH + GAP));
    rest.left += GAP;
    m_withoutWarrants.MoveWindow(TakeLeft(rest, WITHOUT_WARRANTS_WIDTH));
    m_wholeMarket.SetCheck(GetScope() == MarketScope::Whole);
    m_withoutWarrants.SetCheck(GetScope() == MarketScope::WithoutWarrants);
    // Moves down by the height of the buttons if that is greater than the row's, so the next
    // fields do not lie under them. The row keeps its own height.
    row.OffsetRect(0, rest.Height());
}

std::optional<PanelGeometry> CTickQuoteWnd::CalcLayout(const CRect& client, PanelAim aim) const
{
    if (m_layout.IsEmpty() || !GetStockKey())
        return std::nullopt;
    return CalcPanelGeometry(m_layout, GetStockKey()->GetSymbolType(), GetModeData().m_font,
                             client.Deflated(SIDE_MARGIN, 1), aim);
}

void CTickQuoteWnd::UpdateGeometry()
{
    // Without a layout or a symbol an empty geometry replaces the old one, so no outdated places
    // remain.
    m_geometry = CalcLayout(GetClientRect(), PanelAim::Fill).value_or(PanelGeometry());
    Recompose();
}

MarketScope CTickQuoteWnd::GetScope() const
{
    // Any stored number other than that of Whole counts as the market without warrants.
    const bool isWhole = GetModeData().m_tseMarket == static_cast<int>(MarketScope::Whole);
    return isWhole ? MarketScope::Whole : MarketScope::WithoutWarrants;
}

void CTickQuoteWnd::SetScope(MarketScope scope)
{
    // Choosing the present scope again must not mark the page as modified.
    if (scope == GetScope())
        return;
    GetModeData().m_tseMarket = static_cast<int>(scope);
    GetHost().MarkPageModified(Modified::View);
    Recompose();
}
