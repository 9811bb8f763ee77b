/*
 * Shows one market's orders and trades in a split with a chart and a quote table, and turns keys,
 * commands, the wheel and market notices into changes of settings or rows. Subscribe resets the
 * rows from the settings, follows the series they ask for and reads the records already there;
 * OnMarketEvent then reads on and refreshes both views. Chart and table reach rows and settings
 * through the pane. A new symbol or frequency therefore needs Resubscribe, while a new chart type
 * only needs ShowChart.
 */
#include "panes/breadth/bidask/BidAskPaneWnd.h"

#include "modules/utility/TextUtil.h"
#include "panes/breadth/bidask/BidAskChart.h"
#include "panes/breadth/bidask/BidAskQuoteTable.h"
#include "platform/controls/ControlLook.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Menu.h"
#include "platform/printing/PrintedTable.h"
#include "platform/resources/Resources.h"
#include "platform/windows/ScrollBarTrack.h"

namespace {

constexpr UINT IDM_BID_ASK_PANE = 8501;
// Types 1 to 10 give the ids 42030 to 42039. The texts for hundreds follow directly: types 2 and 3
// give 42040 and 42041.
constexpr UINT IDS_STATISTIC_BASE = 42029;    // + type
constexpr UINT IDS_IN_HUNDREDS_BASE = 42038;  // + type 2 or 3

struct MarketTexts {
    const char* symbol;
    UINT nameId;
    // id of the pane's title for five-minute rows; the next two ids are for one-minute rows and for single records
    UINT firstTitleId;
};

// The order counts: GetTitle falls back on the last entry for a symbol that isn't listed. Each
// entry owns three consecutive title ids, such as 40213 to 40215 for TSE.TW.
constexpr MarketTexts MARKETS[] = {{"TSE.TW", 43141, 40213}, {"OTC.TW", 43142, 40216}, {"XVEI.TE", 43146, 40219}};

// The frequencies in the order of their commands.
constexpr int FREQUENCIES[] = {BidAskFreq::OneMinute, BidAskFreq::FiveMinutes, BidAskFreq::EveryRecord};

constexpr UINT IDS_WINDOW_TYPE = 36008;  // vu分析
const WindowType<CBidAskModeData, CBidAskPaneWnd> windowType(IDS_WINDOW_TYPE);

}  // namespace

// Commands arrive as ranges, so one handler serves several ids and finds its choice from the
// distance to the first id.
const MessageMap CBidAskPaneWnd::s_messages{
    &CMarketPaneWnd::s_messages,
    {
        {WM_KEYDOWN, &CBidAskPaneWnd::OnKeyDown},
        {WM_MOUSEWHEEL, &CBidAskPaneWnd::OnMouseWheel},
        {Command{ID_ONE_MINUTE, ID_EVERY_RECORD}, &CBidAskPaneWnd::OnFrequency},
        {UpdateCommand{ID_ONE_MINUTE, ID_EVERY_RECORD}, &CBidAskPaneWnd::OnUpdateFrequency},
        {Command{ID_FIRST_CHART, ID_LAST_CHART}, &CBidAskPaneWnd::OnChart},
        {UpdateCommand{ID_FIRST_CHART, ID_LAST_CHART}, &CBidAskPaneWnd::OnUpdateChart},
    }};

CBidAskPaneWnd::CBidAskPaneWnd()
    : CMarketPaneWnd(IDM_BID_ASK_PANE)
{
}

CString CBidAskPaneWnd::GetStatisticName(int type) const
{
    // A data type of 110 counts both kinds of warrants but no stocks, so type 2 loads 42038 + 2 =
    // 42040. With 0, the whole market, it loads 42031.
    const bool isInHundreds = Settings().IsCategoryDataWithoutStocks() && (type == 2 || type == 3);
    return LoadString((isInHundreds ? IDS_IN_HUNDREDS_BASE : IDS_STATISTIC_BASE) + type);
}

// Leaves it to the caller to mark the page as modified, as OnChart does. The pane itself is
// redrawn because its title names the statistic.
void CBidAskPaneWnd::ShowChart(int type)
{
    Settings().m_type = type;
    m_split.GetChart().ShowSettings();
    Invalidate();
}

void CBidAskPaneWnd::GetDefaultTitle(CString& title, BOOL longForm) const
{
    CPaneWnd::GetDefaultTitle(title, longForm);
    if (const auto* market = std::ranges::find(MARKETS, Settings().m_id, &MarketTexts::symbol);
        market != std::end(MARKETS))
        title = LoadString(market->nameId) + " " + title;
}

// Runs the typed codes "*71", for the inspector, and "*79", for the pointer. With another keyboard type they begin with
// "/".
BOOL CBidAskPaneWnd::RunKeyText(CString& code)
{
    // Without its first character, "*71" equals "/71", so both keyboard types work.
    const CString number = code.Mid(1);
    if (number != "71" && number != "79")
        return FALSE;
    HandleMenuCommand(ID_TOOL_FIRST + (number == "71" ? Tool::Inspector : Tool::Pointer), nullptr);
    return TRUE;
}

// Returns the table for printing. Null while the chart is shown: the pane is then printed as a picture.
std::unique_ptr<PrintedTable> CBidAskPaneWnd::PreparePrint()
{
    if (!IsReady() || Settings().m_showChart)
        return nullptr;
    auto table = std::make_unique<PrintedTable>();
    table->title = GetTabTitle(TRUE);
    m_split.GetTable().Print(*table);
    return table;
}

CToolPaneBase* CBidAskPaneWnd::GetToolChild() const
{
    // Until CreateChildren has made the panes there is no chart to return, so their count is
    // tested first.
    return m_split.GetPaneCount() > 0 && Settings().m_showChart ? &m_split.GetChart() : nullptr;
}

BOOL CBidAskPaneWnd::WantsToolKeys(MSG* message)
{
    return message->message == WM_CHAR && message->wParam == VK_SPACE;
}

void CBidAskPaneWnd::AdjustContextMenu(CMenu* menu)
{
    // The ids in the list start at 0, one below the chart type: id 4 is type 5 and command 8519.
    const std::vector<int> offered = Settings().GetChartList();
    for (int id = 0; id < CBidAskModeData::CHART_COUNT; ++id) {
        if (std::ranges::count(offered, id) == 0)
            menu->DeleteMenu(ID_FIRST_CHART + id);
    }
}

void CBidAskPaneWnd::CreateChildren()
{
    m_split.Create(nullptr, "", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, {}, this, 1);
    m_split.CreatePanes();
}

void CBidAskPaneWnd::Subscribe()
{
    // Has to come first: Reset empties the rows and derives the series to follow from the
    // settings.
    m_rows.Reset(Settings());
    for (const int series : m_rows.GetSeriesToFollow())
        Follow(Settings().m_id, {series});
    if (GetStockKey())
        m_rows.Update(*GetStockKey());
}

void CBidAskPaneWnd::OnMarketEvent(int event, const NyDNotify& notice, bool isMine)
{
    if (!isMine)
        return;
    // Reset also picks the series again, so the test below works on a fresh list and the next
    // Update starts at the first record.
    if (event == NyDEvent::Sunrise || event == NyDEvent::SymbolTickListChange)
        m_rows.Reset(Settings());
    const auto isTouched = [&](int series) { return notice.As<SeriesDetail>().Touches(series); };
    if (std::ranges::none_of(m_rows.GetSeriesToFollow(), isTouched))
        return;
    // The rows have to be updated before the two views, which read them from the pane.
    m_rows.Update(*GetStockKey());
    m_split.GetChart().Recalculate();
    m_split.GetTable().OnRowsChanged();
}

void CBidAskPaneWnd::LayOut()
{
    CRect room = GetClientRect();
    // In a pane lower than its title the split gets a height of 0, not a negative one.
    room.top = std::min(GetTitleHeight(), room.bottom);
    m_split.MoveWindow(room);
    m_split.ShowParts();
    Invalidate();
}

void CBidAskPaneWnd::PaintContent(CDC* dc)
{
    if (!Settings().m_showTitle)
        return;
    dc->SetFont(Settings().GetLargerFont(FontKind::Text).GetFont());
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(GetTitleColor(Settings().m_id));
    dc->DrawText(GetTitle(), CRect(Measure::cellPadding, 0, GetClientRect().right, GetTitleHeight()), DT_CELL);
}

BOOL CBidAskPaneWnd::OnSymbolSync(cstr symbol)
{
    // Only the part before "|" is compared and stored.
    const CString id = GetSubstringBefore(symbol, "|");
    if (id == Settings().m_id || !CBidAskModeData::IsExchangeSymbol(id))
        return FALSE;
    Settings().m_id = id;
    Resubscribe();
    RefreshFrameTabs();
    SetPageModified(Modified::View);
    return TRUE;
}

void CBidAskPaneWnd::OnKeyDown(UINT key, UINT /*repeat*/, UINT /*flags*/)
{
    // The chart gets the key first; a result other than 0 ends the handling here. While only the
    // table is shown there is no tool child, and the pane handles the key at once.
    if (!IsReady() || (GetToolChild() && GetToolChild()->SendMessage(WM_KEYDOWN, key)))
        return;
    if (key == VK_BACK || key == VK_SPACE)
        Step(key == VK_SPACE ? 1 : -1);
    else if (const std::optional<UINT> code = ScrollCodeOf(key))
        m_split.GetTable().Scroll(*code);
}

BOOL CBidAskPaneWnd::OnMouseWheel(UINT /*flags*/, short delta, CPoint /*screenPoint*/)
{
    // The integer division ignores turns of less than a full notch: 60 / 120 is 0. A turn of 240
    // still scrolls by one page.
    if (IsReady() && delta / WHEEL_DELTA != 0)
        m_split.GetTable().Scroll(delta > 0 ? SB_PAGEUP : SB_PAGEDOWN);
    return TRUE;
}

void CBidAskPaneWnd::OnFrequency(UINT command)
{
    const int frequency = FREQUENCIES[command - ID_ONE_MINUTE];
    // Stores the new frequency and compares the old one with it, so choosing the current frequency
    // again reloads nothing and leaves the page unmodified.
    if (std::exchange(Settings().m_freq, frequency) == frequency)
        return;
    Resubscribe();
    SetPageModified(Modified::Settings);
}

void CBidAskPaneWnd::OnUpdateFrequency(CCmdUI* item)
{
    item->SetRadio(Settings().m_freq == FREQUENCIES[item->m_nID - ID_ONE_MINUTE]);
}

void CBidAskPaneWnd::OnChart(UINT command)
{
    // Command 8515 gives type 1, command 8524 type 10.
    const int type = static_cast<int>(command - ID_FIRST_CHART) + 1;
    if (!IsReady() || type == Settings().m_type)
        return;
    ShowChart(type);
    SetPageModified(Modified::Settings);
}

void CBidAskPaneWnd::OnUpdateChart(CCmdUI* item)
{
    item->Enable(Settings().m_showChart);
    item->SetRadio(item->m_nID == ID_FIRST_CHART + Settings().m_type - 1);
}

// Shows the next or previous chart. A table without a chart changes its frequency instead.
void CBidAskPaneWnd::Step(int step)
{
    // A reference, so that the assignment below changes the settings before Resubscribe uses them.
    int& freq = Settings().m_freq;
    if (Settings().m_showChart) {
        m_split.GetChart().StepChart(step);
    } else if (step > 0) {
        using namespace BidAskFreq;
        // Goes from five minutes to one minute, then to every record, then back to five minutes.
        freq = freq == OneMinute ? EveryRecord : freq == EveryRecord ? FiveMinutes : OneMinute;
        Resubscribe();
    }
    SetPageModified(Modified::View);
}

CString CBidAskPaneWnd::GetTitle() const
{
    const CBidAskModeData& settings = Settings();
    // The search ends before the last entry, so an unlisted symbol yields that entry and never a
    // pointer past the array.
    const MarketTexts& market = *std::ranges::find(MARKETS, std::end(MARKETS) - 1, settings.m_id, &MarketTexts::symbol);
    // Title ids begin with five minutes, whereas the commands begin with one minute. TSE.TW at one
    // minute uses 40213 + 1 = 40214.
    const int offset = settings.m_freq == BidAskFreq::FiveMinutes ? 0
                       : settings.m_freq == BidAskFreq::OneMinute ? 1
                                                                  : 2;
    return Format(LoadString(market.firstTitleId + offset), GetStatisticName(settings.m_type));
}
