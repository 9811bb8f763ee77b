// CTickPaneWnd: its life, its symbol and list, and the events of the market.
#include "panes/tick/TickPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "app/symbols/SymbolText.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/utility/TextUtil.h"
#include "panes/tick/TickCommands.h"
#include "panes/tick/TickTitleWnd.h"

namespace {

const WindowType<CTickModeData, CTickPaneWnd> windowType;

// After these, nothing that was read of a symbol holds any longer.
bool RestartsSymbol(int event)
{
    return event == NyDEvent::ExchChange || event == NyDEvent::ExchSymbolChange || event == NyDEvent::Sunrise;
}

}  // namespace

using namespace TickCommand;

const MessageMap CTickPaneWnd::s_messages{
    &CPaneWnd::s_messages,
    {
        {WM_CREATE, &CTickPaneWnd::OnCreate},
        {WM_SIZE, &CTickPaneWnd::OnSize},
        {WM_TIMER, &CTickPaneWnd::OnTimer},
        {WM_KEYDOWN, &CTickPaneWnd::OnKeyDown},
        {WM_KEYUP, &CTickPaneWnd::OnOtherKeyMessage},
        {WM_CHAR, &CTickPaneWnd::OnOtherKeyMessage},
        {WM_CONTEXTMENU, &CTickPaneWnd::OnContextMenu},
        {WM_QUOTE_EVENT, &CTickPaneWnd::OnQuoteEvent},
        {WM_LOGIN_EVENT, &CTickPaneWnd::OnListsChanged},
        {WM_REFRESH_PANE, &CTickPaneWnd::OnRefresh},
        {WM_LAY_OUT_PANE, &CTickPaneWnd::OnSize},
        {WM_FORCE_SYMBOL, &CTickPaneWnd::OnForceSymbol},
        {WM_SYMBOL_TO_ALL_PANES, &CTickPaneWnd::OnTradeSymbol},
        {ControlEvent{CDurezuTabCtrl::SELECTION_CHANGED, ID_TABS}, &CTickPaneWnd::OnTabChosen},
        {ControlEvent{CDurezuTabCtrl::ROTATION_TOGGLED, ID_TABS}, &CTickPaneWnd::OnToggleRotation},
        {Command{KindBase + 1, KindBase + int{TickKind::Last}}, &CTickPaneWnd::OnKind},
        {UpdateCommand{KindBase + 1, KindBase + int{TickKind::Last}}, &CTickPaneWnd::OnUpdateKind},
        {Command{ShowTitle}, &CTickPaneWnd::OnToggleTitle},
        {UpdateCommand{ShowTitle}, &CTickPaneWnd::OnUpdateTitle},
        {Command{PaneCommand::AddToList}, &CTickPaneWnd::OnAddToList},
        {UpdateCommand{PaneCommand::AddToList}, &CTickPaneWnd::OnUpdateAddToList},
        {Command{PreviousSymbol, NextSymbol}, &CTickPaneWnd::OnStepSymbol},
        {UpdateCommand{PreviousSymbol, NextSymbol}, &CTickPaneWnd::OnUpdateStepSymbol},
    }};

CTickPaneWnd::CTickPaneWnd()
    : m_title(std::make_unique<CTickTitleWnd>(*this))
{
}

CTickPaneWnd::~CTickPaneWnd()
{
    DestroyWindow();  // while the views can still ask for record and settings
}

int CTickPaneWnd::OnCreate(CREATESTRUCT* cs)
{
    if (!m_title->Create("TickTitle", {}, WS_CHILD | WS_CLIPCHILDREN, {}, this, ID_TITLE)
        || !m_tabs.Create(WS_CHILD, {}, this, ID_TABS))
        return -1;
    m_tabs.SetShowRotationBtn(TRUE);
    return CPaneWnd::OnCreate(cs);
}

void CTickPaneWnd::InitialUpdate()
{
    CPaneWnd::InitialUpdate();
    CPaneWnd::SetTabActive(TRUE);
    SetupPane();
}

void CTickPaneWnd::SetTabActive(BOOL active)
{
    CPaneWnd::SetTabActive(active);
    if (active) {
        if (!m_record)
            SetupPane();
        return;
    }
    KillTimer(KindRotation);
    KillTimer(SymbolRotation);
    HideViews();
    m_record.reset();
}

void CTickPaneWnd::ApplyModeData(CModeData* edited)
{
    const CTickModeData before = GetTickSettings();
    CPaneWnd::ApplyModeData(edited);
    GetTickSettings().m_isLayoutOverridden = false;
    SetupPane();
    OnFontChanged();
    if (GetTickSettings().m_listID != before.m_listID)
        BroadcastSymbolList();
    if (GetTickSettings().m_symbolID != before.m_symbolID)
        BroadcastSymbol();
}

void CTickPaneWnd::GetDefaultTitle(CString& title, BOOL longForm) const
{
    CPaneWnd::GetDefaultTitle(title, longForm);
    if (cstr id = GetTickSettings().m_symbolID; longForm && SymbolExists(id))
        title = GetSymbolDisplayText(id) + " " + title;
}

void CTickPaneWnd::SetupPane()
{
    SetupList();
    GetTickSettings().Validate();
    SetupSymbol();
    StartRotation();
}

void CTickPaneWnd::SetupList()
{
    if (GetStockMgr())
        m_list = GetStockMgr()->CreateStockList(*GetTickSettings().GetListID(TRUE));
}

void CTickPaneWnd::SetupSymbol()
{
    auto record = std::make_unique<CStockKey>();
    if (record->Setup(GetTickSettings().m_symbolID))
        record->UpdateQuote();
    else
        record.reset();

    // The old record lives until every view has let go of it.
    m_record.swap(record);
    m_title->Reload();
    ChooseKinds();
    for (CTickChildWnd* view : std::vector(m_shownViews))
        view->OnSymbolChanged();
    ShowViews();
}

// `text` is "symbol" or "symbol|list". The symbol is not looked up: an unknown one empties the pane.
bool CTickPaneWnd::ShowSymbol(cstr text)
{
    CTickModeData& settings = GetTickSettings();
    if (CListID list; list.FromString(GetSubstringAfter(text, "|")) && list != settings.m_listID)
        OnListSync(list, {});

    const CString id = GetSubstringBefore(text, "|");
    if (id.empty() ? settings.m_listID.GetType() != ListType::Symbols
                   : SymbolExists(id) && !settings.SetSymbol(id, FALSE, TRUE))
        return false;
    if (EqualsNoCase(id, settings.m_symbolID))
        return true;
    settings.m_symbolID = id;
    if (IsLive())
        SetupSymbol();
    RefreshFrameTabs();
    MarkPageModified(Modified::View);
    return true;
}

BOOL CTickPaneWnd::OnSymbolSync(cstr text)
{
    return !GetTickSettings().m_lockSymbol && ShowSymbol(text);
}

LRESULT CTickPaneWnd::OnForceSymbol(WPARAM symbol, LPARAM)
{
    return symbol && ShowSymbol(FromParam<const char>(symbol));
}

LRESULT CTickPaneWnd::OnTradeSymbol(WPARAM symbol, LPARAM)
{
    return symbol && GetTickSettings().m_syncTradeBar && OnSymbolSync(FromParam<const char>(symbol));
}

BOOL CTickPaneWnd::OnListSync(const CListID& list, cstr /*extra*/)
{
    GetTickSettings().SetListID(list);
    SetupList();
    MarkPageModified(Modified::View);
    return TRUE;
}

void CTickPaneWnd::OnListsChanged()
{
    if (m_list && !m_list->IsCurrent())
        SetupList();
}

void CTickPaneWnd::ShowTypedSymbol(cstr typed)
{
    IMainFrame* mainFrame = GetMainFrame(this);
    CString id = ResolveSymbolText(typed).value_or("");
    const HWND self = m_hWnd;
    if (id.empty() && (typed.empty() || !mainFrame || !mainFrame->LookupSymbol(typed, id) || !IsWindow(self)))
        return;
    if (OnSymbolSync(id))
        BroadcastSymbol();
}

void CTickPaneWnd::StepSymbol(int step)
{
    const int count = m_list ? m_list->GetCount() : 0;
    if (count == 0)
        return;
    const int position = m_list->FindSymbol(GetTickSettings().m_symbolID);
    if (OnSymbolSync(CString(m_list->GetSymbolID(position < 0 ? 0 : (position + step + count) % count))))
        BroadcastSymbol();
}

void CTickPaneWnd::StartRotation()
{
    const auto run = [this](Timer timer, bool isOn, int seconds) {
        if (isOn)
            SetTimer(timer, seconds * 1000);
        else
            KillTimer(timer);
    };
    const CTickModeData& settings = GetTickSettings();
    run(KindRotation, settings.m_rotate, settings.m_cycleTime);
    run(SymbolRotation, settings.m_symbolRotate, settings.m_symbolCycleTime);
    m_tabs.SetTabRotate(settings.m_rotate);
}

// Nothing turns away under a dialog, a menu or a held mouse button.
void CTickPaneWnd::OnTimer(UINT_PTR id)
{
    if (GetInnermostModal() || GetCapture() || !IsWindowVisible())
        return;
    if (id == KindRotation)
        StepKind(1);
    else if (id == SymbolRotation)
        StepSymbol(1);
}

void CTickPaneWnd::OnQuoteEvent(int event, const NyDNotify* record)
{
    if (!IsLive() || !record)
        return;
    if (event == NyDEvent::GroupChange || event == NyDEvent::GroupTypeChange)
        OnListsChanged();

    const bool changed = m_record && m_record->OnNyDSDataNotify(event, record);
    if (RestartsSymbol(event) && (changed || (!m_record && SymbolExists(GetTickSettings().m_symbolID))))
        return SetupSymbol();
    for (std::size_t index = 0; index < m_shownViews.size(); ++index)
        m_shownViews[index]->OnNyDDataNotify(event, *record, changed);
}

void CTickPaneWnd::OnRefresh()
{
    if (IsLive())
        SetupPane();
}
