/*
 * Reads and writes the division of a page as XML: a version, a "Param" with size and pane count,
 * and one "Pane" with a rectangle for each index. Files and built-in layouts both pass through
 * LayoutOf to CLayout::Load, which accepts nothing but a valid area.
 */
#include "pages/model/Layout.h"

#include "modules/lists/RcFile.h"
#include "modules/xml/AttrSet.h"
#include "modules/xml/XmlDoc.h"
#include "pages/model/PageErrors.h"
#include "platform/drawing/DC.h"
#include "platform/drawing/Theme.h"

namespace {

constexpr int layoutVersion = 100;

Result<CLayout> LayoutOf(const CXmlDoc& document)
{
    CLayout layout;
    const auto root = CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read);
    if (!root || !layout.Load(*root))
        return Error{IDS_BAD_LAYOUT, {}};
    return layout;
}

}  // namespace

BOOL CLayout::Load(IAttrSet& root)
{
    const auto param = root.GetChild("Param");
    if (root.Get<int>("Version") != layoutVersion || !param)
        return FALSE;
    std::vector<CRect> panes;
    // A larger count is cut to one above MAX_PANES, which bounds the loop but still leaves the
    // area with too many panes instead of passing off a part as the whole.
    const int count = std::min(param->Get<int>("PaneNo").value_or(0), MAX_PANES + 1);
    for (int index = 0; index < count; ++index) {
        const auto pane = root.GetKeyedChild("Pane", "Index", index);
        // A missing pane becomes an empty rectangle, so the others keep their index and IsValid
        // judges the result.
        panes.push_back(pane ? pane->Get<CRect>("Rect").value_or(CRect()) : CRect());
    }
    const CArea area(param->Get<CSize>("Size").value_or(CSize()), std::move(panes));
    if (!area.IsValid())
        return FALSE;
    *this = area;
    return TRUE;
}

void CLayout::Save(IAttrSet& root) const
{
    root.Set("Version", layoutVersion);
    const auto param = root.GetChild("Param");
    param->Set("Size", GetSize());
    param->Set("PaneNo", GetPaneCount());
    for (int index = 0; index < GetPaneCount(); ++index)
        root.GetKeyedChild("Pane", "Index", index)->Set("Rect", GetPaneRect(index));
}

void CLayout::DrawPreview(CDC* dc, const CRect& target) const
{
    dc->FillSolidRect(target, GetTheme().label);
    // The scaled panes start at the origin, so each is shifted to the target's corner. What they
    // leave uncovered keeps the label colour.
    const CArea scaled = Scaled(target.Size());
    for (const CRect& pane : scaled.GetPaneRects())
        dc->FillSolidRect(pane + target.TopLeft(), GetTheme().field);
}

Result<CLayout> LoadLayoutFile(const Path& file)
{
    CXmlDoc document;
    if (const Result<> loaded = document.LoadFile(file); !loaded)
        return Error{FileExists(file) ? IDS_BAD_XML : IDS_PAGE_UNREADABLE, loaded.error().detail};
    return LayoutOf(document);
}

Result<CLayout> LoadLayoutFromRcFile(cstr name)
{
    CXmlDoc document;
    if (!document.LoadString(velRcLoadFile(name).value_or("")))
        return Error{IDS_BAD_LAYOUT, name};
    return LayoutOf(document);
}

Result<> SaveLayoutFile(const Path& file, const CLayout& layout)
{
    CXmlDoc document("Layout");
    layout.Save(*CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write));
    return document.SaveFile(file);
}
