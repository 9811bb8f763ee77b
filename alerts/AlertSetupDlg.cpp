#include "alerts/AlertSetupDlg.h"

#include "app/StockMgrUtil.h"
#include "app/symbols/SymbolText.h"
#include "market/choosers/SearchSymbol.h"
#include "modules/alerts/AlertConditions.h"
#include "modules/common/Messages.h"
#include "modules/quotes/Connection.h"
#include "modules/records/StockAttr.h"
#include "platform/resources/Resources.h"

namespace {

constexpr UINT IDD_ALERT_SETUP = 46100;
constexpr int IDC_ADD = 1101, IDC_CHANGE = 1102, IDC_DELETE = 1103, IDC_SEARCH = 1104;
constexpr int IDC_SYMBOL = 1121, IDC_VALUE = 1122, IDC_NAME = 1123;
constexpr int IDC_TEST = 1131, IDC_REPEAT = 1132, IDC_SOUND = 1133, IDC_LIST = 1141, IDC_POP_UP = 1161;

constexpr UINT IDS_REPEAT_BASE = 46110;      // 僅一次, and one for each further AlertRepeat
constexpr UINT IDS_HOW_OFTEN = 46120;        // 觸發次數
constexpr UINT IDS_STATE = 46121;            // 狀態
constexpr UINT IDS_WATCHING = 46122;         // 監控中
constexpr UINT IDS_TRIGGERED = 46123;        // 已觸發
constexpr UINT IDS_SWITCHED_OFF = 46124;     // 已停用
constexpr UINT IDS_DEFAULT_SOUND = 46125;    // 預設音效
constexpr UINT IDS_EXPIRED = 46127;          // 已到期
constexpr UINT IDS_NOT_POSITIVE = 46128;     // 請輸入大於 0 的數值。
constexpr UINT IDS_ASK_DROP = 46130;         // 輸入中的警示尚未新增，要放棄嗎？
constexpr UINT IDS_ASK_DROP_CHANGE = 46131;  // 警示的變更尚未儲存，要放棄嗎？
constexpr UINT IDS_ALERT_NAME = 64102;       // 警示名稱
constexpr UINT IDS_CONDITION = 64124;        // 警示條件
constexpr UINT IDS_SYMBOL = 64135;           // 商品

enum Column { Symbol, Condition, Name, Repeat, State };
constexpr std::pair<UINT, int> columns[] = {
    {IDS_SYMBOL, 206}, {IDS_CONDITION, 146}, {IDS_ALERT_NAME, 114}, {IDS_HOW_OFTEN, 80}, {IDS_STATE, 70}};

constexpr int LONGEST_NAME = 40;

UINT StateTextOf(const AlertDefinition& alert)
{
    if (alert.isEnabled) {
        if (CStaticKey(alert.symbol).HasExpired())
            return IDS_EXPIRED;
        const int tradingDate = GetAlertMgr() ? GetAlertMgr()->GetTradingDate(alert.symbol) : 0;
        const int today = tradingDate != 0 ? tradingDate : NyDGetServerDate();
        const bool isDoneForToday =
            alert.repeat == AlertRepeat::OnceADay && alert.triggerDate != 0 && alert.triggerDate >= today;
        return isDoneForToday ? IDS_TRIGGERED : IDS_WATCHING;
    }
    return alert.repeat == AlertRepeat::Once && alert.triggerDate != 0 ? IDS_TRIGGERED : IDS_SWITCHED_OFF;
}

std::set<CString> SoundsIn(const Path& folder)
{
    std::set<CString> names;
    std::error_code noFolder;
    for (const Path& file : std::filesystem::directory_iterator(folder, noFolder)) {
        if (EqualsNoCase(file.extension().string(), ".wav"))
            names.insert(file.filename().string());
    }
    return names;
}

bool MayBeNegative(const AlertDefinition& alert)
{
    const AlertKind& kind = KindOf(alert.test);
    return kind.field == Field::ChangePercent || (kind.IsPrice() && CStaticKey(alert.symbol).IsSpread());
}

}  // namespace

const MessageMap CAlertSetupDlg::s_messages{
    &CDialog::s_messages,
    {
        {Command{IDC_ADD}, &CAlertSetupDlg::OnAdd},
        {Command{IDC_CHANGE}, &CAlertSetupDlg::OnChange},
        {Command{IDC_DELETE}, &CAlertSetupDlg::OnDelete},
        {Command{IDC_SEARCH}, &CAlertSetupDlg::OnSearch},
        {ControlEvent{EN_CHANGE, IDC_SYMBOL}, &CAlertSetupDlg::OnSymbolChanged},
        {ControlEvent{CBN_SELCHANGE, IDC_TEST}, &CAlertSetupDlg::OnTestChosen},
        {Notification{LVN_ITEMCHANGED, IDC_LIST}, &CAlertSetupDlg::OnRowChanged},
        {WM_ALERTS_CHANGED, &CAlertSetupDlg::TakeTriggers},
    }};

CAlertSetupDlg::CAlertSetupDlg(IAlertMgr& manager, AlertSetupRequest request, CWnd* owner)
    : CDialog(IDD_ALERT_SETUP, owner)
    , m_manager(manager)
    , m_request(std::move(request))
    , m_folder(manager.GetDataFolder())
    , m_before(manager.GetAlerts())
    , m_alerts(m_before)
{
}

BOOL CAlertSetupDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    m_manager.AddNotifyWnd(m_hWnd);
    m_list.ModifyStyle(0, LVS_SINGLESEL | LVS_NOSORTHEADER);
    m_list.SetExtendedStyle(LVS_EX_CHECKBOXES);
    for (int index = 0; const auto& [titleId, width] : columns)
        m_list.InsertColumn(index++, LoadString(titleId), LVCFMT_LEFT, width);
    for (int row = 0; row < std::ssize(m_alerts); ++row)
        ShowRow(row);
    FillChoices();
    GetDlgItemAs<CEdit>(IDC_NAME)->SetLimitText(LONGEST_NAME);

    ShowInForm({.symbol = m_request.symbol});
    ProposeValue(m_request.price);
    m_untouchedForm = GetFormState();
    EnableButtons();
    GotoDlgCtrl(GetDlgItem(m_request.symbol.empty() ? IDC_SYMBOL : IDC_VALUE));
    return FALSE;
}

void CAlertSetupDlg::DoDataExchange(CDataExchange* exchange)
{
    DDX_Control(exchange, IDC_LIST, m_list);
    DDX_Control(exchange, IDC_SYMBOL, m_symbol);
    DDX_Control(exchange, IDC_VALUE, m_value);
    DDX_Control(exchange, IDC_TEST, m_test);
    DDX_Control(exchange, IDC_REPEAT, m_repeat);
    DDX_Control(exchange, IDC_SOUND, m_sound);
}

// Stores all alerts, and the one in the form. If the form has another symbol than the selected row, it becomes a new
// alert: only the button 修改 changes the symbol of a row.
void CAlertSetupDlg::OnOK()
{
    const int row = GetChosenRow();
    const bool isOfRow = row >= 0 && ResolveSymbolText(GetDlgItemText(IDC_SYMBOL)) == m_alerts[row].symbol;
    if (HasEntry() && !StoreForm(isOfRow ? row : -1))
        return;
    TakeTriggers();
    if (m_manager.GetDataFolder() == m_folder)
        m_manager.SetAlerts(m_alerts);
    EndDialog(IDOK);
}

void CAlertSetupDlg::OnAdd()
{
    StoreForm(-1);
}

void CAlertSetupDlg::OnChange()
{
    StoreForm(GetChosenRow());
}

// Deletes the selected alert, and then selects no row: the second click of a double click would otherwise delete the
// next alert, too.
void CAlertSetupDlg::OnDelete()
{
    const int row = GetChosenRow();
    if (row < 0)
        return;
    m_list.DeleteItem(row);
    m_alerts.erase(m_alerts.begin() + row);
    m_formRow = -1;
    m_untouchedForm = GetFormState();
    EnableButtons();
}

void CAlertSetupDlg::OnSearch()
{
    if (const std::optional<CString> id = AskForSymbol(this, GetDlgItemText(IDC_SYMBOL)))
        SetDlgItemText(IDC_SYMBOL, GetSymbolInfoText(*id).value_or(*id));
}

// Clears a proposed price that the user has not changed, since it belongs to the former symbol.
void CAlertSetupDlg::OnSymbolChanged()
{
    if (m_wasForPrice && std::ranges::count(m_untouchedForm, GetDlgItemText(IDC_VALUE)) > 0)
        ProposeValue(std::nullopt);
}

// Clears the value when it was a price and the new condition needs a volume or a percentage, or the other way round.
void CAlertSetupDlg::OnTestChosen()
{
    const AlertKind& kind = GetAlertKinds()[m_test.GetCurSel()];
    EnableDlgItem(IDC_VALUE, kind.HasValue());
    if (std::exchange(m_wasForPrice, kind.IsPrice()) != kind.IsPrice() || !kind.HasValue())
        ProposeValue(std::nullopt);
}

void CAlertSetupDlg::OnRowChanged(NMLISTVIEW* change)
{
    AlertDefinition& alert = m_alerts[change->iItem];
    if (const bool isChecked = m_list.GetCheck(change->iItem); isChecked != alert.isEnabled) {
        alert.isEnabled = isChecked;
        alert.triggerDate = 0;
        m_tickedRow = change->iItem;
        ShowRow(change->iItem);
    }
    if (change->uNewState & ~change->uOldState & LVIS_SELECTED) {
        if (!HasEntry())
            ShowChosenRow();
        else if (change->iItem != m_formRow)
            PostCall(m_hWnd, [this] { LeaveTypedForm(); });  // posted, since the same click may also tick the row
    }
    EnableButtons();
}

// When the user selects another row, asks whether to drop what he has typed into the form. A click that only ticks a
// row leaves the form as it is.
void CAlertSetupDlg::LeaveTypedForm()
{
    if (GetChosenRow() < 0)
        return;
    const bool isTick = std::exchange(m_tickedRow, -1) == GetChosenRow();
    if (!isTick && AskUser(this, LoadString(m_formRow < 0 ? IDS_ASK_DROP : IDS_ASK_DROP_CHANGE)))
        return ShowChosenRow();
    m_list.SetItemState(-1, 0, LVIS_SELECTED);
    if (m_formRow >= 0)
        m_list.SelectItem(m_formRow);
    EnableButtons();
}

void CAlertSetupDlg::ShowChosenRow()
{
    m_tickedRow = -1;
    m_formRow = GetChosenRow();
    if (m_formRow < 0)
        return;
    ShowInForm(m_alerts[m_formRow]);
    m_untouchedForm = GetFormState();
}

void CAlertSetupDlg::FillChoices()
{
    for (const AlertKind& kind : GetAlertKinds())
        m_test.AddString(LoadString(kind.textId));
    for (int repeat = 0; repeat <= static_cast<int>(AlertRepeat::Always); ++repeat)
        m_repeat.AddString(LoadString(IDS_REPEAT_BASE + repeat));
    m_sound.AddString(LoadString(IDS_DEFAULT_SOUND));
    for (cstr name : SoundsIn(m_manager.GetSoundFolder()))
        m_sound.AddString(name);
}

void CAlertSetupDlg::ShowInForm(const AlertDefinition& alert)
{
    SetDlgItemText(IDC_SYMBOL, GetSymbolInfoText(alert.symbol).value_or(alert.symbol));
    m_test.SetCurSel(static_cast<int>(alert.test));
    OnTestChosen();
    if (KindOf(alert.test).HasValue())
        ProposeValue(alert.value);
    SetDlgItemText(IDC_NAME, alert.name);
    m_repeat.SetCurSel(static_cast<int>(alert.repeat));
    const int sound = alert.sound.empty() ? 0 : m_sound.FindStringExact(-1, alert.sound);
    // If the box lacks the alert's sound, adds its name: the user may have the file only on another computer.
    m_sound.SetCurSel(sound < 0 ? m_sound.AddString(alert.sound) : sound);
    CheckDlgButton(IDC_POP_UP, alert.popsUp);
}

void CAlertSetupDlg::ProposeValue(std::optional<double> value)
{
    SetDlgItemText(IDC_VALUE, value ? fmt::format("{}", *value) : "");
}

std::vector<CString> CAlertSetupDlg::GetFormState() const
{
    std::vector<CString> state = {std::to_string(IsDlgButtonChecked(IDC_POP_UP))};
    for (const int id : {IDC_SYMBOL, IDC_TEST, IDC_VALUE, IDC_NAME, IDC_REPEAT, IDC_SOUND})
        state.push_back(GetDlgItemText(id));
    return state;
}

// True if the form holds an alert that is not stored yet.
bool CAlertSetupDlg::HasEntry() const
{
    const CString symbol = GetDlgItemText(IDC_SYMBOL);
    const bool isSymbolTyped = !symbol.empty() && std::ranges::count(m_untouchedForm, symbol) == 0;
    const bool lacksValue = GetAlertKinds()[m_test.GetCurSel()].HasValue() && GetDlgItemText(IDC_VALUE).empty();
    return GetFormState() != m_untouchedForm && (m_formRow >= 0 || isSymbolTyped || !lacksValue);
}

std::optional<AlertDefinition> CAlertSetupDlg::ReadForm()
{
    AlertDefinition alert{.name = Trimmed(GetDlgItemText(IDC_NAME)),
                          .symbol = SearchSymbol(this, GetDlgItemText(IDC_SYMBOL)).value_or(""),
                          .test = static_cast<AlertTest>(m_test.GetCurSel()),
                          .repeat = static_cast<AlertRepeat>(m_repeat.GetCurSel()),
                          .sound = m_sound.GetCurSel() > 0 ? m_sound.GetWindowText() : CString(),
                          .popsUp = IsDlgButtonChecked(IDC_POP_UP) != 0};
    CDataExchange exchange(*this, TRUE);
    if (exchange.PrepareCtrl(IDC_SYMBOL); alert.symbol.empty())
        exchange.Fail();
    if (KindOf(alert.test).HasValue()) {
        DDX_Text(&exchange, IDC_VALUE, alert.value);
        if (!exchange.HasFailed() && alert.value <= 0 && !MayBeNegative(alert))
            exchange.Fail(LoadString(IDS_NOT_POSITIVE));
    }
    return exchange.HasFailed() ? std::nullopt : std::optional(alert);
}

// Stores the form's alert as one that is on and has not triggered, even if it replaces an old one. Afterwards the form
// is ready for a new alert.
bool CAlertSetupDlg::StoreForm(int row)
{
    const std::optional<AlertDefinition> alert = ReadForm();
    if (!alert)
        return false;
    if (row < 0) {
        row = m_list.GetItemCount();
        m_alerts.emplace_back();
    }
    m_alerts[row] = *alert;
    m_formRow = -1;
    ShowRow(row);
    m_list.SetItemState(-1, 0, LVIS_SELECTED);
    m_list.EnsureVisible(row);
    ShowInForm(*alert);
    m_untouchedForm = GetFormState();
    GotoDlgCtrl(GetDlgItem(KindOf(alert->test).HasValue() ? IDC_VALUE : IDC_TEST));
    return true;
}

void CAlertSetupDlg::ShowRow(int row)
{
    const AlertDefinition& alert = m_alerts[row];
    if (row == m_list.GetItemCount())
        m_list.InsertItem(row, "");
    m_list.SetItemText(row, Symbol, GetSymbolDisplayText(alert.symbol, ShownId::Yes));
    m_list.SetItemText(row, Condition, GetConditionText(alert));
    m_list.SetItemText(row, Name, alert.name);
    m_list.SetItemText(row, Repeat, LoadString(IDS_REPEAT_BASE + static_cast<int>(alert.repeat)));
    m_list.SetItemText(row, State, LoadString(StateTextOf(alert)));
    m_list.SetCheck(row, alert.isEnabled);
}

void CAlertSetupDlg::EnableButtons()
{
    for (const int button : {IDC_CHANGE, IDC_DELETE})
        EnableDlgItem(button, GetChosenRow() >= 0);
}

// Marks the alerts that have triggered since the dialog opened. Otherwise the list would show them as still watched,
// and OK would switch them on again.
void CAlertSetupDlg::TakeTriggers()
{
    if (m_manager.GetDataFolder() != m_folder)
        return;
    const std::vector<AlertDefinition> before = std::exchange(m_before, m_manager.GetAlerts());
    for (int row = 0; AlertDefinition & alert : m_alerts) {
        const auto now = std::ranges::find(m_before, alert.id, &AlertDefinition::id);
        if (now != m_before.end() && *now != alert && std::ranges::count(before, alert) > 0) {
            alert = *now;
            ShowRow(row);
        }
        ++row;
    }
}
