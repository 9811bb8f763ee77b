#pragma once

#include "platform/core/Files.h"
#include "platform/windows/NotifyWindows.h"
#include "trade/strategy/StrategySending.h"

#include <memory>
#include <pugixml.hpp>

// Sent to the listeners at each change; wParam is the window that caused it, or 0.
constexpr UINT WM_LEGS_CHANGED = WM_USER + 357;

// The legs that one user has put together and not sent yet, or sent without an answer. The deal views of all main
// frames show the same ones, and each change is on disk at once: what was sent must not stand ready in another window,
// or after the next start. Legs are known by their bucket keys, which hold for this run.
class CLegStore {
public:
    explicit CLegStore(const Path& folder);  // a damaged file is kept aside and reported

    const std::vector<StrategyLeg>& GetLegs() const { return m_legs; }
    bool SetLegs(std::vector<StrategyLeg> legs, HWND source);  // false: the legs are not on disk

    // Locks legs that are about to leave; false: the lock could not be written.
    bool Lock(const std::vector<COrder>& locked);

    // Takes outcomes of locked legs, by their CIDs. Live legs go, or are kept as a new strategy. Others keep their
    // strategy's key, so that they join its record when they are sent again.
    void Settle(const std::vector<COrder>& outcomes);

    bool keepsLiveLegs = false;

    CNotifyWindows& GetListeners() { return m_listeners; }

private:
    bool Save() const;

    const Path m_file;
    std::vector<StrategyLeg> m_legs;
    CNotifyWindows m_listeners;
};

std::shared_ptr<CLegStore> GetLegStore();  // store of the user who trades

// Reads and writes legs as elements "Order". Elements that AppendLegs has not written are left out.
std::vector<StrategyLeg> ReadLegs(pugi::xml_node orders);
void AppendLegs(pugi::xml_node orders, const std::vector<StrategyLeg>& legs);
