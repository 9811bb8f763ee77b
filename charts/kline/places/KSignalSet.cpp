/*
 * Turns rows of daily data into trading signals and shows each as a small sign near the top of the
 * plot. LoadKSignals replaces the signals and leaves their rectangles empty; Place then stacks the
 * signs that are in view. HitTest and DrawKSignals use only the rectangles that Place stored, so
 * Place must follow each load.
 */
#include "charts/kline/places/KSignalSet.h"

#include "charts/kline/bars/KBarSeries.h"
#include "platform/core/Calendar.h"
#include "platform/drawing/ImageList.h"
#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"

#include <utility>

namespace {

constexpr UINT IDS_PRICE = 63530;  // 價位：
constexpr UINT IDS_DATE = 63721;   // 日期：
constexpr UINT IDB_SIGNS_BASE = 26001;

constexpr CSize SIGN(11, 18);
constexpr int FIRST_TOP = 20;  // signs begin this many pixels below the top of the plot, under the titles

// Indexed by KSignal::image: the signal's code in the data, and the string id of its title.
constexpr struct {
    int code;
    UINT title;
} KINDS[] = {
    {1, 63529},     // 波段買進
    {999, 63531},   // 波段多單賣出
    {-1, 63532},    // 波段券空
    {-999, 63533},  // 波段空單回補
    {1, 63534},     // 短線買進
    {999, 63535},   // 短線多單賣出
    {-1, 63536},    // 短線券空
    {-999, 63537},  // 短線空單回補
};
// Also the number of kinds in each of the two groups, which FindImage relies on.
constexpr int FIRST_SHORT_TERM = 4;

// Both groups use the same codes, so the search covers only the group that starts at `first`: code
// 999 gives image 1 from 0, but 5 from FIRST_SHORT_TERM. Other codes mean that there is no signal.
std::optional<int> FindImage(int code, int first)
{
    for (int image = first; image < first + FIRST_SHORT_TERM; ++image) {
        if (KINDS[image].code == code)
            return image;
    }
    return std::nullopt;
}

}  // namespace

CString KSignal::GetTitle() const
{
    return LoadString(KINDS[image].title);
}

CString KSignal::GetText() const
{
    return fmt::format("{}{:.2f}\n{}{}", LoadString(IDS_PRICE), price, LoadString(IDS_DATE),
                       CTime(date, 0).Format("%m/%d"));
}

void CKSignalSet::LoadKSignals(const std::vector<DBItem>& items, const CKBarSeries& bars)
{
    enum Column { DATE, SWING, SHORT_TERM, SWING_PRICE, SHORT_TERM_PRICE, COUNT };

    // The map sorts the days, which keeps m_signals in the order of the slots, and a later row for
    // a day replaces an earlier one. It points into `items`, so it must not outlive them.
    std::map<int, const DBItem*> days;
    for (const DBItem& item : items) {
        if (item.texts.size() >= COUNT && IsValidDate(ToInt(item.texts[DATE])))
            days[ToInt(item.texts[DATE])] = &item;
    }
    m_signals.clear();
    for (const auto& [date, item] : days) {
        const std::optional<int> slot = bars.Find({date, 0});
        // Each tuple holds the column of the code, the column of the price and the first image of
        // the group. The swing signal comes first, so Place puts it above the short-term signal of
        // the same day.
        for (const auto& [code, price, first] :
             {std::tuple{SWING, SWING_PRICE, 0}, {SHORT_TERM, SHORT_TERM_PRICE, FIRST_SHORT_TERM}}) {
            const std::optional<int> image = FindImage(ToInt(item->texts[code]), first);
            if (slot && image)
                m_signals.push_back({*slot, *image, date, ParseNumber<double>(item->texts[price]).value_or(0)});
        }
    }
}

std::vector<CRect> CKSignalSet::Place(const CRect& plot, const std::function<std::optional<int>(int slot)>& xOf)
{
    std::vector<CRect> changed, placed;
    for (KSignal& signal : m_signals) {
        CRect sign;
        if (const std::optional<int> x = plot.IsRectEmpty() ? std::nullopt : xOf(signal.slot)) {
            sign = {CPoint(*x - SIGN.cx / 2, plot.top + FIRST_TOP), SIGN};
            const auto overlaps = [&](const CRect& other) { return !(sign & other).IsRectEmpty(); };
            // Every overlap moves the sign down by its own height, so three signs on one bar begin
            // 20, 38 and 56 pixels below the top of the plot.
            while (std::ranges::any_of(placed, overlaps))
                sign.OffsetRect(0, SIGN.cy);
            // A sign that would reach below the plot is left out. Its empty rectangle in `placed`
            // overlaps nothing, so it does not push others down.
            sign = sign.bottom <= plot.bottom ? sign : CRect();
            placed.push_back(sign);
        }
        const CRect before = std::exchange(signal.rect, sign);
        if (before != sign)
            changed.push_back(before | sign);
    }
    return changed;
}

// The pointer is valid only until the next LoadKSignals.
const KSignal* CKSignalSet::HitTest(CPoint point) const
{
    const auto found = std::ranges::find_if(m_signals, [point](const KSignal& s) { return s.rect.PtInRect(point); });
    return found != m_signals.end() ? &*found : nullptr;
}

void CKSignalSet::DrawKSignals(CDC& dc, int colorStyle) const
{
    CImageList images;
    for (const KSignal& signal : m_signals) {
        if (signal.rect.IsRectEmpty())
            continue;
        // The pictures are loaded only once a sign is in view. Each colour style has its own
        // bitmap, with ids counted from IDB_SIGNS_BASE.
        if (images.GetImageCount() == 0)
            images.Create(IDB_SIGNS_BASE + colorStyle, SIGN.cx, 0, CLR_NONE);
        images.Draw(&dc, signal.image, signal.rect.TopLeft());
    }
}
