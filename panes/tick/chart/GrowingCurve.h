#pragma once

#include "panes/tick/chart/ChartCurves.h"

#include <functional>

// CGrowingCurve adds a point to a curve for each new record. Records that can't change any more are read only once, so
// an update takes no longer at the end of the day.
class CGrowingCurve {
public:
    struct Records {
        std::function<int()> count;
        // returns the point of a record; nothing: the record is not drawn
        std::function<std::optional<CurvePoint>(int index)> pointOf;
    };

    explicit CGrowingCurve(Records records)
        : m_records(std::move(records))
    {
    }

    void Restart(Curve& curve, int firstRecord);
    void Grow(Curve& curve);

private:
    void Add(Curve& curve, int record) const;

    Records m_records;
    int m_firstRecord = 0;
    int m_finalRecords = 0;  // the index of the first record that may still change
    std::optional<CurveExtremes> m_finalExtremes;
};
