#pragma once

#include "panes/tick/chart/TickChartWnd.h"
#include "panes/tick/past/DateTimeBtn.h"
#include "panes/tick/past/HistDates.h"

// The intraday chart of a past day of a stock, with date and close above and other figures below. It takes only the
// font from the pane's settings.
class CHistTickChartWnd : public CTickChartWnd {
public:
    static constexpr UINT ID_DATE_BUTTON = 1101;

    void OnSymbolChanged() override;
    void OnShowContent(bool shown) override;
    void OnNyDDataNotify(int event, const NyDNotify& notice, bool changed) override;
    // does nothing, because the other views show today and not this day
    void OnInspectPoint(const std::optional<ChartPlace>&) override {}

protected:
    std::unique_ptr<CChartSource> MakeSource(CStockKey& symbol) override;
    void AdaptSettings(CTickModeData& copy) const override;
    Menu GetChartMenu() const override { return Menu::None; }
    CRect GetChartRect(const CChartDay& day) const override;
    void ComposeBands(CBoard& board, const CChartDay& day) override;
    CString GetNotice() const override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnDateButton();
    LRESULT OnDateChosen(WPARAM, LPARAM date);

    bool IsSupported() const;
    int GetLineHeight() const;
    void AddTitleLine(CBoard& board, const CStockKey& day, const QuoteCellStyle& style) const;
    void AddInfoTable(CBoard& board, const CStockKey& day, const QuoteCellStyle& style) const;

    CDateTimeBtn m_dateButton;
    CHistDates m_days;
    CString m_symbolID;
    int m_date = 0;
    int m_loadedDate = 0;  // the last date that has arrived, with or without trades
    // true: the user chose m_date for this symbol; false: it changes with each new trading day.
    bool m_isDateChosen = false;
};
