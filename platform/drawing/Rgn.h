#pragma once

#include "platform/core/Geometry.h"
#include "platform/drawing/DrawingConstants.h"

#include <memory>
#include <vector>

struct RegionData;

// A set of pixels. A value; empty at first.
class CRgn {
public:
    CRgn() = default;
    explicit CRgn(const CRect& rect);
    explicit CRgn(RegionData data);

    BOOL CreateRectRgn(int left, int top, int right, int bottom);
    BOOL CreateRectRgnIndirect(const CRect& rect);
    BOOL CreateEllipticRgn(int left, int top, int right, int bottom);
    BOOL CreatePolygonRgn(const CPoint* points, int count, int fillMode = ALTERNATE);
    int CombineRgn(const CRgn* first, const CRgn* second, int mode);
    int OffsetRgn(int dx, int dy);

    BOOL PtInRegion(CPoint point) const;
    BOOL RectInRegion(const CRect& rect) const;  // any part of it
    int GetRgnBox(CRect* box) const;
    std::vector<CRect> GetRects() const;

    const RegionData& GetData() const;

private:
    std::shared_ptr<const RegionData> m_data;
};
