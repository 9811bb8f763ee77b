/*
 * Shows the points of the first shown line as a virtual table, whose cell texts are made on
 * request from the row number. InitColumns has to run once before FillNumericList, which takes
 * over the points, the lowest price and the step that GetItemMetrics reads.
 */
#include "trade/strategy/analysis/NumericalAnalysisListCtrl.h"

#include "ui/report/ReportHeaders.h"

namespace {

constexpr UINT IDS_INDEX = 37352;   // 指數
constexpr UINT IDS_GREEKS = 37362;  // 到期風險衡量係數

enum Column { Price, Profit, FirstGreek };
constexpr int columnWidth = 100;

}  // namespace

void CNumericalAnalysisListCtrl::InitColumns()
{
    std::vector<PelmFieldReport> columns;
    auto prototype = std::make_unique<CXTPReportRecord>();
    const auto add = [&](UINT captionId) {
        const int item = static_cast<int>(columns.size());
        columns.push_back({.item = item,
                           .captionId = captionId,
                           .width = columnWidth,
                           .alignment = DT_RIGHT,
                           .sortable = false,
                           .groupId = item >= FirstGreek ? IDS_GREEKS : 0});
        // The prototype needs one item for each column, since it stands for all rows in virtual
        // mode.
        prototype->AddItem<CXTPReportRecordItemText>();
    };
    add(IDS_INDEX);
    for (const CAnaList::ValueKind& kind : CAnaList::GetValueKinds())
        add(kind.nameId);
    CCustomReportHeader::InitHeader(*this, columns);
    SetMultipleSelection(false);
    SetVirtualMode(std::move(prototype), 0);
}

void CNumericalAnalysisListCtrl::FillNumericList()
{
    // Has to run before m_lowest and m_step change: with 9000 and 10, row 25 means 9250. A row
    // that the table selected itself is ignored, otherwise the user's price would drift to the
    // nearest available one.
    if (const CXTPReportRow* row = GetFocusedRow(); row && row->GetIndex() != m_selectedRow)
        m_selectedPrice = m_lowest + row->GetIndex() * m_step;
    const std::vector<CAnaList::Line> lines = m_model.GetShownLines();
    m_points = lines.empty() ? decltype(m_points)() : lines[0].points;
    SetVirtualCount(static_cast<int>(m_points.size()));
    if (!m_points.empty()) {
        m_lowest = m_model.result->lowest;
        m_step = m_model.result->step;
        if (m_selectedPrice) {
            m_selectedRow = m_model.FindPoint(*m_selectedPrice);
            SetFocusedRow(GetRow(m_selectedRow));
        }
    }
    RedrawControl();
}

void CNumericalAnalysisListCtrl::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args,
                                                XTP_REPORTRECORDITEM_METRICS* metrics)
{
    const int row = args->pRow->GetIndex(), column = args->pColumn->GetItemIndex();
    // The price has no value kind, so the kinds start one column later: column 1 shows kind 0.
    if (column == Price)
        metrics->strText = std::to_string(m_lowest + row * m_step);
    else
        metrics->strText =
            FormatFigure(m_points[row].*CAnaList::GetValueKinds()[column - Profit].value, column == Profit ? 0 : 4);
}
