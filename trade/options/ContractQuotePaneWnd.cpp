/*
 * Runs a tick pane outside any page by building its settings in code. Create must come first,
 * because the other calls write into the tick settings it supplies. The pane then stays idle until
 * ShowContract receives its first non-empty symbol; later symbols, including an empty one, go
 * through SetupSymbol.
 */
#include "trade/options/ContractQuotePaneWnd.h"

#include "app/MainFrameInterface.h"
#include "panes/tick/TickTitleWnd.h"

const MessageMap CContractQuotePaneWnd::s_messages{&CTickPaneWnd::s_messages,
                                                   {
                                                       {WM_CONTEXTMENU, &CContractQuotePaneWnd::OnContextMenu},
                                                   }};

void CContractQuotePaneWnd::Create(CWnd* parent, UINT id)
{
    auto settings = std::make_unique<CTickModeData>();
    settings->m_listID = {ListType::Symbols, ""};
    settings->m_lockSymbol = true;
    settings->m_layout = TickLayout::Single;
    settings->m_subchart = TickKind::Quote;
    settings->m_rotatePaneID = settings->m_selectRotatePaneID = {TickKind::Quote};
    settings->m_showTab = settings->m_showBenchmark = settings->m_showSymbolID = false;

    auto tab = std::make_shared<CPaneData>();
    tab->SetMode(PaneMode::Tick);
    tab->AddModeData(std::move(settings));
    CTickPaneWnd::Create(parent, {}, tab);
    SetDlgCtrlID(id);
}

void CContractQuotePaneWnd::SetFontSettings(const CFontSize& font)
{
    // The font is stored even before the pane is ready, so that the first InitialUpdate finds it;
    // only a running pane needs to be told of a change.
    if (std::exchange(GetTickSettings().m_font, font) != font && IsReady())
        OnFontChanged();
}

void CContractQuotePaneWnd::ShowContract(cstr symbol)
{
    if (IsReady() && m_symbol && m_symbol->GetID() == symbol)
        return;
    // An empty symbol before the first InitialUpdate is only stored, and starts nothing.
    GetTickSettings().m_symbolID = symbol;
    if (!symbol.empty() && !IsReady())
        InitialUpdate();
    else if (IsReady())
        SetupSymbol();
}

BOOL CContractQuotePaneWnd::PreTranslateMessage(MSG* message)
{
    IMainFrame* mainFrame = GetMainFrame(this);
    // The click is caught here because it goes to the title's own window. It is still passed on
    // below, so the title reacts as well.
    if (message->message == WM_LBUTTONDOWN && IsTitle(FromHandle(message->hwnd)) && m_symbol && mainFrame)
        mainFrame->SetSymbolBoxText(m_symbol->GetID(), FALSE, FALSE, -1);
    return CTickPaneWnd::PreTranslateMessage(message);
}

void CContractQuotePaneWnd::OnContextMenu(CWnd* clicked, CPoint screenPoint)
{
    // Outside the title the parent gets the message with this pane's handle, as if the pane itself
    // had been clicked.
    if (IsTitle(clicked) && m_symbol)
        ShowSymbolMenu(screenPoint);
    else
        GetParent()->SendMessage(WM_CONTEXTMENU, static_cast<WPARAM>(m_hWnd), PackPoint(screenPoint));
}

bool CContractQuotePaneWnd::IsTitle(const CWnd* child) const
{
    return dynamic_cast<const CTickTitleWnd*>(child) != nullptr;
}
