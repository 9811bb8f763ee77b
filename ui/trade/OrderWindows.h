// Small modal windows about one order.
#pragma once

class CWnd;
struct COrder;
struct NyTP_QUERYORDER_RECORD;

// Why it failed, in full.
void velTradeViewOpenErrMsg(CWnd* owner, const COrder& order);

// Its life: a line for each report of the broker.
void velTradeViewOpenDetail(CWnd* owner, const NyTP_QUERYORDER_RECORD& record);
