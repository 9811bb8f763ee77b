/*
 * Asks the user something in one of two ways: MessageBox runs a modal CMessageDlg and returns the
 * button, while ShowMessageInside places a CInnerMessage in a parent window and reports through a
 * callback. In both, GetTemplate measures the text and derives the layout from it, PrepareControls
 * finishes the controls once they exist, and OnPaint draws the sign in the space that the layout
 * left free. CInnerMessage adds an optional text field and careful handling of focus and keys,
 * since the user may be typing elsewhere when it appears.
 */
#include "platform/dialogs/MessageBox.h"

#include "platform/controls/Edit.h"
#include "platform/controls/Static.h"
#include "platform/core/Encoding.h"
#include "platform/dialogs/Dialog.h"
#include "platform/dialogs/DialogKeys.h"
#include "platform/dialogs/StandardButtons.h"
#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/MessageLoop.h"
#include "platform/windows/SeenPicture.h"
#include "platform/windows/WindowDC.h"

namespace {

constexpr UINT IDS_PROGRAM_TITLE = 57344;
// Identifies the text whether GetTemplate makes it a label or, for a long text, a scrolling field.
constexpr UINT messageId = 100;

// Sizes in pixels.
constexpr int margin = 24;
constexpr int MOST_LETTERS = 10'000;  // a text may name what a stranger sent, and a long word takes long to lay out
constexpr int narrowestText = 200, widestText = 520, highestText = 480;

struct ButtonSet {
    std::vector<int> ids;
    int escapeId;
};

// Indexed by the MB_TYPEMASK bits of the style
const ButtonSet buttonSets[] = {
    {{IDOK}, IDOK},
    {{IDOK, IDCANCEL}, IDCANCEL},
    {{IDABORT, IDRETRY, IDIGNORE}, IDABORT},
    {{IDYES, IDNO, IDCANCEL}, IDCANCEL},
    {{IDYES, IDNO}, IDNO},
    {{IDRETRY, IDCANCEL}, IDCANCEL},
};

class CMessageDlg : public CDialog {
public:
    CMessageDlg(CWnd* owner, cstr text, cstr caption, UINT type)
        : CDialog(0, owner)
        , m_text(CutToBig5Length(text, MOST_LETTERS))
        , m_caption(caption)
        , m_type(type)
    {
        SetUnasked();
    }

    // The mask lets through 0 to 15 but the table is shorter, so the remainder keeps the index
    // inside it: 7 gives entry 1, OK and Cancel.
    const ButtonSet& GetButtons() const { return buttonSets[(m_type & MB_TYPEMASK) % std::size(buttonSets)]; }
    BOOL PreTranslateMessage(MSG* message) override;

protected:
    std::optional<DialogTemplate> GetTemplate() override;
    BOOL PreCreateWindow(CREATESTRUCT& cs) override;
    BOOL OnInitDialog() override;
    // The largest text area in pixels. GetTemplate asks for it through this virtual, so that
    // CInnerMessage can fit the message to its parent.
    virtual CSize GetRoomForText() const { return {widestText, highestText}; }
    // The modal box ends here with the button as its result; CInnerMessage overrides this to call
    // its callback and stays open.
    virtual void OnButton(UINT id) { EndDialog(static_cast<int>(id)); }
    void PrepareControls();
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    // Asks for all keys, so that with named answers they come to this window instead of serving as
    // dialog navigation.
    UINT OnGetDlgCode() { return m_type & MB_NAMEDANSWERS ? DLGC_WANTALLKEYS : 0; }

    CString m_text;
    CString m_caption;
    UINT m_type;
};

const MessageMap CMessageDlg::s_messages{&CDialog::s_messages,
                                         {
                                             {WM_PAINT, &CMessageDlg::OnPaint},
                                             {WM_GETDLGCODE, &CMessageDlg::OnGetDlgCode},
                                             {Command{IDOK, IDNO}, &CMessageDlg::OnButton},
                                         }};

std::optional<DialogTemplate> CMessageDlg::GetTemplate()
{
    const CSize room = GetRoomForText();
    CRect needed(0, 0, room.cx, 0);
    // DT_CALCRECT draws nothing; it breaks the lines at the given width and sets the height.
    // DT_NOPREFIX counts "&" as a letter, and the label needs SS_NOPREFIX to match.
    CDC().DrawText(m_text, &needed, DT_WORDBREAK | DT_NOPREFIX | DT_CALCRECT);
    // A text higher than the room becomes a read-only edit field, which can scroll, at the full
    // width; a shorter one becomes a label of its own size.
    const bool scrolls = needed.Height() > room.cy;
    const int sign = m_type & MB_ICONMASK ? Measure::largeIcon : 0;

    DialogControl text{.kind = scrolls ? ControlKind::Edit : ControlKind::Label, .id = messageId, .text = m_text};
    text.x = DialogUnitsFor(margin + (sign ? sign + Measure::dialogEdge : 0));
    // Centres a text that is lower than the sign beside it: for a sign of 32 and a text of 16
    // pixels it starts 8 below the margin. A higher text starts at the margin.
    text.y = DialogUnitsFor(margin + std::max(sign - needed.Height(), 0) / 2);
    text.width = DialogUnitsFor(scrolls ? room.cx : std::max(needed.Width(), narrowestText));
    text.height = DialogUnitsFor(std::min(needed.Height(), room.cy));
    text.flags = static_cast<UINT>(ControlFlag::Multiline) | static_cast<UINT>(ControlFlag::ReadOnly);

    DialogTemplate layout{.caption = m_caption.IsEmpty() ? LoadString(IDS_PROGRAM_TITLE) : m_caption,
                          .frame = DialogFrame::Child,  // DoModal makes a window of its own from this
                          .controls = {text}};
    layout.width = text.x + text.width + DialogUnitsFor(margin);
    // The lower end of text or sign decides; with the text alone, a single line could leave the
    // sign cut off.
    layout.height = std::max(text.y + text.height, DialogUnitsFor(margin + sign)) + DialogUnitsFor(margin);
    const std::vector<int>& ids = GetButtons().ids;
    // MB_DEFBUTTON2 is 0x100, so the division turns the default bits into an index: 0x200 gives 2.
    // It is limited to the last button, so MB_DEFBUTTON3 with Yes and No selects No. The buttons
    // go behind the text, and CInnerMessage::GetTemplate counts on that order.
    AppendStandardButtons(layout, ids,
                          ids[std::min<std::size_t>((m_type & MB_DEFMASK) / MB_DEFBUTTON2, ids.size() - 1)]);
    return layout;
}

BOOL CMessageDlg::PreTranslateMessage(MSG* message)
{
    // RefuseTyping comes first, so a key that it takes doesn't reach the usual dialog handling,
    // where it could press a button.
    return (m_type & MB_NAMEDANSWERS && RefuseTyping(*this, *message)) || CDialog::PreTranslateMessage(message);
}

BOOL CMessageDlg::PreCreateWindow(CREATESTRUCT& cs)
{
    cs.dwExStyle |= m_type & MB_TOPMOST ? WS_EX_TOPMOST : 0;
    cs.style |= WS_BORDER;
    return CDialog::PreCreateWindow(cs);
}

// Moves the focus to the default button, hence FALSE. CInnerMessage has its own version, because
// it must not take the focus from its parent when it appears.
BOOL CMessageDlg::OnInitDialog()
{
    PrepareControls();
    GotoDlgCtrl(GetDlgItem(GetDefID()));
    return FALSE;
}

void CMessageDlg::PrepareControls()
{
    // A scrolling text is an edit field, not a CStatic, and is left as it is.
    if (auto* label = GetDlgItemAs<CStatic>(messageId)) {
        label->ModifyStyle(0, SS_NOPREFIX);
        label->SetTextColor(GetTheme().ink);
    }
    if (m_type & MB_NAMEDANSWERS)
        NameAnswers(*this);
}

void CMessageDlg::OnPaint()
{
    // Constructed even if there is no sign to draw, because it marks the window as painted;
    // without it WM_PAINT would keep coming.
    CPaintDC dc(this);
    const UINT kind = m_type & MB_ICONMASK;
    if (kind == 0)
        return;
    const Theme& theme = GetTheme();
    const COLORREF color = kind == MB_ICONHAND ? theme.state : kind == MB_ICONEXCLAMATION ? theme.stale : theme.accent;
    const CRect sign(CPoint(margin, margin), CSize(Measure::largeIcon, Measure::largeIcon));
    dc.SetSmoothing(true);
    dc.SetPen({PS_SOLID, 2, color});
    dc.SetBrush({});
    // The pen is 2 pixels wide and centred on the outline, so the circle is drawn 1 pixel further
    // in to stay within its square.
    dc.Ellipse(sign.Deflated(1, 1));
    dc.SetBkMode(TRANSPARENT);
    dc.SetTextColor(color);
    dc.SetFont(GetThemeFont(ThemeFont::PaneTitle));
    dc.DrawText(kind == MB_ICONQUESTION ? "?" : kind == MB_ICONINFORMATION ? "i" : "!", sign, DT_CELL | DT_CENTER);
}

// CInnerMessage: a message inside another window, which goes on working.
class CInnerMessage : public CMessageDlg {
public:
    CInnerMessage(CWnd& parent, cstr text, UINT type, std::function<void(int)> answered,
                  std::optional<CString> proposal)
        : CMessageDlg(&parent, text, "", type)
        , m_answered(std::move(answered))
        , m_proposal(std::move(proposal))
    {
    }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    std::optional<DialogTemplate> GetTemplate() override;
    BOOL OnInitDialog() override;
    CSize GetRoomForText() const override;
    void OnButton(UINT id) override { m_answered(static_cast<int>(id)); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSetFocus();
    void HideKeys();

    std::function<void(int)> m_answered;
    std::optional<CString> m_proposal;
    // Starts at the creation of the message, so that even the first key must come after a pause.
    CSeenPicture::Time m_strayAt = CSeenPicture::Time::clock::now();  // when a key was typed that wasn't for the field
    // Takes the letters off the buttons when the focus goes to a window outside. A move between
    // the message's own controls changes nothing.
    const CMessageObserver m_leaving{WM_KILLFOCUS, [this](const MSG&) { IsChild(GetFocus()) ? void() : HideKeys(); }};
};

const MessageMap CInnerMessage::s_messages{&CMessageDlg::s_messages, {{WM_SETFOCUS, &CInnerMessage::OnSetFocus}}};

std::optional<DialogTemplate> CInnerMessage::GetTemplate()
{
    std::optional<DialogTemplate> layout = CMessageDlg::GetTemplate();
    if (!m_proposal)
        return layout;
    // The text comes first in the base layout. The field goes below it with the same left edge and
    // width.
    const DialogControl text = layout->controls.front();
    DialogControl field{.kind = ControlKind::Edit, .id = IDC_MESSAGE_TEXT, .text = *m_proposal};
    field.x = text.x;
    field.y = text.y + text.height + DialogUnitsFor(Measure::groupGap);
    field.width = text.width;
    field.height = DialogUnitsFor(Measure::control);
    const int added = field.y + field.height - text.y - text.height;
    // Skips the text and moves the buttons down by the gap and the height of the field. This has
    // to happen before the field is inserted at the front, or drop(1) would skip the field and
    // move the text.
    for (DialogControl& button : layout->controls | std::views::drop(1))
        button.y += added;
    layout->height += added;
    layout->controls.insert(layout->controls.begin(), field);  // first, so that it gets the keys
    return layout;
}

BOOL CInnerMessage::OnInitDialog()
{
    PrepareControls();
    HideKeys();
    // Selects the whole proposal, so that typing replaces it.
    if (auto* field = GetDlgItemAs<CEdit>(IDC_MESSAGE_TEXT))
        field->SetSel(0, -1);
    return TRUE;
}

// HideKeys is called while the message hasn't the keys. Otherwise the user would press Alt+Y for this one, and answer
// another one's question.
void CInnerMessage::HideKeys()
{
    for (const int id : GetButtons().ids) {
        const CString caption = GetStandardCaption(id);
        if (CWnd* const button = GetDlgItem(id))
            button->SetWindowText(caption.substr(0, caption.find('(')));
    }
}

void CInnerMessage::OnSetFocus()
{
    for (const int id : GetButtons().ids)
        GetDlgItem(id)->SetWindowText(GetStandardCaption(id));
    // Repeated because the captions were just set afresh, which undoes what NameAnswers did to
    // them.
    PrepareControls();
    if (CWnd* const field = GetDlgItem(IDC_MESSAGE_TEXT))
        field->SetFocus();
    else
        CMessageDlg::OnSetFocus(nullptr);
}

// A press anywhere in the message gives it the keys. The program would take Tab to the next window, where Enter would
// press a button that the user doesn't look at. So only keys that neither press nor choose a button are left to it.
BOOL CInnerMessage::PreTranslateMessage(MSG* message)
{
    const bool isKey = message->message == WM_KEYDOWN;
    // The press isn't consumed: it first brings the focus here and then goes on to the control
    // that was hit.
    if (message->message == WM_LBUTTONDOWN && !IsChild(GetFocus()))
        SetFocus();
    // The field gets no key before the user has paused: a stranger could ask while he types a password in a frame.
    if (m_proposal && (isKey || message->message == WM_CHAR) && m_strayAt > CSeenPicture::GetAimTime()) {
        // Every refused key moves this time forward, so someone who types on stays locked out
        // until he pauses.
        m_strayAt = CSeenPicture::GetPressTime();
        DropPress(*this);
        return TRUE;
    }
    constexpr UINT ownKeys[] = {VK_RETURN, VK_SPACE, VK_ESCAPE, VK_TAB};
    // FALSE leaves the key to the normal course, so letters still reach the field once it accepts
    // keys.
    if (isKey && !std::ranges::count(ownKeys, message->wParam))
        return FALSE;
    // HandleDialogKey: a dialog around the message would take Enter for its own.
    const bool isTaken = message->message != WM_SYSKEYDOWN && CMessageDlg::PreTranslateMessage(message);
    return isTaken || HandleDialogKey(*this, *message, GetDefID());
}

// Leaves room for the field and the buttons within the parent.
CSize CInnerMessage::GetRoomForText() const
{
    const CSize inside = GetIntendedParent()->GetClientRect().Size();
    // With a proposal there are two rows, field and buttons, with a gap between them; otherwise
    // just the buttons.
    const int controls = m_proposal ? 2 * Measure::control + Measure::groupGap : Measure::control;
    // A parent 400 pixels wide leaves 400 - 48 = 352 for the text; one of 100 would leave 52,
    // which is raised to 200. The height leaves out three margins and the controls, but is at
    // least one margin, and a text that doesn't fit there scrolls.
    return {std::clamp(inside.cx - 2 * margin, narrowestText, widestText),
            std::clamp(inside.cy - 3 * margin - controls, margin, highestText)};
}

}  // namespace

int MessageBox(CWnd* owner, cstr text, cstr caption, UINT type)
{
    CMessageDlg dialog(owner, text, caption, type);
    const int answer = static_cast<int>(dialog.DoModal());
    // DoModal can end with an id that the box has no button for, such as IDCANCEL for Yes and No.
    // The caller then gets escapeId, here IDNO, so it handles just the buttons it asked for.
    return std::ranges::count(dialog.GetButtons().ids, answer) ? answer : dialog.GetButtons().escapeId;
}

std::unique_ptr<CDialog> ShowMessageInside(CWnd& parent, cstr text, UINT type, std::function<void(int)> answered,
                                           std::optional<CString> proposal)
{
    auto dialog = std::make_unique<CInnerMessage>(parent, text, type, std::move(answered), std::move(proposal));
    dialog->Create(0, &parent);
    dialog->CenterWindow();
    // SW_SHOWNA shows the message without activating it; the focus follows below, and only if the
    // parent had it.
    dialog->ShowWindow(SW_SHOWNA);
    if (parent.HasFocus())
        dialog->SetFocus();
    return dialog;
}

int AfxMessageBox(cstr text, UINT type)
{
    return MessageBox(nullptr, text, "", type);
}

int AfxMessageBox(UINT textId, UINT type)
{
    return AfxMessageBox(LoadString(textId), type);
}
