/*
 * Runs a small window beside a client program and exchanges messages with it through named
 * receivers. The launch data supplies the key that messages in both directions carry, and the
 * application ID that leads to the client's receiver. Incoming text is posted to the window,
 * checked against the key, and then shown as a symbol or a list, while the buttons send orders and
 * requests back. The window exists only in the first companion, and it closes when the client asks
 * for it or when a timer finds the client's receiver gone.
 */
#include "simulator/companion/CompanionDlg.h"

#include "platform/controls/ListCtrl.h"
#include "platform/core/Files.h"
#include "platform/resources/Resources.h"
#include "platform/settings/IniFile.h"

#include <json/json.h>

namespace {

constexpr UINT IDD_COMPANION = 21400;
constexpr UINT IDS_LIST = 23600;       // 組合
constexpr UINT IDS_SYMBOLS = 23601;    // 商品
constexpr UINT IDS_LOGGED_IN = 23602;  // 已登入：%s

constexpr UINT_PTR CLIENT_TIMER = 1;
constexpr UINT CLIENT_CHECK_MS = 1000;

constexpr int IDC_STATE = 1001, IDC_SYMBOL = 1002, IDC_VIEW = 1003, IDC_PRICE = 1004, IDC_LISTS = 1005;
constexpr int IDC_BUY = 1006, IDC_SELL = 1007, IDC_ASK_FOR_LISTS = 1008;

// Writes a digest of the login key to a file, in which the client checks for whom the companion runs. The key itself is
// never written.
bool NoteLogin(cstr key)
{
    const Path file = DataFolder() / "Components" / Companion::KEY / "component.ini";
    // Starts from the file's present content, so that its other entries survive; a file that
    // cannot be read counts as empty.
    CIniFile ini(ReadFile(file).value_or({}));
    ini.GetSections()[Companion::INI_SECTION][Companion::INI_KEY_DIGEST] = Companion::DigestOfKey(key);
    return WriteFileAtomically(file, ini.ToText()).has_value();
}

}  // namespace

std::optional<CompanionLaunch> CompanionLaunch::Read(std::string_view json)
{
    try {
        Json::Value root;
        const std::unique_ptr<Json::CharReader> reader(Json::CharReaderBuilder().newCharReader());
        if (!reader->parse(json.data(), json.data() + json.size(), &root, nullptr) || !root.isObject())
            return std::nullopt;
        // A missing member gives an empty string, but asString throws for an object or an array,
        // which the catch below turns into no launch.
        return CompanionLaunch{root["ID"].asString(), root["NyDKey"].asString(), root["APPID"].asString(),
                               root["Action"].asString()};
    } catch (const Json::Exception&) {
        return std::nullopt;
    }
}

const MessageMap CCompanionDlg::s_messages{&CDialog::s_messages,
                                           {
                                               {WM_CLIENT_MESSAGE, &CCompanionDlg::OnClientMessage},
                                               {WM_TIMER, &CCompanionDlg::OnTimer},
                                               {Command{IDC_BUY, IDC_SELL}, &CCompanionDlg::OnOrder},
                                               {Command{IDC_ASK_FOR_LISTS}, &CCompanionDlg::OnAskForLists},
                                           }};

CCompanionDlg::CCompanionDlg(CompanionLaunch launch)
    : m_launch(std::move(launch))
    , m_receiver(Companion::NameOfCompanion())
{
    // Create leads to OnInitDialog, which already needs the launch data and the receiver. If the
    // name is taken, m_hWnd stays empty and main gives up.
    if (IsFirst())
        Create(IDD_COMPANION);
}

BOOL CCompanionDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    SetDlgItemText(IDC_STATE, Format(LoadString(IDS_LOGGED_IN), m_launch.user));
    if (auto* const lists = GetDlgItemAs<CListCtrl>(IDC_LISTS)) {
        lists->InsertColumn(0, LoadString(IDS_LIST), LVCFMT_LEFT, 120);
        lists->InsertColumn(1, LoadString(IDS_SYMBOLS), LVCFMT_LEFT, 260);
    }
    // "execk?AAPL.US" is split into "execk" and "AAPL.US". Without a question mark there is no
    // symbol to show at the start.
    const std::size_t mark = m_launch.action.find('?');
    if (mark != CString::npos)
        ShowSymbol(m_launch.action.substr(0, mark), m_launch.action.substr(mark + 1));

    // The digest has to be in the file before "loginstate" goes out, since the client checks it
    // there. A failed write is reported as state 0.
    const bool isLoggedIn = NoteLogin(m_launch.key);
    // The callback captures just the window handle and posts the text, so that the controls are
    // touched by OnClientMessage in the window's own message loop.
    m_receiver.Start([window = m_hWnd](CString text) { PostOwned(window, WM_CLIENT_MESSAGE, std::move(text)); });
    Send("loginstate", {{"state", isLoggedIn ? "1" : "0"}});
    OnAskForLists();
    SetTimer(CLIENT_TIMER, CLIENT_CHECK_MS);
    return TRUE;
}

void CCompanionDlg::OnClientMessage(std::unique_ptr<CString> text)
{
    const auto message = CompanionMessage::Read(CompanionMessage::Sender::Client, *text);
    // Drops text that is no client message, or whose token is not the key of this launch, without
    // an answer.
    if (!message || message->Get(Companion::TOKEN) != m_launch.key)
        return;
    // Any action other than these two is taken as something to show: "openpageno" has it under
    // "pageno", the rest under "id".
    if (message->action == "closekelous")
        DestroyWindow();
    else if (message->action == "syncSymbollist")
        ShowList(*message);
    else
        ShowSymbol(message->action, message->Get(message->action == "openpageno" ? "pageno" : "id"));
}

// Ends the program when its client is gone. A client that crashed cannot close it, and the next client has another key.
void CCompanionDlg::OnTimer()
{
    if (!HasReceiver(Companion::NameOfClient(m_launch.applicationId)))
        DestroyWindow();
}

void CCompanionDlg::OnOrder(UINT button)
{
    // The side travels as the decimal code of its letter: "66" for B and "83" for S.
    Send("quote2trade", {{"symbolid", GetDlgItemText(IDC_SYMBOL)},
                         {"bs", std::to_string(button == IDC_BUY ? 'B' : 'S')},
                         {"price", GetDlgItemText(IDC_PRICE)}});
}

void CCompanionDlg::OnAskForLists()
{
    Send("getlist", {{"listid", "ALLUSLIST"}});
    Send("refreshallholding", {});
}

void CCompanionDlg::ShowSymbol(cstr action, cstr symbol)
{
    SetDlgItemText(IDC_VIEW, action + " " + symbol);
    // Only "exec" actions fill the field from which OnOrder takes its symbol, so a page number
    // from "openpageno" does not end up in an order.
    if (action.starts_with("exec"))
        SetDlgItemText(IDC_SYMBOL, symbol);
    ShowWindow(SW_SHOW);
    SetForegroundWindow();
}

void CCompanionDlg::ShowList(const CompanionMessage& list)
{
    auto* const lists = GetDlgItemAs<CListCtrl>(IDC_LISTS);
    if (!lists)
        return;
    const CString name = list.Get("listname");
    // Looks for the row with this name, so that a list which arrives again replaces its symbols.
    // If none matches, `row` ends at the item count, which is where the new row goes.
    int row = 0;
    while (row < lists->GetItemCount() && lists->GetItemText(row, 0) != name)
        ++row;
    if (row == lists->GetItemCount())
        lists->InsertItem(row, name);
    lists->SetItemText(row, 1, list.Get("symbols"));
}

void CCompanionDlg::Send(const char* action, std::map<CString, CString> params)
{
    CompanionMessage message{action, std::move(params)};
    // Adds the key in one place, so that callers pass only their own parameters; OnClientMessage
    // expects the same token in the other direction.
    message.params[Companion::TOKEN] = m_launch.key;
    SendMessageToName(Companion::NameOfClient(m_launch.applicationId),
                      message.ToText(CompanionMessage::Sender::Companion));
}
