#include "platform/controls/PaintedCells.h"

#include "platform/windows/SeenPicture.h"

namespace {

CString KeyAt(const std::vector<PaintedCells::Band>& bands, int position)
{
    const auto found = std::ranges::find_if(
        bands, [position](const PaintedCells::Band& band) { return position >= band.begin && position < band.end; });
    return found == bands.end() ? CString() : found->key;
}

}  // namespace

bool IsMeantFor(CWnd& list, const CSeen<PaintedCells>& seen, CPoint point, cstr rowKey, cstr lastPressedKey)
{
    if (CSeenPicture::GetPressTime() == CSeenPicture::Time::max())
        return true;
    const auto cellAt = [point](const PaintedCells& painted) {
        const CString row = KeyAt(painted.rows, point.y);
        return std::pair(row, row.empty() ? row : KeyAt(painted.columns, point.x));
    };
    const PaintedCells* const shown = seen.GetShown();
    std::pair<CString, CString> former;
    const bool isMeant = shown && cellAt(*shown) == cellAt(seen.Get()) && cellAt(*shown).first == rowKey
                         && seen.HadStood(cellAt, &former);
    if (!former.first.empty() && former.first == lastPressedKey)
        CSeenPicture::s_hitCameAt = {};
    if (!isMeant)
        DropPress(list);
    return isMeant;
}
