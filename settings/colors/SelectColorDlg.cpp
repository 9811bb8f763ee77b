#include "settings/colors/SelectColorDlg.h"

#include "modules/lists/TitleMgr.h"
#include "modules/login/Login.h"
#include "modules/records/StockKey.h"
#include "platform/controls/ControlLook.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/grid/QuoteCell.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDD_SELECT_COLORS = 21950;
constexpr UINT IDS_SYMBOL_COLORS = 21971;    // 商品名稱顏色
constexpr UINT IDS_FIELD_COLORS = 21972;     // 欄位名稱顏色
constexpr UINT IDS_NAME = 21973;             // 名稱
constexpr UINT IDS_STYLE_NAME_BASE = 21974;  // 黑底, and the other five
constexpr UINT IDS_SAMPLE_DEFAULT = 21980;   // 預設
constexpr UINT IDS_SAMPLE_OWN = 21981;       // 自訂
constexpr UINT IDS_SAMPLE_UP = 21982;        // 漲
constexpr UINT IDS_SAMPLE_DOWN = 21983;      // 跌

constexpr int NAME_WIDTH = 150;
constexpr int SAMPLE_WIDTH = 92;
constexpr int CHEVRON_WIDTH = 18;

static_assert(CColorListCtrl::RED_OR_GREEN == FIELD_COLOR_BY_TREND);
static_assert(CColorListCtrl::GREEN_OR_RED == FIELD_COLOR_BY_REVERSED_TREND);

}  // namespace

const MessageMap CSelectColorDlg::s_messages{
    &CDialog::s_messages,
    {
        {Command{IDC_DEFAULT, IDC_BY_REVERSED_TREND}, &CSelectColorDlg::OnRowButton},
    }};

CSelectColorDlg::CSelectColorDlg(Subject subject, CWnd* owner)
    : CDialog(IDD_SELECT_COLORS, owner)
    , m_subject(std::move(subject))
{
    m_samples.m_defaultColor = m_subject.defaultColor;
}

BOOL CSelectColorDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    SetWindowText(LoadString(m_subject.captionId));
    ShowDlgItem(IDC_BY_TREND, m_subject.mayFollowTrend);
    ShowDlgItem(IDC_BY_REVERSED_TREND, m_subject.mayFollowTrend);

    m_samples.SetPalette(CColorSet::GetPalette(0));
    m_samples.InsertColumn(0, LoadString(IDS_NAME), LVCFMT_LEFT, NAME_WIDTH);
    for (int style = 0; style < colorStyleCount; ++style) {
        m_samples.InsertColumn(style + 1, LoadString(IDS_STYLE_NAME_BASE + style), LVCFMT_LEFT, SAMPLE_WIDTH);
        m_samples.SetColorColumn(style + 1);
    }
    for (const Row& row : m_subject.rows)
        AddRow(row);
    m_samples.SelectItem(0);
    return TRUE;
}

void CSelectColorDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_COLORS, m_samples);
}

// Saves the colours in the table. The settings keep all other colours.
void CSelectColorDlg::OnOK()
{
    UserColors& stored = GetSysParam().*m_subject.stored;
    for (int index = 0; const Row& row : m_subject.rows) {
        UserColors::mapped_type colors;
        for (int style = 0; style < colorStyleCount; ++style)
            colors[style] = m_samples.GetCellColor(index, style + 1);
        if (colors == UserColors::mapped_type())
            stored.erase(row.number);
        else
            stored[row.number] = colors;
        ++index;
    }
    GetSysParam().Save();
    VELSCall("", -1, VelsCall::ColorsChanged, "");
    CDialog::OnOK();
}

// Sets the colour of the selected row, in all styles, after a click on one of the buttons below the table.
void CSelectColorDlg::OnRowButton(UINT id)
{
    constexpr COLORREF choices[] = {CColorListCtrl::WHITE_OR_BLACK, FIELD_COLOR_BY_TREND,
                                    FIELD_COLOR_BY_REVERSED_TREND};
    const int index = m_samples.GetNextItem(-1, LVNI_SELECTED);
    for (int style = 0; style < colorStyleCount; ++style)
        m_samples.SetCellColor(index, style + 1, choices[id - IDC_DEFAULT]);
}

void CSelectColorDlg::AddRow(const Row& row)
{
    const int index = m_samples.InsertItem(m_samples.GetItemCount(), row.name);
    const UserColors& stored = GetSysParam().*m_subject.stored;
    const auto found = stored.find(row.number);
    for (int style = 0; found != stored.end() && style < colorStyleCount; ++style)
        m_samples.SetCellColor(index, style + 1, found->second[style].value_or(CColorListCtrl::WHITE_OR_BLACK));
}

// Draws the sample with the colours of the column's style.
void CSelectColorDlg::CSamples::DrawCell(CDC& dc, int index, int column, const CRect& cell)
{
    if (column == 0)
        return CColorListCtrl::DrawCell(dc, index, column, cell);
    CColorSet colors;
    colors.ApplyStyle(column - 1);
    const COLORREF ground = colors.GetColor(Color::BG);
    CRect area = cell.Deflated(1, 1);
    dc.FillSolidRect(area, ground);
    DrawChevron(dc, TakeRight(area, CHEVRON_WIDTH), Direction::Down, colors.GetColor(Color::HeadingText));

    const auto write = [&](UINT textId, COLORREF color, const CRect& place, UINT alignment) {
        dc.SetTextColor(color);
        dc.DrawText(LoadString(textId), place, DT_CELL | alignment);
    };
    const std::optional<COLORREF> chosen = GetCellColor(index, column);
    if (chosen == FIELD_COLOR_BY_TREND || chosen == FIELD_COLOR_BY_REVERSED_TREND) {
        const int sense = chosen == FIELD_COLOR_BY_TREND ? 1 : -1;
        write(IDS_SAMPLE_UP, GetSignColor(colors, sense), TakeLeft(area, area.Width() / 2), DT_RIGHT);
        write(IDS_SAMPLE_DOWN, GetSignColor(colors, -sense), area, DT_LEFT);
    } else if (chosen) {
        write(IDS_SAMPLE_OWN, colors.ReadableOn(ground, *chosen), area, DT_CENTER);
    } else {
        write(IDS_SAMPLE_DEFAULT, colors.GetColor(m_defaultColor), area, DT_CENTER);
    }
}

CSelectFieldColorDlg::CSelectFieldColorDlg(CWnd* owner)
    : CSelectColorDlg({IDS_FIELD_COLORS, Fields(), &SysParamValues::FieldColor, Color::Text, true}, owner)
{
}

// Returns all fields except names, whose colours are set in another dialog.
std::vector<CSelectColorDlg::Row> CSelectFieldColorDlg::Fields()
{
    std::vector<Row> rows;
    for (const int field : CVELTitleMgr::GetNamedFields()) {
        if (!IsNameField(field))
            rows.push_back({field, CVELTitleMgr::GetFieldName(field)});
    }
    return rows;
}

CSelectSymbolColorDlg::CSelectSymbolColorDlg(CWnd* owner)
    : CSelectColorDlg({IDS_SYMBOL_COLORS, SymbolClasses(), &SysParamValues::SymbolColor, Color::SymbolIDName}, owner)
{
}

std::vector<CSelectColorDlg::Row> CSelectSymbolColorDlg::SymbolClasses()
{
    std::vector<Row> rows;
    for (const TextRow& texts : CStockKey::GetInfoArray(InfoTable::ColorClasses)) {
        if (!texts.empty())
            rows.push_back({ToInt(texts.front()), texts.back()});
    }
    return rows;
}
