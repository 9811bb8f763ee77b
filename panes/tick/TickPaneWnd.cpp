// CTickPaneWnd: how it is created and destroyed, its symbol and list, and the events of the market.
#include "panes/tick/TickPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "app/symbols/SymbolText.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "panes/tick/TickCommands.h"
#include "panes/tick/TickTitleWnd.h"
#include "platform/windows/SeenPicture.h"

namespace {

constexpr UINT IDS_WINDOW_TYPE = 36002;  // 商品盤勢
const WindowType<CTickModeData, CTickPaneWnd> windowType(IDS_WINDOW_TYPE, {.isChartOfSymbol = true});

}  // namespace

using namespace TickCommand;

// The base class map comes first as the parent. The range of kinds starts at KindBase + 1, because
// kind 0 stands for none. WM_LAY_OUT_PANE shares the handler of WM_SIZE, so a layout can be
// requested without a change of size.
const MessageMap CTickPaneWnd::s_messages{
    &CSymbolPaneWnd::s_messages,
    {
        {WM_CREATE, &CTickPaneWnd::OnCreate},
        {WM_SIZE, &CTickPaneWnd::OnSize},
        {WM_TIMER, &CTickPaneWnd::OnTimer},
        {WM_KEYDOWN, &CTickPaneWnd::OnKeyDown},
        {WM_KEYUP, &CTickPaneWnd::OnOtherKeyMessage},
        {WM_CHAR, &CTickPaneWnd::OnOtherKeyMessage},
        {WM_MOUSEWHEEL, &CTickPaneWnd::OnMouseWheel},
        {WM_CONTEXTMENU, &CTickPaneWnd::OnContextMenu},
        {WM_QUOTE_EVENT, &CTickPaneWnd::OnQuoteEvent},
        {WM_LOGIN_EVENT, &CTickPaneWnd::OnLoginEvent},
        {WM_LAY_OUT_PANE, &CTickPaneWnd::OnSize},
        {ControlEvent{CDurezuTabCtrl::SELECTION_CHANGED, ID_TABS}, &CTickPaneWnd::OnTabChosen},
        {ControlEvent{CDurezuTabCtrl::ROTATION_TOGGLED, ID_TABS}, &CTickPaneWnd::OnToggleRotation},
        {Command{KindBase + 1, KindBase + int{TickKind::Last}}, &CTickPaneWnd::OnKind},
        {UpdateCommand{KindBase + 1, KindBase + int{TickKind::Last}}, &CTickPaneWnd::OnUpdateKind},
        {Command{ShowTitle}, &CTickPaneWnd::OnToggleTitle},
        {UpdateCommand{ShowTitle}, &CTickPaneWnd::OnUpdateTitle},
    }};

CTickPaneWnd::CTickPaneWnd()
    : m_title(std::make_unique<CTickTitleWnd>(*this))
{
}

CTickPaneWnd::~CTickPaneWnd()
{
    DestroyWindow();  // destroys the window first, because the views still ask for the symbol and the settings
}

// The title and the tabs are created without WS_VISIBLE; LayoutRegions shows them once they have a
// place. Returning -1 makes Windows give up the creation of the pane.
int CTickPaneWnd::OnCreate(CREATESTRUCT* cs)
{
    if (!m_title->Create("TickTitle", {}, WS_CHILD | WS_CLIPCHILDREN, {}, this, ID_TITLE)
        || !m_tabs.Create(WS_CHILD, {}, this, ID_TABS))
        return -1;
    m_tabs.SetShowRotationBtn(TRUE);
    return CSymbolPaneWnd::OnCreate(cs);
}

void CTickPaneWnd::SetTabActive(BOOL active)
{
    // Stops the timer and hides the views before the base class hears of the change. With no shown
    // views, market events have nobody to go to.
    if (!active) {
        KillTimer(KIND_ROTATION);
        HideViews();
    }
    CSymbolPaneWnd::SetTabActive(active);
}

void CTickPaneWnd::ApplyModeData(CModeData* edited)
{
    const CTickModeData& before = GetTickSettings();
    auto& now = static_cast<CTickModeData&>(*edited);
    // Keeps the override only while the saved layout stays the same; choosing another layout ends
    // it. This is worked out before the base class applies the edited settings, while the old ones
    // can still be read.
    now.m_isLayoutOverridden = before.m_isLayoutOverridden && now.m_layout == before.m_layout;
    CSymbolPaneWnd::ApplyModeData(edited);
    OnFontChanged();
}

void CTickPaneWnd::SetupPane()
{
    LoadSymbolList();
    // Validated before SetupSymbol, which opens the symbol and chooses the tabs from these
    // settings.
    GetTickSettings().Validate();
    SetupSymbol();
    StartRotation();
}

// Opens the symbol and brings the title, tabs and views in line with it. ChooseKinds first hides
// the views that no longer fit, so only those that stay are told of the change; ShowViews then
// adds the missing ones and lays everything out.
void CTickPaneWnd::SetupSymbol()
{
    const auto oldSymbol = OpenSymbol();
    // A restart with the same ID is not other content.
    if (oldSymbol && m_symbol && oldSymbol->GetID() != m_symbol->GetID())
        NoteOtherContent(*this);
    m_title->Reload();
    ChooseKinds();
    for (CTickChildWnd* view : std::vector(m_shownViews))
        view->OnSymbolChanged();
    ShowViews();
}

void CTickPaneWnd::ShowTypedSymbol(cstr typed)
{
    IMainFrame* mainFrame = GetMainFrame(this);
    CString id = ResolveSymbolText(typed).value_or("");
    const HWND self = m_hWnd;
    // Resolves the text directly if possible, and asks the main frame only for text that is not
    // empty. The pane may be destroyed during that lookup, so its handle was copied beforehand and
    // is tested before any member is used again.
    if (id.empty() && (typed.empty() || !mainFrame || !mainFrame->LookupSymbol(typed, id) || !IsWindow(self)))
        return;
    // Other panes hear of the symbol only if this one has accepted it.
    if (OnSymbolSync(id))
        BroadcastSymbol();
}

// Setting a timer that already runs starts its period anew, so a call after a click or key gives
// the shown tab its full time again. m_cycleTime is in seconds, so 5 becomes 5000 milliseconds.
void CTickPaneWnd::StartRotation()
{
    const CTickModeData& settings = GetTickSettings();
    if (settings.m_rotate)
        SetTimer(KIND_ROTATION, settings.m_cycleTime * 1000);
    else
        KillTimer(KIND_ROTATION);
    m_tabs.SetTabRotate(settings.m_rotate);
    RestartRotation();
}

int CTickPaneWnd::GetRotationSeconds() const
{
    const CTickModeData& settings = GetTickSettings();
    // 0 stands for no rotation of symbols.
    return settings.m_symbolRotate ? settings.m_symbolCycleTime : 0;
}

void CTickPaneWnd::OnTimer(UINT_PTR id)
{
    if (id != KIND_ROTATION)
        CSymbolPaneWnd::OnTimer(id);
    else if (MayRotate())
        StepKind(1);
}

void CTickPaneWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!IsLive() || !notice)
        return;
    if (event == NyDEvent::GroupChange || event == NyDEvent::GroupTypeChange)
        OnListsChanged();

    // The symbol takes in the event before the views do, so they read its new data.
    const bool changed = m_symbol && m_symbol->OnNyDSDataNotify(event, notice);
    // Sets the symbol up again if the event changed it, or if the pane had none and the one in its
    // settings has now become known. The views are not given the event in that case.
    if (RestartsSymbol(event) && (changed || (!m_symbol && SymbolExists(GetTickSettings().m_symbolID))))
        return SetupSymbol();
    // Goes by index and reads the size each time, so the list may change while a view handles the
    // event.
    for (std::size_t index = 0; index < m_shownViews.size(); ++index)
        m_shownViews[index]->TakeQuoteEvent(event, *notice, changed);
}

// Repaints the pane after a login: the user may have other rights, which the colour of the symbol's name shows.
void CTickPaneWnd::OnLoginEvent()
{
    OnListsChanged();
    OnColorSetChanged();
}
