// The leading indicators: what each reads, its curves of the day and of the latest minute, and their scales.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <array>

class CStockKey;

// One curve of an indicator.
struct AdvSource {
    int daySeries;
    int detailSeries;
    int field;
    int otherField = 0;  // if set, the value is the share of `field` in the sum of both, in percent
    UINT labelId = 0;
};

struct AdvIndicator {
    enum class Style {
        Index,   // the index and its volume
        Ratios,  // two ratios
        Amount,
        Count,
        Lead,  // an index by the minute, its amounts, and the indicator that leads it; no latest minute
    };
    static constexpr int COUNT = 12;

    int id;
    Style style;
    const char* symbol;
    std::vector<AdvSource> sources;

    static const AdvIndicator& Get(int id);  // 1 to COUNT
    UINT GetNameID() const;
    int GetDetailSlots() const { return style == Style::Index ? 80 : 30; }
};

constexpr const char* ADV_DETAIL_SYMBOL = "TSEADV.TW";

struct AdvPoint {
    int time = 0;  // seconds of the day
    double value = 0;
};
using AdvCurve = std::vector<AdvPoint>;  // times without a value have no point

// The curves by source; a lead has its amounts third. Volumes and amounts count hundreds of millions.
using AdvCurves = std::array<AdvCurve, 3>;

// Reads only what has come since the last time.
class CAdvDay {
public:
    void Update(const AdvIndicator& indicator, const CStockKey& symbol);
    const AdvCurves& GetCurves() const { return m_curves; }

private:
    AdvCurves m_curves;
    std::array<int, 2> m_readCounts = {};
};

// The latest minute. Its source only ever has the newest value, so all panes of an indicator gather it together.
class CAdvDetail {
public:
    static CAdvDetail& Of(const AdvIndicator& indicator);

    // The curves of `day` fill a minute without details; once the market has closed, they are all there is.
    void Update(const AdvIndicator& indicator, const CStockKey& symbol, const AdvCurves& day, const CStockKey* detail);
    void Append(int source, AdvPoint point, int slots);
    const AdvCurves& GetCurves() const { return m_curves; }

private:
    AdvCurves m_curves;
    int m_date = 0;
};

struct AdvRange {
    double low = 0;
    double high = 0;
};

int CountScaleRows(int height, int lineHeight);  // 0, 3, 5 or 11
// `reference` is the previous close for the day, and the newest value for the latest minute.
AdvRange FitDayScale(const AdvIndicator& indicator, const AdvCurves& curves, double reference, int rows);
AdvRange FitDetailScale(const AdvIndicator& indicator, const AdvCurves& curves, double reference, int rows);
AdvRange FitVolumeScale(const AdvCurve& volumes);
