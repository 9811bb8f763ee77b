#include "platform/controls/SeenCells.h"

namespace {

using namespace std::chrono_literals;

constexpr auto timeToAim = CSeenPicture::timeToAim;
constexpr auto longestWait = 5s;  // of a press for a busy program

CString KeyAt(const std::vector<CSeenCells::Band>& bands, int position)
{
    const auto found = std::ranges::find_if(
        bands, [position](const CSeenCells::Band& band) { return position >= band.begin && position < band.end; });
    return found == bands.end() ? CString() : found->key;
}

}  // namespace

void CSeenCells::Show(std::vector<Band> rows, std::vector<Band> columns)
{
    const Clock::time_point now = Clock::now();
    // What moves later was not moved by his click or by the wheel, which may have turned at the list's end.
    const bool isUsersMove = now - std::exchange(m_usersMove, {}) < timeToAim;
    if (rows == m_present.rows && columns == m_present.columns)
        return;
    std::erase_if(m_former, [now](const Picture& picture) { return picture.until < now - longestWait; });
    if (isUsersMove)
        m_former.clear();
    m_present.until = now;
    m_present.isLeftByUser = isUsersMove;
    m_former.push_front(std::exchange(m_present, {std::move(rows), std::move(columns)}));
}

bool CSeenCells::HasStood(const CWnd& list, CPoint point, cstr rowKey, CSeenPicture::Time aimedAt) const
{
    const Clock::time_point pressedAt = CSeenPicture::GetPressTime();
    if (pressedAt == Clock::time_point::max())
        return true;
    const CString column = KeyAt(m_present.columns, point.x);
    const auto isSame = [&](const Picture& picture) {
        return KeyAt(picture.rows, point.y) == rowKey && KeyAt(picture.columns, point.x) == column;
    };
    // What he has moved himself he finds as soon as it is painted.
    const auto isBygone = [&](const Picture& picture) {
        return picture.until < (picture.isLeftByUser ? CSeenPicture::GetTime() : aimedAt);
    };
    const bool hasStood =
        StandsSince(list) < pressedAt - timeToAim && isSame(m_present)
        && std::ranges::all_of(m_former, [&](const Picture& picture) { return isBygone(picture) || isSame(picture); });
    if (!hasStood)
        NoteMissedPress(list);
    return hasStood;
}
