/*
 * Holds the user's alerts, watches the symbols of the enabled ones and turns new trades into
 * records, sounds and pop-ups. A new list enters through TakeAlerts, which rebuilds the met dates
 * by alert ID and then the watches by symbol. Market events enter through OnNyDSDataNotify and
 * pass to TestNewTrades, which asks FindTrigger about each alert of the symbol. The trade counts
 * in each watch mark where testing goes on, so a trade is not tested at each event again. No
 * symbol is watched until GetNewStockKey has been called.
 */
#include "modules/alerts/VelAlertMgr.h"

#include "modules/alerts/AlertConditions.h"
#include "modules/alerts/AlertData.h"
#include "modules/alerts/AlertFiles.h"

#include <random>
#include <utility>

namespace {

// Gives an ID of the form {8-4-4-4-12} in hexadecimal digits. The width in a format is only a
// minimum, so `word` masks its value to 16 bits to keep a group at four digits.
CString NewAlertId()
{
    std::random_device random;
    const auto word = [&] { return random() & 0xFFFF; };
    return fmt::format("{{{:08X}-{:04X}-{:04X}-{:04X}-{:04X}{:08X}}}", random(), word(), word(), word(), word(),
                       random());
}

}  // namespace

void CVelAlertMgr::Init(const Path& dataFolder, const Path& soundFolder)
{
    s_instance = this;
    SetUser({}, dataFolder, soundFolder);
}

void CVelAlertMgr::Fini()
{
    ReleaseStockKeys();
    // Another manager may have been set up since, and its pointer must stay.
    if (s_instance == this)
        s_instance = nullptr;
}

void CVelAlertMgr::SetUser(cstr user, const Path& dataFolder, const Path& soundFolder)
{
    m_user = user;
    m_dataFolder = dataFolder;
    m_soundFolder = soundFolder;
    // Comes last, since loading reads the new folder and TakeAlerts stamps the new user on the
    // alerts.
    AlertParamUpdate();
}

void CVelAlertMgr::AlertParamUpdate()
{
    TakeAlerts(LoadAlertList(m_dataFolder));
}

void CVelAlertMgr::SetAlerts(std::vector<AlertDefinition> alerts)
{
    // Saving follows TakeAlerts, so that the file gets the IDs that were filled in there.
    TakeAlerts(std::move(alerts));
    SaveAlertList(m_dataFolder, m_alerts);
}

// Replaces the user's alerts. A new or changed one that has triggered today already counts as met, or each start of the
// program would trigger it again.
void CVelAlertMgr::TakeAlerts(std::vector<AlertDefinition> alerts)
{
    std::map<CString, int> metDates;
    for (AlertDefinition& alert : alerts) {
        // `metDates` holds the IDs seen so far in this list. Of two alerts with the same ID, the
        // first keeps it and the second gets a new one.
        if (alert.id.empty() || metDates.contains(alert.id))
            alert.id = NewAlertId();
        alert.user = m_user;
        const bool isUnchanged = std::ranges::count(m_alerts, alert) > 0;
        // An unchanged alert keeps its present state, read from the old map, which must therefore
        // stay in place until the loop ends. For another alert, a trigger date before today
        // differs from the watch's trading date and so counts as not met.
        metDates[alert.id] = isUnchanged ? m_metDates[alert.id] : alert.triggerDate;
    }
    m_alerts = std::move(alerts);
    m_metDates = std::move(metDates);
    UpdateWatches();
    TellWindows();
    if (IKeloSymbolAlertData* store = GetIKeloSymbolAlertData())
        store->OnDefinitionsChanged();
}

std::vector<double> CVelAlertMgr::GetAlertPrices(cstr symbol) const
{
    // The set sorts the prices and drops duplicates: alerts at 50, 20 and 50 give 20, 50.
    std::set<double> prices;
    for (const AlertDefinition& alert : m_alerts) {
        if (alert.isEnabled && KindOf(alert.test).IsPrice() && EqualsNoCase(alert.symbol, symbol))
            prices.insert(alert.value);
    }
    return {prices.begin(), prices.end()};
}

int CVelAlertMgr::GetTradingDate(cstr symbol) const
{
    const auto watch = m_watches.find(symbol);
    return watch == m_watches.end() ? 0 : watch->second.tradingDate;
}

void CVelAlertMgr::GetNewStockKey()
{
    // Must be set first, as UpdateWatches collects no symbols without it.
    m_isWatching = true;
    UpdateWatches();
}

void CVelAlertMgr::ReleaseStockKeys()
{
    // With the flag off, a later change of the alerts subscribes nothing.
    m_isWatching = false;
    m_watches.clear();
}

// Makes m_watches hold the symbols of all enabled alerts. UpdateData causes the event at which the latest trade of each
// symbol is tested.
void CVelAlertMgr::UpdateWatches()
{
    std::set<CString, LessNoCase> symbols;
    for (const AlertDefinition& alert : m_alerts) {
        if (alert.isEnabled && m_isWatching)
            symbols.insert(alert.symbol);
    }
    std::erase_if(m_watches, [&](const auto& watch) { return !symbols.contains(watch.first); });
    for (cstr id : symbols) {
        // Has to be read before the next line creates a missing watch. During a hold, an existing
        // watch keeps its counts, or the trades that came meanwhile would be skipped.
        const bool goesOn = m_areTestsHeld && m_watches.contains(id);
        Watch& watch = m_watches[id];
        if (!watch.symbol.IsKnown() && watch.symbol.Setup(id))
            watch.symbol.UpdateQuote();
        if (!goesOn) {
            watch.tradingDate = watch.symbol.GetTradingDate();
            watch.knownTrades = watch.symbol.GetTrades().size();
            // Leaves the latest trade to be tested: with 10 trades known, testing starts at index
            // 9. With none, the maximum keeps the index from becoming -1.
            watch.testedTrades = std::max(watch.knownTrades - 1, 0);
        }
        // Comes after the counts are set, because the event that it causes is tested against them.
        if (watch.symbol.IsKnown())
            watch.symbol.UpdateData();
    }
}

void CVelAlertMgr::OnNyDSDataNotify(int event, const NyDNotify* notice)
{
    const bool bringsTrades = event >= NyDEvent::Sunrise && event <= NyDEvent::SymbolTickListChange;
    for (auto& [id, watch] : m_watches) {
        // The symbol's own handler stands first in the condition, so it gets each event, even one
        // that brings no trades or comes during a hold.
        if (watch.symbol.OnNyDSDataNotify(event, notice) && bringsTrades && watch.symbol.IsQuoteValid()
            && !m_areTestsHeld)
            TestNewTrades(watch);
    }
}

void CVelAlertMgr::HoldTests(bool isHeld)
{
    m_areTestsHeld = isHeld;
    for (auto& [id, watch] : m_watches) {
        // While tests are held, `testedTrades` stands still, so testing resumes at the first trade
        // that was left out.
        if (!isHeld && watch.symbol.IsQuoteValid())
            TestNewTrades(watch);
    }
}

// Tests every single trade. A quote shows only the latest, and a price that was touched between two events would be
// missed. Trades of simulated auctions don't count.
void CVelAlertMgr::TestNewTrades(Watch& watch)
{
    // On a new trading day the counts start at 0 again. The met dates need no reset, since a date
    // of an earlier day no longer equals the trading date.
    if (std::exchange(watch.tradingDate, watch.symbol.GetTradingDate()) != watch.symbol.GetTradingDate())
        watch.testedTrades = watch.knownTrades = 0;

    IKeloSymbolAlertData* const store = GetIKeloSymbolAlertData();
    bool hasChanged = false;
    for (AlertDefinition& alert : m_alerts) {
        const bool isWatched = alert.isEnabled && EqualsNoCase(alert.symbol, watch.symbol.GetID());
        const Trade* trade = isWatched ? FindTrigger(alert, watch) : nullptr;
        // Without a store, or when it doesn't take the record, the alert stays enabled, keeps its
        // trigger date and prompts nothing.
        if (!trade || !store || !store->AddRecord(MakeAlertRecord(alert, watch.symbol, *trade)))
            continue;
        alert.isEnabled = alert.repeat != AlertRepeat::Once;
        // The exchange stands first, so the date is always stored. A repeating alert that triggers
        // three times in a day changes its date only once, and only that first time causes a save.
        hasChanged |= std::exchange(alert.triggerDate, watch.tradingDate) != watch.tradingDate || !alert.isEnabled;
        Prompt(alert);
    }
    // Moved on only after the loop, since the alerts of a symbol must all see the same new trades.
    watch.testedTrades = watch.symbol.GetTrades().size();
    if (hasChanged) {
        SaveAlertList(m_dataFolder, m_alerts);
        TellWindows();
    }
}

// Returns the first new trade at which the condition becomes true, so one event triggers an alert only once.
// VolumeAbove is tested for each trade anew, since the next large trade is another event.
const Trade* CVelAlertMgr::FindTrigger(const AlertDefinition& alert, const Watch& watch)
{
    const SharedSeries<Trade>& trades = watch.symbol.GetTrades();
    // A reference, so the state reached at the last trade is kept for the next event.
    int& metDate = m_metDates[alert.id];
    const Trade* trigger = nullptr;
    // Goes on after a trigger is found, since the state must follow the last trade. For a
    // condition "above 50" and trades at 49, 51, 48 and 52, the trade at 51 is returned, and 52
    // leaves the condition met, so 53 in the next event triggers nothing.
    for (int index = watch.testedTrades; index < trades.size(); ++index) {
        const bool isMet = IsConditionMet(alert, watch.symbol, trades[index]);
        // With 10 trades known, index 9 is the old trade that is tested again and needs a
        // condition not yet met; from index 10 on, each large trade counts.
        const bool isAnother = alert.test == AlertTest::VolumeAbove && index >= watch.knownTrades;
        if (isMet && (isAnother || metDate != watch.tradingDate) && !trigger)
            trigger = &trades[index];
        metDate = isMet ? watch.tradingDate : 0;
    }
    // Checked after the loop, so that the met date is kept up even on a day when the alert may not
    // trigger again.
    return alert.repeat == AlertRepeat::OnceADay && alert.triggerDate == watch.tradingDate ? nullptr : trigger;
}

void CVelAlertMgr::Prompt(const AlertDefinition& alert) const
{
    if (!m_prompt)
        return;
    // The sound plays even when the pop-up is suppressed below.
    m_prompt->PlayAlertSound(alert.sound.empty() ? Path() : m_soundFolder / alert.sound.c_str());
    if (alert.popsUp && !m_isQuiet && m_showsMessages)
        m_prompt->PopUpHistory();
}

void CVelAlertMgr::TellWindows()
{
    // Posting fails for a window that no longer exists, and its handle is dropped here.
    std::erase_if(m_notifyWindows, [](HWND window) { return !PostMessage(window, WM_ALERTS_CHANGED); });
}
