#pragma once

#include "charts/kline/settings/KChartModeData.h"

// A named set: a frequency, and the chart layouts of all frequencies.
struct IndicatorSet {
    void ApplyTo(CKChartModeData& settings) const;

    CString name;
    bool isListed = false;  // the chart's menu offers the set
    CKChartModeData charts;
};

// The user's indicator sets. All charts share them through the file, so load a store anew for each use.
class CKChartGraSetStore {
public:
    static constexpr int MAX_SETS = 100;
    // how many sets the chart's menu can list; further sets are stored, but not listed
    static constexpr int MAX_LISTED = 20;

    // Loads the user's sets, or the built-in ones if he has no file of his own.
    static CKChartGraSetStore Load();
    bool Save() const;

    IndicatorSet* Find(cstr name);  // finds a set by its name, whether in upper or lower case; null: none
    void AddGraSet(cstr name, const CKChartModeData& settings);

    std::vector<IndicatorSet> m_sets;  // in the user's order
};
