/*
 * Owns the dialogs for the connection's state and logs, and keeps the line record that the status
 * dialog shows. A message window listens to the quote and trade managers, while changes of the
 * quote line come in through OnLineStateChanged. Changes of the line and of the report channels
 * end in AddCommLog, which saves the entry and then passes it to the log dialog, if there is one.
 */
#include "settings/connection/ConnectionWindows.h"

#include "modules/quotes/Connection.h"
#include "platform/resources/Resources.h"
#include "services/VelcMgr.h"

namespace {

constexpr UINT IDS_OPENED = 37487;         // 系統開啟
constexpr UINT IDS_CLOSED = 37488;         // 系統關閉
constexpr UINT IDS_CONNECTED = 38993;      // 已連線
constexpr UINT IDS_CONNECTING = 38992;     // 連線中 . . .
constexpr UINT IDS_NOT_CONNECTED = 37377;  // 未連線

constexpr CommLogType bothLines[] = {CommLogType::Quotes, CommLogType::Reports};

template <class Dialog, class... Arguments>
void Open(std::unique_ptr<Dialog>& dialog, CWnd* owner, const Arguments&... arguments)
{
    // A dialog object can outlive its window, and is then replaced by a new one. The arguments
    // must stay references: the status dialog keeps a reference to m_line, which would dangle if a
    // copy were passed on.
    if (!dialog || !dialog->m_hWnd) {
        dialog = std::make_unique<Dialog>(arguments...);
        if (!dialog->Create(owner))
            return;
    }
    dialog->BringUp();
}

}  // namespace

const MessageMap CConnectionWindows::s_messages{&CWnd::s_messages,
                                                {
                                                    {WM_QUOTE_EVENT, &CConnectionWindows::OnQuoteEvent},
                                                    {WM_TRADE_MESSAGE, &CConnectionWindows::OnTradeMessage},
                                                }};

CConnectionWindows::CConnectionWindows(CWnd& manager, std::function<CWnd*()> dialogOwner)
    : m_dialogOwner(std::move(dialogOwner))
{
    CreateMessageWindow(&manager);
    GetMgrNyd().AddListener(m_hWnd);
    GetMgrMsg().CMgrObj::AddListener(m_hWnd);
    for (const CommLogType line : bothLines)
        AddCommLog(line, LoadString(IDS_OPENED));
}

CConnectionWindows::~CConnectionWindows()
{
    // The managers know this object by m_hWnd, so it is removed from them before DestroyWindow
    // ends the handle.
    GetMgrNyd().RemoveListener(m_hWnd);
    GetMgrMsg().CMgrObj::RemoveListener(m_hWnd);
    for (const CommLogType line : bothLines)
        AddCommLog(line, LoadString(IDS_CLOSED));
    DestroyWindow();
}

void CConnectionWindows::AddCommLog(CommLogType type, cstr text)
{
    const CommLogEntry entry{type, CTime::GetCurrentTime(), text};
    SaveCommLogEntry(entry);
    if (const auto& log = m_logs[static_cast<size_t>(type)])
        log->AddEntry(entry);
}

void CConnectionWindows::OnLineStateChanged(QuoteLine line)
{
    m_line.line = line;
    // Set before the status dialog is told, as that reads m_line at once. The time is kept when
    // the line is lost, until data flows again.
    if (line == QuoteLine::DataFlowing)
        m_line.connectedAt = CTime::GetCurrentTime();
    AddCommLog(CommLogType::Quotes, TextOf(line));
    if (m_status)
        m_status->OnLineStateChanged();
}

void CConnectionWindows::ShowStatus()
{
    Open(m_status, m_dialogOwner(), m_line);
}

void CConnectionWindows::ShowLog(CommLogType type)
{
    Open(m_logs[static_cast<size_t>(type)], m_dialogOwner(), type);
}

void CConnectionWindows::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (event == NyDEvent::SystemStatus)
        m_line.status = notice->As<StatusDetail>().status;
}

// Adds a log entry for each channel whose state has changed.
void CConnectionWindows::OnTradeMessage(int kind)
{
    if (kind != CMgrMsg::CHANNELS_SETTLED)
        return;
    // Stores the new states and keeps the old ones for comparison. If A and B were connected, and
    // now A is not and C is, the first loop logs A as connecting and C as connected, and the
    // second logs B, which has gone, as not connected. Unchanged channels add no entry.
    const std::map<CString, bool> before = std::exchange(m_reportChannels, GetMgrMsg().GetChannelStates());
    for (const auto& [name, isConnected] : m_reportChannels) {
        if (const auto old = before.find(name); old == before.end() || old->second != isConnected)
            AddCommLog(CommLogType::Reports, name + " " + LoadString(isConnected ? IDS_CONNECTED : IDS_CONNECTING));
    }
    for (const auto& [name, wasConnected] : before) {
        if (!m_reportChannels.contains(name))
            AddCommLog(CommLogType::Reports, name + " " + LoadString(IDS_NOT_CONNECTED));
    }
}
