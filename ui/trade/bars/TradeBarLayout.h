#pragma once

#include "platform/core/Object.h"
#include "platform/core/String.h"

class CTradeBarForm;
class CWnd;

// The kinds of trade (TRADE_TYPE) that an order bar offers, and their forms. A broker's configuration can name a
// derived class.
class CTradeBarLayout : public CObject {
public:
    // returns the kinds of trade that can be ordered, in the order of their tabs
    virtual std::vector<int> GetTrades(int supportTrade) const;

    // Returns the title of the tab for `trade`, one of the values from GetTrades.
    virtual CString GetCaption(int trade) const;
    // CreateForm: creates the form hidden. Null: its window could not be created.
    virtual std::unique_ptr<CTradeBarForm> CreateForm(int trade, CWnd& bar) const;

    // Height of the messages below the form; 0: they are shown beside the tabs.
    virtual int GetNoticeHeight() const { return 0; }
};
