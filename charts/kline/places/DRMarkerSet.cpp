/*
 * Turns rows of ex-dividend and ex-rights data into marks over the bars of a chart. MatchEvents
 * rebuilds the marks from the rows and leaves their rectangles empty, so it must run before Place,
 * which gives each mark in view its rectangle. HitTest and DrawMarkers read only these rectangles,
 * so a mark can be neither hit nor drawn until Place has run again. The title and the picture of a
 * mark follow from the kinds of its events.
 */
#include "charts/kline/places/DRMarkerSet.h"

#include "charts/kline/bars/KBarSeries.h"
#include "modules/utility/Frequency.h"
#include "platform/core/Calendar.h"
#include "platform/drawing/ImageList.h"
#include "platform/resources/Resources.h"

#include <utility>

namespace {

constexpr UINT IDS_EX_BOTH = 63520;          // 除權息
constexpr UINT IDS_EX_DIVIDEND = 63521;      // 除息
constexpr UINT IDS_EX_RIGHTS = 63522;        // 除權
constexpr UINT IDS_EX_BOTH_DAY = 63523;      // 除權息日
constexpr UINT IDS_EX_DIVIDEND_DAY = 63524;  // 除息日
constexpr UINT IDS_EX_RIGHTS_DAY = 63525;    // 除權日
constexpr UINT IDB_EX_MARKS = 25750;

constexpr int MARK_SIZE = 16;
constexpr int MARK_GAP = 2;

struct KindLook {
    UINT title = 0;
    UINT day = 0;
    int image = 0;
};

// An unknown kind gets string ids of 0 and shares picture 0 with Both.
KindLook LookOf(int kind)
{
    switch (kind) {
    case DRDateInfo::Dividend: return {IDS_EX_DIVIDEND, IDS_EX_DIVIDEND_DAY, 1};
    case DRDateInfo::Rights: return {IDS_EX_RIGHTS, IDS_EX_RIGHTS_DAY, 2};
    case DRDateInfo::Both: return {IDS_EX_BOTH, IDS_EX_BOTH_DAY, 0};
    default: return {};
    }
}

// Events of different kinds on one bar count as Both, such as a dividend and a rights event.
// `events` must not be empty.
int CommonKindOf(const std::vector<DRDateInfo>& events)
{
    const int kind = events.front().kind;
    return std::ranges::count(events, kind, &DRDateInfo::kind) == std::ssize(events) ? kind : DRDateInfo::Both;
}

// Day bars without an exact match take the bar before the next one: with bars on the 3rd and the
// 5th, an event on the 4th goes to the 3rd. Events before the first bar or after the last get no
// slot, since a later bar has to confirm that the day was passed over.
std::optional<int> FindSlot(int date, const CKBarSeries& bars)
{
    const std::optional<int> exact = bars.Find({date, 0});
    if (exact || !CFrequencyUtility::IsDAdjustD(bars.GetFrequency()))
        return exact;
    const int next = bars.FindFrom({date, 0});
    return next > 0 && next < bars.GetCount() ? std::optional(next - 1) : std::nullopt;
}

CRect PlaceMark(CPoint anchor, const CRect& plot)
{
    // std::clamp needs a lower bound that is not above the upper one, so a plot smaller than a
    // mark gets none.
    if (plot.Width() < MARK_SIZE || plot.Height() < MARK_SIZE)
        return {};
    const CPoint topLeft(std::clamp(anchor.x - MARK_SIZE / 2, plot.left, plot.right - MARK_SIZE),
                         std::clamp(anchor.y - MARK_GAP - MARK_SIZE, plot.top, plot.bottom - MARK_SIZE));
    return {topLeft, CSize(MARK_SIZE, MARK_SIZE)};
}

}  // namespace

CString CDRInfo::GetTitle() const
{
    return LoadString(LookOf(CommonKindOf(events)).title);
}

CString CDRInfo::GetText() const
{
    std::vector<CString> lines;
    for (const DRDateInfo& event : events) {
        const CString label = LoadString(LookOf(event.kind).day);
        lines.push_back(label + (label.empty() ? "" : ":") + CTime(event.date, 0).Format("%Y/%m/%d"));
        lines.push_back(event.description);
    }
    return Join(lines, "\n");
}

void CDRMarkerSet::MatchEvents(const std::vector<DBItem>& items, const CKBarSeries& bars, int today)
{
    enum Column { DATE, DESCRIPTION, KIND, COUNT };

    std::vector<DRDateInfo> events;
    // Rows with too few columns are skipped, as reading their texts would go past the end.
    for (const DBItem& item : items)
        if (item.texts.size() >= COUNT)
            events.push_back({ToInt(item.texts[DATE]), item.texts[DESCRIPTION], ToInt(item.texts[KIND])});
    // The loop below relies on this order: events of one bar must follow each other to share a
    // marker. Events of the same date keep the order of the rows.
    std::ranges::stable_sort(events, {}, &DRDateInfo::date);

    m_markers.clear();
    for (const DRDateInfo& event : events) {
        const auto slot = IsValidDate(event.date) && event.date <= today ? FindSlot(event.date, bars) : std::nullopt;
        if (!slot)
            continue;
        if (m_markers.empty() || m_markers.back().slot != *slot)
            m_markers.push_back({*slot, {}});
        m_markers.back().events.push_back(event);
    }
}

std::vector<CRect> CDRMarkerSet::Place(const CRect& plot,
                                       const std::function<std::optional<CPoint>(int slot)>& anchorOf)
{
    std::vector<CRect> changed;
    for (CDRInfo& marker : m_markers) {
        const std::optional<CPoint> anchor = plot.IsRectEmpty() ? std::nullopt : anchorOf(marker.slot);
        // Stores the new rectangle and keeps the old one for the comparison, so that marks that
        // did not move cause no painting.
        const CRect before = std::exchange(marker.rect, anchor ? PlaceMark(*anchor, plot) : CRect());
        if (marker.rect != before)
            changed.push_back(marker.rect | before);
    }
    return changed;
}

// The pointer leads into m_markers and is valid only until the next MatchEvents.
const CDRInfo* CDRMarkerSet::HitTest(CPoint point) const
{
    const auto found = std::ranges::find_if(m_markers, [point](const CDRInfo& m) { return m.rect.PtInRect(point); });
    return found != m_markers.end() ? &*found : nullptr;
}

void CDRMarkerSet::DrawMarkers(CDC& dc) const
{
    CImageList images;
    for (const CDRInfo& marker : m_markers) {
        if (marker.rect.IsRectEmpty())
            continue;
        if (images.GetImageCount() == 0)
            images.Create(IDB_EX_MARKS, MARK_SIZE, 0, CLR_NONE);
        images.Draw(&dc, LookOf(CommonKindOf(marker.events)).image, marker.rect.TopLeft());
    }
}
