/*
 * Decides whether a press was aimed at the row that now lies under the mouse, by comparing the
 * cells last shown with the present ones at the same point. It also remembers the latest checked
 * press in s_last, which is shared by all lists. NotePressSent marks that press, and the next call
 * of IsMeantFor reads the mark.
 */
#include "platform/controls/PaintedCells.h"

#include "platform/windows/SeenPicture.h"
#include "platform/windows/Wnd.h"

namespace {

CString KeyAt(const std::vector<PaintedCells::Band>& bands, int position)
{
    // `end` is outside the band, so bands that touch do not overlap. Between bands the key is
    // empty.
    const auto found = std::ranges::find_if(
        bands, [position](const PaintedCells::Band& band) { return position >= band.begin && position < band.end; });
    return found == bands.end() ? CString() : found->key;
}

struct Press {
    HWND list;
    CString rowKey;
    CSeenPicture::Time madeAt;
    bool hasSent = false;
};

Press s_last;

}  // namespace

void NotePressSent()
{
    // Compares the times, so that a press which IsMeantFor did not record does not mark an older
    // one.
    s_last.hasSent = s_last.madeAt == CSeenPicture::GetPressTime();
}

bool IsMeantFor(CWnd& list, const CSeen<PaintedCells>& seen, CPoint point, cstr rowKey)
{
    if (CSeenPicture::GetPressTime() == CSeenPicture::Time::max())
        return true;
    // Outside the rows the column is left empty too, so differences between columns do not matter
    // there.
    const auto cellAt = [point](const PaintedCells& painted) {
        const CString row = KeyAt(painted.rows, point.y);
        return std::pair(row, row.empty() ? row : KeyAt(painted.columns, point.x));
    };
    const PaintedCells* const shown = seen.GetShown();
    std::pair<CString, CString> former;
    // The press counts only if the point showed the same cell as now, that cell belongs to
    // `rowKey`, and HadStood agrees. `former` receives a cell for the test below.
    const bool isMeant = shown && cellAt(*shown) == cellAt(seen.Get()) && cellAt(*shown).first == rowKey
                         && seen.HadStood(cellAt, &former);
    const Press before = std::exchange(s_last, {list.m_hWnd, rowKey, CSeenPicture::GetPressTime()});
    // The previous press in this list was sent from the row that stood here, and that row is now
    // gone: the reset lets the next press count at once.
    if (before.hasSent && before.list == list.m_hWnd && before.rowKey == former.first
        && std::ranges::count(seen.Get().rows, before.rowKey, &PaintedCells::Band::key) == 0)
        CSeenPicture::s_hitCameAt = {};
    if (!isMeant)
        DropPress(list);
    return isMeant;
}
