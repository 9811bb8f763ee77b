#include "tests/client/DialogWalk.h"

#include "platform/bars/ToolBar.h"
#include "platform/controls/Button.h"
#include "platform/controls/CheckListBox.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/Edit.h"
#include "platform/controls/ListCtrl.h"
#include "platform/controls/Static.h"
#include "platform/controls/TabCtrl.h"
#include "platform/controls/TreeCtrl.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/dialogs/MessageBox.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/notices/BalloonHelp.h"
#include "platform/report/ReportControl.h"
#include "platform/resources/Resources.h"
#include "tests/support/Testing.h"

CString WithoutDigits(CString text)
{
    std::erase_if(text, [](char sign) { return sign >= '0' && sign <= '9'; });
    return text;
}

namespace {

using namespace std::chrono_literals;

constexpr int mostTurns = 12;
constexpr auto endLimit = 5s;

// The texts that the walk types into fields. An entry is for fields whose label contains `label`, in dialogs whose
// title contains `title`. If `text` is empty, nothing is typed.
constexpr struct {
    const char *label, *text, *title = "";
} entries[] = {
    {"帳號", "1", "帳號登入"}, {"帳號", "0000001", "警示回報"},
    {"代碼或名稱", ""},        {"頁面", ""},
    {"密碼", "demo1234"},      {"身分證", "demo2"},
    {"帳號", "demo2"},         {"股票", "2330"},
    {"商品", "2330"},          {"代碼", "2330"},
    {"條件", "100"},
};

// Error messages that are right in what the walk does, and so count as no fault
constexpr const char* rightRefusals[] = {"帳號重複登入", "請先選擇要回復的版本", "已經有相同的商品"};

// Buttons with these words are pressed last, because they need what other buttons make, such as an entry to delete.
constexpr const char* lastWords[] = {"匯入", "刪", "移除", "清除", "登出", "關閉", "取消"};

// Names a control by its page and number, since its text may change.
CString NameOf(const CWnd& control)
{
    const CWnd& parent = *control.GetParent();
    return fmt::format("{}/{}", typeid(parent).name(), control.GetDlgCtrlID());
}

CString Describe(const CWnd& control)
{
    return fmt::format("{} [{}]", control.GetDlgCtrlID(), control.GetWindowText());
}

bool IsForPressing(const CWnd& control)
{
    if (const auto* button = dynamic_cast<const CButton*>(&control))
        return button->GetButtonStyle() != BS_GROUPBOX;
    const auto* text = dynamic_cast<const CStatic*>(&control);
    if (!text || (text->GetStyle() & SS_TYPEMASK) == SS_LINK)
        return text != nullptr;
    // A text counts as a button only if its parent handles clicks on it. SS_NOTIFY alone may be there for a tip.
    CmdHandlerInfo handler;
    return (text->GetStyle() & SS_NOTIFY) != 0
           && control.GetParent()->OnCmdMsg(control.GetDlgCtrlID(), STN_CLICKED, nullptr, &handler);
}

bool IsLastToPress(const CWnd& control)
{
    const CString text = control.GetWindowText();
    return std::ranges::any_of(lastWords, [&](const char* word) { return text.Contains(TranslateText(word)); });
}

bool IsCheckBox(const CWnd& control)
{
    const auto* button = dynamic_cast<const CButton*>(&control);
    return button && (button->GetButtonStyle() == BS_AUTOCHECKBOX || button->GetButtonStyle() == BS_CHECKBOX);
}

bool IsChosenAlready(const CWnd& control)
{
    const auto* button = dynamic_cast<const CButton*>(&control);
    return button && !IsCheckBox(control) && button->GetCheck() == BST_CHECKED;
}

std::vector<CWnd*> FindLists(const CWnd& dialog)
{
    std::vector<CWnd*> lists;
    const auto add = [&](const auto& found) { std::ranges::copy(found, std::back_inserter(lists)); };
    add(FindShown<CListCtrl>(dialog));
    add(FindShown<CListBox>(dialog));
    add(FindShown<CTreeCtrl>(dialog));
    add(FindShown<CXTPReportControl>(dialog));
    return lists;
}

// Chooses rows until the button is enabled: it may need one that is neither the first nor the last.
bool EnableByChoosing(CWnd& dialog, const CWnd& control)
{
    for (CWnd* list : FindLists(dialog)) {
        for (const UINT key : {VK_HOME, VK_DOWN, VK_DOWN, VK_END}) {
            list->SetFocus();
            PressKey(key);
            if (control.IsWindowEnabled())
                return true;
        }
    }
    return false;
}

// The label of a field: the last text before it
CString LabelOf(const CWnd& field)
{
    CString label;
    for (const HWND handle : field.GetParent()->GetChildren()) {
        const CWnd& neighbour = *CWnd::FromHandle(handle);
        if (&neighbour == &field)
            break;
        if (dynamic_cast<const CStatic*>(&neighbour) && !neighbour.GetWindowText().empty())
            label = neighbour.GetWindowText();
    }
    return label;
}

CString ChooseEntry(const CEdit& field, cstr title)
{
    const CString label = LabelOf(field);
    for (const auto& entry : entries) {
        if (label.Contains(entry.label) && title.Contains(entry.title))
            return entry.text;
    }
    static int names = 0;
    return (field.GetStyle() & ES_NUMBER) != 0 ? CString("1") : fmt::format("walk{}", ++names);
}

CWnd* FindWizardButton(const CWnd& dialog, int id)
{
    const auto* sheet = dynamic_cast<const CPropertySheet*>(&dialog);
    CWnd* const button = sheet && sheet->IsWizard() ? sheet->GetDlgItem(id) : nullptr;
    return button && button->IsWindowVisible() && button->IsWindowEnabled() ? button : nullptr;
}

}  // namespace

void CDialogWalk::Walk(cstr name, const std::function<void()>& open)
{
    for (int turn = 0; turn == 0 || (m_isUnfinished && turn < mostTurns); ++turn) {
        m_isUnfinished = false;
        m_opener = name;
        Try(name, Frame(), open);
    }
}

void CDialogWalk::WalkView(cstr name, const std::function<CWnd*()>& show)
{
    Progress& progress = m_progress[name];
    for (CWnd* view = show(); view; view = show()) {
        Fill(*view);
        CWnd* const control = FindNext(*view, progress, true);
        if (!control)
            break;
        Press(*view, *control, progress);
    }
    PressBars(name, show);
    ChooseFromMenus(name, show);
}

void CDialogWalk::PressBars(cstr name, const std::function<CWnd*()>& show)
{
    const auto findNew = [&]() -> std::pair<CXTPToolBar*, UINT> {
        CWnd* const view = show();
        for (CXTPToolBar* bar : view ? FindShown<CXTPToolBar>(*view) : std::vector<CXTPToolBar*>()) {
            for (const auto& control : *bar->GetControls()) {
                if (control->IsVisible() && control->GetEnabled()
                    && m_kinds.insert(fmt::format("{}/{}", NameOf(*bar), control->GetID())).second)
                    return {bar, control->GetID()};
            }
        }
        return {};
    };
    for (auto [bar, command] = findNew(); bar; std::tie(bar, command) = findNew()) {
        const HWND handle = bar->m_hWnd;
        ChooseEachEntry(
            fmt::format("{} {}", name, command), [&] { return CWnd::FromHandle(handle); },
            [&](const CWnd& found) {
                const CXTPControl* control = static_cast<const CXTPToolBar&>(found).GetControls()->FindControl(command);
                if (control)
                    Click(found, control->GetRect().CenterPoint());
            });
    }
}

// Right-clicks lists, charts and tables, and chooses every entry of their menus
void CDialogWalk::ChooseFromMenus(cstr name, const std::function<CWnd*()>& show)
{
    const auto find = [&](const std::function<bool(const CWnd&)>& fits) -> CWnd* {
        CWnd* const view = show();
        const std::vector<CControl*> below = view ? FindShown<CControl>(*view) : std::vector<CControl*>();
        const auto found = std::ranges::find_if(below, [&](const CWnd* window) { return fits(*window); });
        return found != below.end() ? *found : nullptr;
    };
    const auto isNew = [&](const CWnd& window) {
        const bool hasPlainMenu = dynamic_cast<const CEdit*>(&window) || dynamic_cast<const CComboBox*>(&window);
        return !hasPlainMenu && !IsForPressing(window) && !m_kinds.contains(NameOf(window));
    };
    while (const CWnd* const window = find(isNew)) {
        const CString kind = NameOf(*window);
        m_kinds.insert(kind);
        const auto prepare = [&] { return find([&](const CWnd& other) { return NameOf(other) == kind; }); };
        const auto pointIn = [](const CWnd& place) { return CPoint(place.GetClientRect().Width() / 3, 60); };
        if (!ReadMenu(*window, pointIn(*window)).empty())
            ChooseEachEntry(name + " " + kind, prepare, [&](CWnd& found) { RightClick(found, pointIn(found)); });
    }
}

CDialogWalk::~CDialogWalk()
{
    for (const auto& [kind, progress] : m_progress) {
        for (const auto& [name, button] : progress.grey)
            MESSAGE("always grey: ", button);
    }
}

void CDialogWalk::OnWindow(CWnd& window)
{
    if (!dynamic_cast<CBalloonHelp*>(&window))  // a balloon closes by itself; waiting for each would take minutes
        OnModal(window);
}

void CDialogWalk::OnModal(CWnd& window)
{
    if (IsMessageBox(window))
        Answer(window);
    else
        Work(window);
}

// Answers a question with No the first time. Whatever has asked is then tried once more, and gets a Yes.
void CDialogWalk::Answer(CWnd& message)
{
    m_lastMessage = "";
    for (const PaintedText& text : GetPaintedTexts(message))
        m_lastMessage += text.text + " ";
    const auto find = [&](std::initializer_list<int> answers) {
        const auto found =
            std::ranges::find_if(answers, [&](int answer) { return message.GetDlgItem(answer) != nullptr; });
        return found == answers.end() ? 0 : *found;
    };
    const int yes = find({IDYES, IDOK, IDRETRY}), no = find({IDNO, IDCANCEL});
    const bool isDeclined = no != 0 && m_declined.insert(WithoutDigits(m_lastMessage)).second;
    m_isUnfinished |= isDeclined;
    KeepPicture(message, "message-" + m_lastMessage.substr(0, 60));
    message.SendMessage(WM_COMMAND, isDeclined || yes == 0 ? no : yes);
}

void CDialogWalk::Work(CWnd& dialog)
{
    const HWND handle = dialog.m_hWnd;
    const CString kind = fmt::format("{} {}", typeid(dialog).name(), WithoutDigits(dialog.GetWindowText()));
    Progress& progress = m_progress[kind];
    const CString answer = kind + m_opener;  // dialogs are confirmed once for each command that opens them
    LookAt(dialog, kind);
    if (auto* files = dynamic_cast<CFileDialog*>(&dialog)) {
        ChooseFile(*files);
        return Leave(dialog, answer, progress);
    }
    std::set<CString> pages;
    do {
        Fill(dialog);
        while (CWnd* const control = FindNext(dialog, progress, m_confirmed.contains(answer))) {
            Press(dialog, *control, progress);
            if (!CWnd::FromHandle(handle)) {
                m_isUnfinished = true;
                return;
            }
            Fill(dialog);
        }
        // Clears the check boxes that the walk has ticked, because the fields that they enable would have to be filled
        // in.
        for (const HWND box : std::exchange(progress.switched, {})) {
            if (const CWnd* const same = CWnd::FromHandle(box); same && same->IsWindowVisible())
                Click(*same);
        }
    } while (TurnPage(dialog, pages));
    const auto show = [handle] { return CWnd::FromHandle(handle); };
    // The menus are tried only after the dialog was confirmed: their entries may delete what it needs for that.
    if (m_confirmed.contains(answer) || !dialog.GetDlgItem(IDOK)) {
        PressBars(kind, show);
        ChooseFromMenus(kind, show);
    }
    if (!show()) {
        m_isUnfinished = true;
        return;
    }
    Fill(dialog);  // fills in the fields once more, since some lists had no entries before
    if (m_confirmed.contains(answer)) {
        for (const CWnd* control : FindLeft(dialog, progress, true))
            progress.grey[NameOf(*control)] = Describe(*control) + " in " + dialog.GetWindowText();
    }
    Leave(dialog, answer, progress);
}

// Saves and opens all files in one folder, so that each dialog finds what another has saved.
void CDialogWalk::ChooseFile(CFileDialog& dialog)
{
    if (dynamic_cast<CFolderPickerDialog*>(&dialog))
        return;  // accepts the folder that the dialog proposes
    constexpr int folderBox = 1121, nameBox = 1122, fileList = 26089;
    const Path folder = DataFolder() / "files";
    std::ignore = MakeFolders(folder);
    const CString proposed = dialog.GetDlgItemText(nameBox);
    dialog.GetDlgItem(nameBox)->SetFocus();
    if (!proposed.empty() && FileExists(Path(dialog.GetDlgItemText(folderBox).c_str()) / proposed.c_str()))
        return;
    dialog.SetDlgItemText(folderBox, folder.string());
    dialog.GetDlgItem(folderBox)->SetFocus();
    PressKey(VK_RETURN);
    dialog.SetDlgItemText(nameBox, proposed);
    auto& files = *dialog.GetDlgItemAs<CListCtrl>(fileList);
    if (proposed.empty() && files.GetItemCount() > 0)
        files.SelectItem(0);
    else if (proposed.empty())
        dialog.SetDlgItemText(nameBox, "walk");
    dialog.GetDlgItem(nameBox)->SetFocus();
}

void CDialogWalk::Fill(CWnd& dialog)
{
    const CString title = dialog.GetWindowText();
    const bool wantsOtherName = title.Contains(TranslateText("重新命名"));
    for (CEdit* edit : FindShown<CEdit>(dialog)) {
        if (!edit->IsWindowEnabled() || (edit->GetStyle() & ES_READONLY) != 0
            || (edit->GetWindowTextLength() > 0 && !wantsOtherName))
            continue;
        edit->SetFocus();
        edit->SetSel(0, -1);
        TypeText(ChooseEntry(*edit, title));
    }
    for (CComboBox* box : FindShown<CComboBox>(dialog)) {
        if (box->IsWindowEnabled() && box->GetCurSel() < 0 && box->GetCount() > 0) {
            box->SetFocus();
            PressKey(VK_DOWN);
        }
    }
    for (CWnd* list : FindLists(dialog)) {
        const auto* rows = dynamic_cast<CListCtrl*>(list);
        const auto* lines = dynamic_cast<CListBox*>(list);
        if ((rows && rows->GetSelectedCount() == 0) || (lines && lines->GetCurSel() < 0)) {
            list->SetFocus();
            PressKey(VK_HOME);
        }
    }
}

std::vector<CWnd*> CDialogWalk::FindLeft(const CWnd& dialog, const Progress& progress, bool isConfirmed)
{
    std::vector<CWnd*> left;
    for (CWnd* control : FindShown<CControl>(dialog)) {
        const int id = control->GetDlgCtrlID();
        const bool leaves = id == IDOK || id == IDCANCEL || (id >= ID_WIZBACK && id <= ID_WIZFINISH);
        const bool isTooEarly = !isConfirmed && dialog.GetDlgItem(IDOK) && IsLastToPress(*control);
        if (IsForPressing(*control) && !leaves && !isTooEarly && !progress.pressed.contains(NameOf(*control)))
            left.push_back(control);
    }
    std::ranges::stable_partition(left, [](const CWnd* control) { return !IsLastToPress(*control); });
    return left;
}

// Returns the next control to press on this page; null when nothing is left.
CWnd* CDialogWalk::FindNext(CWnd& dialog, const Progress& progress, bool isConfirmed)
{
    const std::vector<CWnd*> left = FindLeft(dialog, progress, isConfirmed);
    const auto enabled = std::ranges::find_if(left, [](const CWnd* control) { return control->IsWindowEnabled(); });
    if (enabled != left.end())
        return *enabled;
    const auto usable =
        std::ranges::find_if(left, [&](const CWnd* control) { return EnableByChoosing(dialog, *control); });
    return usable != left.end() ? *usable : nullptr;
}

bool CDialogWalk::TurnPage(CWnd& dialog, std::set<CString>& seen)
{
    if (CWnd* const next = FindWizardButton(dialog, ID_WIZNEXT)) {
        Click(*next);
        return true;
    }
    for (CTabCtrl* tabs : FindShown<CTabCtrl>(dialog)) {
        for (int page = 0; page < tabs->GetItemCount(); ++page) {
            if (page != tabs->GetCurSel() && seen.insert(fmt::format("{} {}", NameOf(*tabs), page)).second) {
                Click(*tabs, tabs->GetItemRect(page).CenterPoint());
                return true;
            }
        }
    }
    return false;
}

void CDialogWalk::Press(CWnd& dialog, CWnd& control, Progress& progress)
{
    const CString name = NameOf(control);
    const CString stop = fmt::format("{} in {}", Describe(control), dialog.GetWindowText());
    progress.pressed.insert(name);
    progress.grey.erase(name);
    if (IsChosenAlready(control))
        return;
    if (control.GetWindowText().Contains(TranslateText("重新計算")))
        // expects no effect of this button: while the market stands still, a new calculation changes nothing
        return Click(control);
    const HWND handle = control.m_hWnd;
    const bool isUnfinished = std::exchange(m_isUnfinished, false);
    m_opener = stop;
    control.SetFocus();
    ChooseEachEntry(
        stop, [&] { return CWnd::FromHandle(handle); }, [](const CWnd& found) { Click(found); });
    if (const CWnd* const same = CWnd::FromHandle(handle); same && IsCheckBox(*same))
        progress.switched.push_back(handle);
    if (m_isUnfinished && ++progress.turns[name] < mostTurns)
        progress.pressed.erase(name);
    m_isUnfinished = isUnfinished;
}

// Confirms a dialog the first time, and cancels it after that.
void CDialogWalk::Leave(CWnd& dialog, cstr answer, Progress& progress)
{
    const CWnd* confirm = FindWizardButton(dialog, ID_WIZFINISH);
    if (!confirm)
        confirm = dynamic_cast<CButton*>(dialog.GetDlgItem(IDOK));
    const bool canConfirm = confirm && confirm->IsWindowVisible() && confirm->IsWindowEnabled();
    if (!m_confirmed.insert(answer).second || !canConfirm)
        return Close(dialog);
    m_isUnfinished = true;
    m_lastMessage = "";
    const HWND handle = dialog.m_hWnd;
    const int button = confirm->GetDlgCtrlID();
    const CString opensFolder = TranslateText("開啟(&O)"), caption = confirm->GetWindowText();
    dialog.SendMessage(WM_COMMAND, button);
    if (caption == opensFolder && CWnd::FromHandle(handle) && dialog.GetDlgItemText(button) != opensFolder)
        // presses the button again, because the first press has only opened the chosen folder
        dialog.SendMessage(WM_COMMAND, button);
    ExpectEnd(handle, std::chrono::steady_clock::now() + endLimit, [=, this, &progress](CWnd& still) {
        const auto is = [this](const char* text) { return m_lastMessage.Contains(text); };
        // A dialog that can't be confirmed may lack something that its other buttons make. So all buttons are pressed
        // once more, and only the second refusal counts as a fault.
        if (m_refused.insert(answer).second) {
            progress.pressed.clear();
            m_confirmed.erase(answer);
        } else if (std::ranges::none_of(rightRefusals, is)) {
            FAIL_CHECK(still.GetWindowText(), " cannot be confirmed: ", m_lastMessage);
        }
        Close(still);
    });
}

// Waits until the dialog has gone, and calls `refuse` if it is still there at the limit. A login, for example, takes
// its time.
void CDialogWalk::ExpectEnd(HWND dialog, std::chrono::steady_clock::time_point limit,
                            std::function<void(CWnd& still)> refuse)
{
    PostCall(dialog, [=, this] {
        CWnd* const still = CWnd::FromHandle(dialog);
        if (!still || !still->IsWindowVisible())
            return;
        if (std::chrono::steady_clock::now() < limit) {
            std::this_thread::sleep_for(10ms);
            return ExpectEnd(dialog, limit, refuse);
        }
        refuse(*still);
    });
}
