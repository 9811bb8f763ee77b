// Interfaces through which trade views and their rows ask the windows above them.
#pragma once

#include "modules/trade/logic/BrokerConfig.h"
#include "platform/core/Array.h"
#include "platform/windows/Handle.h"

#include <memory>
#include <optional>

class CDocViewSpec;
class CTradeBar;
class CVeltAppProp;
class CVeltMainTab;
class CViewBase;
class CWnd;
class IFrameMgr;
class IMainFrame;
struct COrder;

enum class TradeViewKind { Query = 0, Match = 1, OrderBucket = 2, Order = 3, Track = 4, PreOrder = 5 };

struct TradeViewLocation {
    int groupId = 0;
    int viewIndex = 0;
};

// DocViewSpecs: wishes of a command for the view that it opens.
using DocViewSpecs = std::vector<std::shared_ptr<CDocViewSpec>>;

// The window that holds a group of views, a tab each.
class CVeltViewInterface {
public:
    virtual ~CVeltViewInterface() = default;

    // Parts of the host
    virtual CTradeBar* GetTradeBar() const = 0;  // may be null
    virtual CVeltMainTab* GetMainTab() = 0;
    virtual int GetGroupKind() const = 0;
    virtual CViewBase* GetView(int index) const = 0;  // null until the view's tab was first shown
    virtual CString GetTabCaption(int index) const = 0;
    virtual HWND GetActiveViewHandle() const = 0;

    // Ways to other views
    virtual std::optional<TradeViewLocation> GetViewLocation(TradeViewKind kind) const = 0;
    virtual void ShowQueryView(const std::vector<COrder>& sent) = 0;
    virtual bool IsTradeWorkspace() const = 0;
    // A host that has no such view, or no order bar, does nothing. GroupKind::None and -1 leave things as they are.
    // makes the orders rows of that view
    virtual bool SendToView(TradeViewKind, const CArray<COrder*>&) { return false; }

    // The program around it. Pointers may be null.
    virtual CString GetUserDataFolder() const = 0;
    virtual IMainFrame* GetMainFrame(const CWnd* window) const = 0;
    virtual IFrameMgr* GetFrameMgr() const = 0;
    virtual CVeltAppProp* FindTradePaneView(const CWnd* window) const = 0;
    virtual CString GetActiveTradePaneName(const CWnd* window) const = 0;  // a service id
    virtual CString GetSourceText(cstr serviceId, int kind, cstr code) const = 0;
};

// The words and rules of one broker.
class IActReportConfig {
public:
    // Fields of a ViewSetting
    enum class ViewField { Kind = 0, Option = 1, Address = 2, Width = 3, Parameter = 4, Height = 5 };

    virtual ~IActReportConfig() = default;

    virtual int GetTradeDefaultValue() const = 0;
    virtual int GetViewSettingValue(int key, ViewField field) const = 0;  // -1: no such page, or the field is a text
    virtual CString GetViewSettingText(int key, ViewField field) const = 0;
    virtual int GetReportCodeFlags(int reportKind, int code) const = 0;  // ReportFlag bits
    virtual std::optional<CMarketInfo> GetMarketInfo(cstr code) const = 0;
    virtual CString GetCurrencyName(cstr code) const = 0;  // the code itself when it is unknown
    virtual std::optional<CString> GetSourceText(int kind, cstr code) const = 0;
    virtual std::optional<CExchangeInfo> GetExchangeCodeName(cstr code) const = 0;

    // Complete an order from its codes. False: the broker does not know the code.
    virtual bool ResolveExchange(COrder& order, bool setsTradeType) const = 0;
    virtual bool ResolveExchangeName(COrder& order) const = 0;
    virtual void ResolveCurrencyName(COrder& order) const = 0;
};

// Finds the symbol that a user means.
class CTradeServiceInterface {
public:
    struct Symbol {
        CString id;
        CString infoText;  // code and name
    };

    virtual ~CTradeServiceInterface() = default;

    // An empty text stands for that of `edit`, which on success shows the info text. It may ask the user.
    virtual std::optional<Symbol> ResolveSymbol(CWnd* edit, CWnd* owner, cstr text) = 0;
};
