/*
 * Lets the user choose what goes to a spreadsheet, through four dialogs that share one flow. Two
 * make live links through CMgrDde, the others write a table into a file once. OnOK checks the
 * input and calls the dialog's Send. If Send finds no data but IsOnItsWay tells that it is still
 * being loaded, the dialog locks its controls, looks again on a timer and then calls OnOK anew. So
 * Send must be able to run more than once.
 */
#include "settings/spreadsheet/SpreadsheetDialogs.h"

#include "app/FrameMgrInterface.h"
#include "app/StockMgrUtil.h"
#include "market/choosers/SearchSymbol.h"
#include "modules/common/Messages.h"
#include "modules/lists/SymbolListMgr.h"
#include "modules/lists/TitleMgr.h"
#include "modules/quotes/History.h"
#include "modules/spreadsheet/Spreadsheet.h"
#include "modules/utility/Frequency.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/DateTimeCtrl.h"
#include "platform/controls/Edit.h"
#include "platform/dialogs/DataExchange.h"

namespace {

constexpr UINT IDD_QUOTES = 23620, IDD_BARS = 23621, IDD_HISTORY = 23622, IDD_SERIES = 23623;

constexpr UINT IDS_DATE = 21320;     // 日期
constexpr UINT IDS_NO_DATA = 21312;  // 沒有符合條件的資料。
constexpr UINT IDS_HISTORY = 21313;  // 歷史資料
constexpr UINT IDS_LOADING = 40000;  // 資料讀取中..

constexpr int IDC_LIST = 1001, IDC_COLUMNS = 1002, IDC_SYMBOL = 1003, IDC_FREQUENCY = 1004, IDC_COUNT = 1005,
              IDC_FIRST_DATE = 1006, IDC_LAST_DATE = 1007, IDC_SERIES = 1008;

constexpr UINT_PTR TIMER = 1;
constexpr UINT LOOK_MS = 100;
constexpr int MOST_BARS = 5000;
// Economic figures can only be requested for a symbol, although they are the same for all. So any symbol will do.
constexpr const char* SYMBOL_OF_SERIES = "TSE.TW";

CComboBox& Combo(const CDialog& dialog, int id)
{
    return *dialog.GetDlgItemAs<CComboBox>(id);
}

Result<> Export(cstr title, const TextTable& table)
{
    const Result<Path> file = DDETA(title, table);
    return file ? Result<>() : file.error();
}

// Makes a live link to the quotes of a list.
class CQuoteLinkDlg : public CSpreadsheetDlg {
public:
    CQuoteLinkDlg(CMgrDde& links, CWnd* owner)
        : CSpreadsheetDlg(IDD_QUOTES, links, owner)
    {
    }

protected:
    BOOL OnInitDialog() override
    {
        CDialog::OnInitDialog();
        // m_lists and the combo box must keep the same order, because Send uses the selected entry
        // as an index.
        for (const ListType type : {ListType::User, ListType::Holdings})
            std::ranges::copy(GetStockMgr()->GetSymbolListMgr().GetLists(type), std::back_inserter(m_lists));
        for (const CSymbolList& list : m_lists)
            Combo(*this, IDC_LIST).AddString(list.GetDispName());
        for (const CVELTitle& columns : GetStockMgr()->GetTitleMgr().GetTitleList())
            Combo(*this, IDC_COLUMNS).AddString(columns.GetDispName());
        for (const int combo : {IDC_LIST, IDC_COLUMNS})
            Combo(*this, combo).SetCurSel(0);
        return TRUE;
    }

    Result<> Send() override
    {
        const int list = Combo(*this, IDC_LIST).GetCurSel();
        const CVELTitle* const columns = GetStockMgr()->GetTitleMgr().GetTitle(Combo(*this, IDC_COLUMNS).GetCurSel());
        // An empty combo box gives -1, so the sign is tested before the index is used.
        if (list < 0 || !columns || m_lists[list].GetSymbols().empty())
            return Error{IDS_NO_DATA, {}};
        // Id and name come first, as WithoutValues keeps the first two columns of quotes. The loop
        // skips fields up to Field::Name, so that the name does not come twice.
        std::vector<int> fields{Field::ID, Field::Name};
        for (int column = 0; column < columns->GetCount(); ++column) {
            if (const int field = columns->GetField(0, column); field > Field::Name)
                fields.push_back(field);
        }
        return m_links.AddQuotes(m_lists[list].name, m_lists[list].GetSymbols(), fields);
    }

private:
    std::vector<CSymbolList> m_lists;
};

// Makes a live link to the last bars of a symbol.
class CBarLinkDlg : public CSpreadsheetDlg {
public:
    CBarLinkDlg(CMgrDde& links, CWnd* owner)
        : CSpreadsheetDlg(IDD_BARS, links, owner)
    {
    }

protected:
    BOOL OnInitDialog() override
    {
        CDialog::OnInitDialog();
        FillFrequencies(FREQ_1_MIN);
        return TRUE;
    }

    void DoDataExchange(CDataExchange* exchange) override
    {
        // UpdateData in OnOK runs this. A count outside 1 to 5000 keeps the dialog open, and Send
        // is not called.
        DDX_Text(exchange, IDC_COUNT, m_count);
        DDV_MinMaxInt(exchange, m_count, 1, MOST_BARS);
    }

    Result<> Send() override
    {
        const std::optional<CString> symbol = AskSymbol();
        // The empty Error stands for a symbol that was not chosen; OnOK then stays silent.
        return symbol ? m_links.AddBars(*symbol, GetFrequency(), m_count) : Result<>(Error());
    }

private:
    int m_count = 100;
};

// Writes the finished bars of a symbol into a file, which is not updated later.
class CHistoryExportDlg : public CSpreadsheetDlg {
public:
    CHistoryExportDlg(CMgrDde& links, CWnd* owner)
        : CSpreadsheetDlg(IDD_HISTORY, links, owner)
    {
    }

protected:
    BOOL OnInitDialog() override
    {
        CDialog::OnInitDialog();
        FillFrequencies(FREQ_DAY);
        SetDates();
        return TRUE;
    }

    Result<> Send() override
    {
        const std::optional<CString> id = AskSymbol();
        // Sets up the member and not a local symbol, because IsOnItsWay asks for the history of
        // the same symbol after Send has returned.
        if (!id || !m_symbol.Setup(*id))
            return Error();
        m_symbol.UpdateQuote();
        const auto [first, last] = GetDates();
        const TextTable table = BarTable(m_symbol, GetFrequency(), first, last);
        // A single row is just the heading. Bars that are still being loaded give the same error
        // as bars that do not exist; OnOK tells them apart with IsOnItsWay.
        return table.size() > 1 ? Export(*id + "-" + LoadString(IDS_HISTORY), table) : Error{IDS_NO_DATA, {}};
    }

    bool IsOnItsWay() const override { return NyDLacksHistory(m_symbol.GetBaseAttr().handle, GetFrequency()); }

private:
    CStockKey m_symbol;
};

// Writes figures about the economy, commodities and raw materials into a file, which is not updated later.
class CSeriesExportDlg : public CSpreadsheetDlg {
public:
    CSeriesExportDlg(CMgrDde& links, CWnd* owner)
        : CSpreadsheetDlg(IDD_SERIES, links, owner)
    {
    }

protected:
    BOOL OnInitDialog() override
    {
        constexpr std::pair<int, int> tables[] = {{DataType::EconomicFigure, InfoTable::EconomicFigures},
                                                  {DataType::Commodity, InfoTable::Commodities},
                                                  {DataType::ForeignFutures, InfoTable::ForeignFutures},
                                                  {DataType::RawMaterial, InfoTable::RawMaterials}};
        CDialog::OnInitDialog();
        m_symbol.Setup(SYMBOL_OF_SERIES);
        m_symbol.UpdateQuote();
        for (const auto& [dataType, table] : tables) {
            for (const TextRow& row : CStockKey::GetInfoArray(table)) {
                // Rows without a key and a name are left out of both m_series and the combo box,
                // so that their indices stay in step.
                if (row.size() < 2)
                    continue;
                m_series.push_back({dataType, row[0], row[1]});
                Combo(*this, IDC_SERIES).AddString(row[1]);
            }
        }
        Combo(*this, IDC_SERIES).SetCurSel(0);
        SetDates();
        return TRUE;
    }

    Result<> Send() override
    {
        const int chosen = Combo(*this, IDC_SERIES).GetCurSel();
        if (chosen < 0)
            return Error{IDS_NO_DATA, {}};
        const Series& series = m_series[chosen];
        const auto [first, last] = GetDates();
        TextTable table{{LoadString(IDS_DATE), series.name}};
        // Uses the first frequency with records in the range: if there are none by day, it tries
        // weeks and then months. Once a record is added, the table has more than its heading and
        // the rest is skipped, so that frequencies do not mix in one file.
        for (const int frequency : frequencies) {
            if (table.size() > 1 || !m_symbol.IsTADataTypeSupported(series.dataType, frequency))
                continue;
            for (const TAData& record :
                 m_symbol.GetNewTAData(series.dataType, frequency, series.key, last, MOST_BARS)) {
                if (record.date >= first)
                    table.push_back({FormatDateCell(record.date), fmt::format("{:.10g}", record.values[0])});
            }
        }
        return table.size() > 1 ? Export(series.name, table) : Error{IDS_NO_DATA, {}};
    }

    bool IsOnItsWay() const override
    {
        const int chosen = Combo(*this, IDC_SERIES).GetCurSel();
        // Waits until no supported frequency lacks data. If the wait ended with the first to come,
        // Send could settle for weeks or months while the days were still missing.
        return chosen >= 0 && std::ranges::any_of(frequencies, [&](int frequency) {
                   const Series& series = m_series[chosen];
                   return m_symbol.IsTADataTypeSupported(series.dataType, frequency)
                          && NyDLacksHistory(m_symbol.GetBaseAttr().handle, frequency, series.dataType, series.key);
               });
    }

private:
    static constexpr int frequencies[] = {FREQ_DAY, FREQ_WEEK, FREQ_MONTH};

    struct Series {
        int dataType;
        CString key, name;
    };

    CStockKey m_symbol;
    std::vector<Series> m_series;
};

}  // namespace

const MessageMap CSpreadsheetDlg::s_messages{&CDialog::s_messages, {{WM_TIMER, &CSpreadsheetDlg::OnTimer}}};

// Returns null for a command that has no dialog here.
std::unique_ptr<CSpreadsheetDlg> CSpreadsheetDlg::Make(UINT command, CMgrDde& links, CWnd* owner)
{
    switch (command) {
    case SpreadsheetCommand::Quotes: return std::make_unique<CQuoteLinkDlg>(links, owner);
    case SpreadsheetCommand::Bars: return std::make_unique<CBarLinkDlg>(links, owner);
    case SpreadsheetCommand::History: return std::make_unique<CHistoryExportDlg>(links, owner);
    case SpreadsheetCommand::Series: return std::make_unique<CSeriesExportDlg>(links, owner);
    default: return nullptr;
    }
}

void CSpreadsheetDlg::OnOK()
{
    if (!UpdateData())
        return;
    const Result<> sent = Send();
    // No data can also mean not yet; then no error is shown, and the dialog stays open until
    // OnTimer calls OnOK again.
    if (!sent && sent.error().textId == IDS_NO_DATA && IsOnItsWay())
        return StartWaiting();
    // without an error text, the user has cancelled, and there is nothing to tell
    if (!sent && sent.error().textId == 0)
        return;
    if (!sent)
        ShowError(this, sent.error());
    // closes the dialog if the file was written; an error with a detail only means that it could not be opened
    if (sent || !sent.error().detail.empty())
        CDialog::OnOK();
}

// Disables all buttons but Cancel while the dialog waits for data.
void CSpreadsheetDlg::StartWaiting()
{
    // The input must not change meanwhile, since IsOnItsWay and the next Send read it again.
    EnableAllBut(IDCANCEL, false);
    m_okText = GetDlgItemText(IDOK);
    SetDlgItemText(IDOK, LoadString(IDS_LOADING));
    SetTimer(TIMER, LOOK_MS);
}

void CSpreadsheetDlg::OnTimer(UINT_PTR)
{
    // There is no time limit; the user can end the wait with Cancel.
    if (IsOnItsWay())
        return;
    // All of this must come before OnOK, which may start another wait. StartWaiting would then
    // save the loading text as the button's own, and a later KillTimer would end the new wait. A
    // message shown by OnOK would also let the old timer fire again.
    KillTimer(TIMER);
    SetDlgItemText(IDOK, m_okText);
    EnableAllBut(IDCANCEL, true);
    OnOK();
}

void CSpreadsheetDlg::EnableAllBut(int id, bool enable) const
{
    // All children get the same state, so a control that a dialog has disabled itself would be
    // enabled after a wait.
    for (const HWND handle : GetChildren()) {
        if (CWnd* child = FromHandle(handle); child->GetDlgCtrlID() != id)
            child->EnableWindow(enable);
    }
}

std::optional<CString> CSpreadsheetDlg::AskSymbol()
{
    return ResolveSymbolInEdit(*GetDlgItemAs<CEdit>(IDC_SYMBOL), this);
}

void CSpreadsheetDlg::FillFrequencies(int chosen) const
{
    CComboBox& combo = Combo(*this, IDC_FREQUENCY);
    for (const CFrequencyUtility::Row& row : CFrequencyUtility::ALL) {
        // The code is kept as item data, because the rows left out make an entry's position differ
        // from its row in ALL. `chosen` must be a code that is kept; otherwise nothing is
        // selected, and GetFrequency has no entry to read.
        if (row.code != FREQ_TICK && !CFrequencyUtility::IsAdjustDWM(row.code)) {
            const int item = combo.AddString(CFrequencyUtility::GetKChartString(row.code));
            combo.SetItemData(item, row.code);
            if (row.code == chosen)
                combo.SetCurSel(item);
        }
    }
}

int CSpreadsheetDlg::GetFrequency() const
{
    const CComboBox& combo = Combo(*this, IDC_FREQUENCY);
    return static_cast<int>(combo.GetItemData(combo.GetCurSel()));
}

void CSpreadsheetDlg::SetDates() const
{
    // The range starts as the 365 days up to today by the server's clock: on 2026/03/05 the first
    // date is 2025/03/05.
    const CTime today = GetFrameMgr()->GetServerTime();
    for (const int picker : {IDC_FIRST_DATE, IDC_LAST_DATE})
        GetDlgItem(picker)->ModifyStyle(DTS_TIMEFORMAT, DTS_SHORTDATEFORMAT);
    GetDlgItemAs<CDateTimeCtrl>(IDC_FIRST_DATE)->SetTime(CTime(AddDays(today.GetDate(), -365), 0));
    GetDlgItemAs<CDateTimeCtrl>(IDC_LAST_DATE)->SetTime(today);
}

std::pair<int, int> CSpreadsheetDlg::GetDates() const
{
    // Returns numbers such as 20260305, which can be compared directly with the dates of bars. If
    // the first date is after the last, no bar fits, and the export of history ends with the error
    // for no data.
    return {GetDlgItemAs<CDateTimeCtrl>(IDC_FIRST_DATE)->GetTime().GetDate(),
            GetDlgItemAs<CDateTimeCtrl>(IDC_LAST_DATE)->GetTime().GetDate()};
}
