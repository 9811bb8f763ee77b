#pragma once

#include "platform/core/Files.h"
#include "ui/split/Area.h"

class CDC;
class IAttrSet;

// How a page is divided into panes, without their contents. A new layout has a single pane.
class CLayout : public CArea {
public:
    static constexpr int DEFAULT_EXTENT = 1000;

    CLayout() { SetSize(DEFAULT_EXTENT, DEFAULT_EXTENT); }
    CLayout(const CArea& area)
        : CArea(area)
    {
    }

    // Reads the layout from `root`. FALSE when there is no valid one; nothing is changed then.
    BOOL Load(IAttrSet& root);
    void Save(IAttrSet& root) const;
    void DrawPreview(CDC* dc, const CRect& target) const;
};

Result<CLayout> LoadLayoutFile(const Path& file);
Result<CLayout> LoadLayoutFromRcFile(cstr name);  // loads a built-in layout, such as "1.vels"
Result<> SaveLayoutFile(const Path& file, const CLayout& layout);
