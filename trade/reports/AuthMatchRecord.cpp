/*
 * Supplies the text, colours, tooltips and buttons of all cells in a report of orders or fills.
 * One record serves every row: GetItemMetrics fetches the row's data through CellOf, sets up the
 * item of the cell's column, and then lets the base class add its part. Since the items are
 * shared, whatever a row sets in them must be set again or removed for the next row.
 */
#include "trade/reports/AuthMatchRecord.h"

#include "platform/resources/Resources.h"
#include "trade/reports/AuthMatchReportCtrl.h"
#include "trade/reports/OrderActions.h"
#include "ui/report/ButtonCells.h"
#include "ui/trade/OrderCells.h"

namespace {

// The command's number is also the id of its label in the resources.
CArgs ButtonOf(UINT command)
{
    return {command, LoadString(command)};
}

// COrderTick: the check box of an order. Not drawn if the order can't be cancelled.
class COrderTick : public CVeltRecItemCheck {
public:
    COrderTick()
        : CVeltRecItemCheck(false)
    {
    }

private:
    void DrawContent(XTP_REPORTRECORDITEM_DRAWARGS& cell, XTP_REPORTRECORDITEM_METRICS& metrics) override
    {
        if (IsEnabled())
            CVeltRecItemCheck::DrawContent(cell, metrics);
    }

    void OnEnabledClick(const XTP_REPORTRECORDITEM_CLICKARGS& cell) override
    {
        // The tick belongs to the order, not to this shared item, so the click goes to the
        // control. GetItemMetrics copies the tick back into the item.
        static_cast<CAuthMatchReportCtrl*>(cell.pControl)->ToggleCheck(*cell.pRow);
    }
};

class COrderButtons : public CVeltRecItemButton {
public:
    using CVeltRecItemButton::CVeltRecItemButton;

    void SetUp(const ReportCell& cell)
    {
        for (CArgs& button : GetActions()) {
            // Checks for both commands, because an earlier row may have left either of them in
            // this button. After a row that offers CancelOverseas, for example, an ordinary order
            // changes it back to Cancel.
            if (button.command == RowCommand::Cancel || button.command == RowCommand::CancelOverseas) {
                const bool isOverseasKind = IsOffered(RowCommand::CancelOverseas, cell.order);
                button = ButtonOf(isOverseasKind ? RowCommand::CancelOverseas : RowCommand::Cancel);
            }
            // Must come after the exchange above, since it tests the command that the button has
            // now. In an order with two legs only the first row has active buttons.
            button.enabled = cell.leg == RowLeg::First && IsOffered(button.command, cell.order);
        }
    }

private:
    void DrawButton(CDC& dc, const CRect& face, const CArgs& action) const override
    {
        if (action.enabled)
            CVeltRecItemButton::DrawButton(dc, face, action);
    }
};

// The text of an order's state. If the order has failed, a click on it shows the reason. Such a link keeps the colour
// of the state.
class COrderStatus : public CXTPReportRecordItem {
public:
    void SetUp(const ReportCell& cell, XTP_REPORTRECORDITEM_METRICS& metrics)
    {
        // Removes the link of the row set up before; otherwise a sound order could show the link
        // of a failed one.
        RemoveAllHyperlinks();
        if (cell.order.stateClass == StateClass::Sound || cell.leg != RowLeg::First)
            return;
        // The link spans the whole text, so the caller must have filled strText before.
        AddHyperlink({0, metrics.strText.GetLength()});
        metrics.clrForeground = GetTheme().state;
        metrics.font = metrics.font.WithUnderline();
    }

private:
    void OnDrawCaption(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics) override
    {
        // Draws the caption as one text and doesn't call the base class, so the link gets no
        // separate treatment here.
        args->pDC->DrawText(metrics->strText, GetTextRect(args->rcItem), DT_CELL | metrics->nColumnAlignment);
    }
};

std::unique_ptr<CXTPReportRecordItem> MakeItem(ReportField field, ReportMarket market)
{
    using namespace RowCommand;
    switch (field) {
    case ReportField::Tick: return std::make_unique<COrderTick>();
    case ReportField::Status: return std::make_unique<COrderStatus>();
    case ReportField::Detail: return std::make_unique<COrderButtons>(CActionArgs{ButtonOf(Detail)});
    case ReportField::Buttons: {
        CActionArgs buttons{ButtonOf(Cancel), ButtonOf(ChangeQuantity)};
        if (market != ReportMarket::Overseas)
            buttons.push_back(ButtonOf(ChangePrice));
        return std::make_unique<COrderButtons>(std::move(buttons));
    }
    default: return std::make_unique<CXTPReportRecordItem>();
    }
}

}  // namespace

CAuthMatchRecord::CAuthMatchRecord(const CAuthMatchReportCtrl& report)
    : m_report(report)
{
    const ReportDefinition& definition = report.GetRows().GetDefinition();
    // An item's index equals its column's position in the definition, and FieldOf relies on this.
    // The items fit only the definition in use now, so another one needs a new record.
    for (const ReportColumn& column : definition.columns)
        AddItem(MakeItem(column.field, definition.market));
}

CString CAuthMatchRecord::GetItemString(const CXTPReportRow& row, int item) const
{
    const auto cell = CellOf(row);
    return cell ? GetCellText(FieldOf(item), *cell) : CString();
}

void CAuthMatchRecord::GetItemMetrics(XTP_REPORTRECORDITEM_DRAWARGS* args, XTP_REPORTRECORDITEM_METRICS* metrics)
{
    const auto cell = CellOf(*args->pRow);
    if (!cell)
        return;
    const COrder& order = cell->order;
    const ReportField field = FieldOf(args->pColumn->GetItemIndex());
    metrics->strText = GetItemString(*args->pRow, args->pColumn->GetItemIndex());
    if (IsFigure(field))
        metrics->font = m_report.GetPaintManager()->m_figuresFont;

    switch (field) {
    case ReportField::Tick:
        // The casts in this switch rely on MakeItem, which creates the matching class for each of
        // these fields. A change there must be made here, too.
        static_cast<COrderTick*>(args->pItem)->Enable(cell->leg == RowLeg::First && CReportRows::CanBeChecked(order));
        args->pItem->SetChecked(order.isTicked);
        break;
    case ReportField::Buttons:
    case ReportField::Detail: static_cast<COrderButtons*>(args->pItem)->SetUp(*cell); break;
    case ReportField::Status: static_cast<COrderStatus*>(args->pItem)->SetUp(*cell, *metrics); break;
    case ReportField::Kind: metrics->clrForeground = GetSideColor(GetShownSide(*cell)); break;
    case ReportField::Product: args->pItem->SetTooltip(metrics->strText); break;
    case ReportField::Time: args->pItem->SetTooltip(order.createTime.Format("%Y/%m/%d %H:%M:%S")); break;
    default: break;
    }

    GetOrder().bs = order.GetNetSide();  // colours the row by the side of the whole order, also if it has two legs
    SetSignal(m_report.IsMarked(order));
    // Runs after the side and the signal have been set for this row, and before the colour for
    // outdated data, which has to replace any other.
    CStockTradeRec::GetItemMetrics(args, metrics);
    if (!m_report.GetWhyOutdated().empty()) {
        metrics->clrForeground = GetTheme().label;
        // The tooltips of these two columns are set anew above for each cell, so the reason
        // disappears from them once the data are current again.
        if (field == ReportField::Product || field == ReportField::Time)
            args->pItem->SetTooltip(m_report.GetWhyOutdated());
    }
}

std::optional<ReportCell> CAuthMatchRecord::CellOf(const CXTPReportRow& row) const
{
    const CReportRows& rows = m_report.GetRows();
    const auto data = rows.GetRecordData(row.GetIndex());
    if (!data)
        return std::nullopt;
    return ReportCell{*data->order, rows.GetDefinition().market, data->leg, m_report.GetReportStyle().trimsPrices};
}

ReportField CAuthMatchRecord::FieldOf(int item) const
{
    return m_report.GetRows().GetDefinition().columns[item].field;
}
