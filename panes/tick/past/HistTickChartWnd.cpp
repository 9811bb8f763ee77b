#include "panes/tick/past/HistTickChartWnd.h"

#include "panes/tick/board/Tables.h"
#include "panes/tick/chart/ChartDay.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/grid/FieldColors.h"
#include "ui/numbers/VolumeTexts.h"

namespace {

constexpr UINT IDS_NO_DATA_THAT_DAY = 63750;  // 此日期無資料
constexpr UINT IDS_LOADING = 40000;           // 資料讀取中..
constexpr UINT IDB_CALENDAR = 26075;
constexpr int BUTTON_SIDE = 22;
constexpr int TABLE_ROWS = 2;
constexpr int FEWEST_LINES_FOR_TABLE = 7;

// clang-format off
constexpr std::pair<int, UINT> TABLE_FIELDS[] = {
    {Field::Reference, 40008}, {Field::Change, 40001}, {Field::ChangePercent, 40002}, {Field::TotalVolume, 39006},  // 昨收 漲跌 漲跌幅 總量
    {Field::Open, 40010},      {Field::High, 40004},   {Field::Low, 40005},           {Field::Average, 40006},      // 開盤 最高 最低 均價
};
// clang-format on

class CPastDaySource : public CChartSource {
public:
    using CChartSource::CChartSource;

    bool HasSpecialTrades() const override { return false; }
    std::optional<TradeStatus> GetStatus() const override { return std::nullopt; }
    int GetDelayMinutes() const override { return 0; }

    // Makes the axis longer if the past day had trades outside today's trading hours.
    CTimeAxis MakeTimeAxis(int allowanceSecs) const override
    {
        CTimeAxis axis = CChartSource::MakeTimeAxis(allowanceSecs);
        for (const auto& [first, last] : GetSymbol().GetTimeSections()) {
            const int start = GetTrades()[first].time;
            const int end = GetTrades()[last].time;
            if (!axis.Contains(start) || !axis.Contains(end))
                axis.Include({{start - start % 60, end - end % 60}});
        }
        return axis;
    }
};

bool IsStock(const CStockAttr& symbol)
{
    return symbol.GetSymbolType() == SymbolType::Stock;
}

QuoteCell MakeDayCell(const CStockKey& day, int field, const CColorSet& colors)
{
    QuoteCell cell = MakeQuoteCell(day.GetID(), &day, field, colors);
    if (field == Field::Last) {
        cell.mark = QuoteCell::Mark::Letter;
        cell.markLetter = 's';
        cell.markColor = GetSignColor(colors, 0);
    }
    return cell;
}

const TickView<CHistTickChartWnd> view{TickKind::PastDay, IsStock};

}  // namespace

const MessageMap CHistTickChartWnd::s_messages{&CTickChartWnd::s_messages,
                                               {
                                                   {WM_CREATE, &CHistTickChartWnd::OnCreate},
                                                   {Command{ID_DATE_BUTTON}, &CHistTickChartWnd::OnDateButton},
                                                   {CDateTimeBtn::WM_DATE_CHOSEN, &CHistTickChartWnd::OnDateChosen},
                                               }};

void CHistTickChartWnd::OnSymbolChanged()
{
    m_dateButton.CloseCalendar();
    m_dateButton.ShowWindow(IsSupported() ? SW_SHOWNA : SW_HIDE);
    if (IsSupported()) {
        m_days = CHistDates::Load(*GetStockKey());
        if (std::exchange(m_symbolID, GetStockKey()->GetID()) != GetStockKey()->GetID())
            m_isDateChosen = false, m_loadedDate = 0;
        if (!m_isDateChosen)
            m_date = m_days.GetDefaultDate();
    }
    CTickChartWnd::OnSymbolChanged();
}

void CHistTickChartWnd::OnShowContent(bool shown)
{
    m_dateButton.CloseCalendar();
    CTickChartWnd::OnShowContent(shown);
}

// Ignores today's trades, but reloads when the list of days or a requested day has arrived.
void CHistTickChartWnd::OnNyDDataNotify(int event, const NyDNotify& notice, bool changed)
{
    if (changed && event == NyDEvent::PastDayLoaded)
        m_loadedDate = notice.As<TimeDetail>().date;
    if (changed
        && (event == NyDEvent::DBDataChange || event == NyDEvent::HistDataChange || event == NyDEvent::PastDayLoaded))
        OnSymbolChanged();
}

std::unique_ptr<CChartSource> CHistTickChartWnd::MakeSource(CStockKey& symbol)
{
    std::unique_ptr<CStockKey> day =
        IsSupported() && m_days.IsDateAvailable(m_date) ? symbol.GetHistDaily(m_date) : nullptr;
    return day && !day->GetTrades().empty() ? std::make_unique<CPastDaySource>(std::move(day)) : nullptr;
}

void CHistTickChartWnd::AdaptSettings(CTickModeData& copy) const
{
    const CTickModeData& pane = GetModeData();
    copy.ResetChartToPlain();
    copy.m_showAvgLine = true;
    copy.m_yScale = pane.m_yScale;
    copy.m_percent = pane.m_percent;
}

CRect CHistTickChartWnd::GetChartRect(const CChartDay&) const
{
    CRect rect = GetClientRect();
    if (rect.Height() >= FEWEST_LINES_FOR_TABLE * GetLineHeight())
        rect.bottom -= TABLE_ROWS * GetLineHeight() + Measure::cellPadding;
    rect.top += GetLineHeight() + Measure::cellPadding;
    return rect;
}

void CHistTickChartWnd::ComposeBands(CBoard& board, const CChartDay& day)
{
    const QuoteCellStyle style{GetColors(), GetModeData().GetFont(FontKind::Text),
                               GetModeData().GetFont(FontKind::BoldDigits)};
    AddTitleLine(board, day.GetSymbol(), style);
    if (GetChartRect(day).bottom < GetClientRect().bottom)
        AddInfoTable(board, day.GetSymbol(), style);
}

// Returns the text shown in place of the chart. A past day does not depend on the user's right to today's prices.
CString CHistTickChartWnd::GetNotice() const
{
    if (!IsSupported())
        return GetUnsupportedNotice();
    const bool isOnItsWay = m_days.IsDateAvailable(m_date) && m_loadedDate != m_date;
    return GetDay() ? CString() : LoadString(isOnItsWay ? IDS_LOADING : IDS_NO_DATA_THAT_DAY);
}

int CHistTickChartWnd::OnCreate(CREATESTRUCT*)
{
    m_dateButton.Create(this, ID_DATE_BUTTON, IDB_CALENDAR, Measure::smallIcon);
    m_dateButton.MoveWindow({2, 2, 2 + BUTTON_SIDE, 2 + BUTTON_SIDE});
    return 0;
}

void CHistTickChartWnd::OnDateButton()
{
    m_dateButton.OpenCalendar(m_date, m_days.GetFirstDate(), m_days.GetDefaultDate());
}

LRESULT CHistTickChartWnd::OnDateChosen(WPARAM, LPARAM date)
{
    m_isDateChosen = true;
    if (std::exchange(m_date, static_cast<int>(date)) != date)
        CTickChartWnd::OnSymbolChanged();
    return TRUE;
}

bool CHistTickChartWnd::IsSupported() const
{
    return GetStockKey() && IsStock(*GetStockKey()) && GetHost().IsKindSupported(GetKind());
}

int CHistTickChartWnd::GetLineHeight() const
{
    return GetModeData().GetFont(FontKind::Text).GetHeight() + 1;
}

void CHistTickChartWnd::AddTitleLine(CBoard& board, const CStockKey& day, const QuoteCellStyle& style) const
{
    CRect line(BUTTON_SIDE + 2 * Measure::cellPadding, 0, GetClientRect().right - Measure::cellPadding,
               GetLineHeight() + Measure::cellPadding);
    AddWords(board, line, Format("%d/%02d/%02d", YearOf(m_date), MonthOf(m_date), DayOf(m_date)),
             GetSymbolNameColor(day.GetID(), &GetColors()), style.digitFont);
    const auto cell = [&](int field) { return MakeDayCell(day, field, GetColors()); };
    AddHeadline(board, line,
                {{cell(Field::Time), 5},
                 {cell(Field::Last), 1},
                 {cell(Field::Change), 2},
                 {cell(Field::ChangePercent), 4, LoadString(IDS_UNIT_PERCENT)},
                 {cell(Field::TotalVolume), 3}},
                style);
}

void CHistTickChartWnd::AddInfoTable(CBoard& board, const CStockKey& day, const QuoteCellStyle& style) const
{
    std::vector<LabelledCell> fields;
    for (const auto& [field, label] : TABLE_FIELDS)
        fields.push_back({LoadString(label), MakeDayCell(day, field, GetColors())});
    CRect row = GetClientRect().Deflated(Measure::cellPadding, 2);
    row.top = row.bottom - TABLE_ROWS * GetLineHeight();
    row.bottom = row.top + GetLineHeight();
    AddFieldGrid(board, row, fields, std::ssize(fields) / TABLE_ROWS, style);
}
