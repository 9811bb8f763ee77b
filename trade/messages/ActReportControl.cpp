/*
 * Keeps the reports of the message centre and draws them as cards. AddMessage puts a report at the
 * front of m_all, counts it by type and, if it passes the filter, also puts it at the front of
 * m_shown, whose indexes are the row numbers. Both lists share the same objects, so a deletion has
 * to update both and the count. Changes end in Refresh, which updates the rows and then calls
 * m_onCountsChanged; the owner must set this callback before the first message, since calling an
 * empty std::function throws.
 */
#include "trade/messages/ActReportControl.h"

#include "modules/trade/logic/BrokerConfig.h"
#include "modules/trade/logic/TradeColor.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Theme.h"
#include "platform/menus/Marks.h"
#include "platform/resources/Resources.h"
#include "trade/messages/ReportRecords.h"
#include "ui/trade/OrderCells.h"

namespace {

constexpr UINT IDS_NOTHING_YET = 20045;  // 尚無資料
constexpr UINT IDI_ORDER = 26253, IDI_FILL = 26255, IDI_FAILURE = 26259;

// Numbers of text colours in the colour set. Each text's background has the next higher number.
enum Color : int { BuyText = 73, SellText = 75, Details = 77, FailureText = 78, OtherText = 80 };

constexpr int cardHeight = 130, margin = 11, textLeft = 52, crossSize = 16, lineGap = 4;

// Fill takes precedence: flags with both Fill and Order give Fill. Flags with none of the listed
// bits, such as 0, give Other.
ActReportData::Type TypeOf(int flags)
{
    constexpr int ofOrders =
        ReportFlag::Order | MoreReportFlag::PreOrder | MoreReportFlag::OnlyWhenFailed | ReportFlag::Failed;
    return flags & ReportFlag::Fill ? ActReportData::Fill
           : flags & ofOrders       ? ActReportData::Order
                                    : ActReportData::Other;
}

// Drawing and hit testing both use this, so the visible cross and the clickable one agree. For a
// card from (0, 0) to (300, 130) it runs from (273, 11) to (289, 27).
CRect CrossIn(const CRect& card)
{
    return {CPoint(card.right - margin - crossSize, card.top + margin), CSize(crossSize, crossSize)};
}

// Draws `text` on at most `mostLines` lines at the top of `room`, and shrinks `room` by their height.
void DrawLines(CDC& dc, cstr text, CRect& room, int mostLines)
{
    constexpr UINT format = DT_WORDBREAK | DT_NOPREFIX;
    CRect needed = room;
    dc.DrawText(text, &needed, format | DT_CALCRECT);
    // The lowest of three limits wins. If a row were 20 pixels high, a text needing 60 in a room
    // from 11 to 126 with two lines allowed would end at min(71, 51, 126) = 51, and the next text
    // would start at 55.
    CRect lines(room.left, room.top, room.right,
                std::min({needed.bottom, room.top + mostLines * Measure::row, room.bottom}));
    dc.DrawText(text, lines, format);
    room.top = lines.bottom + lineGap;
}

}  // namespace

const MessageMap ActReportControl::s_messages{
    &CRowView::s_messages,
    {{WM_LBUTTONDOWN, &ActReportControl::OnLButtonDown}, {WM_MOUSEWHEEL, &ActReportControl::OnMouseWheel}}};

void ActReportControl::AddMessage(const COrder& report)
{
    const ActReportData::Type type = TypeOf(report.report.flags);
    m_all.push_front(std::make_shared<ActReportData>(ActReportData{report, GetReportContent(report), type}));
    ++m_counts[type];
    // Without a filter, value_or compares the type with itself, so every message passes.
    if (m_filter.value_or(type) == type)
        m_shown.push_front(m_all.front());
    Refresh();
}

void ActReportControl::ClearAll()
{
    m_all.clear();
    m_counts = {};
    // Setting the same filter again rebuilds m_shown from m_all, so the user's choice of type
    // survives the clearing.
    SetFilter(m_filter);
}

void ActReportControl::ClearFrom(const std::shared_ptr<const ActReportData>& newest)
{
    // The list is newest first, so everything from here to the end is at least as old: with D, C,
    // B, A, clearing from B leaves D and C. If `newest` is null or already deleted, find returns
    // the end and nothing is removed.
    const auto first = std::ranges::find(m_all, newest);
    for (const auto& message : std::ranges::subrange(first, m_all.end()))
        --m_counts[message->type];
    m_all.erase(first, m_all.end());
    SetFilter(m_filter);
}

void ActReportControl::SetFilter(std::optional<ActReportData::Type> type)
{
    m_filter = type;
    m_shown = m_all;
    std::erase_if(m_shown, [&](const auto& message) { return type && message->type != *type; });
    Refresh();
}

int ActReportControl::GetCount(std::optional<ActReportData::Type> type) const
{
    return type ? m_counts[*type] : static_cast<int>(m_all.size());
}

const ActReportData* ActReportControl::GetShown(int row) const
{
    return row >= 0 && row < CountRows() ? m_shown[row].get() : nullptr;
}

CRect ActReportControl::GetDeleteRect(int row) const
{
    return CrossIn(GetRowRect(row));
}

int ActReportControl::MeasureRow(int) const
{
    return cardHeight;
}

void ActReportControl::DrawRow(CDC& dc, int row, const CRect& rect)
{
    const ActReportData* message = GetShown(row);
    if (!message)
        return;
    const char side = message->report.GetNetSide();
    const bool hasFailed = HasFailed(message->report);
    // Failure outranks the side. The background is the next number, so BuyText 73 goes with 74 and
    // OtherText 80 with 81.
    const int color = hasFailed              ? FailureText
                      : side == NyT_BS::Buy  ? BuyText
                      : side == NyT_BS::Sell ? SellText
                                             : OtherText;
    // The two pixels left free at the bottom separate this card from the next.
    dc.FillSolidRect({rect.left, rect.top, rect.right, rect.bottom - 2}, GetColor(color + 1));
    DrawMark(dc, Mark::Cross, CrossIn(rect), GetColor(Details));
    DrawIconPicture(dc,
                    hasFailed                              ? IDI_FAILURE
                    : message->type == ActReportData::Fill ? IDI_FILL
                                                           : IDI_ORDER,
                    {rect.left, rect.top, rect.left + textLeft, rect.bottom}, Measure::largeIcon,
                    hasFailed ? GetTheme().state : GetSideColor(side));

    const CFont font = GetThemeFont();
    CRect room(rect.left + textLeft, rect.top + margin, CrossIn(rect).left - lineGap, rect.bottom - lineGap);
    dc.SetFont(font);
    dc.SetTextColor(GetColor(Details));
    dc.DrawText(message->texts.time, room, DT_SINGLELINE | DT_RIGHT);

    // The status shares its line with the time, so it gets only the width that the time leaves.
    room.right -= font.GetTextWidth(message->texts.time) + lineGap;
    dc.SetFont(font.WithWeight(FW_BOLD));
    dc.SetTextColor(hasFailed ? GetTheme().state : GetColor(color));
    DrawLines(dc, message->texts.status, room, 2);

    // The texts below the status don't share a line with the time and may use the width up to the
    // margin.
    room.right = rect.right - margin;
    dc.SetFont(font);
    dc.SetTextColor(GetColor(Details));
    DrawLines(dc, message->texts.account, room, 1);
    DrawLines(dc, message->texts.detail, room, 3);
}

CString ActReportControl::GetEmptyText() const
{
    return LoadString(IDS_NOTHING_YET);
}

void ActReportControl::Paint(CDC& dc)
{
    CRowView::Paint(dc);
    NotePicture();
}

// The address belongs to the message and not to its row, so the key stays the same when newer
// messages push the card down.
CString ActReportControl::GetRowKey(int row) const
{
    return fmt::to_string(fmt::ptr(m_shown[row]));
}

// Opens or deletes the message under the pointer. IsMeantFor ignores the click if a new message has just moved the
// others: it would hit the wrong one.
void ActReportControl::OnLButtonDown(UINT, CPoint point)
{
    const int row = RowFromPoint(point);
    // GetShown has to be tested first, because GetRowKey indexes m_shown without a check of its
    // own.
    if (!GetShown(row) || !IsMeantFor(point, GetRowKey(row)))
        return;
    // Copies the pointer, which keeps the message alive while it is erased from both lists or used
    // by the callback.
    const auto message = m_shown[row];
    if (!GetDeleteRect(row).PtInRect(point))
        return m_onChosen(message->report);
    --m_counts[message->type];
    std::erase(m_all, message);
    std::erase(m_shown, message);
    Refresh();
}

void ActReportControl::Refresh()
{
    RowsChanged();
    m_onCountsChanged();
}
