#pragma once

#include "platform/core/Geometry.h"
#include "platform/drawing/DrawingConstants.h"

#include <memory>
#include <vector>

struct RegionData;

// A region: a set of pixels, empty at first.
class CRgn {
public:
    CRgn() = default;
    explicit CRgn(const CRect& rect);
    explicit CRgn(RegionData data);

    BOOL CreateRectRgnIndirect(const CRect& rect);
    BOOL CreatePolygonRgn(const CPoint* points, int count, int fillMode = ALTERNATE);
    int CombineRgn(const CRgn* first, const CRgn* second, int mode);

    std::vector<CRect> GetRects() const;

    const RegionData& GetData() const;

private:
    std::shared_ptr<const RegionData> m_data;
};
