#pragma once

#include "platform/core/Files.h"
#include "ui/split/Area.h"

class CDC;
class IAttrSet;

// The shape of a page without its contents, as a layout file holds it. A new one is a single pane.
class CLayout : public CArea {
public:
    static constexpr int DEFAULT_EXTENT = 1000;

    CLayout() { SetSize(DEFAULT_EXTENT, DEFAULT_EXTENT); }
    CLayout(const CArea& area)
        : CArea(area)
    {
    }

    BOOL Load(IAttrSet& root);  // FALSE, and nothing changed, unless it holds a valid area
    void Save(IAttrSet& root) const;
    void DrawPreview(CDC* dc, const CRect& target) const;
};

Result<CLayout> LoadLayoutFile(const Path& file);
Result<CLayout> LoadLayoutFromRcFile(cstr name);  // "1.vels" ...
Result<> SaveLayoutFile(const Path& file, const CLayout& layout);
