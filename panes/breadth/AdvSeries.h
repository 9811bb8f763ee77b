// The leading indicators: what each reads, its curves of the day and of the latest minute, and their scales.
#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <array>

class CStockKey;

// Where an indicator reads the values of one curve.
struct AdvSource {
    int daySeries;
    int detailSeries;
    int field;
    int otherField = 0;  // if set, the value is `field` in percent of the sum of `field` and `otherField`
    UINT labelId = 0;
};

struct AdvIndicator {
    enum class Style {
        Index,   // the index and its volume
        Ratios,  // two ratios
        Amount,
        Count,
        // Lead: an index and the indicator that leads it, both by the minute, and the amounts traded. There is no chart
        // of the latest minute.
        Lead,
    };
    static constexpr int COUNT = 12;

    int id;
    Style style;
    const char* symbol;
    std::vector<AdvSource> sources;

    static const AdvIndicator& Get(int id);  // `id`: 1 to COUNT
    UINT GetNameID() const;
    int GetDetailSlots() const { return style == Style::Index ? 80 : 30; }
};

constexpr const char* ADV_DETAIL_SYMBOL = "TSEADV.TW";

struct AdvPoint {
    int time = 0;  // seconds since midnight
    double value = 0;
};
using AdvCurve = std::vector<AdvPoint>;  // a curve's points in the order of time; times without a value have none

// A curve for each source of an indicator. With Style::Lead the third curve has the amounts. Volumes and amounts are in
// hundreds of millions.
using AdvCurves = std::array<AdvCurve, 3>;

// The day's curves of an indicator. Update reads only the records that are new since its last call.
class CAdvDay {
public:
    void Update(const AdvIndicator& indicator, const CStockKey& symbol);
    const AdvCurves& GetCurves() const { return m_curves; }

private:
    AdvCurves m_curves;
    std::array<int, 2> m_readCounts = {};
};

// The curves of an indicator's latest minute. The server sends only the newest value, so they are collected here, once
// for all panes.
class CAdvDetail {
public:
    static CAdvDetail& Of(const AdvIndicator& indicator);

    // Adds the newest values from `detail`. A minute that has no values yet is filled from `day`, and after the close
    // only `day` is used.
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

int CountScaleRows(int height, int lineHeight);  // the number of labels on a value axis of this height: 0, 3, 5 or 11
// `reference`: the previous close for FitDayScale, the newest value for FitDetailScale.
AdvRange FitDayScale(const AdvIndicator& indicator, const AdvCurves& curves, double reference, int rows);
AdvRange FitDetailScale(const AdvIndicator& indicator, const AdvCurves& curves, double reference, int rows);
AdvRange FitVolumeScale(const AdvCurve& volumes);
