#pragma once

#include "modules/alerts/AlertMgrInterface.h"
#include "modules/records/StockKey.h"

// How a triggered alert reaches the user.
class IAlertPrompt {
public:
    virtual void PlayAlertSound(const Path& file) = 0;  // empty: the built-in chime
    virtual void PopUpHistory() = 0;

protected:
    ~IAlertPrompt() = default;
};

// Keeps the user's alerts and tests every trade of their symbols. An alert triggers when its condition turns true;
// it then goes into the day's store. There is one manager at a time.
class CVelAlertMgr : public IAlertMgr {
public:
    CVelAlertMgr() = default;
    CVelAlertMgr(const CVelAlertMgr&) = delete;
    virtual ~CVelAlertMgr() { Fini(); }

    void Init(const Path& dataFolder, const Path& soundFolder);
    void Fini();
    // `dataFolder`: the user's own, with his alerts.
    void SetUser(cstr user, const Path& dataFolder, const Path& soundFolder);
    void AlertParamUpdate();  // reads the file again

    // From the login to the logout it holds and subscribes the symbols of the alerts that are on.
    void GetNewStockKey();
    void ReleaseStockKeys();
    void OnNyDSDataNotify(int event, const NyDNotify* notice);
    void HoldTests(bool isHeld);  // trades that come meanwhile are tested afterwards

    void AddAlertHistDlg(IAlertPrompt& prompt) { m_prompt = &prompt; }
    void RemoveAlertHistDlg() { m_prompt = nullptr; }

    // IAlertMgr
    const Path& GetDataFolder() const override { return m_dataFolder; }
    const Path& GetSoundFolder() const override { return m_soundFolder; }
    const CString& GetUser() const override { return m_user; }
    const std::vector<AlertDefinition>& GetAlerts() const override { return m_alerts; }
    void SetAlerts(std::vector<AlertDefinition> alerts) override;
    std::vector<double> GetAlertPrices(cstr symbol) const override;
    int GetTradingDate(cstr symbol) const override;
    void AddNotifyWnd(HWND window) override { m_notifyWindows.insert(window); }

    // Either keeps the history from popping up: the user's choice, and a hidden program.
    void SetAlertHistSys(bool isQuiet) { m_isQuiet = isQuiet; }
    void SetShowAletMsg(bool showsMessages) { m_showsMessages = showsMessages; }

private:
    struct Watch {
        CStockKey symbol;
        int tradingDate = 0;
        int testedTrades = 0;
        int knownTrades = 0;  // number of trades when the watch began or the alerts changed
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
    std::map<CString, int> m_metDates;  // by alert ID: the trading day on which its condition still holds, else 0
    std::map<CString, Watch, LessNoCase> m_watches;  // by symbol
    bool m_isWatching = false;
    bool m_areTestsHeld = false;

    IAlertPrompt* m_prompt = nullptr;
    bool m_isQuiet = false;
    bool m_showsMessages = true;
    std::set<HWND> m_notifyWindows;
};
