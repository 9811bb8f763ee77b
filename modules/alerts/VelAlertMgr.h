#pragma once

#include "modules/alerts/AlertMgrInterface.h"
#include "modules/records/StockKey.h"

// Tells the user that an alert has triggered.
class IAlertPrompt {
public:
    virtual void PlayAlertSound(const Path& file) = 0;  // empty: the built-in chime
    virtual void PopUpHistory() = 0;

protected:
    ~IAlertPrompt() = default;
};

// Keeps the user's alerts and tests every trade of their symbols. An alert triggers when its condition becomes true,
// and is then added to the day's alerts. There is only one manager at a time.
class CVelAlertMgr : public IAlertMgr {
public:
    CVelAlertMgr() = default;
    CVelAlertMgr(const CVelAlertMgr&) = delete;
    virtual ~CVelAlertMgr() { Fini(); }

    void Init(const Path& dataFolder, const Path& soundFolder);
    void Fini();
    // Sets the user, and loads his alerts from `dataFolder`, which is his own.
    void SetUser(cstr user, const Path& dataFolder, const Path& soundFolder);
    void AlertParamUpdate();  // reads the alert file again

    // GetNewStockKey, called at the login, subscribes the symbols of all enabled alerts; ReleaseStockKeys, at the
    // logout, drops them.
    void GetNewStockKey();
    void ReleaseStockKeys();
    void OnNyDSDataNotify(int event, const NyDNotify* notice);
    // HoldTests(true) stops the testing of trades. HoldTests(false) resumes it, beginning with the trades that came
    // meanwhile.
    void HoldTests(bool isHeld);

    void AddAlertHistDlg(IAlertPrompt& prompt) { m_prompt = &prompt; }
    void RemoveAlertHistDlg() { m_prompt = nullptr; }

    const Path& GetDataFolder() const override { return m_dataFolder; }
    const Path& GetSoundFolder() const override { return m_soundFolder; }
    const CString& GetUser() const override { return m_user; }
    const std::vector<AlertDefinition>& GetAlerts() const override { return m_alerts; }
    void SetAlerts(std::vector<AlertDefinition> alerts) override;
    std::vector<double> GetAlertPrices(cstr symbol) const override;
    int GetTradingDate(cstr symbol) const override;
    void AddNotifyWnd(HWND window) override { m_notifyWindows.insert(window); }

    // SetAlertHistSys(true): the user wants no alert to open the alert history. SetShowAletMsg(false): the program is
    // hidden, so no alert opens it either.
    void SetAlertHistSys(bool isQuiet) { m_isQuiet = isQuiet; }
    void SetShowAletMsg(bool showsMessages) { m_showsMessages = showsMessages; }

private:
    struct Watch {
        CStockKey symbol;
        int tradingDate = 0;
        int testedTrades = 0;
        int knownTrades = 0;  // how many of today's trades there were when the alerts were last set
    };

    void TakeAlerts(std::vector<AlertDefinition> alerts);
    void UpdateWatches();
    void TestNewTrades(Watch& watch);
    const Trade* FindTrigger(const AlertDefinition& alert, const Watch& watch);
    void Prompt(const AlertDefinition& alert) const;
    void TellWindows();

    Path m_dataFolder;
    Path m_soundFolder;
    CString m_user;
    std::vector<AlertDefinition> m_alerts;
    // The trading day on which an alert's condition is met at the moment; 0: not met. The key is the alert's ID.
    std::map<CString, int> m_metDates;
    std::map<CString, Watch, LessNoCase> m_watches;  // the symbols of all enabled alerts, by ID
    bool m_isWatching = false;
    bool m_areTestsHeld = false;

    IAlertPrompt* m_prompt = nullptr;
    bool m_isQuiet = false;
    bool m_showsMessages = true;
    std::set<HWND> m_notifyWindows;
};
