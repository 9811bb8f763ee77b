/*
 * Remembers which price field the mouse points at and records its price again whenever a quote
 * event arrives for that symbol.
 */
#include "trade/frame/AimedPrice.h"

#include "modules/quotes/Connection.h"
#include "modules/trade/logic/StockMgr2.h"
#include "trade/frame/QuoteOrders.h"

const MessageMap CAimedPrice::s_messages{&CWnd::s_messages,
                                         {
                                             {WM_QUOTE_EVENT, &CAimedPrice::OnQuoteEvent},
                                         }};

CAimedPrice::~CAimedPrice()
{
    TradeHub()->RemoveNotifyWnd(m_hWnd);
}

void CAimedPrice::PointAt(const CStockKey& symbol, int field)
{
    if (!m_hWnd && CreateMessageWindow())
        TradeHub()->AddNotifyWnd(m_hWnd);
    // Compared before the members are overwritten.
    const bool isSame = m_symbol == symbol.GetID() && m_field == field;
    m_symbol = symbol.GetID();
    m_field = field;
    m_price.Show(GetFieldPrice(symbol, field));
    // Prices of the former symbol or field must not be returned as the aimed price of the new one.
    if (!isSame)
        m_price.ForgetFormer();
}

void CAimedPrice::OnQuoteEvent(int, const NyDNotify* notice)
{
    if (!EqualsNoCase(notice->symbol, m_symbol))
        return;
    if (const auto symbol = CStockMgr2::GetNewStockKey(m_symbol))
        m_price.Show(GetFieldPrice(*symbol, m_field));
}
