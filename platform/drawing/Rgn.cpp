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

BOOL CRgn::CreateRectRgn(int left, int top, int right, int bottom)
{
    return CreateRectRgnIndirect({left, top, right, bottom});
}

BOOL CRgn::CreateRectRgnIndirect(const CRect& rect)
{
    *this = CRgn(rect);
    return TRUE;
}

BOOL CRgn::CreateEllipticRgn(int left, int top, int right, int bottom)
{
    *this = CRgn(RegionData{QRegion(ToQt(CRect(left, top, right, bottom)), QRegion::Ellipse)});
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

int CRgn::OffsetRgn(int dx, int dy)
{
    *this = CRgn(RegionData{GetData().translated(dx, dy)});
    return RegionKind(GetData());
}

BOOL CRgn::PtInRegion(CPoint point) const
{
    return GetData().contains(ToQt(point));
}

BOOL CRgn::RectInRegion(const CRect& rect) const
{
    return GetData().intersects(ToQt(rect));
}

int CRgn::GetRgnBox(CRect* box) const
{
    *box = FromQt(GetData().boundingRect());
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
