// Small modal windows about orders.
#pragma once

#include "platform/core/String.h"

class CWnd;
struct COrder;
struct NyTP_QUERYORDER_RECORD;

// Shows the full reason why an order has failed.
void velTradeViewOpenErrMsg(CWnd* owner, const COrder& order);

// Shows the history of an order, with a line for each report from the broker.
void velTradeViewOpenDetail(CWnd* owner, const NyTP_QUERYORDER_RECORD& record);

// Asks a question, with `things` as a list below. Only Alt+Y, Alt+N and Esc answer, so that other keys can't do it by
// mistake.
bool AskAbout(CWnd* owner, cstr question, const std::vector<CString>& things);
