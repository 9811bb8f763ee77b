// Saving, choosing and managing indicator sets.
#include "modules/common/Messages.h"
#include "panes/kline/dialogs/KChartDialogs.h"
#include "panes/kline/dialogs/KChartGraSetStore.h"
#include "platform/controls/CheckListBox.h"
#include "platform/controls/InPlaceEdit.h"
#include "platform/controls/ToolTipCtrl.h"
#include "platform/core/Encoding.h"
#include "platform/dialogs/Dialog.h"

namespace {

// Template ids of the three dialogs; each class below passes its own to the CDialog constructor.
constexpr UINT IDD_SAVE_SET = 25304;
constexpr UINT IDD_MANAGE_SETS = 25305;
constexpr UINT IDD_CHOOSE_SET = 25306;
constexpr UINT IDS_NAME_IS_TAKEN = 62971;  // 指標設定的名稱不能重複!!
constexpr UINT IDS_TOO_MANY_SETS = 62972;  // 指標設定組數目前已達上限100組!!
constexpr UINT IDS_NAME_IS_BLANK = 63513;  // 指標名稱不能為空白
constexpr UINT IDS_NAME_IS_FULL = 63514;   // 指標名稱達到上限！

constexpr int IDC_NAME = 1121;
constexpr int IDC_SETS = 26089;
constexpr int IDC_CHECKED_SETS = 26090;
constexpr int IDC_RENAME = 1101, IDC_DELETE = 1102, IDC_UP = 1103, IDC_DOWN = 1104;

// Limits the name field of the save dialog as well as the editor for renaming in the list.
constexpr int MAX_NAME_LENGTH = 60;

// CheckSetName returns true if a set may be called `name`. Otherwise it tells the user what is wrong. `renamed` is the
// set that is being renamed, and may keep its name.
bool CheckSetName(CWnd* owner, CKChartGraSetStore& store, cstr name, const IndicatorSet* renamed = nullptr)
{
    // The blank name is caught first, so that it gets its own message. The store is searched last,
    // for a name that has passed the other checks.
    if (name.empty()) {
        ShowMessageBoxById(owner, IDS_NAME_IS_BLANK);
        return false;
    }
    if (!CCheckFileName::IsValidName(owner, name))
        return false;
    const IndicatorSet* holder = store.Find(name);
    // Find ignores case, so renaming "a" to "A" finds the set itself. Comparing the pointers lets
    // that pass. For a new set `renamed` is null, and whatever set holds the name leads to a
    // refusal.
    if (holder && holder != renamed)
        ShowMessageBoxById(owner, IDS_NAME_IS_TAKEN);
    return !holder || holder == renamed;
}

// A list whose lines show their whole text as a tip.
template <class List>
class CWithTips : public List {
public:
    // Call this from OnInitDialog before the list is filled, because the object has no control
    // until SubclassDlgItem has attached it. The members need this-> since they come from a base
    // that depends on List.
    void TakeOver(int id, CDialog& dialog)
    {
        this->SubclassDlgItem(id, &dialog);
        m_tips.Create(&dialog);
        m_tips.AddHitTestTool(this);
    }

    // The tip covers the rectangle of the line under the mouse, and the line number is the result
    // that tells one line's tip from the next.
    INT_PTR OnToolHitTest(CPoint point, TOOLINFO* info) const override
    {
        const int line = this->ItemFromPoint(point);
        info->rect = this->GetItemRect(line);
        info->lpszText = this->GetText(line);
        return line;
    }

private:
    CToolTipCtrl m_tips;
};

// Asks for the name of a new set. It uses the store just to check the name; adding the set is left
// to the caller, who may rely on GetName after IDOK.
class CAddGraSetDlg : public CDialog {
public:
    CAddGraSetDlg(CKChartGraSetStore& store, CWnd* parent)
        : CDialog(IDD_SAVE_SET, parent)
        , m_store(store)
    {
    }

    const CString& GetName() const { return m_name; }

private:
    BOOL OnInitDialog() override
    {
        GetDlgItemAs<CEdit>(IDC_NAME)->SetLimitText(MAX_NAME_LENGTH);
        return CDialog::OnInitDialog();
    }

    void OnOK() override
    {
        // Trimming before the check makes a name of mere spaces count as blank, and turns " A"
        // into "A". After a refusal the dialog stays open with the focus back in the field.
        m_name = Trimmed(GetDlgItemText(IDC_NAME));
        if (CheckSetName(this, m_store, m_name))
            EndDialog(IDOK);
        else
            GotoDlgCtrl(GetDlgItem(IDC_NAME));
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnNameChanged()
    {
        // The length is counted in Big5, where a Chinese character takes two bytes: 30 of them
        // already reach the limit of 60. The message comes on reaching the limit, not on passing
        // it.
        if (Big5Length(GetDlgItemText(IDC_NAME)) >= MAX_NAME_LENGTH)
            ShowMessageBoxById(this, IDS_NAME_IS_FULL);
    }

    CKChartGraSetStore& m_store;
    CString m_name;
};

// Lets the user pick one set by its line, without changing the store. Lines are added in the order
// of m_sets, so a line number is also an index into m_sets.
class CKChartSelGraDlg : public CDialog {
public:
    CKChartSelGraDlg(const CKChartGraSetStore& store, CWnd* parent)
        : CDialog(IDD_CHOOSE_SET, parent)
        , m_store(store)
    {
    }

    int GetSelIndex() const { return m_chosen; }  // the position of the chosen set in the list; negative: none

private:
    BOOL OnInitDialog() override
    {
        m_list.TakeOver(IDC_SETS, *this);
        for (const IndicatorSet& set : m_store.m_sets)
            m_list.AddString(set.name);
        m_list.SetCurSel(0);
        return CDialog::OnInitDialog();
    }

    void OnOK() override
    {
        // The choice is taken over here alone, so after Cancel GetSelIndex still returns -1. An
        // empty list has no selection and gives a negative index even with OK.
        m_chosen = m_list.GetCurSel();
        EndDialog(IDOK);
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    const CKChartGraSetStore& m_store;
    CWithTips<CListBox> m_list;
    int m_chosen = -1;
};

// A list with check boxes, whose lines can be renamed in place.
class CGraCheckListBox : public CWithTips<CCheckListBox> {
public:
    void EditLine(int line, cstr text, CInPlaceEdit::Done done)
    {
        // Scrolling comes first for two reasons: the rectangle of a line depends on the scroll
        // position, and OnScrolled would cancel an editor that is already open.
        ScrollIntoView(line);
        CRect rect = GetItemRect(line);
        rect.left += rect.Height();  // leaves the check box visible
        m_editor.Begin(*this, rect, text, std::move(done));
        m_editor.SetLimitText(MAX_NAME_LENGTH);
    }

    // False: the text was refused, and stays open for editing.
    bool FinishEditing()
    {
        // Accept hands the text to the Done callback. If that refuses the text, it begins a new
        // edit of the same line, and this is how IsEditing can be true again afterwards.
        m_editor.Accept();
        return !m_editor.IsEditing();
    }

    void CancelEditing() { m_editor.Cancel(); }

private:
    // The editor lies at the rectangle that its line had when editing began. After scrolling it
    // would cover another line.
    void OnScrolled() override { CancelEditing(); }

    CInPlaceEdit m_editor;
};

// The dialog that manages indicator sets. Each change goes into the store at once; line n of the list is set n.
class CKChartGraSetDlg : public CDialog {
public:
    CKChartGraSetDlg(CKChartGraSetStore& store, CWnd* parent)
        : CDialog(IDD_MANAGE_SETS, parent)
        , m_store(store)
    {
    }

private:
    BOOL OnInitDialog() override
    {
        m_list.TakeOver(IDC_CHECKED_SETS, *this);
        ShowSets(0);
        return CDialog::OnInitDialog();
    }

    void OnOK() override
    {
        // OK can arrive while a name is still being typed, for example through its access key. The
        // name is accepted first, and a refused one keeps the dialog open.
        if (m_list.FinishEditing())
            CDialog::OnOK();
    }

    void OnCancel() override
    {
        m_list.CancelEditing();
        CDialog::OnCancel();
    }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // The selected line is taken as the one whose box has changed. The flag is copied into the
    // store, where ShowSets finds it when it rebuilds the list.
    void OnCheckChanged() { m_store.m_sets.at(m_list.GetCurSel()).isListed = m_list.GetCheck(m_list.GetCurSel()); }
    void OnRename() { BeginRename(m_list.GetCurSel()); }
    void OnMoveUp() { Move(-1); }
    void OnMoveDown() { Move(+1); }

    void OnDelete()
    {
        const int line = m_list.GetCurSel();
        m_store.m_sets.erase(m_store.m_sets.begin() + line);
        ShowSets(std::max(line - 1, 0));
        // Deleting the last remaining set disables the delete button, which must not keep the
        // keyboard focus.
        m_list.SetFocus();
    }

    void Move(int step)
    {
        const int line = m_list.GetCurSel();
        // Both positions must exist. UpdateButtons sees to that by disabling the move buttons at
        // the ends of the list.
        std::swap(m_store.m_sets.at(line), m_store.m_sets.at(line + step));
        ShowSets(line + step);
    }

    void BeginRename(int line)
    {
        // The callback may keep the line number because ShowSets, which rebuilds the list after a
        // move or deletion, cancels editing first. Without a typed text, the set keeps its name.
        m_list.EditLine(line, m_list.GetText(line), [this, line](const std::optional<CString>& typed) {
            if (typed)
                EndRename(line, Trimmed(*typed));
        });
    }

    void EndRename(int line, cstr name)
    {
        IndicatorSet& set = m_store.m_sets.at(line);
        // After the message the editor opens again on the same line. It starts with the stored
        // name, since neither the set nor the list has been changed yet.
        if (!CheckSetName(this, m_store, name, &set))
            return BeginRename(line);
        set.name = name;
        m_list.SetText(line, name);
    }

    void ShowSets(int chosen)
    {
        // An open editor refers to a line number that the new order may have given to another set.
        m_list.CancelEditing();
        // ResetContent loses the scroll position, so it is read before and restored once the lines
        // are back.
        const int top = m_list.GetTopIndex();
        m_list.ResetContent();
        for (const IndicatorSet& set : m_store.m_sets)
            m_list.SetCheck(m_list.AddString(set.name), set.isListed);
        m_list.SetTopIndex(top);
        m_list.SetCurSel(chosen);
        // Selecting a line from code sends no LBN_SELCHANGE, so the buttons are updated
        // explicitly.
        UpdateButtons();
    }

    void UpdateButtons()
    {
        const int line = m_list.GetCurSel();
        EnableDlgItem(IDC_RENAME, line >= 0);
        EnableDlgItem(IDC_DELETE, line >= 0);
        EnableDlgItem(IDC_UP, line > 0);
        EnableDlgItem(IDC_DOWN, line >= 0 && line + 1 < m_list.GetCount());
    }

    CKChartGraSetStore& m_store;
    CGraCheckListBox m_list;
};

// clang-format off
const MessageMap CAddGraSetDlg::s_messages{&CDialog::s_messages, {
    {ControlEvent{EN_CHANGE, IDC_NAME}, &CAddGraSetDlg::OnNameChanged},
}};

// A double click runs OnOK too, so the choice is stored in the same way as with the button.
const MessageMap CKChartSelGraDlg::s_messages{&CDialog::s_messages, {
    {ControlEvent{LBN_DBLCLK, IDC_SETS}, &CKChartSelGraDlg::OnOK},
}};

const MessageMap CKChartGraSetDlg::s_messages{&CDialog::s_messages, {
    {ControlEvent{LBN_SELCHANGE, IDC_CHECKED_SETS},  &CKChartGraSetDlg::UpdateButtons},
    {ControlEvent{CLBN_CHKCHANGE, IDC_CHECKED_SETS}, &CKChartGraSetDlg::OnCheckChanged},
    {Command{IDC_RENAME},                            &CKChartGraSetDlg::OnRename},
    {Command{IDC_DELETE},                            &CKChartGraSetDlg::OnDelete},
    {Command{IDC_UP},                                &CKChartGraSetDlg::OnMoveUp},
    {Command{IDC_DOWN},                              &CKChartGraSetDlg::OnMoveDown},
}};
// clang-format on

}  // namespace

std::vector<CString> GetListedIndicatorSets()
{
    const auto store = CKChartGraSetStore::Load();
    std::vector<CString> names;
    for (const IndicatorSet& set : store.m_sets)
        if (set.isListed)
            names.push_back(set.name);
    return names;
}

bool LoadIndicatorSet(cstr name, CKChartModeData& settings)
{
    auto store = CKChartGraSetStore::Load();
    const IndicatorSet* set = store.Find(name);
    // If there is no such set, the settings stay untouched and the answer is false.
    if (set)
        set->ApplyTo(settings);
    return set != nullptr;
}

std::optional<CString> AskToSaveIndicatorSet(CWnd* owner, const CKChartModeData& settings)
{
    auto store = CKChartGraSetStore::Load();
    // The limit is checked before asking, so that the user does not type a name in vain.
    if (store.m_sets.size() >= CKChartGraSetStore::MAX_SETS) {
        ShowMessageBoxById(owner, IDS_TOO_MANY_SETS);
        return std::nullopt;
    }
    CAddGraSetDlg dialog(store, owner);
    if (dialog.DoModal() != IDOK)
        return std::nullopt;
    // The dialog has checked the name against this same store, so it is new here. The name is
    // returned only if the file could be written.
    store.AddGraSet(dialog.GetName(), settings);
    return store.Save() ? std::optional(dialog.GetName()) : std::nullopt;
}

std::optional<CString> AskForIndicatorSet(CWnd* owner)
{
    auto store = CKChartGraSetStore::Load();
    CKChartSelGraDlg dialog(store, owner);
    if (dialog.DoModal() != IDOK || dialog.GetSelIndex() < 0)
        return std::nullopt;
    IndicatorSet& set = store.m_sets[dialog.GetSelIndex()];
    // exchange lists the set and yields its former state, so the file is written only if the set
    // was not listed before.
    if (!std::exchange(set.isListed, true))
        store.Save();
    return set.name;
}

void ManageIndicatorSets(CWnd* owner)
{
    // The dialog works on this local store. Cancel drops it with its changes, and OK writes them
    // all at once.
    auto store = CKChartGraSetStore::Load();
    if (CKChartGraSetDlg(store, owner).DoModal() == IDOK)
        store.Save();
}
