#include "panes/tick/chart/GrowingCurve.h"

namespace {

// How many of the newest records may still change: some values of a minute arrive when the next one has begun.
constexpr int OPEN_RECORDS = 2;

}  // namespace

void CGrowingCurve::Restart(Curve& curve, int firstRecord)
{
    m_firstRecord = m_finalRecords = firstRecord;
    m_finalExtremes.reset();
    curve.finalPoints = 0;
    ++curve.edition;
}

void CGrowingCurve::Grow(Curve& curve)
{
    const int count = m_records.count();
    if (count < m_finalRecords)
        Restart(curve, std::min(m_firstRecord, count));
    curve.points.resize(curve.finalPoints);
    curve.extremes = m_finalExtremes;

    for (; m_finalRecords < count - OPEN_RECORDS; ++m_finalRecords)
        Add(curve, m_finalRecords);
    curve.finalPoints = curve.points.size();
    m_finalExtremes = curve.extremes;

    for (int record = m_finalRecords; record < count; ++record)
        Add(curve, record);
}

// Adds the point of a record. A point earlier than the last one is not drawn.
void CGrowingCurve::Add(Curve& curve, int record) const
{
    const std::optional<CurvePoint> point = m_records.pointOf(record);
    if (!point || (!curve.points.empty() && point->place < curve.points.back().place))
        return;
    curve.points.push_back(*point);

    CurveExtremes& extremes = curve.extremes ? *curve.extremes : curve.extremes.emplace(*point, *point);
    if (point->high > extremes.highest.high || (curve.shape == Curve::Bars && point->high == extremes.highest.high))
        extremes.highest = *point;
    if (point->low < extremes.lowest.low)
        extremes.lowest = *point;
}
