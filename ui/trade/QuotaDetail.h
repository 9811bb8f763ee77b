#pragma once

class CTradeServiceInterface;
class CWnd;
struct COrder;

// Opens a modal window with the holding of a stock, which the user can change, and the credit that the account has
// used.
void velTradeViewQuotaDetail(CWnd* owner, const COrder& order, CTradeServiceInterface& symbols);
