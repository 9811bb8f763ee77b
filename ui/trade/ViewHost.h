// What trade views and their rows ask of the windows above them.
#pragma once

#include "modules/trade/logic/BrokerConfig.h"
#include "platform/windows/Handle.h"

#include <optional>

class CViewBase;

enum class TradeViewKind { Query = 0, Match = 1, OrderBucket = 2, Order = 3, Track = 4, PreOrder = 5 };

struct TradeViewLocation {
    int groupId = 0;
    int viewIndex = 0;
};

// The window that holds a group of views, a tab each.
class CVeltViewInterface {
public:
    virtual ~CVeltViewInterface() = default;

    virtual int GetGroupKind() const = 0;
    virtual CViewBase* GetView(int index) const = 0;  // null until its tab was first shown
    virtual CString GetTabCaption(int index) const = 0;
    virtual HWND GetActiveViewHandle() const = 0;
    virtual std::optional<TradeViewLocation> GetViewLocation(TradeViewKind kind) const = 0;
    virtual void ShowQueryView(TradeViewKind kind) = 0;
    virtual bool IsTradeWorkspace() const = 0;
};

// The words and rules of one broker.
class IActReportConfig {
public:
    virtual ~IActReportConfig() = default;

    virtual int GetReportCodeFlags(int reportKind, int code) const = 0;  // ReportFlag bits
    virtual std::optional<CMarketInfo> GetMarketInfo(cstr code) const = 0;
    virtual CString GetCurrencyName(cstr code) const = 0;  // the code itself when it is unknown
    virtual std::optional<CString> GetSourceText(int kind, cstr code) const = 0;
};
