/*
 * Turns a table of column descriptions into a report's columns, and draws and handles the header
 * above them. InitHeader makes the columns first, then a header that is told whether one of them
 * has a group. With groups the header is twice as high, with their captions above the titles.
 * Check marks in the header are not stored, but worked out from the report's records at each
 * drawing and click.
 */
#include "ui/report/ReportHeaders.h"

#include "platform/drawing/Scoped.h"
#include "platform/resources/Resources.h"
#include "ui/report/ReportFontStyle.h"
#include "ui/report/VeltReportCtrl.h"

namespace {

UINT GroupOf(const CXTPReportColumn* column)
{
    const auto* ours = dynamic_cast<const CVeltReportCol*>(column);
    return ours ? ours->GetGroupId() : 0;
}

bool HasHeadTick(const CXTPReportColumn* column)
{
    const auto* ours = dynamic_cast<const CVeltReportCol*>(column);
    return ours && ours->HasHeadTick();
}

}  // namespace

CVeltReportCol::CVeltReportCol(const PelmFieldReport& field)
    : CXTPReportColumn(field.item, LoadString(field.captionId), field.width, false, field.alignment)
    , m_kind(field.kind)
    , m_captionId(field.captionId)
    , m_groupId(field.groupId)
{
    SetSortable(field.sortable);
    SetEditable(field.editable);
    SetVisible(field.visible);
}

void CCustomReportHeader::InitHeader(CVeltReportCtrl& report, std::span<const PelmFieldReport> fields)
{
    report.GetColumns()->Clear();
    for (PelmFieldReport field : fields) {
        // `field` is a copy, so the caller's table keeps its widths. They are meant for the usual
        // font: at a growth of 1.5, 80 becomes 120.
        field.width = static_cast<int>(std::lround(field.width * ReportFontStyle::GetGrowth(report)));
        report.AddColumn(std::make_unique<CVeltReportCol>(field));
    }
    const bool hasGroups = std::ranges::any_of(fields, [](const auto& field) { return field.groupId != 0; });
    report.SetReportHeader(std::make_unique<CCustomReportHeader>(report, hasGroups));
}

CCustomReportHeader::CCustomReportHeader(CVeltReportCtrl& report, bool hasGroups)
    : CXTPReportHeader(report)
    , m_report(report)
    , m_hasGroups(hasGroups)
{
    // A group's caption spans neighbouring columns only, so moving one of them away would split
    // the group.
    AllowColumnReorder(!hasGroups);
}

void CCustomReportHeader::DoSortReset()
{
    m_report.GetColumns()->SetSortColumn(nullptr);
    m_report.Populate();
}

int CCustomReportHeader::GetHeight() const
{
    return CXTPReportHeader::GetHeight() * (m_hasGroups ? 2 : 1);
}

void CCustomReportHeader::Draw(CDC& dc, const CRect& rect)
{
    CRect titles = rect;
    // The base class's height is that of one line; this class's own GetHeight would include the
    // line of group captions.
    titles.top = rect.bottom - CXTPReportHeader::GetHeight();
    CXTPReportHeader::Draw(dc, titles);
    DrawGroups(dc, {rect.left, rect.top, rect.right, titles.top});
    for (const ColumnSpan& span : m_report.GetColumnSpans()) {
        if (HasHeadTick(span.column))
            DrawCheckMark(dc, span.CellIn(titles), m_report.AreAllChecked(span.column->GetItemIndex()));
    }
}

void CCustomReportHeader::OnColumnClick(CXTPReportColumn& column)
{
    if (!HasHeadTick(&column))
        return CXTPReportHeader::OnColumnClick(column);
    // Unchecks the rows only if all enabled boxes are checked; a single unchecked one makes the
    // click check all.
    m_report.CheckAllItems(!m_report.AreAllChecked(column.GetItemIndex()), column.GetItemIndex());
    m_report.NotifyOfCell(VELT_NM_CHOICE, {{.pColumn = &column}});
}

void CCustomReportHeader::DrawGroups(CDC& dc, const CRect& rect) const
{
    dc.FillSolidRect(rect, GetTheme().panel);
    const CColorText color(dc, GetTheme().label);
    const std::vector<ColumnSpan> spans = m_report.GetColumnSpans();
    for (auto first = spans.begin(); first != spans.end();) {
        const UINT group = GroupOf(first->column);
        // The search starts at `first`, which matches itself, so `end` lies behind it and the loop
        // moves on. Groups 0, 5, 5, 7 give three runs, the first without a caption.
        const auto end =
            std::find_if(first, spans.end(), [&](const auto& span) { return GroupOf(span.column) != group; });
        const CRect cell =
            CRect(first->left, rect.top, std::prev(end)->right, rect.bottom).Deflated(Measure::cellPadding, 0);
        if (group != 0) {
            dc.DrawText(LoadString(group), cell, DT_CELL | DT_CENTER);
            dc.DrawEdge(cell, EDGE_ETCHED, BF_BOTTOM);
        }
        first = end;
    }
}
