#pragma once

#include "charts/kline/settings/KChartModeData.h"

// A frequency and the layouts of all frequencies, under a name.
struct IndicatorSet {
    void ApplyTo(CKChartModeData& settings) const;

    CString name;
    bool isListed = false;  // the chart's menu offers the set
    CKChartModeData charts;
};

// The user's indicator sets. Charts share them through the file, so a store is loaded for one use.
class CKChartGraSetStore {
public:
    static constexpr int MAX_SETS = 100;
    static constexpr int MAX_LISTED = 20;  // when so many sets are listed, a new one is not

    // A user without a file starts with the system's.
    static CKChartGraSetStore Load();
    bool Save() const;

    IndicatorSet* Find(cstr name);  // finds the name in any case of letters
    void AddGraSet(cstr name, const CKChartModeData& settings);

    std::vector<IndicatorSet> m_sets;  // in the user's order
};
