#pragma once

#include "platform/core/Files.h"
#include "platform/windows/NotifyWindows.h"
#include "trade/strategy/StrategySending.h"

#include <memory>
#include <pugixml.hpp>

// Sent to the listeners at each change; wParam is the window that caused it, or 0.
constexpr UINT WM_LEGS_CHANGED = WM_USER + 357;

// A user's legs that are not sent yet, or were sent without an answer. All deal views of the program show the same
// legs. Each change is saved at once, so that a leg already sent can't be sent again from another window or after a
// restart. Legs are identified by their bucket keys, which are valid until the program ends.
class CLegStore {
public:
    // Loads the legs from `folder`. Saves a copy of a damaged file, and reports it.
    explicit CLegStore(const Path& folder);

    const std::vector<StrategyLeg>& GetLegs() const { return m_legs; }
    bool SetLegs(std::vector<StrategyLeg> legs, HWND source);  // replaces all legs; false: they could not be saved

    // Marks legs as being sent, and saves that. False: saving failed, so they must not be sent.
    bool Lock(const std::vector<COrder>& locked);

    // Stores the outcomes of locked legs, found by their CIDs. Accepted legs are removed, or with keepsLiveLegs kept as
    // a new strategy. Others keep their strategy key: sent again, they join the same strategy.
    void Settle(const std::vector<COrder>& outcomes);

    bool keepsLiveLegs = false;

    CNotifyWindows& GetListeners() { return m_listeners; }

private:
    bool Save() const;

    const Path m_file;
    std::vector<StrategyLeg> m_legs;
    CNotifyWindows m_listeners;
};

std::shared_ptr<CLegStore> GetLegStore();  // the store of the logged-in user

// ReadLegs and AppendLegs store legs as "Order" elements. ReadLegs skips elements that AppendLegs has not written.
std::vector<StrategyLeg> ReadLegs(pugi::xml_node orders);
void AppendLegs(pugi::xml_node orders, const std::vector<StrategyLeg>& legs);
