#pragma once

class CTradeServiceInterface;
class CWnd;
struct COrder;

// Opens a modal window with the account's holding of a stock and the credit that it has used. The user can look up
// other stocks.
void velTradeViewQuotaDetail(CWnd* owner, const COrder& order, CTradeServiceInterface& symbols);
