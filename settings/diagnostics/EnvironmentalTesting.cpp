/*
 * Fills a list with facts about the machine and the session, next to a recommended setting where
 * there is one. Gather builds the rows in display order from system files, the monitors, the
 * network adapters and the login data, and OnInitDialog copies them into the list. One row acts as
 * a link: a click on it opens the speed test in the browser. The rows are gathered once, when the
 * dialog opens, so a later login does not change them.
 */
#include "settings/diagnostics/EnvironmentalTesting.h"

#include "app/UrlMacros.h"
#include "modules/login/LoginInfo.h"
#include "modules/utility/NetUtil.h"
#include "platform/drawing/SystemMetrics.h"
#include "platform/resources/Resources.h"
#include "platform/system/Launch.h"
#include "platform/windows/Monitors.h"
#include "services/Session.h"
#include "services/VelcMgr.h"

#include <fstream>

namespace {

constexpr UINT IDD_ENVIRONMENT = 9763;
constexpr int IDC_ROWS = 1152;

constexpr UINT IDS_FIRST_TITLE = 47821;  // 檢測項目 目前設定 建議設定
constexpr UINT IDS_SPEED_ADDRESS = 47824;
constexpr UINT IDS_SPEED_TEST = 47845;    // 測速連線
constexpr UINT IDS_LOG_IN_FIRST = 47838;  // 未登入(登入後於Menu檢視狀況)
// The number of widths also sets the number of columns. Their titles have consecutive IDs from
// 47821 to 47823; a fourth would run into IDS_SPEED_ADDRESS.
constexpr int titleWidths[] = {110, 330, 260};

constexpr int COLOR_BITS = 24;
// index of the row with the connection's speed; the rows above it are about the machine, those below about the session
constexpr int SPEED_ROW = 5;

// Returns the value of a line "name : value" or "name=value" in one of the system's files.
CString SystemFact(const char* file, std::string_view name)
{
    std::ifstream lines(file);
    for (std::string line; std::getline(lines, line);) {
        // Splits at whichever mark comes first, so a later colon or equals sign stays in the
        // value. For example, PRETTY_NAME="Name 1.0" gives Name 1.0 without the quotes. The first
        // matching line wins, which matters for cpuinfo, where the names repeat for each
        // processor. An unreadable file or an unknown name gives an empty text.
        const std::size_t mark = line.find_first_of(":=");
        if (mark != std::string::npos && Trimmed(CString(line.substr(0, mark))) == name) {
            CString value = line.substr(mark + 1);
            value.Remove('"');
            return Trimmed(value);
        }
    }
    return {};
}

CString MemoryText()
{
    const CString kilobytes = SystemFact("/proc/meminfo", "MemTotal");
    // The file counts in kilobytes, so 16384000 becomes 16000 MB.
    return kilobytes.empty() ? CString() : CString(fmt::format("{} MB", ToInt(kilobytes) / 1024));
}

CString ScreenText()
{
    const std::vector<MonitorInfo> monitors = GetMonitors();
    // Only the first monitor in the list is reported, even if there are several.
    return monitors.empty()
               ? CString()
               : CString(fmt::format("{} * {}", monitors.front().bounds.Width(), monitors.front().bounds.Height()));
}

CString OwnAddress()
{
    const std::vector<NetworkAdapter> adapters = GetNetworkAdapters();
    return adapters.empty() ? CString("127.0.0.1") : adapters.front().ipAddress;
}

std::vector<CString> ReportServers()
{
    std::vector<CString> names;
    for (const auto& [name, isConnected] : GetMgrMsg().GetChannelStates())
        names.push_back(name);
    // Gather reads the indexes 0 to 2 unconditionally, so the list must have exactly three
    // entries: missing ones become empty names and further ones are dropped.
    names.resize(3);
    return names;
}

}  // namespace

const MessageMap CEnvironmentalTesting::s_messages{
    &CXTResizeDialog::s_messages,
    {
        {Notification{NM_CLICK, IDC_ROWS}, &CEnvironmentalTesting::OnRowClicked},
    }};

CEnvironmentalTesting::CEnvironmentalTesting(CWnd* owner)
    : CXTResizeDialog(IDD_ENVIRONMENT, owner)
{
}

std::vector<CEnvironmentalTesting::Row> CEnvironmentalTesting::Gather()
{
    const bool isLoggedIn = GetLoginState() == ConnState::In;
    const QuoteServers servers = VELSGetNyDSInfo();
    const std::vector<CString> reports = ReportServers();
    // Until the login is complete, rows about the session show a hint to log in instead of their
    // value.
    const auto ofSession = [&](cstr value) { return isLoggedIn ? value : LoadString(IDS_LOG_IN_FIRST); };
    // The order matters: OnRowClicked knows the speed row only by its index, SPEED_ROW. A row
    // inserted above it requires that constant to change too.
    return {
        {47827, SystemFact("/proc/cpuinfo", "model name"), 47837},
        {47828, MemoryText(), 47840},
        {47829, ScreenText(), 47841},
        {47830, std::to_string(COLOR_BITS), 47847},
        {47825, SystemFact("/etc/os-release", "PRETTY_NAME"), 47846},
        {IDS_SPEED_TEST, LoadString(IDS_SPEED_TEST)},
        {47833, ofSession(servers.push)},
        {47834, ofSession(servers.pull)},
        {47848, ofSession(servers.database)},
        {47849, ofSession(servers.html)},
        {47835, ofSession(reports[0])},
        {47850, ofSession(reports[1])},
        {47861, ofSession(reports[2])},
        {47836, OwnAddress()},
    };
}

BOOL CEnvironmentalTesting::OnInitDialog()
{
    m_list.SubclassDlgItem(IDC_ROWS, this);
    for (int column = 0; const int width : titleWidths) {
        m_list.InsertColumn(column, LoadString(IDS_FIRST_TITLE + column), LVCFMT_LEFT, width);
        ++column;
    }
    CXTResizeDialog::OnInitDialog();
    SetResize(IDC_ROWS, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDCANCEL, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    for (const Row& row : Gather()) {
        const int item = m_list.InsertItem(m_list.GetItemCount(), LoadString(row.itemId));
        m_list.SetItemText(item, 1, row.value);
        m_list.SetItemText(item, 2, LoadString(row.adviceId));
    }
    return TRUE;
}

void CEnvironmentalTesting::OnRowClicked(NMLISTVIEW* click)
{
    // A click beside the rows arrives with the index -1 and so opens nothing.
    if (click->iItem == SPEED_ROW)
        OpenDefaultBrowser(ExpandUrlMacros(LoadString(IDS_SPEED_ADDRESS)));
}
