/*
 * Shows stored and newly arrived system messages in a report list, under headings by age. Create
 * loads the records and AddMsgRecords appends to them; both lead to FillList, which rebuilds the
 * whole list from m_records. Ages are measured against the server's time, so a rebuild can move a
 * message to another heading. A double click opens a message's link, and the button opens the web
 * page or asks for messages.
 */
#include "frame/manager/MsgBoardDlg.h"

#include "app/FrameMgrInterface.h"
#include "app/settings/VersionInfo.h"
#include "frame/manager/NoticeNone.h"
#include "modules/login/LoginInfo.h"
#include "news/text/NewsPage.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/html/Browser.h"

namespace {

constexpr UINT IDD_MESSAGE_BOARD = 238;
constexpr int IDC_WEB_PAGE = 6965, IDC_LIST = 6966;

constexpr UINT IDS_NO_MESSAGES = 37473;  // 尚無系統訊息
constexpr UINT IDS_TIME = 38994;         // 時間
constexpr UINT IDS_TITLE = 38995;        // 標題
constexpr UINT IDS_FIRST_AGE = 38996;    // 舊訊息, 今年訊息, 本月訊息, 今日訊息

// The values are also the positions of the items in a record, so CMsgRecord must add its items in
// this order.
enum Column { Title, Time };

// Compares dates written as yyyymmdd, first by year, then by month, then by day. With today
// 20300315, 20291231 gives offset 0, 20300228 gives 1, 20300314 gives 2, and today or later gives
// 3. A higher text number thus means a newer group.
UINT AgeOf(CTime time, CTime now)
{
    const int date = time.GetDate(), today = now.GetDate();
    return IDS_FIRST_AGE + (date / 10000 < today / 10000 ? 0 : date / 100 < today / 100 ? 1 : date < today ? 2 : 3);
}

class CMsgRecord : public CXTPReportRecord {
public:
    explicit CMsgRecord(const MsgRecord& record)
        : m_link(record.link)
    {
        AddItem<CXTPReportRecordItemText>(record.title);
        AddItem<CXTPReportRecordItemDateTime>(record.time);
        SetPreviewText(PlainTextOf(record.content));
        // Messages that are not meant for all users stand out in the accent colour, in both
        // columns.
        for (int item = 0; !record.IsForAll() && item < GetItemCount(); ++item)
            GetItem(item)->SetTextColor(GetTheme().accent);
    }

    const CString m_link;
};

class CAgeRecord : public CXTPReportRecord {
public:
    explicit CAgeRecord(UINT age)
    {
        AddItem<CXTPReportRecordItemText>(LoadString(age))->SetBold();
        SetExpanded(true);
    }
};

}  // namespace

const MessageMap CMsgBoardDlg::s_messages{&CXTResizeDialog::s_messages,
                                          {
                                              {WM_SHOWWINDOW, &CMsgBoardDlg::OnShowWindow},
                                              {Command{IDC_WEB_PAGE}, &CMsgBoardDlg::OnWebPage},
                                              {Notification{NM_DBLCLK, IDC_LIST}, &CMsgBoardDlg::OnOpenLink},
                                          }};

BOOL CMsgBoardDlg::Create(CWnd* frame)
{
    // Loaded before the window is created, because OnInitDialog already fills the list from them.
    m_records = LoadMsgRecords();
    return CXTResizeDialog::Create(IDD_MESSAGE_BOARD, frame);
}

void CMsgBoardDlg::AddMsgRecords(const std::vector<MsgRecord>& records)
{
    m_records.insert(m_records.end(), records.begin(), records.end());
    // Without a window there is no list to fill; the records are only kept.
    if (m_hWnd)
        FillList();
}

BOOL CMsgBoardDlg::OnInitDialog()
{
    CXTResizeDialog::OnInitDialog();
    CWnd* const place = GetDlgItem(IDC_LIST);
    CRect rect = place->GetWindowRect();
    ScreenToClient(&rect);
    // The control in the dialog template only marks the place. It goes before the report list is
    // created there, so that IDC_LIST names one control.
    place->DestroyWindow();
    m_list.CWnd::Create(nullptr, "", WS_CHILD | WS_VISIBLE | WS_BORDER | WS_TABSTOP, rect, this, IDC_LIST);
    // The rules need the list to exist, and they are set before LoadPlacement so that a restored
    // size can already apply them.
    SetResize(IDC_LIST, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDC_WEB_PAGE, SZ_BOTTOM_LEFT, SZ_BOTTOM_LEFT);
    SetResize(IDOK, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);
    LoadPlacement("MessageBoard");

    constexpr int TITLE_WIDTH = 300, TIME_WIDTH = 180;
    m_list.AddColumn(std::make_unique<CXTPReportColumn>(Title, LoadString(IDS_TITLE), TITLE_WIDTH))
        ->SetTreeColumn(true);
    m_list.AddColumn(std::make_unique<CXTPReportColumn>(Time, LoadString(IDS_TIME), TIME_WIDTH, false));
    // Sorting by a click on a heading is off, since FillList decides the order within the groups.
    for (const int column : {Title, Time})
        m_list.GetColumns()->Find(column)->SetSortable(false);
    m_list.SetMultipleSelection(false);
    m_list.GetPaintManager()->m_gridLines = true;
    m_list.GetPaintManager()->m_strNoItems = LoadString(IDS_NO_MESSAGES);
    FillList();
    return TRUE;
}

// Fills the list whenever the board is shown, since messages have grown older and may belong to another group.
void CMsgBoardDlg::OnShowWindow(BOOL shown)
{
    // The message can arrive before the list has a window.
    if (shown && m_list.GetSafeHwnd())
        FillList();
    Default();
}

void CMsgBoardDlg::OnWebPage()
{
    const CString address = VELSGetUserExtraValue("MsgWebUrl");
    address.empty() ? m_askForMessages() : OpenAnnouncements(address);
}

void CMsgBoardDlg::OnOpenLink(NMHDR* notice, LRESULT*)
{
    // The row is null when the click hit none. The cast gives null for a heading, which has no
    // link.
    const CXTPReportRow* row = reinterpret_cast<const XTP_NM_REPORTRECORDITEM*>(notice)->pRow;
    const auto* record = row ? dynamic_cast<const CMsgRecord*>(row->GetRecord()) : nullptr;
    if (record && !record->m_link.empty())
        IEBrowser(record->m_link, "", GetAppTitle());
}

void CMsgBoardDlg::FillList()
{
    // Newest first; messages with the same time keep the order in which they were added. The
    // groups below depend on this order.
    std::ranges::stable_sort(m_records, std::greater(), &MsgRecord::time);
    m_list.ResetContent();
    const CTime now = GetFrameMgr()->GetServerTime();
    std::map<UINT, CXTPReportRecord*, std::greater<>> ages;
    for (const MsgRecord& record : m_records) {
        // The first message of an age finds a null entry, which the reference then fills with a
        // new heading. Because the records are sorted, the headings are added from the newest age
        // to the oldest, and none appears without messages.
        CXTPReportRecord*& group = ages[AgeOf(record.time, now)];
        if (!group)
            group = m_list.AddRecord(std::make_unique<CAgeRecord>(AgeOf(record.time, now)));
        group->GetChilds()->Add(std::make_unique<CMsgRecord>(record));
    }
    // The report shows added records only after this call.
    m_list.Populate();
}
