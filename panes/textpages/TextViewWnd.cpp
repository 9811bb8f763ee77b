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
CTextViewWnd::~CTextViewWnd() = default;

void CTextViewWnd::InitialUpdate()
{
    GetStockMgr()->AddNotifyWnd(GetSafeHwnd());
    CreateContent();
    CString symbol = GetSubstringBefore(GetViewDocument()->GetPageUrl().GetQuery(), "|");
    symbol.Replace(";PG,", "");
    Subscribe(symbol);
}

void CTextViewWnd::Subscribe(cstr pageSymbol)
{
    m_pageSymbol = pageSymbol;
    m_record = GetStockMgr()->IsSymbolExchAuthorized(pageSymbol) ? GetStockMgr()->CreateStockKey(pageSymbol) : nullptr;
    if (m_record) {
        m_record->AddFixPage();
        if (CvelDoc& document = *GetViewDocument(); document.GetTitle().empty())
            document.SetTitle(m_record->GetBaseAttr().name);
    }
    Redisplay();
}

std::optional<FixPage> CTextViewWnd::GetPage() const
{
    return m_record && !m_record->GetFixPages().empty() ? std::optional(m_record->GetFixPages().front()) : std::nullopt;
}

void CTextViewWnd::OnQuoteEvent(int event, const NyDNotify* record)
{
    if (m_record && m_record->OnNyDSDataNotify(event, record) && m_record->IsFixPageUpdated())
        Redisplay();
}

void CTextViewWnd::OnDestroy()
{
    m_record.reset();
    if (GetStockMgr())
        GetStockMgr()->RemoveNotifyWnd(GetSafeHwnd());
    Default();
}
