/*
 * Connects a window with a text page of the quote service. InitialUpdate takes the page's symbol
 * from the document's address, and Subscribe requests it; later quote events lead to Redisplay in
 * the derived class.
 */
#include "panes/textpages/TextViewWnd.h"

#include "app/MainFrameInterface.h"
#include "app/StockMgrUtil.h"
#include "modules/quotes/Connection.h"
#include "modules/records/StockKey.h"
#include "modules/utility/TextUtil.h"
#include "pages/view/VelDoc.h"
#include "panekit/framework/PaneMessages.h"

const MessageMap CTextViewWnd::s_messages{&CWnd::s_messages,
                                          {
                                              {WM_QUOTE_EVENT, &CTextViewWnd::OnQuoteEvent},
                                              {WM_DESTROY, &CTextViewWnd::OnDestroy},
                                              {WM_REFRESH_PANE, &CTextViewWnd::OnRefresh},
                                              {WM_COLOR_SET_CHANGED, &CTextViewWnd::OnColorSetChanged},
                                          }};

CTextViewWnd::CTextViewWnd() = default;
// Defined here, where CStockKey is complete, as the unique_ptr needs for deletion.
CTextViewWnd::~CTextViewWnd() = default;

void CTextViewWnd::InitialUpdate()
{
    GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    CreateContent();
    // A query such as "0123.HK;PG,|x" yields "0123.HK".
    CString symbol = GetSubstringBefore(GetViewDocument()->GetPageUrl().GetQuery(), "|");
    symbol.Replace(";PG,", "");
    Subscribe(symbol);
}

void CTextViewWnd::Subscribe(cstr pageSymbol)
{
    // Kept even if access is refused, so that a refresh can try the same page again. m_symbol is
    // then null and GetPage returns nothing.
    m_pageSymbol = pageSymbol;
    m_symbol = GetStockMgr()->IsSymbolExchAuthorized(pageSymbol) ? GetStockMgr()->CreateStockKey(pageSymbol) : nullptr;
    if (m_symbol) {
        m_symbol->AddFixPage();
        if (CvelDoc& document = *GetViewDocument(); document.GetTitle().empty())
            document.SetTitle(m_symbol->GetBaseAttr().name);
    }
    Redisplay();
}

std::optional<FixPage> CTextViewWnd::GetPage() const
{
    return m_symbol && !m_symbol->GetFixPages().empty() ? std::optional(m_symbol->GetFixPages().front()) : std::nullopt;
}

void CTextViewWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    // The key must process the event before IsFixPageUpdated is asked.
    if (m_symbol && m_symbol->OnNyDSDataNotify(event, notice) && m_symbol->IsFixPageUpdated())
        Redisplay();
}

void CTextViewWnd::OnDestroy()
{
    m_symbol.reset();
    // The manager may already be gone when the window is destroyed.
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    Default();
}
