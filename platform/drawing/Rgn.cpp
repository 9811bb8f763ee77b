#include "platform/drawing/Rgn.h"

#include "platform/drawing/internal/QtBridge.h"

#include <QPolygon>

CRgn::CRgn(const CRect& rect)
    : CRgn(RegionData{ToQt(rect)})
{
}

CRgn::CRgn(RegionData data)
    : m_data(std::make_shared<RegionData>(std::move(data)))
{
}

BOOL CRgn::CreateRectRgnIndirect(const CRect& rect)
{
    *this = CRgn(rect);
    return TRUE;
}

BOOL CRgn::CreatePolygonRgn(const CPoint* points, int count, int fillMode)
{
    QPolygon polygon;
    for (int i = 0; i < count; ++i)
        polygon << ToQt(points[i]);
    *this = CRgn(RegionData{QRegion(polygon, fillMode == WINDING ? Qt::WindingFill : Qt::OddEvenFill)});
    return TRUE;
}

int CRgn::CombineRgn(const CRgn* first, const CRgn* second, int mode)
{
    *this = CRgn(RegionData{CombineRegions(first->GetData(), second ? second->GetData() : RegionData(), mode)});
    return RegionKind(GetData());
}

std::vector<CRect> CRgn::GetRects() const
{
    std::vector<CRect> rects;
    for (const QRect& rect : GetData())
        rects.push_back(FromQt(rect));
    return rects;
}

const RegionData& CRgn::GetData() const
{
    static const RegionData empty;
    return m_data ? *m_data : empty;
}
