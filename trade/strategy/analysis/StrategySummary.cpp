/*
 * Shows the figures of one analysed combination in a list of ten rows and four columns: results
 * with their captions on the left, Greeks, neutral ratio and margin on the right. Create writes
 * the captions once. ShowFigures later replaces just the texts of the two value columns, so both
 * must go through the rows in the same order. OnSize divides the list's width among the columns.
 */
#include "trade/strategy/analysis/StrategySummary.h"

#include "platform/controls/Edit.h"
#include "platform/controls/ListCtrl.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_SUMMARY = 346;
constexpr UINT ID_RECALCULATE = 759;
constexpr UINT IDS_FIGURES_BASE = 37339;   // 權利金收付 ... 報酬 / 風險比例
constexpr UINT IDS_NEUTRAL_RATIO = 37371;  // Delta中性比率
constexpr UINT IDS_MARGIN = 25700;         // 預估保證金

enum Column { Caption, Value, GreekCaption, GreekValue, ColumnCount };
// The Greeks fill the right-hand columns from row 0 downwards. They must end before row 6, or the
// ratio and the margin would overwrite them.
constexpr int figureCount = 10, indexRow = 1, neutralRatioRow = 6, marginRow = 7;
// width of each column, as a percentage of the list's width
constexpr int columnShares[ColumnCount] = {27, 32, 23, 18};
constexpr const char* noValue = "--";

// The order is that of the captions from IDS_FIGURES_BASE on. The second text stays empty because
// ShowFigures puts the index price there.
std::array<CString, figureCount> FormatFigures(const OptionCalcEng::StatData& stat)
{
    return {FormatFigure(stat.premium, 2),
            {},
            FormatFigure(stat.expectedReturn, 2),
            FormatBreakEvens(stat.breakEvens),
            FormatFigure(stat.profitChance * 100, 2) + "%",
            FormatFigure(stat.profitTarget, 0),
            FormatFigure(stat.profitTargetPrice, 0),
            FormatRisk(stat, 0),
            stat.isRiskUnlimited ? noValue : FormatFigure(stat.maxRiskPrice, 0),
            FormatRewardToRisk(stat, 2)};
}

}  // namespace

const MessageMap CStrategySummary::s_messages{
    &CXTResizeDialog::s_messages,
    {
        {WM_SIZE, &CStrategySummary::OnSize},
        {ControlEvent{EN_CHANGE, CRangesSpin::ID_FIELD}, &CStrategySummary::OnRangesTyped},
        {Command{ID_RECALCULATE}, &CStrategySummary::OnRecalculate},
        {Notification{LVN_ITEMCHANGING, ID_FIGURES}, &CStrategySummary::OnSelecting},
    }};

bool CStrategySummary::Create(CWnd& parent, std::function<void()> recalculate)
{
    m_recalculate = std::move(recalculate);
    if (!CDialog::Create(IDD_SUMMARY, &parent))
        return false;
    // Taken before any layout changes the size, so this is the height that the template asks for.
    m_idealHeight = GetClientRect().Height();
    m_ranges.Attach(*this, CRangesSpin::Typing::KeptInRange);
    SetResize(ID_FIGURES, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(ID_RECALCULATE, SZ_TOP_RIGHT, SZ_TOP_RIGHT);

    CListCtrl& list = *GetDlgItemAs<CListCtrl>(ID_FIGURES);
    list.ModifyStyle(0, LVS_NOCOLUMNHEADER);
    for (int column = 0; column < ColumnCount; ++column)
        list.InsertColumn(column, "", column == Value || column == GreekValue ? LVCFMT_RIGHT : LVCFMT_LEFT);
    for (int row = 0; row < figureCount; ++row)
        list.InsertItem(row, LoadString(IDS_FIGURES_BASE + row));
    // The first value kind is skipped here and in ShowFigures. Both loops must skip the same one,
    // or values would stand beside the wrong captions.
    for (int row = 0; const CAnaList::ValueKind& greek : CAnaList::GetValueKinds().subspan(1))
        list.SetItemText(row++, GreekCaption, LoadString(greek.nameId));
    list.SetItemText(neutralRatioRow, GreekCaption, LoadString(IDS_NEUTRAL_RATIO));
    list.SetItemText(marginRow, GreekCaption, LoadString(IDS_MARGIN));
    ShowWindow(SW_SHOWNA);
    return true;
}

void CStrategySummary::ShowFigures(const CAnaList& model)
{
    CListCtrl& list = *GetDlgItemAs<CListCtrl>(ID_FIGURES);
    const auto& result = model.result;
    // Without a result, default figures are formatted just to have an array; the loop below shows
    // "--" instead.
    const auto figures = FormatFigures(result ? result->stat : OptionCalcEng::StatData());
    for (int row = 0; row < figureCount; ++row)
        list.SetItemText(row, Value, result ? figures[row] : noValue);

    CString indexText;
    const double index = m_index.GetPrice(&indexText);
    list.SetItemText(indexRow, Value, indexText);

    // The Greeks are read from the last line of the result, at the point found for the current
    // index price. Gamma gets four decimals because a value such as 0.0012 would show as 0.00 with
    // two.
    const int point = result ? model.FindPoint(index) : 0;
    for (int row = 0; const CAnaList::ValueKind& greek : CAnaList::GetValueKinds().subspan(1)) {
        const int decimals = greek.value == &OptionCalcEng::Point::gamma ? 4 : 2;
        list.SetItemText(row++, GreekValue,
                         result ? FormatFigure(result->lines.back()[point].*greek.value, decimals) : noValue);
    }
    const auto ratio = result ? model.GetDeltaNeutralRatio(point) : std::nullopt;
    list.SetItemText(neutralRatioRow, GreekValue, ratio ? FormatFigure(*ratio, 2) : noValue);
    list.SetItemText(marginRow, GreekValue, result ? FormatFigure(EstimateMargin(model.legs), 0) : noValue);
}

void CStrategySummary::OnSize(UINT type, int cx, int cy)
{
    CXTResizeDialog::OnSize(type, cx, cy);
    // WM_SIZE can arrive while the dialog is being created, before the list exists.
    auto* list = GetDlgItemAs<CListCtrl>(ID_FIGURES);
    if (!list)
        return;
    // Shrinks all columns first. Otherwise the list might show a scroll bar for the old widths, which makes its client
    // area smaller.
    for (int column = 0; column < ColumnCount; ++column)
        list->SetColumnWidth(column, 0);
    const int width = list->GetClientRect().Width();
    // The shares add up to 100 and each width is rounded down, so the columns fit without a
    // horizontal scroll bar. A width of 400 gives 108, 128, 92 and 72.
    for (int column = 0; column < ColumnCount; ++column)
        list->SetColumnWidth(column, width * columnShares[column] / 100);
}
