#pragma once

#include "app/commands/TradeCommands.h"
#include "platform/settings/RegConfig.h"
#include "trade/frame/ReportBarContent.h"
#include "trade/frame/panes/HtmlPaneWnd.h"
#include "trade/frame/panes/TradePane.h"
#include "ui/trade/bars/TradeBar.h"
#include "ui/trade/layout/VeltAppProp.h"

// Manages the order bars and the report bar of one main frame: where they are docked and whether they are shown. There
// is an order bar for each trade service, but only the active one's is visible. A hidden child window of the frame, so
// that it takes part in the layout.
class CTradePaneManager : public CWnd {
public:
    static constexpr int FIRST_ORDER_PANE = 6600;

    enum class Bar { Order, Report };

    ~CTradePaneManager() override;

    bool Install(CWnd& frame, const CRegConfig& settings);  // false when no trade service is installed
    // Loads the settings of `user`. The names of his sections begin with his ID; at first they are copies of the shared
    // ones.
    void LoadSettings(cstr user);
    void SaveSettings() const;

    // Functions for the trade services, of which one is active.
    int CountServices() const { return static_cast<int>(m_services.size()); }
    int FindService(cstr tsid) const;  // index of the service; -1: unknown
    bool SelectService(int index);
    CString GetActivePaneName() const { return Active().tsid; }
    CVeltAppProp& GetAppProp() const { return Active().groups; }
    // loads the settings again; references to the old ones become invalid
    void ReloadAppProp(const Path& userDataFolder);
    void SetDealState(cstr tsid, bool isOn);
    int ShowServiceMenu(CPoint screen);  // index of the chosen service; -1: none

    // Functions for the order bar and the report bar.
    CTradeBar* GetOrderBar();  // made at first use; null when that fails
    // Shows the order on the web page that replaces the order bar; false if there is none.
    bool ShowOrderPage(const COrder& order);
    bool IsShown(Bar bar) const;
    void ShowBar(Bar bar, bool isShown);
    // Counts an order of `accountId` that was just sent, if the report bar is closed. The bar stays closed, and its
    // button shows the number of such orders.
    void CountReport(cstr accountId);
    int GetUnseenReports() const { return m_unseenReports; }
    // Switches to the trade work-space or back. There, the frame's own order bar is hidden, and whether the report bar
    // is shown is remembered separately.
    void SetTradeMode(bool isOn);
    // Sets the order bar of the page in front, which replaces the frame's. Null: the page has none.
    void SetPageBar(CTradeBar* bar);
    CTradeBar* GetPageBar() const { return FromHandleAs<CTradeBar>(m_pageBar); }

    std::function<void()> m_onChanged;      // called when a bar was shown or hidden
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
        CHtmlPaneWnd page;       // web page shown instead of the order bar
        bool showsPage = false;  // true until the first login: `page` is visible instead of `bar`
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
    void PlaceReportBar(std::optional<Side> edge);  // docks the report bar at `edge`; without an edge, the bar floats
    bool IsOrderBarAside() const { return m_isInTradeMode || GetPageBar(); }
    void ShowWhatIsWanted();

    CRegConfig m_settings;
    CString m_user;
    std::vector<std::unique_ptr<Service>> m_services;
    int m_active = 0;
    CTradePane m_reportPane;
    std::unique_ptr<IReportBarContent> m_report;
    bool m_wantsOrderBar = false, m_wantsReportBar = false, m_wantsReportBarInTradeMode = false;
    // true: the screen is too low to show the report bar at the start, and the user has not opened it himself yet
    bool m_isTooLowForReports = false;
    CString m_reportsOf;      // account of the last order sent while the report bar was closed
    int m_unseenReports = 0;  // orders sent since the report bar was last shown
    bool m_reportFloats = false;
    bool m_isInTradeMode = false;
    HWND m_pageBar;
};
