// COptionPaneWnd: places its child windows, paints what lies between them, and prints the table.
#include "trade/options/OptionPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "panes/tick/quote/PanelGeometry.h"
#include "platform/drawing/Theme.h"
#include "platform/notices/PopupPlacement.h"
#include "platform/resources/Resources.h"
#include "ui/grid/QuotePrinting.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDB_PANE_BUTTONS = 57;
constexpr UINT IDS_CALLS = 43401;          // 買權
constexpr UINT IDS_PUTS = 43402;           // 賣權
constexpr UINT IDS_CHOOSE_STRIKE = 43404;  // 選擇履約價
constexpr UINT IDS_SHIFT_LEFT = 43405;     // 向左一欄
constexpr UINT IDS_SHIFT_RIGHT = 43406;    // 向右一欄
constexpr UINT IDS_CALL = 43407;           // Call
constexpr UINT IDS_PUT = 43408;            // Put
constexpr UINT IDS_BULL = 43409;           // 多頭
constexpr UINT IDS_BEAR = 43410;           // 空頭
constexpr UINT IDS_BOUGHT_LEG = 43417;     // 買進項目
constexpr UINT IDS_SOLD_LEG = 43421;       // 賣出項目
constexpr UINT IDS_STRIKE_GAP = 43455;     // 履約價距
constexpr UINT IDS_DAYS_LEFT = 43457;      // 剩餘: %d天
constexpr UINT IDS_PRE_MARKET = 43460;     // [盤前模擬時段]
constexpr UINT IDS_ROTATE = 43671;         // 輪播
constexpr UINT IDS_NO_CONTRACTS = 22479;   // 此商品目前沒有選擇權報價

constexpr int ROTATE_PICTURE = 6;
constexpr int BUTTON_SIZE = 16;  // pixels, as wide as the scroll bar
constexpr int ARROW_WIDTH = 20;
constexpr int COMBO_WIDTH = 160;
constexpr int GAP_COMBO_WIDTH = 50;
constexpr int COMBO_MARGIN = 1;
constexpr int BAND_MARGIN = 4;  // pixels above and below the texts of the band
// Its width in the bold digit font is the least width of the strike column. A label such as
// 2024/06W2 has nine characters, and the space at the end leaves a little room.
constexpr const char* WIDEST_LABEL = "0000/00W0 ";

CString SideCaption(OptionSide side)
{
    return side == OptionSide::Call ? LoadString(IDS_CALLS) + LoadString(IDS_CALL)
                                    : LoadString(IDS_PUTS) + LoadString(IDS_PUT);
}

// An empty rectangle means that there is no place for the window, so callers can pass on what the
// layout gave them without testing it. SW_SHOWNA shows a window without activating it, so that a
// new layout does not take the activation from another window.
void Place(CWnd& window, const CRect& rect, bool isWanted = true)
{
    const bool isShown = isWanted && !rect.IsRectEmpty();
    window.MoveWindow(isShown ? rect : CRect());
    window.ShowWindow(isShown ? SW_SHOWNA : SW_HIDE);
}

// Cuts a strip as wide as `width` off the left of `room`, or returns an empty one if `room` is narrower.
CRect TakeWhole(CRect& room, int width)
{
    // If the strip does not fit, `room` stays as it was, and a narrower control that comes later
    // may still fit.
    return width <= room.Width() ? TakeLeft(room, width) : CRect();
}

// Takes half of the spare width off each side: 160 out of 200 pixels leaves 20 free on the left
// and on the right. A room narrower than `width` is returned whole.
CRect Centred(const CRect& room, int width)
{
    return room.Deflated(std::max(room.Width() - width, 0) / 2, 0);
}

}  // namespace

COLORREF COptionPaneWnd::CRowScrollBar::GetGroundColor(CDC&)
{
    return GetFrameColorSet(this)->GetColor(Color::BG);
}

// The four arrows share this class, and the control id gives the direction. An arrow that is
// neither pressed nor hot has the colour with which PaintContent fills the band, so that it blends
// in.
void COptionPaneWnd::CShiftArrowButton::DrawItem(DRAWITEMSTRUCT* item)
{
    const CColorSet& colors = *GetFrameColorSet(this);
    const bool pointsRight = GetDlgCtrlID() == ID_CALLS_RIGHT || GetDlgCtrlID() == ID_PUTS_RIGHT;
    const int ground =
        GetButtonState().pressed ? Color::NewsFocus : (IsHot() ? Color::HeadingHighLight : Color::OptionTitle);
    item->pDC->FillSolidRect(item->rcItem, colors.GetColor(ground));
    DrawChevron(*item->pDC, item->rcItem, pointsRight ? Direction::Right : Direction::Left,
                colors.GetColor(Color::HeadingText));
}

// The windows that get a style here have WS_CHILD without WS_VISIBLE and an empty rectangle. They
// appear when PlaceChildren, LayoutTitle or LayoutBand passes them to Place. Several groups get
// their ids by counting up, so the order of the ids must agree with the order of the arrays and
// lists here.
void COptionPaneWnd::CreateChildren()
{
    for (UINT id = ID_CALL_GRID; COptGrid * grid : GetGrids()) {
        grid->Create(this, {}, id++);
        SpareFromPopups(*grid);
    }
    m_gridSpread.EnableColumnSizing(FALSE);
    const std::pair<CWnd*, UINT> plain[] = {{&m_strikes, ID_STRIKES},
                                            {&m_spotQuote, ID_SPOT_QUOTE},
                                            {&m_relatedQuote, ID_RELATED_QUOTE},
                                            {&m_contracts, ID_CONTRACTS}};
    for (const auto& [window, id] : plain)
        window->Create(nullptr, "", WS_CHILD, {}, this, id);
    m_callQuote.Create(this, ID_CALL_QUOTE);
    m_putQuote.Create(this, ID_PUT_QUOTE);
    m_scrollBar.Create(SBS_VERT | WS_CHILD, {}, this, ID_SCROLL_BAR);
    m_tips.Create(this);

    const std::pair<CComboBox*, UINT> combos[] = {{&m_cbProduct, ID_PRODUCT},
                                                  {&m_cbList, ID_LIST},
                                                  {&m_cbSide, ID_SIDE},
                                                  {&m_cbArbContract, ID_FUTURES},
                                                  {&m_cbStrikeGap, ID_GAP}};
    for (const auto& [combo, id] : combos)
        combo->Create(WS_CHILD | CBS_DROPDOWNLIST, {}, this, id);
    m_tips.AddTool(&m_cbList);
    for (const OptionSide side : {OptionSide::Call, OptionSide::Put})
        m_cbSide.AddString(SideCaption(side));
    // Entry `gap` - 1 stands for `gap`, so a gap of 3 strikes is entry 2. ApplyLook selects by the
    // same rule.
    for (int gap = 1; gap <= COptionModeData::MAX_STRIKE_GAP; ++gap)
        m_cbStrikeGap.AddString(std::to_string(gap));

    m_btnCycle.Create("", WS_CHILD, {}, this, ID_CYCLE);
    m_btnCycle.InitBitmap(IDB_PANE_BUTTONS, BUTTON_SIZE, ROTATE_PICTURE);
    m_tips.AddTool(&m_btnCycle, LoadString(IDS_ROTATE));
    for (UINT id = ID_CALLS_RIGHT; CShiftArrowButton & arrow : m_shiftArrows) {
        arrow.Create("", WS_CHILD, {}, this, id);
        // Compares the id of this arrow, then moves on to the next. The ids of both right arrows
        // must therefore come before those of the left ones.
        m_tips.AddTool(&arrow, LoadString(id++ <= ID_PUTS_RIGHT ? IDS_SHIFT_RIGHT : IDS_SHIFT_LEFT));
    }
    // These are two independent pairs, calls or puts and bull or bear. BS_RADIOBUTTON leaves the
    // check marks to the program, whereas automatic buttons in one group would clear each other
    // across the pairs.
    for (UINT id = ID_OF_CALLS; const UINT textId : {IDS_CALLS, IDS_PUTS, IDS_BULL, IDS_BEAR}) {
        m_spreadKinds[id - ID_OF_CALLS].Create(LoadString(textId), WS_CHILD | BS_RADIOBUTTON, {}, this, id);
        ++id;
    }
}

// Applies fonts and colours, and shows the current settings in the controls.
void COptionPaneWnd::ApplyLook()
{
    const COptionModeData& settings = Settings();
    const CColorSet& colors = GetColorSet();
    const CFont& font = settings.GetFont(FontKind::Text).GetFont();
    m_ground = CBrush(colors.GetColor(Color::BG));
    for (COptGrid* grid : GetGrids())
        grid->SetLook(settings.m_font, {});
    m_gridCall.SetAlignRight(settings.m_showType == OptionDisplay::Both);
    CVELCustomizeComboBox* const combos[] = {&m_cbList, &m_cbSide, &m_cbProduct, &m_cbArbContract, &m_cbStrikeGap};
    for (CVELCustomizeComboBox* combo : combos) {
        combo->SetFont(&font);
        combo->SetComboColors(
            {colors.GetColor(Color::HeadingBG), colors.GetColor(Color::Text), colors.GetColor(Color::ComboBorder)});
    }
    m_callQuote.SetFontSettings(settings.m_font);
    m_putQuote.SetFontSettings(settings.m_font);
    m_contracts.SetLayout(settings.m_showType, settings.m_font);

    m_cbSide.SetCurSel(settings.Shows(OptionSide::Call) ? 0 : 1);
    m_cbStrikeGap.SetCurSel(settings.GetStrikeGap() - 1);
    const bool isOfCalls = SideOf(settings.m_spreadQuoteType) == OptionSide::Call;
    const bool isBull = IsBull(settings.m_spreadQuoteType);
    // The values follow the order in which CreateChildren makes the buttons. A bear call spread
    // gives true, false, false, true.
    for (int index = 0; const bool isChosen : {isOfCalls, !isOfCalls, isBull, !isBull}) {
        m_spreadKinds[index].SetFont(&font);
        m_spreadKinds[index++].SetCheck(isChosen);
    }
}

// Gathers what the layout depends on. The call grid supplies the row and header heights for all
// grids, which relies on ApplyLook giving each of them the same font.
OptionMeasures COptionPaneWnd::GetMeasures() const
{
    const COptionModeData& settings = Settings();
    const CRect client = GetClientRect();
    // Without a stored separator, the lower area gets the height that its windows need, but at
    // most half of the pane. In a client area 600 high, a need of 200 puts the separator at 400,
    // and a need of 400 puts it at 300.
    const int separatorTop = settings.m_separator.IsRectEmpty()
                                 ? std::max(client.CenterPoint().y, client.bottom - CalcLowerHeight(client.Width()))
                                 : settings.m_separator.top;
    const IMainFrame* mainFrame = GetMainFrame(GetParent());
    return {.client = client,
            .display = settings.m_showType,
            .favoursPuts = settings.ShowsArbitrage() && !settings.IsTransposed(),
            .separatorTop = settings.ShowsLowerArea() ? std::optional(separatorTop) : std::nullopt,
            .titleHeight = CQuoteStripWnd::GetHeight(settings.m_font) + 2 * COMBO_MARGIN,
            .bandHeight = m_gridCall.GetTextHeight() + 2 * BAND_MARGIN,
            .headerHeight = m_gridCall.GetHeaderHeight(),
            .rowHeight = m_gridCall.GetRowHeight(),
            .strikeWidth = CalcStrikeColumnWidth(),
            .scrollBarWidth = mainFrame && mainFrame->IsPlainFullScreen() ? 0 : BUTTON_SIZE,
            .rowCount = GetTotalRows()};
}

// Returns the height of the lower windows for one call and one put, with the user's font size.
int COptionPaneWnd::CalcLowerHeight(int width) const
{
    // Without rows there is no contract to measure. The height 0 puts the computed separator at
    // the bottom edge.
    if (m_table.GetRowCount() == 0)
        return 0;
    const CStaticKey contract(m_table.GetRow(0).GetSymbol(OptionSide::Call));
    const CFontSize& font = Settings().m_font;
    // With both sides shown, a quote window is reckoned at a third of the width, with a single
    // side at two thirds: 433 or 866 pixels in a pane 1300 wide.
    const int share = (Settings().m_showType == OptionDisplay::Both ? width : 2 * width) / 3;
    // The height is practically unlimited, so that the bottom of the panel tells what its contents
    // need and not what the pane offers.
    const CRect room(0, 0, share - 2 * Measure::cellPadding, std::numeric_limits<short>::max());
    const PanelGeometry panel =
        CalcPanelGeometry(GetPanelLayout(contract), contract.GetSymbolType(), font, room, PanelAim::SpareHeight);
    return OptionLayout::SEPARATOR_HEIGHT
           + std::max(CQuoteStripWnd::GetHeight(font) + 2 * COMBO_MARGIN + panel.bottom, m_contracts.GetNeededHeight());
}

// The rows of a transposed table are fields, so their titles must fit too. The width of a marker
// is added twice, because a row can have one for the call and one for the put.
int COptionPaneWnd::CalcStrikeColumnWidth() const
{
    const CFontRef& font = Settings().GetFont(FontKind::BoldDigits);
    int width = font.CalcTextSize(WIDEST_LABEL).cx;
    if (Settings().IsTransposed()) {
        for (const int field : m_fields)
            width = std::max(width, font.CalcTextSize(GetOptionFieldTitle(field)).cx);
    }
    return width + 2 * CStrikeColumnWnd::GetMarkerWidth(font);
}

// Needs an up-to-date m_layout. The call grid and the spread grid share one rectangle, and the
// conditions show at most one of them. Without rows, the grids, strikes and lower windows are
// hidden, which leaves the pane free for the message from PaintContent.
void COptionPaneWnd::PlaceChildren()
{
    const bool showsSpreads = Settings().ShowsSpreads();
    const bool hasRows = GetTotalRows() > 0;
    Place(m_gridCall, m_layout.calls, hasRows && !showsSpreads);
    Place(m_gridSpread, m_layout.calls, hasRows && showsSpreads);
    Place(m_gridPut, m_layout.puts, hasRows);
    CRect labels = m_layout.strikes;
    // The strike window starts below the header of the grids, so that its rows line up with
    // theirs. In a very low pane the top stops at the bottom, and Place hides the window.
    labels.top = std::min(labels.top + m_gridCall.GetHeaderHeight(), labels.bottom);
    Place(m_strikes, labels, hasRows);
    Place(m_scrollBar, m_layout.scrollBar);
    Place(m_btnCycle, m_layout.cycleButton);
    Place(m_callQuote, m_layout.callQuote, hasRows);
    Place(m_putQuote, m_layout.putQuote, hasRows);
    Place(m_contracts, m_layout.contracts, hasRows);
}

// Places the controls in the title. If it is narrow, the drop-down lists come first, then the quotes from left to
// right.
void COptionPaneWnd::LayoutTitle()
{
    const COptionModeData& settings = Settings();
    const int character = 2 * settings.GetFont(FontKind::Text).GetCjkWidth();
    const auto asControl = [](const CRect& rect) {
        return rect.IsRectEmpty() ? rect : rect.Deflated(COMBO_MARGIN, 2 * COMBO_MARGIN);
    };
    CRect room = m_layout.title;
    Place(m_cbProduct, asControl(TakeLeft(room, std::min(COMBO_WIDTH, room.Width()))));
    room.left = std::min(room.left + Measure::cellPadding, room.right);

    const int kindWidth = 2 * character + 2 * checkMarkSize;
    const int gapLabelWidth = 5 * character;
    const int spreadWidth = static_cast<int>(m_spreadKinds.size()) * kindWidth + gapLabelWidth + GAP_COMBO_WIDTH;
    // The spread controls take their strip from the right before the quotes are placed, so that a
    // narrow title shortens the quotes first. Within the strip, a control that does not fit whole
    // is hidden.
    CRect spreadRoom = settings.ShowsSpreads() ? TakeRight(room, std::min(spreadWidth, room.Width())) : CRect();
    for (CButton& button : m_spreadKinds)
        Place(button, TakeWhole(spreadRoom, kindWidth));
    m_gapLabel = TakeWhole(spreadRoom, gapLabelWidth);
    Place(m_cbStrikeGap, asControl(TakeWhole(spreadRoom, GAP_COMBO_WIDTH)));

    const int labelWidth = settings.GetLargerFont(FontKind::BoldDigits).CalcTextSize(LoadString(IDS_PRE_MARKET)).cx;
    // PaintContent draws the label wherever this rectangle is not empty and does not look at
    // m_isPreMarket. The title must therefore be laid out again when that flag changes.
    m_preMarketLabel = m_isPreMarket ? TakeWhole(room, labelWidth + Measure::groupGap) : CRect();

    const bool choosesFutures = settings.ShowsArbitrage() && m_cbArbContract.GetCount() > 0;
    // Reserves the place of the futures list before the spot quote takes its own. With 400 pixels
    // left, the quote gets at most 240; with 100 left, the list takes them all and the quote is
    // hidden.
    const int kept = choosesFutures ? std::min(COMBO_WIDTH, room.Width()) : 0;
    Place(m_spotQuote, TakeLeft(room, std::min(m_spotQuote.MeasureQuoteStrip(), room.Width() - kept)));
    // Starts the futures list at the right edge of the strike column, or further left if it would
    // not fit there. With room from 300 to 900 and 160 kept, a column ending at 650 gives 650, and
    // one ending at 800 gives 740. std::clamp needs limits in order, which holds because the quote
    // has left `kept` pixels free.
    if (choosesFutures)
        room.left = std::clamp(m_layout.strikes.right, room.left, room.right - kept);
    Place(m_cbArbContract, asControl(TakeLeft(room, kept)));
    const int width = std::min(m_relatedQuote.MeasureQuoteStrip(), room.Width());
    Place(m_relatedQuote, choosesFutures ? TakeLeft(room, width) : Centred(room, width));
    // The pane itself paints the labels of the title, so their old places have to be painted
    // again.
    InvalidateRect(m_layout.title);
}

// Depends on the column widths and the scroll position of the grids as well as on m_layout, since
// these decide which arrows are of use and where the spread columns lie.
void COptionPaneWnd::LayoutBand()
{
    const COptionModeData& settings = Settings();
    const CRect callBand = m_layout.GetBandAbove(m_layout.calls), putBand = m_layout.GetBandAbove(m_layout.puts);
    const COptGrid& leftGrid = settings.ShowsSpreads() ? m_gridSpread : m_gridCall;
    // `band` is a copy, so the arrow cut off it does not narrow the band for the opposite arrow or
    // for the lists below.
    const auto placeArrow = [this](UINT id, const COptGrid& grid, CRect band, CGrid::Step step) {
        const bool isWanted = band.Width() > 2 * ARROW_WIDTH && GetTotalRows() > 0 && grid.CanScrollColumns(step);
        Place(m_shiftArrows[id - ID_CALLS_RIGHT],
              step == CGrid::Step::Left ? TakeLeft(band, ARROW_WIDTH) : TakeRight(band, ARROW_WIDTH), isWanted);
    };
    placeArrow(ID_CALLS_LEFT, leftGrid, callBand, CGrid::Step::Left);
    placeArrow(ID_CALLS_RIGHT, leftGrid, callBand, CGrid::Step::Right);
    placeArrow(ID_PUTS_LEFT, m_gridPut, putBand, CGrid::Step::Left);
    placeArrow(ID_PUTS_RIGHT, m_gridPut, putBand, CGrid::Step::Right);

    const int width = CalcStrikeColumnWidth();
    const bool showsOneSide = settings.Shows(OptionSide::Call) != settings.Shows(OptionSide::Put);
    const CRect sideRoom = (settings.Shows(OptionSide::Call) ? callBand : putBand).Deflated(ARROW_WIDTH, COMBO_MARGIN);
    Place(m_cbSide, Centred(sideRoom, width), showsOneSide);

    // m_cbList lies above the column between calls and puts. When it lists strikes, it lies in the heading of that
    // column.
    CRect list = m_layout.GetBandAbove(m_layout.strikes);
    // The list goes above the bought strike and the column after it. If these are scrolled so far
    // that less than the width of a strike label remains in view, or do not exist yet, the list is
    // centred in the whole band.
    if (settings.ShowsSpreads()) {
        const CRect strikes = GetSpreadGroupRect(SpreadColumn::BoughtStrike);
        const CRect room = callBand.Deflated(ARROW_WIDTH, 0);
        list = Centred((strikes & room).Width() >= width ? strikes & room : room, COMBO_WIDTH);
    } else if (settings.GetListKind() == OptionListKind::Strikes) {
        // The list takes the heading, and PaintContent writes the request to choose a strike in
        // the band above. With a list of months it is the other way round: the list is in the band
        // and the days left are in the heading.
        list = m_layout.strikes;
        list.bottom = std::min(list.top + m_gridCall.GetHeaderHeight(), list.bottom);
    }
    Place(m_cbList, list.Deflated(0, COMBO_MARGIN));
    InvalidateRect(m_layout.band);
}

// Sets the column widths. Columns that both calls and puts have are equally wide on both sides. Unless the user has
// resized a column, its width depends on the font size.
void COptionPaneWnd::FitColumns()
{
    std::vector<int> calls = m_gridCall.GetFitWidths(), puts = m_gridPut.GetFitWidths();
    // Puts can have more columns than calls; the extra ones keep their own fit. Calls of 60 and 50
    // and puts of 55, 70 and 40 become 60 and 70 on both sides, with 40 for the last column of the
    // puts.
    for (std::size_t column = 0; column < std::min(calls.size(), puts.size()); ++column)
        calls[column] = puts[column] = std::max(calls[column], puts[column]);
    const auto apply = [this](COptGrid& grid, std::vector<int> widths) {
        const std::vector<int>& own = GetStoredWidths(grid);
        // Stored widths count only if there is one for each column, as they would otherwise belong
        // to another set of columns. A stored 0 means not resized: fitted widths of 60 and 70 with
        // stored 0 and 90 give 60 and 90. While m_fitColumnWidth is set, the fitted widths stay.
        for (std::size_t column = 0; !Settings().m_fitColumnWidth && column < widths.size(); ++column)
            widths[column] = own.size() == widths.size() && own[column] > 0 ? own[column] : widths[column];
        grid.SetColumnWidths(widths);
    };
    apply(m_gridCall, calls);
    apply(m_gridPut, puts);
    apply(m_gridSpread, m_gridSpread.GetFitWidths());
    // Has to follow the new widths, because the arrows and the list above the spread columns
    // depend on them.
    LayoutBand();
}

void COptionPaneWnd::ShowStrikeColumn()
{
    const COptionModeData& settings = Settings();
    CStrikeColumnWnd::Content content{&settings.GetFont(FontKind::BoldDigits), m_gridCall.GetRowHeight(),
                                      settings.m_showType == OptionDisplay::Both};
    // Passes on just the rows in view. With 40 rows, 20 visible and top row 30, the loop ends
    // after row 39.
    for (int item = m_topRow; item < std::min(m_topRow + m_layout.visibleRows, GetTotalRows()); ++item) {
        if (settings.IsTransposed()) {
            content.rows.push_back({GetOptionFieldTitle(m_fields[item])});
            continue;
        }
        const OptionPair& pair = m_table.GetRow(item);
        // A side that is not shown counts as missing. A row without a contract on any shown side
        // gets no label either.
        const CString call = settings.Shows(OptionSide::Call) ? pair.call : CString();
        const CString put = settings.Shows(OptionSide::Put) ? pair.put : CString();
        content.rows.push_back(
            {call.empty() && put.empty() ? CString() : pair.label, call, put, item == m_table.GetAtTheMoneyRow()});
    }
    const int moneyLine = settings.IsTransposed() ? COptionTable::NONE : m_table.GetMoneyLine();
    content.moneyLine = moneyLine - m_topRow;
    m_strikes.SetContent(std::move(content));
    for (COptGrid* grid : {&m_gridCall, &m_gridPut})
        grid->SetMoneyLine(moneyLine);
}

// Returns the rectangle above column `firstColumn` of the spread grid and the column after it, for their common title
// or list.
CRect COptionPaneWnd::GetSpreadGroupRect(int firstColumn) const
{
    // Without its full set of columns, the grid may lack the ones asked for. The empty rectangle
    // makes PaintContent skip the title and LayoutBand use the whole band.
    if (m_gridSpread.GetColumnCount() != SpreadColumn::Count)
        return {};
    return m_layout.GetBandAbove({m_layout.calls.left + m_gridSpread.GetColumn(firstColumn).rect.left, 0,
                                  m_layout.calls.left + m_gridSpread.GetColumn(firstColumn + 1).rect.right, 0});
}

// Empty rectangles from the layout mean that a text is not wanted. The band is filled before the
// texts that lie on it, and the early returns leave out what a pane without rows or with spreads
// does not need.
void COptionPaneWnd::PaintContent(CDC* dc)
{
    const CColorSet& colors = GetColorSet();
    if (!IsReady())
        return;
    const COptionModeData& settings = Settings();
    const auto draw = [&](cstr text, const CRect& rect, int color, UINT alignment = DT_CENTER) {
        dc->SetTextColor(colors.GetColor(color));
        if (!rect.IsRectEmpty())
            dc->DrawText(text, rect.Deflated(Measure::cellPadding, 0), DT_CELL | alignment);
    };
    dc->SetBkMode(TRANSPARENT);
    dc->SetFont(settings.GetLargerFont(FontKind::BoldDigits).GetFont());
    draw(LoadString(IDS_PRE_MARKET), m_preMarketLabel, Color::OptSimulateState);
    dc->SetFont(settings.GetFont(FontKind::Text).GetFont());
    draw(LoadString(IDS_STRIKE_GAP), m_gapLabel, Color::Text, DT_RIGHT);

    dc->FillSolidRect(m_layout.band, colors.GetColor(Color::OptionTitle));
    if (GetTotalRows() == 0)
        return draw(LoadString(IDS_NO_CONTRACTS), GetClientRect(), Color::QuoteTitle);
    if (settings.ShowsSpreads()) {
        draw(LoadString(IDS_BOUGHT_LEG), GetSpreadGroupRect(SpreadColumn::BoughtAsk), Color::HeadingText, DT_RIGHT);
        draw(LoadString(IDS_SOLD_LEG), GetSpreadGroupRect(SpreadColumn::SoldBid), Color::HeadingText, DT_RIGHT);
        return;
    }
    if (settings.m_showType == OptionDisplay::Both) {
        draw(SideCaption(OptionSide::Call), m_layout.GetBandAbove(m_layout.calls), Color::HeadingText);
        draw(SideCaption(OptionSide::Put), m_layout.GetBandAbove(m_layout.puts), Color::HeadingText);
    }
    CRect head = m_layout.strikes;
    head.bottom = std::min(head.top + m_gridCall.GetHeaderHeight(), head.bottom);
    dc->FillSolidRect(head, colors.GetColor(Color::OptionTitle));
    if (settings.GetListKind() == OptionListKind::Months)
        draw(Format(LoadString(IDS_DAYS_LEFT), m_daysLeft), head, Color::HeadingText);
    else
        draw(LoadString(IDS_CHOOSE_STRIKE), m_layout.GetBandAbove(m_layout.strikes), Color::HeadingText);

    // Fills the lower area with the border colour. The lower windows cover most of it, so that only lines remain
    // visible between them.
    if (const CRect& bar = m_layout.separator; !bar.IsRectEmpty())
        dc->FillSolidRect(CRect(bar.left, bar.bottom - 1, bar.right, GetClientRect().bottom),
                          colors.GetColor(Color::InactiveBorder));
}

// Collects the rows and columns that are scrolled out of view as well. Returns null if the pane
// already shows every row.
std::unique_ptr<PrintedTable> COptionPaneWnd::PreparePrint()
{
    const COptionModeData& settings = Settings();
    if (GetTotalRows() <= m_layout.visibleRows)
        return nullptr;
    // Must come before the first cell is made. It takes the row count of the table, because
    // GetTotalRows would give the number of fields if the table is transposed.
    m_table.SubscribeVisible(0, m_table.GetRowCount(), true);  // only subscribed rows have quotes
    auto table = std::make_unique<PrintedTable>();
    table->title = GetTabTitle(TRUE) + "  " + settings.GetActiveItemText();
    table->rows.resize(GetTotalRows());
    // Adds a title together with one cell for each row, so that both keep the same order. The
    // order of the calls to it is the order on paper: calls, labels, puts.
    const auto addColumns = [&](const COptGrid& grid) {
        for (int column = 0; column < grid.GetColumnCount(); ++column) {
            table->columns.push_back({grid.GetColumn(column).title});
            for (int row = 0; row < GetTotalRows(); ++row)
                table->rows[row].push_back(PrintedCellOf(MakeGridCell(grid, row, column)));
        }
    };
    if (settings.ShowsSpreads()) {
        for (const CButton& kind : m_spreadKinds)
            table->title += kind.GetCheck() ? "  " + kind.GetWindowText() : CString();
        addColumns(m_gridSpread);
    } else {
        addColumns(m_gridCall);
        // Calls and puts have the same titles, so the column between them says on which side of it they are.
        const CString sides = settings.m_showType == OptionDisplay::Both
                                  ? LoadString(IDS_CALL) + " | " + LoadString(IDS_PUT)
                                  : SideCaption(settings.Shows(OptionSide::Call) ? OptionSide::Call : OptionSide::Put);
        table->columns.push_back({sides, PrintedTable::Align::Center});
        for (int row = 0; row < GetTotalRows(); ++row)
            table->rows[row].push_back(
                {settings.IsTransposed() ? GetOptionFieldTitle(m_fields[row]) : m_table.GetRow(row).label});
        addColumns(m_gridPut);
    }
    ScrollTo(m_topRow);  // ends the subscriptions of the rows out of view
    return table;
}
