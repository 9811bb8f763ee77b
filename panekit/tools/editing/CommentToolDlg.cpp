/*
 * Lets the user edit a note directly through the m_note reference and reports changes through
 * m_onChange. OnInitDialog fills the controls from the note and ends in ShowLook. After that the
 * message handlers write to the note, and the report follows directly for text and through
 * ShowLook for the look. Cancel does not restore old values here, so the caller passes a copy that
 * it can discard.
 */
#include "panekit/tools/editing/CommentToolDlg.h"

#include "modules/common/Messages.h"
#include "panekit/tools/drawings/NoteText.h"
#include "platform/controls/ComboBox.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "ui/style/ColorSet.h"
#include "ui/style/FontMgr.h"

namespace {

constexpr UINT IDD_TEXT_NOTE = 25004;
constexpr UINT IDS_NOTE_PROMPT = 60325;  // 在這裏輸入註解文字
constexpr UINT IDS_POINTS = 44194;       // %d點
constexpr UINT IDS_NOTE_EMPTY = 35088;   // 註解內容不能為空，請重新輸入

enum ControlId : UINT {
    colorButton = 5824,
    bold = 25006,
    italic,
    underline,
    alignLeft = 25010,
    alignCenter,
    alignRight,
    textBox = 25016,
    sizeBox = 26139,
};

// CreateButtons pairs this order with m_buttons by index, so both need the same length. The ids
// also serve as icon and tooltip string ids.
constexpr UINT BUTTONS[] = {bold, italic, underline, alignLeft, alignCenter, alignRight};
constexpr int TEXT_LIMIT = 512;

// Maps the three style commands to bits of FontStyle: bold gives 1, italic 2, and underline 1 <<
// (25008 - 25006) = 4. This needs consecutive ids.
int StyleBitOf(UINT command)
{
    return 1 << (command - bold);
}

}  // namespace

const MessageMap CCommentToolDlg::s_messages{
    &CDialog::s_messages,
    {
        {WM_CTLCOLOR, &CCommentToolDlg::OnCtlColor},
        {ControlEvent{EN_CHANGE, textBox}, &CCommentToolDlg::OnTextChanged},
        {ControlEvent{CBN_SELCHANGE, sizeBox}, &CCommentToolDlg::OnSizeChosen},
        {Command{bold, underline}, &CCommentToolDlg::OnStyle},
        {Command{alignLeft, alignRight}, &CCommentToolDlg::OnAlign},
        {ControlEvent{CPN_XT_SELENDOK, colorButton}, &CCommentToolDlg::OnColorChosen},
    }};

CCommentToolDlg::CCommentToolDlg(NoteInfo& note, std::function<void()> onChange, CWnd* parent)
    : CDialog(IDD_TEXT_NOTE, parent)
    , m_note(note)
    , m_onChange(std::move(onChange))
{
    // A negative style such as -1 has its bits set and would show the three style buttons as
    // checked.
    m_note.FontStyle = std::max(m_note.FontStyle, 0);
    m_note.Align = std::max<int>(m_note.Align, NoteInfo::Left);
}

BOOL CCommentToolDlg::OnInitDialog()
{
    CDialog::OnInitDialog();
    auto* sizes = GetDlgItemAs<CComboBox>(sizeBox);
    for (const int size : CFontMgr2::SIZES)
        sizes->AddString(Format(LoadString(IDS_POINTS), size), size);
    sizes->SetCurSel(sizes->FindItemData(m_note.FontSize));
    CreateButtons();

    // The note keeps a bare \n, but the edit control needs \r\n. Removing \r first keeps an
    // existing \r\n from becoming \r\r\n.
    CString text = m_note.Text;
    text.Remove('\r');
    text.Replace("\n", "\r\n");
    auto* edit = GetDlgItemAs<CEdit>(textBox);
    edit->SetLimitText(TEXT_LIMIT);
    edit->SetCueBanner(LoadString(IDS_NOTE_PROMPT));
    edit->SetWindowText(text);
    edit->SetSel(text.GetLength(), text.GetLength());
    edit->SetFocus();
    ShowLook();
    // FALSE keeps the focus set above; TRUE would let Windows move it to the default control.
    return FALSE;
}

// OnTextChanged keeps m_note.Text current, so that is tested instead of the control. Text of
// blanks alone leaves the dialog open.
void CCommentToolDlg::OnOK()
{
    if (!Trimmed(m_note.Text).IsEmpty())
        return CDialog::OnOK();
    ShowMessageBoxById(this, IDS_NOTE_EMPTY);
    GotoDlgCtrl(GetDlgItem(textBox));
}

HBRUSH CCommentToolDlg::OnCtlColor(CDC* dc, CWnd* control, UINT kind)
{
    const HBRUSH ground = CDialog::OnCtlColor(dc, control, kind);
    if (control == GetDlgItem(textBox))
        dc->SetTextColor(GetFrameColorSet(this)->ReadableOn(GetTheme().field, m_note.TextColor));
    return ground;
}

void CCommentToolDlg::OnTextChanged()
{
    m_note.Text = GetDlgItemText(textBox);
    m_note.Text.Remove('\r');
    m_onChange();
}

void CCommentToolDlg::OnSizeChosen()
{
    const auto* sizes = GetDlgItemAs<CComboBox>(sizeBox);
    m_note.FontSize = static_cast<int>(sizes->GetItemData(sizes->GetCurSel()));
    ShowLook();
}

void CCommentToolDlg::OnStyle(UINT command)
{
    // XOR toggles a single style: 5 (bold and underline) becomes 7 with italic, and 6 after bold
    // is pressed as well.
    m_note.FontStyle ^= StyleBitOf(command);
    ShowLook();
}

void CCommentToolDlg::OnAlign(UINT command)
{
    const int align = static_cast<int>(command - alignLeft);
    // Pressing the active alignment again returns to Left, so there is no state without an
    // alignment.
    m_note.Align = align == m_note.Align ? NoteInfo::Left : align;
    ShowLook();
}

void CCommentToolDlg::OnColorChosen()
{
    m_note.TextColor = m_colorButton.GetColor();
    ShowLook();
}

// Places the buttons to the right of the size box. The colour button takes the rest of the row.
void CCommentToolDlg::CreateButtons()
{
    CRect row = GetDlgItemRect(sizeBox);
    row.left = row.right;
    row.right = GetDlgItemRect(textBox).right;

    m_tips.Create(this);
    for (std::size_t i = 0; i < m_buttons.size(); ++i) {
        const UINT id = BUTTONS[i];
        if (id == bold || id == alignLeft)
            row.left += Measure::groupGap;
        CXTButton& button = m_buttons[i];
        button.Create("", WS_CHILD | WS_VISIBLE, TakeLeft(row, Measure::toolButton), this, id);
        button.SetXButtonStyle(BS_XT_FLAT);
        button.SetIconId(id);
        button.SetNoFocus();
        m_tips.AddTool(&button, LoadString(id));
    }
    row.left += Measure::groupGap;
    m_colorButton.Create(WS_CHILD | WS_VISIBLE | WS_TABSTOP, row, this, colorButton);
    m_colorButton.SetColor(m_note.TextColor);
}

void CCommentToolDlg::ShowLook()
{
    for (CXTButton& button : m_buttons) {
        const UINT id = button.GetDlgCtrlID();
        // Style ids lie below the alignment ids, so the comparison picks the rule: FontStyle 4
        // checks underline alone, and Align 1 checks 25010 + 1, alignCenter.
        button.SetChecked(id <= underline ? (m_note.FontStyle & StyleBitOf(id)) != 0 : id == alignLeft + m_note.Align);
    }
    const CFont font = MakeNoteFont(m_note);
    GetDlgItem(textBox)->SetFont(&font);
    m_onChange();
}
