/*
 * Shows a page with a square table of cross rates, in which the dollar comes first. Loading
 * creates one symbol for each node of a menu map, turns their quotes into units per dollar and
 * hands these to the buffer, which supplies the texts of the cells. Quote events reach the page's
 * view, which passes them to the grid; there they update single rates and invalidate the row and
 * column concerned. Ticks of the server's clock end the highlights. The view also draws the title
 * and forwards keys, font commands and scroll places to the grid.
 */
#include "app/FrameMgrInterface.h"
#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "modules/quotes/Connection.h"
#include "modules/records/StockKey.h"
#include "pages/config/MenuConfig.h"
#include "pages/view/ChildViewWnd.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneMessages.h"
#include "panes/currencies/FXTableBuf.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/grid/Grid.h"
#include "ui/grid/Scrolling.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontSize.h"

namespace {

constexpr UINT IDS_TITLE = 40561;   // 交叉匯率表
constexpr UINT IDS_DOLLAR = 40562;  // 美元
constexpr UINT IDC_TABLE = 5000;
constexpr int DOLLAR = 0;

// A currency of the table. isPriceOfDollar: the symbol's price is in units for one dollar, else in dollars for one
// unit.
struct Currency {
    std::unique_ptr<CStockKey> symbol;  // null: the symbol is unknown
    bool isPriceOfDollar = true;
};

// The middle between bid and ask. The reference price replaces a missing side.
CFXTableBuf::Rate GetFXMidPrice(const CStockKey& symbol)
{
    // Each side falls back to the reference price on its own: with no bid, an ask of 3200 and a
    // reference of 3190, the result is the middle, 3195. If the reference is missing too, the ask
    // counts alone. Without any positive price there is no rate, so the division never sees zero
    // sides.
    double sum = 0;
    int sides = 0;
    for (const int field : {Field::Bid, Field::Ask}) {
        const int quoted = symbol.GetField(field);
        if (const int price = quoted > 0 ? quoted : symbol.GetField(Field::Reference); price > 0) {
            sum += symbol.PriceToDouble(price);
            ++sides;
        }
    }
    return sides > 0 ? CFXTableBuf::Rate(sum / sides) : std::nullopt;
}

CFXTableBuf::Rate RateOf(const Currency& currency)
{
    const CFXTableBuf::Rate price = currency.symbol ? GetFXMidPrice(*currency.symbol) : std::nullopt;
    // A price of 1.25 dollars for one unit becomes 0.8 units for one dollar. An unknown price
    // stays unknown.
    return price && !currency.isPriceOfDollar ? CFXTableBuf::Rate(1 / *price) : price;
}

class CFXTableWnd : public CGrid {
public:
    CFXTableWnd()
    {
        SetFixedColumnCount(1);
        EnableColumnSizing(FALSE);
    }

    void Load(cstr mapId);
    // Drops only the symbols. The buffer and the columns keep the last rates and names, so the
    // table can still be painted, but GetName must not be called for them until Load has filled
    // m_currencies again.
    void Release() { m_currencies.clear(); }
    void OnQuoteEvent(int event, const NyDNotify* notice);
    void ExpireChanges();
    void SetFontSize(const CFontSize& font);
    const CFontSize& GetFontSize() const { return m_font; }

    void ScrollRows(UINT code, int position = 0);
    void ScrollSideways(UINT code, int position = 0);
    CString GetPlace() const { return fmt::format("{},{}", m_topRow, GetFirstScrollColumn()); }
    void ReturnToPlace(cstr place);

protected:
    int GetTextHeight() const override { return m_font.GetFont(FontKind::Text).GetHeight(); }
    int GetRowHeight() const override { return 2 * GetTextHeight(); }
    int GetHeaderHeight() const override { return GetRowHeight(); }
    void DrawHeaderCell(int column, const CRect& cell, CDC* dc) override;
    void DrawCell(int line, int column, const CRect& cell, CDC* dc) override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnVScroll(UINT code, UINT position, CScrollBar*) { ScrollRows(code, static_cast<int>(position)); }
    void OnHScroll(UINT code, UINT position, CScrollBar*) { ScrollSideways(code, static_cast<int>(position)); }
    BOOL OnMouseWheel(UINT flags, short delta);
    void OnSize() { LayOut(); }

    void Rebuild();
    void LayOut();
    int GetRowsInView() const { return std::max(GetVisibleRowCount(), 1); }
    CString GetName(int currency) const;
    void DrawBox(const CRect& cell, int ground, cstr text, const CFontRef& font, int color, CDC& dc) const;

    // Kept so that OnQuoteEvent can load the same map again.
    CString m_mapId;
    // Without the dollar: entry i is currency i + 1 in m_rates and stands in grid column i + 2,
    // because column 0 holds the names of the rows.
    std::vector<Currency> m_currencies;
    CFXTableBuf m_rates;
    CFontSize m_font;
    // The currency in the first line below the header. LayOut keeps it within the range that fills
    // the view.
    int m_topRow = 0;
};

const MessageMap CFXTableWnd::s_messages{&CGrid::s_messages,
                                         {
                                             {WM_SIZE, &CFXTableWnd::OnSize},
                                             {WM_VSCROLL, &CFXTableWnd::OnVScroll},
                                             {WM_HSCROLL, &CFXTableWnd::OnHScroll},
                                             {WM_MOUSEWHEEL, &CFXTableWnd::OnMouseWheel},
                                         }};

void CFXTableWnd::Load(cstr mapId)
{
    m_mapId = mapId;
    m_currencies.clear();
    const std::optional<CVELMap> map = GetMenuConfig().GetMap(ToInt(m_mapId));
    // An unknown map gives an empty list, which leaves a table with just the dollar.
    for (const CNode& node : map ? map->nodes : std::vector<CNode>()) {
        // The url "f" marks a symbol whose price is in dollars for one unit. A node without a
        // known symbol still gets an entry, because the positions in m_currencies decide the rows
        // and columns.
        Currency& currency = m_currencies.emplace_back(GetStockMgr()->CreateStockKey(node.name), node.url != "f");
        if (currency.symbol)
            currency.symbol->UpdateQuote();
    }
    Rebuild();
}

void CFXTableWnd::Rebuild()
{
    // The dollar buys one dollar, so its rate is fixed. It has to come first, since DOLLAR is
    // index 0.
    std::vector<CFXTableBuf::Rate> rates{1.0};
    for (const Currency& currency : m_currencies)
        rates.push_back(RateOf(currency));
    m_rates.Reset(std::move(rates));
    RemoveAllColumns();
    // The column of row names comes first and has no title. The widths are 0 here because LayOut
    // sets them all once the titles are known.
    AddColumn({}, 0);
    for (int currency = DOLLAR; currency < m_rates.GetSize(); ++currency)
        AddColumn(GetName(currency), 0);
    LayOut();
}

void CFXTableWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    // A reload is only noted in the loop and done after it, because Load clears the vector that
    // the loop walks through.
    bool isStale = false;
    for (int index = 0; index < std::ssize(m_currencies); ++index) {
        const Currency& currency = m_currencies[index];
        if (!currency.symbol || !currency.symbol->OnNyDSDataNotify(event, notice))
            continue;
        isStale |= event == NyDEvent::ExchChange || event == NyDEvent::ExchSymbolChange;
        // Without a frame manager the time is 0, the value that the buffer's change times use for
        // "long ago".
        m_rates.UpdateRate(index + 1, RateOf(currency), GetFrameMgr() ? GetFrameMgr()->GetServerTime().GetTime() : 0);
        InvalidateColumn(index + 2);
        if (const int line = index + 1 - m_topRow; line >= 0)
            InvalidateRow(line);
    }
    if (isStale)
        Load(CString(m_mapId));
}

void CFXTableWnd::ExpireChanges()
{
    if (m_rates.ExpireChanges(GetFrameMgr()->GetServerTime().GetTime()))
        Invalidate();
}

void CFXTableWnd::SetFontSize(const CFontSize& font)
{
    m_font = font;
    LayOut();
}

void CFXTableWnd::ScrollRows(UINT code, int position)
{
    // The result may lie outside the table; LayOut clamps it and moves the scroll bar along.
    m_topRow = GetScrolledRow(code, position, m_topRow, GetRowsInView());
    LayOut();
}

void CFXTableWnd::ScrollSideways(UINT code, int position)
{
    // Counts the columns that fit beside the fixed one: a client width of 500 and columns of 100
    // give 4. All columns have the same width, so column 0 can stand for the others. LayOut
    // computes the bar's page in the same way, and the two must agree.
    const int page = std::max(GetClientRect().Width() / std::max(GetColumn(0).width, 1) - 1, 1);
    // With 10 columns and a page of 4, the last first column is 6, which shows 6 to 9. If
    // everything fits, the lower bound keeps the range for the clamp valid.
    const int last = std::max(GetColumnCount() - page, GetFixedColumnCount());
    SetFirstScrollColumn(
        std::clamp(GetScrolledRow(code, position + GetFixedColumnCount(), GetFirstScrollColumn(), page),
                   GetFixedColumnCount(), last));
    LayOut();
}

// Scrolls the rows, or the columns when all rows are in view.
BOOL CFXTableWnd::OnMouseWheel(UINT /*flags*/, short delta)
{
    const UINT code = delta > 0 ? SB_LINEUP : SB_LINEDOWN;
    GetRowsInView() < m_rates.GetSize() ? ScrollRows(code) : ScrollSideways(code);
    return TRUE;
}

void CFXTableWnd::ReturnToPlace(cstr place)
{
    // Reads the text that GetPlace writes and ignores any other form. For "3,2" the top row
    // becomes 3 and the sideways position 1, to which ScrollSideways adds the fixed column again.
    const std::vector<CString> numbers = Split(place, ',');
    if (numbers.size() != 2)
        return;
    ScrollRows(SB_THUMBPOSITION, ToInt(numbers[0]));
    ScrollSideways(SB_THUMBPOSITION, ToInt(numbers[1]) - GetFixedColumnCount());
}

void CFXTableWnd::LayOut()
{
    // One width serves all columns: room for ten bold digits or for the longest currency name.
    // Column 0 needs no measuring of its own, because its cells show the titles of the other
    // columns.
    int width = m_font.GetFont(FontKind::BoldDigits).CalcTextSize("0000000000").cx;
    for (int column = 1; column < GetColumnCount(); ++column)
        width = std::max<int>(width, m_font.GetFont(FontKind::Text).CalcTextSize(GetColumn(column).title).cx);
    width += 2 * Measure::cellPadding;
    for (int column = 0; column < GetColumnCount(); ++column)
        SetColumnWidth(column, width);
    // With 9 currencies and 6 rows in view the top row is at most 3. This also corrects the row
    // after the window has grown or a shorter map was loaded.
    m_topRow = std::clamp(m_topRow, 0, std::max(m_rates.GetSize() - GetRowsInView(), 0));
    // nMax is the last index, not a count. Windows lets the thumb go up to nMax - nPage + 1, here
    // 8 - 6 + 1 = 3, the same limit as above.
    const SCROLLINFO rows{.nMax = m_rates.GetSize() - 1, .nPage = GetRowsInView(), .nPos = m_topRow};
    SetScrollInfo(SB_VERT, &rows);
    const int columnsInView = std::max(GetClientRect().Width() / std::max(width, 1) - 1, 1);
    const SCROLLINFO columns{
        .nMax = m_rates.GetSize() - 1, .nPage = columnsInView, .nPos = GetFirstScrollColumn() - GetFixedColumnCount()};
    SetScrollInfo(SB_HORZ, &columns);
    UpdateLayout();
}

// Returns the name of a currency. The name of its symbol may be a pair, such as "USD/JPY": then the side that is not
// the dollar.
CString CFXTableWnd::GetName(int currency) const
{
    if (currency == DOLLAR)
        return LoadString(IDS_DOLLAR);
    const auto& [record, isPriceOfDollar] = m_currencies[currency - 1];
    const std::vector<CString> pair = Split(record ? record->GetName() : CString(), '/');
    if (pair.empty())
        return {};
    // "USD/JPY", priced per dollar, gives the back part, JPY; "EUR/USD", priced in dollars, gives
    // the front part, EUR. A name without a slash is both front and back.
    return isPriceOfDollar ? pair.back() : pair.front();
}

void CFXTableWnd::DrawHeaderCell(int column, const CRect& cell, CDC* dc)
{
    DrawBox(cell, column == 0 ? Color::FXTableFixCell : Color::FXTableCellTitleBG, GetColumn(column).title,
            m_font.GetFont(FontKind::Text), Color::FXTableTitle, *dc);
}

void CFXTableWnd::DrawCell(int line, int column, const CRect& cell, CDC* dc)
{
    const int row = m_topRow + line, other = column - 1;
    // The grid may ask for lines below the last currency; these stay empty.
    if (row >= m_rates.GetSize())
        return;
    if (column == 0)
        return DrawBox(cell, Color::FXTableCellTitleBG, GetColumn(row + 1).title, m_font.GetFont(FontKind::Text),
                       Color::FXTableCellTitleText, *dc);
    // The diagonal is tested first, so a currency against itself keeps its own ground and is never
    // shown as changed.
    const int ground = row == other                    ? Color::FXTableFixCell
                       : m_rates.IsChanged(row, other) ? Color::FXTableReFreshBG
                       : row % 2 == 0                  ? Color::FXTableCellBG1
                                                       : Color::FXTableCellBG2;
    DrawBox(cell, ground, m_rates.GetText(row, other), m_font.GetFont(FontKind::BoldDigits), Color::FXTableCellText,
            *dc);
}

void CFXTableWnd::DrawBox(const CRect& cell, int ground, cstr text, const CFontRef& font, int color, CDC& dc) const
{
    // Fills the whole cell with the border color and then all but its last pixel column and row.
    // What remains forms the lines between the cells.
    dc.FillSolidRect(cell, GetColorSet().GetColor(Color::FXTableBorder));
    const CRect inside(cell.left, cell.top, cell.right - 1, cell.bottom - 1);
    dc.FillSolidRect(inside, GetColorSet().GetColor(ground));
    const ScopedFont scoped(dc, font.GetFont());
    dc.SetTextColor(GetColorSet().GetColor(color));
    dc.DrawText(text, inside, DT_CENTER | DT_VCENTER | DT_SINGLELINE | DT_END_ELLIPSIS);
}

// The page: "module://6?map"
class CFXTableViewWnd : public CChildViewWnd, private IServerTimeNotify {
public:
    void InitialUpdate() override
    {
        // The grid window must exist before OnSize moves it and Load fills it.
        m_table.Create(this, {}, IDC_TABLE);
        m_table.ShowWindow(SW_SHOWNA);
        OnSize();
        Load();
        GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
        GetFrameMgr()->AddServerTimeNotify(this);
    }

    // Releases the symbols while the page is hidden, so that the server sends nothing for them.
    void OnViewShown(BOOL shown) override { shown ? Load() : m_table.Release(); }

    CString GetPlace() const override { return m_table.GetPlace(); }
    void ReturnToPlace(cstr place) override { m_table.ReturnToPlace(place); }

private:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // The part of the page's address after the question mark is the map's id. This also handles
    // WM_REFRESH_PANE.
    void Load() { m_table.Load(GetViewDocument()->GetPageUrl().GetQuery()); }
    void OnServerTimeTick() override { m_table.ExpireChanges(); }
    int GetTitleHeight() const { return GetTitleFont().GetHeight() + 2 * Measure::cellPadding; }
    const CFontRef& GetTitleFont() const { return m_table.GetFontSize().GetLargerFont(FontKind::Text); }

    void OnDestroy()
    {
        // The manager may already be gone when the window is destroyed.
        if (GetStockMgr())
            GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
        Default();
    }

    void OnSize()
    {
        const CRect client = GetClientRect().Deflated(Measure::cellPadding, Measure::cellPadding);
        m_table.MoveWindow({client.left, client.top + GetTitleHeight(), client.right, client.bottom});
        // The title is drawn by this window rather than by the grid, so it needs its own repaint.
        Invalidate();
    }

    void OnPaint()
    {
        CPaintDC dc(this);
        const CColorSet& colors = *GetFrameColorSet(this);
        dc.FillSolidRect(GetClientRect(), colors.GetColor(Color::BG));
        const ScopedFont font(dc, GetTitleFont().GetFont());
        dc.SetBkMode(TRANSPARENT);
        dc.SetTextColor(colors.GetColor(Color::Text));
        dc.DrawText(LoadString(IDS_TITLE), {2 * Measure::cellPadding, 0, GetClientRect().right, GetTitleHeight()},
                    DT_VCENTER | DT_SINGLELINE);
    }

    void OnKeyDown(UINT key)
    {
        switch (key) {
        case VK_UP: return m_table.ScrollRows(SB_LINEUP);
        case VK_DOWN: return m_table.ScrollRows(SB_LINEDOWN);
        case VK_PRIOR: return m_table.ScrollRows(SB_PAGEUP);
        case VK_NEXT: return m_table.ScrollRows(SB_PAGEDOWN);
        // SB_LINEUP and SB_LINEDOWN have the same values as SB_LINELEFT and SB_LINERIGHT, so one
        // set of codes serves both directions.
        case VK_LEFT: return m_table.ScrollSideways(SB_LINEUP);
        case VK_RIGHT: return m_table.ScrollSideways(SB_LINEDOWN);
        }
    }

    void OnQuoteEvent(int event, const NyDNotify* notice) { m_table.OnQuoteEvent(event, notice); }
    // Sets the same font again, which makes the grid and the title measure their texts anew.
    void OnFontsChanged() { ChangeFont(m_table.GetFontSize()); }
    void OnUpdateFontSize(CCmdUI* item) { m_table.GetFontSize().OnUpdateFontSizeCmd(item); }
    void OnFontSize(UINT command)
    {
        // Works on a copy, so the grid changes only if the command really altered the size.
        CFontSize font = m_table.GetFontSize();
        if (font.OnFontSizeCmd(command))
            ChangeFont(font);
    }

    void ChangeFont(const CFontSize& font)
    {
        m_table.SetFontSize(font);
        // The title's height follows the grid's font, so the grid has to be moved after the font
        // is set.
        OnSize();
    }

    CFXTableWnd m_table;
};

const MessageMap CFXTableViewWnd::s_messages{
    &CChildViewWnd::s_messages,
    {
        {WM_SIZE, &CFXTableViewWnd::OnSize},
        {WM_PAINT, &CFXTableViewWnd::OnPaint},
        {WM_DESTROY, &CFXTableViewWnd::OnDestroy},
        {WM_KEYDOWN, &CFXTableViewWnd::OnKeyDown},
        {WM_QUOTE_EVENT, &CFXTableViewWnd::OnQuoteEvent},
        {WM_REFRESH_PANE, &CFXTableViewWnd::Load},
        {WM_FONTS_CHANGED, &CFXTableViewWnd::OnFontsChanged},
        {Command{CFontSize::ID_FONT_LARGER, CFontSize::ID_FONT_DEFAULT}, &CFXTableViewWnd::OnFontSize},
        {UpdateCommand{CFontSize::ID_FONT_LARGER, CFontSize::ID_FONT_DEFAULT}, &CFXTableViewWnd::OnUpdateFontSize},
    }};

// Ties page number 6 to this view and its title.
const ModuleView<CFXTableViewWnd> moduleView{6, IDS_TITLE};

}  // namespace
