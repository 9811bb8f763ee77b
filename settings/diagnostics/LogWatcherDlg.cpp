/*
 * Follows today's log file and shows its newest lines that pass the filter. WatchFolder sets the
 * folder and starts a watch, whose callback posts WM_FOLDER_CHANGED; the handler then reads on
 * from m_readBytes, or starts over if the date has brought a new file name. Reload is the one way
 * to start over: it also serves changes of the level, the source and the limit, since lines that
 * were filtered out are not kept. The source and level are read from the controls at each pass,
 * whereas the limit counts only once TakeLimit has accepted it.
 */
#include "settings/diagnostics/LogWatcherDlg.h"

#include "app/settings/Config.h"
#include "modules/common/Messages.h"
#include "platform/controls/ComboBox.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/system/Launch.h"

#include <ctime>
#include <fstream>

namespace {

constexpr UINT IDS_CHOOSE_FOLDER = 37191;  // 選擇記錄路徑
constexpr UINT IDS_NO_FOLDER = 37192;      // 選擇的記錄路徑不存在
constexpr UINT IDS_ENTER_LIMIT = 37193;    // 請輸入顯示最大筆數

constexpr int IDC_FOLDER = 6689, IDC_CHOOSE_FOLDER = 6690, IDC_OPEN_LOG = 6691, IDC_LINES = 6692, IDC_SOURCE = 6694,
              IDC_LEVEL = 6695, IDC_LIMIT = 6696;

struct ColumnTraits {
    UINT titleId;
    int width;
};
// The columns stand in the order in which ReadNewLines fills them: source, time, level, message.
constexpr ColumnTraits columns[] = {{37183, 90}, {37184, 110}, {37185, 90}, {37186, 480}};
// In the order of LogLine::Level, because the index selected in the box is used directly as the
// filter's most detailed level.
constexpr UINT levelTexts[] = {37187, 37188, 37189, 37190};  // 錯誤 警示 資訊 除錯

}  // namespace

const MessageMap CLogWatcherDlg::s_messages{
    &CXTResizeDialog::s_messages,
    {
        {WM_DESTROY, &CLogWatcherDlg::OnDestroy},
        {WM_FOLDER_CHANGED, &CLogWatcherDlg::OnFolderChanged},
        {Command{IDC_CHOOSE_FOLDER}, &CLogWatcherDlg::OnChooseFolder},
        {Command{IDC_OPEN_LOG}, &CLogWatcherDlg::OnOpenLog},
        {ControlEvent{CBN_SELCHANGE, IDC_LEVEL}, &CLogWatcherDlg::Reload},
        {Notification{LVN_COLUMNCLICK, IDC_LINES}, &CLogWatcherDlg::OnColumnClick},
    }};

void CLogWatcherDlg::Open(CWnd* owner)
{
    if (!m_hWnd && !Create(TEMPLATE, owner))
        return;
    BringUp();
}

BOOL CLogWatcherDlg::OnInitDialog()
{
    m_list.SubclassDlgItem(IDC_LINES, this);
    for (int index = 0; const ColumnTraits& column : columns)
        m_list.InsertColumn(index++, LoadString(column.titleId), LVCFMT_LEFT, column.width);
    m_list.SetExtendedStyle(LVS_EX_FULLROWSELECT);
    CXTResizeDialog::OnInitDialog();
    SetResize(IDC_LINES, SZ_TOP_LEFT, SZ_BOTTOM_RIGHT);
    SetResize(IDC_FOLDER, SZ_TOP_LEFT, SZ_TOP_RIGHT);
    for (const int id : {IDC_CHOOSE_FOLDER, IDC_OPEN_LOG})
        SetResize(id, SZ_TOP_RIGHT, SZ_TOP_RIGHT);
    for (const int id : {6693, 651, IDC_LIMIT, 653, IDC_LEVEL, 654, IDC_SOURCE})
        SetResize(id, SZ_BOTTOM_LEFT, SZ_BOTTOM_LEFT);
    SetResize(IDOK, SZ_BOTTOM_RIGHT, SZ_BOTTOM_RIGHT);

    auto& levels = *GetDlgItemAs<CComboBox>(IDC_LEVEL);
    for (const UINT textId : levelTexts)
        levels.AddString(LoadString(textId));
    levels.SetCurSel(LogLine::Info);
    SetDlgItemInt(IDC_LIMIT, m_limit);
    m_caption = GetWindowText();
    // Comes last, because it reads the log at once and needs the list's columns, the selected
    // level and the caption.
    WatchFolder(GetConfig().GetLogFolder());
    return TRUE;
}

void CLogWatcherDlg::OnDestroy()
{
    // Ends the watch while the window still exists, since its callback holds the bare window
    // handle.
    m_watch.reset();
    CXTResizeDialog::OnDestroy();
}

// Called for the Enter key. In a text field it applies the field's value, and elsewhere it closes the window.
void CLogWatcherDlg::OnOK()
{
    const CWnd* const focus = GetFocus();
    const int field = focus ? focus->GetDlgCtrlID() : 0;
    // In the limit field, Enter reloads only if the number is valid; after a bad one the window
    // stays open and nothing is reloaded. In the source field it always reloads, and an empty
    // source then shows all.
    if (field == IDC_LIMIT ? TakeLimit() : field == IDC_SOURCE)
        Reload();
    else if (field != IDC_LIMIT)
        ShowWindow(SW_HIDE);
}

bool CLogWatcherDlg::TakeLimit()
{
    if (const int limit = GetDlgItemInt(IDC_LIMIT); limit > 0) {
        m_limit = limit;
        return true;
    }
    velShowMessage(this, IDS_ENTER_LIMIT, MB_ICONEXCLAMATION);
    // Puts the last valid limit back, so that the field again shows the number in use.
    SetDlgItemInt(IDC_LIMIT, m_limit);
    return false;
}

Path CLogWatcherDlg::TodaysFile() const
{
    const std::time_t now = std::time(nullptr);  // log files are named by this machine's date, not by the market's
    std::tm today{};
    localtime_r(&now, &today);
    // tm_year counts from 1900 and tm_mon from 0, so 5 March 2024, with 124 and 2, gives
    // VEL20240305.log.
    return m_folder / fmt::format("VEL{:04}{:02}{:02}.log", 1900 + today.tm_year, 1 + today.tm_mon, today.tm_mday);
}

void CLogWatcherDlg::WatchFolder(const Path& folder)
{
    m_folder = folder;
    SetDlgItemText(IDC_FOLDER, folder.string());
    // The callback only posts a message, so the file and the list are handled in the window's own
    // message loop, whichever thread reports the change.
    m_watch = std::make_unique<CFolderWatch>(folder, [window = m_hWnd] { ::PostMessage(window, WM_FOLDER_CHANGED); });
    Reload();
}

void CLogWatcherDlg::OnFolderChanged()
{
    std::error_code none;
    if (!std::filesystem::is_directory(m_folder, none)) {
        // Without the folder there is nothing left to watch. Choosing another folder starts a new
        // watch.
        m_watch.reset();
        velShowMessage(this, IDS_NO_FOLDER, MB_ICONEXCLAMATION);
    } else if (TodaysFile() != m_file) {  // a new day has begun, with a new file
        Reload();
    } else {
        ReadNewLines();
    }
}

void CLogWatcherDlg::Reload()
{
    m_file = TodaysFile();
    // The offset and the list must be reset together: an old offset would skip the start of the
    // new file, and old rows would appear twice.
    m_readBytes = 0;
    m_list.DeleteAllItems();
    SetWindowText(m_caption + " - " + m_file.filename().string());
    ReadNewLines();
}

// Reads only complete lines: the rest of the last one follows at the next change. Of a long log only the end is read.
void CLogWatcherDlg::ReadNewLines()
{
    constexpr std::size_t mostBytes = 4 << 20;
    std::error_code failure;
    // Skips ahead if more than 4 MiB are unread: in a file of 10 MiB with nothing read yet,
    // reading starts at 6 MiB. If the size cannot be found, the offset stays as it is.
    if (const auto size = std::filesystem::file_size(m_file, failure); !failure && size > m_readBytes + mostBytes)
        m_readBytes = size - mostBytes;
    std::ifstream file(m_file, std::ios::binary);
    file.seekg(static_cast<std::streamoff>(m_readBytes));
    const LogFilter filter{Trimmed(GetDlgItemText(IDC_SOURCE)), GetDlgItemAs<CComboBox>(IDC_LEVEL)->GetCurSel()};
    std::deque<LogLine> lines;
    // getline sets eof if the text ends before a line break. The loop then stops without counting
    // that piece, so the next pass reads it again from its start.
    for (std::string text; std::getline(file, text) && !file.eof();) {
        // The added 1 is for the line break, which getline removes. Lines that the filter rejects
        // count as well, or they would be read again.
        m_readBytes += text.size() + 1;
        if (std::optional<LogLine> line = LogLine::Read(text); line && filter.Takes(*line))
            lines.push_back(*std::move(line));
        // Keeps no more than the newest m_limit lines in memory, so that a long file does not fill
        // the list with rows that would be deleted at once.
        if (std::ssize(lines) > m_limit)
            lines.pop_front();
    }
    for (const LogLine& line : lines) {
        // Each line goes in at the top, so the last one read ends up first.
        m_list.InsertItem(0, line.source);
        for (int column = 1; const CString* text : {&line.time, &line.level, &line.message})
            m_list.SetItemText(0, column++, *text);
    }
    while (m_list.GetItemCount() > m_limit)
        m_list.DeleteItem(m_list.GetItemCount() - 1);
}

void CLogWatcherDlg::OnChooseFolder()
{
    CFolderPickerDialog dialog(m_folder, this);
    dialog.SetTitle(LoadString(IDS_CHOOSE_FOLDER));
    // Picking the folder already shown changes nothing, which spares a new watch and a reload.
    if (dialog.DoModal() == IDOK && Path(dialog.GetPathName().c_str()) != m_folder)
        WatchFolder(dialog.GetPathName().c_str());
}

void CLogWatcherDlg::OnOpenLog()
{
    CFileDialog dialog(TRUE, "log", m_file.filename().string(), OFN_HIDEREADONLY | OFN_NOCHANGEDIR | OFN_FILEMUSTEXIST,
                       "Log Files (*.log)|*.log|All Files (*.*)|*.*||", this);
    dialog.SetInitialDir(m_folder);
    if (dialog.DoModal() == IDOK)
        OpenDocument(dialog.GetPathName().c_str());
}

void CLogWatcherDlg::OnColumnClick(NMLISTVIEW* click)
{
    // A different column starts ascending, and the same one reverses. From the initial -1, a click
    // on column 2 sorts up, a second one down, and a third up again.
    m_sortsUp = std::exchange(m_sortColumn, click->iSubItem) != click->iSubItem || !m_sortsUp;
    m_list.SortItems([this](int first, int second) {
        // Values are compared as text in every column, so levels sort by their word and not by
        // severity.
        const CString a = m_list.GetItemText(first, m_sortColumn), b = m_list.GetItemText(second, m_sortColumn);
        return m_sortsUp ? a < b : b < a;
    });
}
