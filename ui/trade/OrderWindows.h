// Small modal windows about orders.
#pragma once

#include "platform/core/String.h"

class CWnd;
struct COrder;
struct NyTP_QUERYORDER_RECORD;

// Shows in full why the order failed.
void velTradeViewOpenErrMsg(CWnd* owner, const COrder& order);

// Shows the life of an order: a line for each report of the broker.
void velTradeViewOpenDetail(CWnd* owner, const NyTP_QUERYORDER_RECORD& record);

// Asks yes or no, with `things` below the question. Of the keys only Alt+Y, Alt+N and Esc answer.
bool AskAbout(CWnd* owner, cstr question, const std::vector<CString>& things);
