#pragma once

#include "panekit/framework/ModeData.h"

struct DateRange {
    int start = 0;
    int end = 0;

    bool operator==(const DateRange&) const = default;
};

class CEffectModeData : public CModeDataOf<CEffectModeData, PaneMode::Effect, CSymbolModeData> {
public:
    static constexpr int MOST_OTHERS = 6;
    static constexpr int FREQ_TYPE_COUNT = 6;
    static constexpr int RANGE_TYPE_COUNT = 10;
    enum RangeMode { Preset, SinceDay, BetweenDays };

    CEffectModeData();

    int GetFreqType() const override;
    DateRange GetPeriod(int today) const;
    bool RemoveDuplicateCompares();  // removes symbols that are compared twice; false: there were none

    void Validate() override;
    void SetInitSymbolParam(cstr head) override;  // `head` may be a list alone: its first symbol is shown then
    BOOL LoadAttr(IAttrSet* set, int version) override;
    BOOL SaveAttr(IAttrSet* set, int version) const override;

    // the compared symbols; the position determines a curve's colour, and an empty ID is an unused position
    std::vector<CString> m_othersID;
    bool m_showSymbolID = true;
    bool m_rotate = false;
    int m_cycleTime = 5;  // with m_rotate, the next symbol is shown after this many seconds
    int m_freqType = 0;   // 0 to 2: days, weeks, months; 3 to 5: the same periods, adjusted
    int m_rangeMode = Preset;
    int m_rangeType = 5;  // 0 to 3: one, two, three, six months; 4: this year; 5 to 9: one to five years
    int m_histDate = 0;
    int m_startDate = 0;
    int m_endDate = 0;
    int m_lineWidth = 1;
    bool m_drawGrid = true;
    bool m_drawTitle = true;
    bool m_hidePrice = false;
    static const SettingsTable<CEffectModeData> s_settings;
};

int GetMarketDate();  // today's date at the server; while that is unknown, on this computer
