/*
 * Handles what surrounds a chart's picture: the frequency in force, the notice when data is not
 * available, and the choice of a symbol through the title. Hovering over the title starts a timer;
 * when it fires, a symbol box opens over the title, and the symbol entered there goes to the
 * parent and the host pane. A click on the title sets the page's symbol instead. Both depend on
 * m_titleHotRect, the title's rectangle in this window.
 */
#include "charts/kline/window/TABaseWnd.h"

#include "app/PageFunctions.h"
#include "app/symbols/SymbolText.h"
#include "charts/kline/settings/KChartModeData.h"
#include "market/symbolbox/SymbolEditToolBar.h"
#include "modules/records/ExchAuthUtil.h"
#include "modules/records/StockKey.h"
#include "panekit/framework/PaneWnd.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_TECHNICAL_ANALYSIS = 36011;  // 技術分析
constexpr UINT IDS_NO_MINUTES = 63760;          // 本商品行情為收盤後更新，不提供%s分鐘線頻率。

constexpr UINT_PTR SYMBOL_ENTRY_TIMER = 8996;
constexpr UINT SYMBOL_ENTRY_DELAY_MS = 2000;

bool LacksTicks(const CStockKey& symbol)
{
    const int exchange = symbol.GetExchID(), entitlement = symbol.GetField(Field::Entitlement);
    return exchange == Exchange::HongKong && symbol.GetSymbolType() == SymbolType::ForeignStock
           && (CExchAuthUtil::IsDelay(exchange, entitlement) || CExchAuthUtil::IsEOD(exchange, entitlement));
}

}  // namespace

const MessageMap CTABaseWnd::s_messages{
    &CToolPaneBase::s_messages,
    {
        {WM_TIMER, &CTABaseWnd::OnTimer},
        {Notification{CBN_XTP_EXECUTE, CVELSymbolEditToolBar::ID_SYMBOL_COMBO}, &CTABaseWnd::OnSymbolEntered},
    }};

// Ticks fall back to days if the main chart type or the symbol has none, and an adjusted frequency
// becomes unadjusted if the symbol has no data for it. The settings keep the chosen frequency.
// Without a symbol, only the chart type counts.
int GetEffectiveFreq(const CStockKey* symbol, const CKChartModeData& settings)
{
    const int frequency = settings.m_freq;
    if (frequency == FREQ_TICK) {
        const int type = settings.GetMainChartType(frequency);
        const bool hasNone =
            type == MainChart::DualAxis || type == MainChart::LineBreak || (symbol && LacksTicks(*symbol));
        return hasNone ? FREQ_DAY : FREQ_TICK;
    }
    return symbol && !symbol->IsAdjustDataAvailable() ? CFrequencyUtility::Unadjusted(frequency) : frequency;
}

CTABaseWnd::CTABaseWnd(IKChartHost& host)
    : m_host(host)
{
}

CTABaseWnd::~CTABaseWnd() = default;

BOOL CTABaseWnd::Create(CWnd* parent, UINT id)
{
    // WS_CLIPCHILDREN keeps the chart's painting off its child windows, such as the symbol box.
    return CWnd::Create(nullptr, "", WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, {}, parent, id);
}

int CTABaseWnd::GetChartFrequency() const
{
    return GetEffectiveFreq(GetStockKey(), GetKChartModeData());
}

bool CTABaseWnd::IsDataAvailable() const
{
    const CStockKey* symbol = GetStockKey();
    // Without a symbol the data counts as available, so no notice appears. Otherwise only
    // frequencies shorter than a day can be refused, and only for an end-of-day entitlement.
    return !symbol || CFrequencyUtility::IsDayOrLonger(GetChartFrequency())
           || !CExchAuthUtil::IsEOD(symbol->GetExchID(), symbol->GetField(Field::Entitlement));
}

void CTABaseWnd::HideSymbolBar()
{
    // Comes before the early return, so that a pending timer can't open the box after it was to be
    // hidden.
    KillTimer(SYMBOL_ENTRY_TIMER);
    if (!m_symbolBar || !(m_symbolBar->GetStyle() & WS_VISIBLE))
        return;
    // Read before hiding, which can move the focus. The parent gets the focus only if the box had
    // it, so that it isn't taken from another window.
    const bool hadFocus = m_symbolBar->IsChild(GetFocus());
    m_symbolBar->HideBar(TRUE);
    if (hadFocus)
        GetParent()->SetFocus();
}

bool CTABaseWnd::AcceptsTool(int tool) const
{
    const CStockKey* symbol = GetStockKey();
    if (!symbol || !IsDataAvailable())
        return tool == Tool::Pointer;
    if (tool != Tool::TimeSection)
        return true;
    // The chart type is looked up by the frequency in the settings, while the test below uses the
    // effective one.
    const int type = GetKChartModeData().GetMainChartType(GetKChartModeData().m_freq);
    return CFrequencyUtility::IsDAdjustD(GetChartFrequency()) && symbol->GetSymbolType() == SymbolType::Stock
           && TakesIndicators(type);
}

CString CTABaseWnd::GetNotice() const
{
    return IsDataAvailable() ? CString() : Format(LoadString(IDS_NO_MINUTES), LoadString(IDS_TECHNICAL_ANALYSIS));
}

void CTABaseWnd::DrawNotice(CDC& dc, const CRect& rect, cstr text) const
{
    const ScopedState state(dc);
    dc.FillSolidRect(rect, GetColors().GetColor(Color::BG));
    dc.SetFont(GetKChartModeData().GetFont(FontKind::Text).GetFont());
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(GetColors().GetColor(Color::Text));
    dc.DrawText(text, rect, DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}

void CTABaseWnd::OnTitleHover(CPoint point)
{
    const bool isHovered = m_titleHotRect.PtInRect(point);
    // Only entering or leaving the title has an effect. Moves within it don't restart the timer,
    // so the delay counts from the entry.
    if (std::exchange(m_isTitleHovered, isHovered) == isHovered)
        return;
    InvalidateRect(m_titleHotRect);
    if (isHovered)
        SetTimer(SYMBOL_ENTRY_TIMER, SYMBOL_ENTRY_DELAY_MS);
    else
        KillTimer(SYMBOL_ENTRY_TIMER);
}

bool CTABaseWnd::OnTitleClick(UINT message, CPoint point)
{
    CPaneWnd* pane = GetHostPane();
    if (!m_titleHotRect.PtInRect(point) || !pane)
        return false;
    const bool isDouble = message == WM_LBUTTONDBLCLK;
    // The handle is taken before the page's symbol is set, and looked up again afterwards, because
    // the pane may no longer exist by then.
    const HWND paneHandle = pane->GetSafeHwnd();
    pane->SetPageSymbol(CString(GetKChartModeData().m_symbolID), isDouble, TRUE);

    CString title;
    if (isDouble && FromHandle(paneHandle) && pane->GetSymbolTitle(title))
        OpenTrendPage(title);
    return true;
}

void CTABaseWnd::OpenTrendPage(cstr symbol) const
{
    if (CPaneWnd* pane = GetHostPane(); pane && pane->IsMultiPane())
        pane->OpenLink(PageFunction::Trend, symbol);
}

void CTABaseWnd::OnTimer(UINT_PTR id)
{
    if (id != SYMBOL_ENTRY_TIMER)
        return CToolPaneBase::OnTimer(id);
    // Windows timers repeat, so this one is stopped at its first tick. If the conditions below
    // fail, it isn't set again until the mouse has left the title and come back.
    KillTimer(id);
    const bool isMenuOpen = GetCapture() != nullptr;
    if (m_isTitleHovered && IsPaneActive() && !isMenuOpen)
        StartSymbolEntry();
}

// Shows the entered symbol. The notice also comes when the symbol box loses the focus. If the box is hidden by then,
// there is nothing to enter.
void CTABaseWnd::OnSymbolEntered(NMHDR*, LRESULT*)
{
    if (!(m_symbolBar->GetStyle() & WS_VISIBLE))
        return;
    const std::optional<CString> id = ResolveSymbolText(m_symbolBar->GetSymbolText());
    HideSymbolBar();
    // Text that gives no symbol, or the present symbol in any case of letters, only closes the
    // box.
    if (!id || EqualsNoCase(*id, GetKChartModeData().m_symbolID))
        return;
    CPaneWnd* pane = GetHostPane();
    // The pane broadcasts the symbol only if SendSymbol reports success.
    if (SendSymbol(*GetParent(), *id) && pane)
        pane->BroadcastSymbol(*id);
}

void CTABaseWnd::StartSymbolEntry()
{
    // The box is created at its first use and then kept, so font, colours and text are set anew
    // each time it opens.
    if (!m_symbolBar)
        CreateSymbolBar();
    const CKChartModeData& settings = GetKChartModeData();
    m_symbolBar->SetBarFont(settings.GetLargerFont(FontKind::Text).GetFont());
    m_symbolBar->SetBackColor(GetColors().GetColor(Color::BG));
    m_symbolBar->SetTextColor(GetColors().GetColor(Color::Text));
    m_symbolBar->SetSymbolText(settings.m_symbolID);

    // The box is at least as wide as the title: a combo of 120 over a title of 90 gives 120. It
    // starts at the title's left edge and is centred on its height.
    const int width = std::max(m_symbolBar->CalcComboWidth(settings.m_symbolID), m_titleHotRect.Width());
    const CSize size(width, m_symbolBar->GetComboHeight());
    m_symbolBar->MoveWindow({CPoint(m_titleHotRect.left, m_titleHotRect.Centered(size).top), size});
    m_symbolBar->ShowBar(FALSE, TRUE);
}

bool CTABaseWnd::IsPaneActive() const
{
    const CPaneWnd* pane = GetHostPane();
    // A chart without a host pane counts as active, so symbol entry works there too.
    return !pane || pane->GetActivePaneWnd() == pane;
}

void CTABaseWnd::CreateSymbolBar()
{
    m_symbolBar = std::make_unique<CVELSymbolEditToolBar>();
    // Created without WS_VISIBLE, so the bar stays hidden until StartSymbolEntry has placed it.
    m_symbolBar->CreateToolBar(WS_CHILD, this);
    m_symbolBar->CreateSymbolCombo(m_titleHotRect.Width());
}
