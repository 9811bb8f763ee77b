#pragma once

#include "modules/trade/logic/WindowQuery.h"
#include "trade/frame/TradeWindows.h"
#include "ui/widgets/TopMostDlg.h"

// The quotas of the day in a ruled table: overall, for margin purchases and for short sales.
class CQueryQuotaWnd : public CWnd {
public:
    static constexpr int rowCount = 3, valuesInRow = 3;
    using Values = std::array<CString, rowCount * valuesInRow>;

    void ShowValues(Values values);
    void ShowFailure(cstr text);

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void DrawRow(CDC& dc, int row, CRect rect) const;

    Values m_values;
    CString m_failure;
};

// Shows the quotas of a securities account, which it asks the broker for.
class CQueryQuotaDlg : public CTopMostDlg, public ITradeWindow {
public:
    enum Control : int { Table = 659, Query = 1101, Heading = 1151, Accounts = 26139 };

    void ShowOver(CWnd& frame);  // hides the dialog when it is shown

    void Open(IMainFrame& frame) override;
    void OnTradeAccounts(cstr tsid, TradeAccounts news) override;
    CWnd* GetWindow() override { return m_hWnd ? this : nullptr; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void RunQuery();
    void ClearValues();  // clears the figures, and ends a running query
    void OnAnswer(WPARAM, LPARAM cookie);

    void FillAccounts();
    bool ShowResultXml(cstr xml);

    CQueryQuotaWnd m_table;
    std::vector<CString> m_accountIds;  // account of each entry in the list
    CWindowQuery m_query;
};
