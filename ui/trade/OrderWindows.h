// Small modal windows about orders.
#pragma once

#include "platform/core/String.h"

class CWnd;
struct COrder;
struct NyTP_QUERYORDER_RECORD;

// Why it failed, in full.
void velTradeViewOpenErrMsg(CWnd* owner, const COrder& order);

// Shows the life of an order: a line for each report of the broker.
void velTradeViewOpenDetail(CWnd* owner, const NyTP_QUERYORDER_RECORD& record);

// Yes or no, with what it is about below. Of the keys only Alt+Y, Alt+N and Esc answer.
bool AskAbout(CWnd* owner, cstr question, const std::vector<CString>& things);
