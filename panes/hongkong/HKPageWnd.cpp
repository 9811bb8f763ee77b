#include "panes/hongkong/HKPageWnd.h"

#include "app/MainFrameInterface.h"
#include "app/symbols/SymbolText.h"
#include "modules/quotes/Connection.h"
#include "modules/records/StockKey.h"
#include "modules/utility/TextUtil.h"
#include "panekit/tools/ToolTypes.h"
#include "panes/hongkong/HKPageLayout.h"
#include "panes/hongkong/HKViews.h"
#include "panes/tick/TickCodes.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_NOT_FOR_SYMBOL = 35082;  // 此商品不適用這項內容
constexpr UINT ID_NAME = 9114;
constexpr std::size_t INDEX_COUNT = 2;

std::unique_ptr<CTickChildWnd> MakeTabs(const std::vector<int>& kinds)
{
    std::vector<CTabContainerWnd::Slot> slots;
    for (const int kind : kinds) {
        if (IsTickKindBuilt(kind))
            slots.push_back({kind, GetTickKindCaption(kind), [kind] { return MakeTickView(kind); }});
    }
    auto tabs = std::make_unique<CTabContainerWnd>();
    tabs->SetSlots(std::move(slots));
    return tabs;
}

std::unique_ptr<CTickChildWnd> MakeVolumeTabs()
{
    return MakeTabs({TickKind::SupportAndResistance, TickKind::VolumeTable});
}

std::unique_ptr<CTickChildWnd> MakeChartTabs()
{
    return MakeTabs({TickKind::RelatedSymbols, TickKind::ComparedSymbols, TickKind::Chart, TickKind::KChart});
}

// VIEWS: the views of the page, first two index strips, then those of LayOutHKPage. `kind` is the most similar kind of
// view in a tick pane.
constexpr struct {
    int kind;
    std::unique_ptr<CTickChildWnd> (*make)();
} VIEWS[] = {
    {TickKind::Quote, [] { return MakeHKIndexStrip(FirstIndex::OfMarket); }},
    {TickKind::Quote, [] { return MakeHKIndexStrip(FirstIndex::OfSector); }},
    {TickKind::Quote, MakeHKQuoteList},
    {TickKind::HongKong, MakeHKSymbolInfo},
    {TickKind::Trades, MakeHKTrades},
    {TickKind::Quote, MakeHKInOutPanel},
    {TickKind::BestBidAsk, MakeHKBidAsk},
    {TickKind::VolumeTable, MakeVolumeTabs},
    {TickKind::HongKong, MakeHKRatings},
    {TickKind::OrderBook, MakeHKBrokerQueue},
    {TickKind::RelatedSymbols, MakeChartTabs},
    {TickKind::News, [] { return MakeTickView(TickKind::News); }},
};

}  // namespace

const CListID CHKPageWnd::NO_LIST{ListType::Symbols, ""};

const MessageMap CHKPageWnd::s_messages{&CSymbolPaneWnd::s_messages,
                                        {
                                            {WM_CREATE, &CHKPageWnd::OnCreate},
                                            {WM_SIZE, &CHKPageWnd::OnSize},
                                            {WM_KEYDOWN, &CHKPageWnd::OnKeyMessage},
                                            {WM_KEYUP, &CHKPageWnd::OnKeyMessage},
                                            {WM_CHAR, &CHKPageWnd::OnKeyMessage},
                                            {WM_MOUSEWHEEL, &CHKPageWnd::OnMouseWheel},
                                            {WM_CONTEXTMENU, &CHKPageWnd::OnContextMenu},
                                            {WM_QUOTE_EVENT, &CHKPageWnd::OnQuoteEvent},
                                        }};

CHKPageWnd::CHKPageWnd() = default;

CHKPageWnd::~CHKPageWnd()
{
    DestroyWindow();  // destroys the window first, because the views still ask for the symbol and the settings
}

BOOL CHKPageWnd::Create(CWnd* parent, UINT id)
{
    auto settings = std::make_unique<CTickModeData>();
    settings->m_listID = NO_LIST;
    settings->m_showInd = false;
    auto tab = std::make_shared<CPaneData>();
    tab->SetMode(PaneMode::Tick);
    tab->AddModeData(std::move(settings));
    if (!CSymbolPaneWnd::Create(parent, {}, tab))
        return FALSE;
    SetDlgCtrlID(id);
    ShowWindow(SW_SHOWNA);
    return TRUE;
}

void CHKPageWnd::ShowStock(cstr id, const CListID& list)
{
    const bool isSame = EqualsNoCase(GetTickSettings().m_symbolID, id);
    GetTickSettings().m_symbolID = id;
    GetTickSettings().m_listID = list;
    LoadSymbolList();
    if (!IsReady())
        InitialUpdate();
    else if (IsVisibleTab() && !(isSame && m_symbol))
        SetupSymbol();
}

void CHKPageWnd::SetFontSettings(const CFontSize& font)
{
    GetTickSettings().m_font = font;
    OnFontChanged();
}

CString CHKPageWnd::GetTabState() const
{
    int count = 0;
    CString tabs;
    for (std::size_t index = INDEX_COUNT; index < m_views.size(); ++index) {
        if (const auto* container = dynamic_cast<const CTabContainerWnd*>(m_views[index].get())) {
            ++count;
            tabs += Format("%d,%d#", static_cast<int>(index - INDEX_COUNT), container->GetCurrentTab());
        }
    }
    return Format("%d;%s", count, tabs);
}

void CHKPageWnd::ApplyTabState(cstr text)
{
    for (cstr entry : Split(GetSubstringAfter(text, ";"), '#', EmptyParts::Skip)) {
        const auto place = ParseNumber<std::size_t>(GetSubstringBefore(entry, ","));
        const auto tab = ParseNumber<int>(GetSubstringAfter(entry, ","));
        if (!place || !tab || *place >= m_views.size() - INDEX_COUNT)
            continue;
        if (auto* container = dynamic_cast<CTabContainerWnd*>(m_views[*place + INDEX_COUNT].get()))
            container->SelectTab(*tab);
    }
}

// Opens a page for `id`. False inside a page of panes: that page then opens the symbol.
bool CHKPageWnd::OpenListedSymbol(cstr id)
{
    IMainFrame* frame = GetPageViewWnd() ? nullptr : GetMainFrame(this);
    return frame && frame->OpenSymbolPage(id, SymbolPage::Trend);
}

void CHKPageWnd::SetupPane()
{
    OnFontChanged();
    SetupSymbol();
}

void CHKPageWnd::SetTabActive(BOOL active)
{
    ShowWindow(active ? SW_SHOWNA : SW_HIDE);
    if (active && IsReady() && !m_symbol)
        return SetupSymbol();
    if (!active) {
        ShowViews(false);
        m_symbol.reset();
    }
}

void CHKPageWnd::SetupSymbol()
{
    const auto oldSymbol = OpenSymbol();
    m_name.Invalidate();
    if (m_areViewsShown && HasAnalysis()) {
        for (const auto& view : m_views)
            view->OnSymbolChanged();
    } else {
        ShowViews(HasAnalysis());
    }
    if (m_onSymbolChanged)
        m_onSymbolChanged();
}

void CHKPageWnd::OnFontChanged()
{
    m_titleFont = GetTickSettings().m_font;
    m_titleFont.Enlarge();
    for (const auto& view : m_views)
        view->OnFontChanged();
    Arrange();
}

void CHKPageWnd::OnColorSetChanged()
{
    Invalidate();
    m_name.Invalidate();
    for (const auto& view : m_views)
        view->OnColorSetChanged();
}

// Escape closes the inspector.
int CHKPageWnd::OnSyncCommand(int key)
{
    const CToolPaneBase* chart = GetToolChild();
    if (key != VK_ESCAPE || !chart || chart->GetCurrentToolID() == Tool::Pointer)
        return FALSE;
    HandleMenuCommand(ID_TOOL_FIRST + Tool::Pointer, nullptr);
    return TRUE;
}

// Runs the codes that the user types for the pointer, the inspector and the technical analysis.
BOOL CHKPageWnd::RunKeyText(CString& code)
{
    switch (NumberOfTickCode(code)) {
    case TickCode::Pointer: HandleMenuCommand(ID_TOOL_FIRST + Tool::Pointer, nullptr); return TRUE;
    case TickCode::Inspector: HandleMenuCommand(ID_TOOL_FIRST + Tool::Inspector, nullptr); return TRUE;
    case TickCode::Analysis: PostMessage(WM_COMMAND, PaneCommand::OpenTechnicalPage); return TRUE;
    default: return FALSE;
    }
}

CToolPaneBase* CHKPageWnd::GetToolChild() const
{
    const auto found = std::ranges::find_if(m_views, [](const auto& view) { return view->GetToolView(); });
    return m_areViewsShown && found != m_views.end() ? (*found)->GetToolView() : nullptr;
}

BOOL CHKPageWnd::PreTranslateMessage(MSG* message)
{
    if (message->message == WM_LBUTTONDOWN || message->message == WM_RBUTTONDOWN) {
        const CWnd* clicked = FromHandle(message->hwnd);
        for (const auto& view : m_views) {
            if (view.get() == clicked || view->IsChild(clicked)) {
                m_clickedView = view.get();
                SetFocus();
            }
        }
    }
    return CSymbolPaneWnd::PreTranslateMessage(message);
}

BOOL CHKPageWnd::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    CToolPaneBase* chart = GetToolChild();
    return CSymbolPaneWnd::OnCmdMsg(id, code, extra, handlerInfo)
           || (chart && chart->OnCmdMsg(id, code, extra, handlerInfo));
}

void CHKPageWnd::PaintBackground(CDC* dc)
{
    dc->FillSolidRect(GetClientRect(), GetColorSet().GetColor(HasAnalysis() ? Color::InactiveBorder : Color::BG));
}

void CHKPageWnd::PaintContent(CDC* dc)
{
    if (HasAnalysis())
        return;
    const ScopedFont font(*dc, GetTickSettings().GetFont(FontKind::Text).GetFont());
    dc->SetBkMode(TRANSPARENT);
    dc->SetTextColor(GetColorSet().GetColor(Color::BATitle));
    dc->DrawText(LoadString(IDS_NOT_FOR_SYMBOL), GetClientRect(), DT_CENTER | DT_VCENTER | DT_SINGLELINE);
}

int CHKPageWnd::OnCreate(CREATESTRUCT* cs)
{
    if (CSymbolPaneWnd::OnCreate(cs) == -1 || !m_name.Create(nullptr, "", WS_CHILD | WS_VISIBLE, {}, this, ID_NAME))
        return -1;
    for (const auto& [kind, make] : VIEWS) {
        if (!m_views.emplace_back(make())->CreateChild(this, kind))
            return -1;
    }
    return 0;
}

// Passes a key to the chart that has the inspector, or else to the view that was clicked last.
LRESULT CHKPageWnd::OnKeyMessage(WPARAM, LPARAM)
{
    const MSG message = *GetCurrentMessage();
    CToolPaneBase* chart = GetToolChild();
    const CToolPaneBase* view = chart && chart->GetInspectedPlace() ? chart : m_clickedView;
    return view ? view->SendMessage(message.message, message.wParam, message.lParam) : 0;
}

BOOL CHKPageWnd::OnMouseWheel(UINT, short delta, CPoint)
{
    if (m_clickedView)
        m_clickedView->SendMessage(WM_VSCROLL, delta > 0 ? SB_PAGEUP : SB_PAGEDOWN);
    return TRUE;
}

void CHKPageWnd::OnContextMenu(CWnd*, CPoint screenPoint)
{
    GetParent()->SendMessage(WM_CONTEXTMENU, static_cast<WPARAM>(m_hWnd), PackPoint(screenPoint));
}

void CHKPageWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!IsLive() || !notice)
        return;
    if (event == NyDEvent::GroupChange || event == NyDEvent::GroupTypeChange)
        OnListsChanged();
    const bool changed = m_symbol && m_symbol->OnNyDSDataNotify(event, notice);
    if (RestartsSymbol(event) && (changed || (!m_symbol && SymbolExists(GetTickSettings().m_symbolID))))
        return SetupSymbol();
    if (!m_areViewsShown)
        return;
    for (const auto& view : m_views)
        view->TakeQuoteEvent(event, *notice, changed);
}

bool CHKPageWnd::HasAnalysis() const
{
    return m_symbol && IsSpecialSubType16(m_symbol->GetSymbolType(), m_symbol->GetSubType());
}

void CHKPageWnd::ShowViews(bool shown)
{
    m_areViewsShown = shown;
    for (const auto& view : m_views) {
        if (!shown)
            view->ReleaseTool();
        view->OnShowContent(shown);
    }
    Arrange();
}

void CHKPageWnd::Arrange()
{
    if (!IsReady() || GetClientRect().IsRectEmpty())
        return;
    CRect page = GetClientRect();
    const int headBottom = GetHeadHeight();
    const int quarter = page.Width() / 4;
    m_name.MoveWindow({0, 0, m_areViewsShown ? quarter : page.right, headBottom});

    const CTickModeData& settings = GetTickSettings();
    const int rowHeight =
        1 + std::max(settings.GetFont(FontKind::Text).GetHeight(), settings.GetFont(FontKind::BoldDigits).GetHeight());
    std::vector<CRect> places{{quarter, 0, 2 * quarter, headBottom}, {2 * quarter, 0, page.right, headBottom}};
    for (const CRect& cell : LayOutHKPage({page.Width(), page.Height() - headBottom}, rowHeight))
        places.push_back(cell + CSize(0, headBottom));
    for (std::size_t index = 0; index < m_views.size(); ++index) {
        if (!places[index].IsRectEmpty())
            m_views[index]->MoveWindow(places[index]);
        m_views[index]->ShowWindow(m_areViewsShown && !places[index].IsRectEmpty() ? SW_SHOWNA : SW_HIDE);
    }
    Invalidate();
}
