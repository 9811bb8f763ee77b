#pragma once

#include "platform/core/Guarded.h"
#include "protocol/feed/Events.h"

#include <chrono>
#include <set>

// CDownloads: which bars, data series, tables and news texts have reached the client. Over a slow connection they are
// missing at first. Any thread may call.
class CDownloads {
public:
    using Clock = std::chrono::steady_clock;

    // True when the data have reached the client; otherwise begins to download them. `arrival`: the event that
    // announces them.
    bool IsAtHand(NyDNotify arrival, std::chrono::milliseconds delay);

    bool Has(const NyDNotify& arrival) const;  // true when the data have reached the client; starts no download

    // The events of the downloads that are complete by that time. Their data are at hand from now on.
    std::vector<NyDNotify> TakeArrivals(Clock::time_point by);

    void Forget(SymbolHandle symbol);
    void LoseUnderWay()
    {
        m_state.With([](State& state) { state.underWay.clear(); });
    }

private:
    using Key = std::tuple<SymbolHandle, int, int, CString>;

    struct Download {
        Clock::time_point due;
        NyDNotify arrival;
    };

    struct State {
        std::set<Key> atHand;
        std::map<Key, Download> underWay;
    };

    static Key KeyOf(const NyDNotify& arrival);

    Guarded<State> m_state;
};
