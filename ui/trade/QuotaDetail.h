#pragma once

class CTradeServiceInterface;
class CWnd;
struct COrder;

// Modal. What the order's account holds of its stock, or of one that the user types, and the credit that it has used.
void velTradeViewQuotaDetail(CWnd* owner, const COrder& order, CTradeServiceInterface& symbols);
