// Trade views use these interfaces to call the windows that contain them.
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

// DocViewSpecs: what a command wants the view to do when it opens.
using DocViewSpecs = std::vector<std::shared_ptr<CDocViewSpec>>;

// The window that contains a group of views, with a tab for each.
class CVeltViewInterface {
public:
    virtual ~CVeltViewInterface() = default;

    virtual CTradeBar* GetTradeBar() const = 0;  // null if there is no order bar
    virtual CVeltMainTab* GetMainTab() = 0;
    virtual int GetGroupKind() const = 0;
    virtual CViewBase* GetView(int index) const = 0;  // null until the view's tab was selected for the first time
    virtual CString GetTabCaption(int index) const = 0;
    virtual HWND GetActiveViewHandle() const = 0;

    // Functions that find and show other views
    virtual std::optional<TradeViewLocation> GetViewLocation(TradeViewKind kind) const = 0;
    virtual void ShowQueryView(const std::vector<COrder>& sent) = 0;
    virtual bool IsTradeWorkspace() const = 0;
    // Adds the orders as rows to the view of this kind. False: there is none in this window.
    virtual bool SendToView(TradeViewKind, const CArray<COrder*>&) { return false; }

    // What the rest of the program offers to the views. Returned pointers may be null.
    virtual CString GetUserDataFolder() const = 0;
    virtual IMainFrame* GetMainFrame(const CWnd* window) const = 0;
    virtual IFrameMgr* GetFrameMgr() const = 0;
    virtual CVeltAppProp* FindTradePaneView(const CWnd* window) const = 0;
    // The id of the service whose trade pane is active.
    virtual CString GetActiveTradePaneName(const CWnd* window) const = 0;
    virtual CString GetSourceText(cstr serviceId, int kind, cstr code) const = 0;
};

// The texts and rules of one broker.
class IActReportConfig {
public:
    // The fields of a "ViewSetting" in the broker's configuration.
    enum class ViewField { Kind = 0, Option = 1, Address = 2, Width = 3, Parameter = 4, Height = 5 };

    virtual ~IActReportConfig() = default;

    virtual int GetTradeDefaultValue() const = 0;
    // Returns a number from the "ViewSetting" with this key; -1: there is no such setting, or it is a text.
    virtual int GetViewSettingValue(int key, ViewField field) const = 0;
    virtual CString GetViewSettingText(int key, ViewField field) const = 0;
    virtual int GetReportCodeFlags(int reportKind, int code) const = 0;  // a combination of ReportFlag values
    virtual std::optional<CMarketInfo> GetMarketInfo(cstr code) const = 0;
    // returns the currency's name, or `code` itself if that is unknown
    virtual CString GetCurrencyName(cstr code) const = 0;
    virtual std::optional<CString> GetSourceText(int kind, cstr code) const = 0;
    virtual std::optional<CExchangeInfo> GetExchangeCodeName(cstr code) const = 0;

    // The Resolve functions fill in what follows from the codes in the order. False: the broker does not know the code.
    virtual bool ResolveExchange(COrder& order, bool setsTradeType) const = 0;
    virtual bool ResolveExchangeName(COrder& order) const = 0;
    virtual void ResolveCurrencyName(COrder& order) const = 0;
};

// Finds the symbol for a text that the user has typed.
class CTradeServiceInterface {
public:
    struct Symbol {
        CString id;
        CString infoText;  // code and name of the symbol
    };

    virtual ~CTradeServiceInterface() = default;

    // Finds the symbol for `text`, or if that is empty, for the text in `edit`. On success, `edit` shows `infoText`.
    // May open a dialog to let the user choose.
    virtual std::optional<Symbol> ResolveSymbol(CWnd* edit, CWnd* owner, cstr text) = 0;
};
