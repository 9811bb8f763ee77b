#include "panekit/framework/SymbolPaneWnd.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "app/settings/SysParam.h"
#include "app/symbols/SymbolText.h"
#include "modules/common/WindowUtil.h"
#include "modules/login/LoginTypes.h"
#include "modules/quotes/Connection.h"
#include "modules/utility/TextUtil.h"
#include "panekit/framework/SymbolMenu.h"
#include "panekit/framework/SymbolMessages.h"
#include "platform/menus/Menu.h"
#include "platform/resources/Resources.h"

using namespace PaneCommand;

const MessageMap CSymbolPaneWnd::s_messages{
    &CPaneWnd::s_messages,
    {
        {WM_QUOTE_EVENT, &CSymbolPaneWnd::OnQuoteEvent},
        {WM_LOGIN_EVENT, &CSymbolPaneWnd::OnListsChanged},
        {WM_REFRESH_PANE, &CSymbolPaneWnd::OnRefresh},
        {WM_TIMER, &CSymbolPaneWnd::OnTimer},
        {WM_FORCE_SYMBOL, &CSymbolPaneWnd::OnForceSymbol},
        {WM_SYMBOL_TO_ALL_PANES, &CSymbolPaneWnd::OnTradeSymbol},
        {Command{PreviousSymbol, NextSymbol}, &CSymbolPaneWnd::OnStepSymbol},
        {UpdateCommand{PreviousSymbol, NextSymbol}, &CSymbolPaneWnd::OnUpdateStepSymbol},
        {Command{AddToList}, &CSymbolPaneWnd::OnAddToList},
        {UpdateCommand{AddToList}, &CSymbolPaneWnd::OnUpdateNeedsSymbol},
        {Command{SetAlert}, &CSymbolPaneWnd::OnSetAlert},
        {UpdateCommand{SetAlert}, &CSymbolPaneWnd::OnUpdateNeedsSymbol},
        {Command{AddToListByKey}, &CSymbolPaneWnd::OnAddToList},
        {UpdateCommand{AddToListByKey}, &CSymbolPaneWnd::OnUpdateNeedsSymbol},
    }};

CSymbolPaneWnd::~CSymbolPaneWnd() = default;

void CSymbolPaneWnd::ShowSymbolMenu(CPoint screenPoint)
{
    CMenu menu;
    AppendSymbolMenu(menu, *this, m_symbol ? m_symbol->GetID() : CString(), AddToList);
    ShowContextMenu(menu, screenPoint);
}

void CSymbolPaneWnd::InitialUpdate()
{
    CPaneWnd::InitialUpdate();
    SetupPane();
}

void CSymbolPaneWnd::SetTabActive(BOOL active)
{
    if (!active) {
        m_symbol.reset();
        KillTimer(SYMBOL_ROTATION);
    } else if (!m_symbol) {
        SetupPane();
    }
}

void CSymbolPaneWnd::ApplyModeData(CModeData* edited)
{
    const CString oldSymbol = GetSymbolSettings().m_symbolID;
    const CListID oldList = GetSymbolSettings().m_listID;
    CPaneWnd::ApplyModeData(edited);
    SetupPane();
    if (GetSymbolSettings().m_listID != oldList)
        BroadcastSymbolList();
    if (GetSymbolSettings().m_symbolID != oldSymbol)
        BroadcastSymbol();
}

void CSymbolPaneWnd::SetupPane()
{
    LoadSymbolList();
    if (CString& id = GetSymbolSettings().m_symbolID; Trimmed(id).empty() && HasListedSymbols())
        id = m_list->GetSymbolID(0);
    GetSymbolSettings().Validate();
    SetupSymbol();
    RestartRotation();
}

void CSymbolPaneWnd::SetupSymbol()
{
    const auto oldSymbol = OpenSymbol();
    Invalidate();
}

void CSymbolPaneWnd::GetDefaultTitle(CString& title, BOOL longForm) const
{
    CPaneWnd::GetDefaultTitle(title, longForm);
    if (cstr id = GetSymbolSettings().m_symbolID; longForm && SymbolExists(id))
        title = GetSymbolDisplayText(id) + " " + title;
}

std::unique_ptr<CStockKey> CSymbolPaneWnd::OpenSymbol()
{
    auto record = std::make_unique<CStockKey>();
    if (record->Setup(GetSymbolSettings().m_symbolID))
        record->UpdateQuote();
    else
        record.reset();
    return std::exchange(m_symbol, std::move(record));
}

// Handles Page Up and Page Down for users with keyboard type 1: they step through the symbol list.
BOOL CSymbolPaneWnd::RunKeyCode(UINT key, BOOL& passOn)
{
    if (GetSysParam().KeyBoardType != 1 || (key != VK_PRIOR && key != VK_NEXT))
        return CPaneWnd::RunKeyCode(key, passOn);
    SendMessage(WM_COMMAND, key == VK_PRIOR ? PreviousSymbol : NextSymbol);
    return TRUE;
}

// True if the pane may turn to the next symbol. False while a dialog or menu is open or a mouse button is held.
bool CSymbolPaneWnd::MayRotate() const
{
    return !IsUserBusy() && IsWindowVisible();
}

void CSymbolPaneWnd::RestartRotation()
{
    if (const int seconds = GetRotationSeconds())
        SetTimer(SYMBOL_ROTATION, seconds * 1000);
    else
        KillTimer(SYMBOL_ROTATION);
}

void CSymbolPaneWnd::OnTimer(UINT_PTR id)
{
    if (id == SYMBOL_ROTATION && MayRotate())
        StepSymbol(1);
}

void CSymbolPaneWnd::LoadSymbolList()
{
    if (GetStockMgr())
        m_list = GetStockMgr()->CreateStockList(*GetSymbolSettings().GetListID(TRUE));
}

void CSymbolPaneWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!IsLive() || !notice)
        return;
    if (event == NyDEvent::GroupChange || event == NyDEvent::GroupTypeChange)
        OnListsChanged();
    if (m_symbol && m_symbol->OnNyDSDataNotify(event, notice))
        Invalidate();
    else if (!m_symbol && (event == NyDEvent::ExchChange || event == NyDEvent::ExchSymbolChange))
        SetupPane();
}

void CSymbolPaneWnd::OnRefresh()
{
    if (!IsLive())
        return;
    if (m_symbol)
        m_symbol->ClearBuffer();
    SetupPane();
}

void CSymbolPaneWnd::OnListsChanged()
{
    if (!m_list || !m_list->IsCurrent())
        LoadSymbolList();
}

CString CSymbolPaneWnd::FindNeighbour(int step)
{
    const CString& shown = GetSymbolSettings().m_symbolID;
    if (!HasListedSymbols() || GetSymbolSettings().m_lockSymbol)
        return {};
    const int count = m_list->GetCount();
    const int position = m_list->FindSymbol(shown);
    const CString found(m_list->GetSymbolID(position < 0 ? 0 : (position + step + count) % count));
    return EqualsNoCase(found, shown) ? CString() : found;
}

bool CSymbolPaneWnd::StepSymbol(int step)
{
    const CSymbolModeData& settings = GetSymbolSettings();
    const CString next = FindNeighbour(step);
    if (next.empty())
        return false;
    if (IPageView* page = GetPageViewWnd(); page && page->OpenSymbolPage(next, settings.m_listID.ToString()))
        return false;
    if (!OnSymbolSync(next))
        return false;
    BroadcastSymbol();
    return true;
}

BOOL CSymbolPaneWnd::OnSymbolSync(cstr text)
{
    return GetSymbolSettings().FollowsSymbol() && ChangeSymbol(text);
}

BOOL CSymbolPaneWnd::OnListSync(const CListID& list, cstr /*extra*/)
{
    if (!GetSymbolSettings().FollowsList(list))
        return FALSE;
    GetSymbolSettings().SetListID(list);
    LoadSymbolList();
    SetPageModified(Modified::View);
    return TRUE;
}

LRESULT CSymbolPaneWnd::OnForceSymbol(WPARAM symbol, LPARAM)
{
    return symbol && ChangeSymbol(FromParam<const char>(symbol));
}

LRESULT CSymbolPaneWnd::OnTradeSymbol(WPARAM symbol, LPARAM by)
{
    return symbol && GetSymbolSettings().m_syncTradeBar && OnSymbolSync(ReadSymbolChange(symbol, by).symbol);
}

void CSymbolPaneWnd::OnStepSymbol(UINT command)
{
    if (StepSymbol(command == NextSymbol ? 1 : -1))
        SetPageSymbol(GetSymbolSettings().m_symbolID, FALSE, FALSE);
}

void CSymbolPaneWnd::OnUpdateStepSymbol(CCmdUI* item)
{
    item->Enable(!FindNeighbour(1).empty());
}

void CSymbolPaneWnd::OnAddToList()
{
    const CListID& list = GetSymbolSettings().m_listID;
    if (m_symbol)
        AddSymbolsToList(*this, m_symbol->GetID(), list.GetType() == ListType::User ? list.GetID() : CString());
}

void CSymbolPaneWnd::OnUpdateNeedsSymbol(CCmdUI* item)
{
    item->Enable(m_symbol != nullptr);
}

// Shows the symbol and the list in `text`, which is "symbol" or "symbol|list". An unknown symbol empties the pane.
// False: the pane does not take this symbol.
bool CSymbolPaneWnd::ChangeSymbol(cstr text)
{
    CSymbolModeData& settings = GetSymbolSettings();
    if (CListID list; list.FromString(GetSubstringAfter(text, "|")) && list != settings.m_listID)
        OnListSync(list, {});

    const CString id = GetSubstringBefore(text, "|");
    if (id.empty() ? settings.m_listID.GetType() != ListType::Symbols
                   : SymbolExists(id) && !settings.SetSymbol(id, FALSE, TRUE))
        return false;
    if (IsLive())  // RestartRotation lets the symbol stay for a whole interval, even if it was chosen in another pane
        RestartRotation();
    if (EqualsNoCase(id, settings.m_symbolID))
        return true;
    settings.m_symbolID = id;
    if (IsLive())
        SetupSymbol();
    RefreshFrameTabs();
    SetPageModified(Modified::View);
    return true;
}
