#pragma once

#include "panes/signals/SignalCallBackDataAdapter.h"
#include "panes/signals/SignalModeData.h"
#include "platform/windows/Handle.h"

// The signals of one alert list that a pane shows, ordered by time.
class CSignalUIData {
public:
    bool Append(const SignalItems& items);  // adds the signals that are new; false: none of them was
    void Clear() { *this = {}; }
    const SignalItems& GetItems() const { return m_items; }

private:
    int m_tradingDate = 0;
    std::set<std::pair<int, int>> m_seen;  // which signals were added so far, by stream and serial
    SignalItems m_items;
};

// What a pane shows: for each tab, the signals that pass its filters. Signals arrive on another thread, but are added
// on the main thread, which makes all calls.
class CSignalUIDataManager : private ISignalCallBackListener {
public:
    static constexpr int ALL_TAB = 0;

    CSignalUIDataManager() = default;
    CSignalUIDataManager(const CSignalUIDataManager&) = delete;
    ~CSignalUIDataManager() { Activate(false); }

    // calls `onChanged` after each change, until the window `pane` is destroyed
    void SetUI(HWND pane, std::function<void()> onChanged);

    void SetModeData(const CSignalModeData& settings);
    // False when the symbols of the user's list have changed: then call SetModeData.
    bool IsListCurrent() const { return ReadListedSymbols() == m_symbols; }
    void Activate(bool isOn);   // true: follows the signals; false: drops all, and gets no new ones
    void FetchMissed();         // fetches the signals that came while there was no connection
    void RequestResubscribe();  // fetches all signals again, for every pane

    const SignalItems& GetItems(int tab) const;  // oldest first
    int GetCount(int tab) const { return static_cast<int>(GetItems(tab).size()); }
    SignalItemPtr GetItem(int tab, int index) const;  // 0 is the newest; null: no such signal
    // the signal that the ticker shows next: a new one, or the newest ones again and again
    SignalItemPtr NextRotateItem();

    CString GetTabText(int tab) const;
    CString GetAlertText(cstr alertKey) const;  // the name of the alert list's condition, with its market

private:
    using Symbols = std::set<CString, LessNoCase>;

    Symbols ReadListedSymbols() const;
    // Overrides of ISignalCallBackListener
    void OnSignalData(cstr alertKey, const SignalItems& items) override;
    void DoSunrise(cstr alertKey) override;
    void OnSignalReset() override;

    void PostChange(std::function<void()> change);
    void TakeSignals(cstr alertKey, const SignalItems& items);
    void MergeLists();

    CSignalModeData m_settings;
    HWND m_pane;
    std::function<void()> m_onChanged;
    bool m_isOn = false;
    std::vector<CString> m_alertKeys;          // the subscribed alert lists, in the order of the tabs
    Symbols m_symbols;                         // the symbols to which m_settings limits the signals
    std::map<CString, CSignalUIData> m_lists;  // the lists' signals by alert key
    SignalItems m_all;
    std::size_t m_rotation = 0;  // how many signals the ticker has gone back from the newest
};
