#include "panes/tick/TickHostWnd.h"

#include "app/StockMgrUtil.h"
#include "app/symbols/SymbolText.h"
#include "modules/quotes/Connection.h"
#include "modules/records/StockKey.h"

const MessageMap CTickHostWnd::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_SIZE, &CTickHostWnd::OnSize},
                                              {WM_DESTROY, &CTickHostWnd::OnDestroy},
                                              {WM_QUOTE_EVENT, &CTickHostWnd::OnQuoteEvent},
                                          }};

CTickHostWnd::CTickHostWnd()
    : m_settings(std::make_unique<CTickModeData>())
{
}

CTickHostWnd::~CTickHostWnd()
{
    DestroyWindow();  // destroys the window first, because the view still asks for the symbol and the settings
}

BOOL CTickHostWnd::Create(CWnd* parent, UINT id, std::unique_ptr<CTickChildWnd> view, int kind)
{
    m_view = std::move(view);
    if (!m_view || !CWnd::Create("TickHost", {}, WS_CHILD | WS_CLIPCHILDREN, {}, parent, id)
        || !m_view->CreateChild(this, kind))
        return FALSE;
    m_view->ShowWindow(SW_SHOWNA);
    return TRUE;
}

void CTickHostWnd::ShowSymbol(cstr id)
{
    m_symbolID = id;
    auto record = std::make_unique<CStockKey>();
    if (!id.empty() && record->Setup(id))
        record->UpdateQuote();
    else
        record.reset();
    const std::unique_ptr<CStockKey> oldSymbol = std::exchange(m_symbol, std::move(record));

    if (CStockMgrUtil* stocks = GetStockMgr())
        id.empty() ? stocks->RemoveNotifyWnd(m_hWnd) : stocks->AddNotifyWnd(m_hWnd);
    m_view->OnShowContent(m_symbol != nullptr);
    m_view->Invalidate();
}

void CTickHostWnd::ChangeSettings(const std::function<void(CTickModeData&)>& change)
{
    change(*m_settings);
    if (!m_symbol)
        return;
    m_view->OnSymbolChanged();
    m_view->OnFontChanged();
}

void CTickHostWnd::OnDestroy()
{
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(m_hWnd);
    CWnd::OnDestroy();
}

void CTickHostWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!notice)
        return;
    const bool changed = m_symbol && m_symbol->OnNyDSDataNotify(event, notice);
    if (RestartsSymbol(event) && (changed || (!m_symbol && SymbolExists(m_symbolID))))
        ShowSymbol(CString(m_symbolID));
    else if (m_symbol)
        m_view->TakeQuoteEvent(event, *notice, changed);
}
