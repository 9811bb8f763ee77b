#pragma once

#include "app/commands/TradeCommands.h"
#include "platform/settings/RegConfig.h"
#include "trade/frame/ReportBarContent.h"
#include "trade/frame/panes/HtmlPaneWnd.h"
#include "trade/frame/panes/TradePane.h"
#include "ui/trade/bars/TradeBar.h"
#include "ui/trade/layout/VeltAppProp.h"

// The bars of one main frame: an order bar for each broker's service, of which the active one's shows, and the report
// bar. It keeps where they stand and whether they are wanted. A hidden child of the frame, for its share of the layout.
class CTradePaneManager : public CWnd {
public:
    static constexpr int FIRST_ORDER_PANE = 6600;

    enum class Bar { Order, Report };

    ~CTradePaneManager() override;

    bool Install(CWnd& frame, const CRegConfig& settings);  // false without a service
    // `user` is put before the names of his sections, which begin as copies of the shared ones.
    void LoadSettings(cstr user);
    void SaveSettings() const;

    // Services
    int CountServices() const { return static_cast<int>(m_services.size()); }
    int FindService(cstr tsid) const;  // index of the service; -1: unknown
    bool SelectService(int index);
    CString GetActivePaneName() const { return Active().tsid; }
    CVeltAppProp& GetAppProp() const { return Active().groups; }
    void ReloadAppProp(const Path& userDataFolder);  // references into the old settings are void afterwards
    void SetDealState(cstr tsid, bool isOn);
    int ShowServiceMenu(CPoint screen);  // index of the chosen service; -1: none

    // Bars
    CTradeBar* GetOrderBar();                 // made at first use; null when that fails
    bool ShowOrderPage(const COrder& order);  // false unless a web page stands in the bar's place
    bool IsShown(Bar bar) const;
    void ShowBar(Bar bar, bool isShown);
    // CountReport: an order of that account was sent. A closed report bar stays closed, and its button counts the
    // order.
    void CountReport(cstr accountId);
    int GetUnseenReports() const { return m_unseenReports; }
    // The trade work-space has an order bar of its own, and remembers for itself whether the report bar is wanted.
    void SetTradeMode(bool isOn);
    // The order bar of the page in front, if it has one, stands in for the frame's.
    void SetPageBar(CTradeBar* bar);
    CTradeBar* GetPageBar() const { return FromHandleAs<CTradeBar>(m_pageBar); }

    std::function<void()> m_onChanged;      // a bar came or went
    std::function<void()> m_onOpenInViews;  // called by the order bar's button for the trade work-space
    std::function<void(const SymbolChange&)> m_onSymbolEntered;  // called when a symbol is entered in the order bar

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Service {
        CString tsid;
        CVeltAppProp groups;
        CTradePane pane;
        CTradeBar bar;
        CHtmlPaneWnd page;       // shown instead of the bar
        bool showsPage = false;  // true until the first login
    };

    // Messages and commands
    void OnSizeParent(FrameLayout* layout);
    void OnToggle(UINT command);
    void OnUpdateToggle(CCmdUI* item);
    void OnPlace(UINT command);
    void OnUpdatePlace(CCmdUI* item);

    Service& Active() const { return *m_services[m_active]; }
    void AddService(cstr tsid);
    bool MakeOrderContent();
    void AddReportPane();
    CString SectionToLoad(const char* name) const;
    void LoadGroups(Service& service, const Path& userDataFolder);
    bool MakeReportContent();
    void PlaceReportBar(std::optional<Side> edge);  // no edge: the bar floats
    bool IsOrderBarAside() const { return m_isInTradeMode || GetPageBar(); }
    void ShowWhatIsWanted();

    CRegConfig m_settings;
    CString m_user;
    std::vector<std::unique_ptr<Service>> m_services;
    int m_active = 0;
    CTradePane m_reportPane;
    std::unique_ptr<IReportBarContent> m_report;
    bool m_wantsOrderBar = false, m_wantsReportBar = false, m_wantsReportBarInTradeMode = false;
    bool m_isTooLowForReports = false;  // the report bar stays closed on a low screen until the user decides
    CString m_reportsOf;                // the account of the last order sent
    int m_unseenReports = 0;            // sendings since the report bar was last shown
    bool m_reportFloats = false;
    bool m_isInTradeMode = false;
    HWND m_pageBar;
};
