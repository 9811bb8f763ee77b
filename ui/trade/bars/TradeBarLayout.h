#pragma once

#include "platform/core/Object.h"
#include "platform/core/String.h"

class CTradeBarForm;
class CWnd;

// The kinds of trade (TRADE_TYPE) that an order bar has, and their forms. A broker's configuration names its class.
class CTradeBarLayout : public CObject {
public:
    virtual std::vector<int> GetTrades(int supportTrade) const;  // in the order of their tabs

    // `trade` is one of GetTrades.
    virtual CString GetCaption(int trade) const;
    // CreateForm makes it hidden; null when its window cannot be made.
    virtual std::unique_ptr<CTradeBarForm> CreateForm(int trade, CWnd& bar) const;

    virtual int GetNoticeHeight() const { return 0; }  // height below the form; 0: the notice stands beside the tabs
};
