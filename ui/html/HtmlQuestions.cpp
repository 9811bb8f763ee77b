// What a page asks the user for.
#include "modules/common/SingleDBChecker.h"
#include "modules/utility/TextUtil.h"
#include "platform/controls/Static.h"
#include "platform/core/Encoding.h"
#include "platform/dialogs/FileDialog.h"
#include "platform/dialogs/StandardButtons.h"
#include "platform/drawing/DC.h"
#include "platform/resources/Resources.h"
#include "platform/windows/UserElsewhere.h"
#include "ui/html/VELHtmlCtrl.h"

namespace {

// Asks for one line of text. The template is computed from the question, so the dialog is as high
// as the question needs. GetText gives the proposal until OK puts the user's answer in its place.
class CTextQuestionDlg : public CDialog {
public:
    CTextQuestionDlg(CWnd* owner, cstr question, cstr proposal)
        : CDialog(0, owner)
        , m_question(question)
        , m_text(proposal)
    {
        SetUnasked();
    }

    const CString& GetText() const { return m_text; }

protected:
    std::optional<DialogTemplate> GetTemplate() override
    {
        constexpr int margin = 24, width = 400, highest = 400;
        CRect needed(0, 0, width, 0);
        // DT_CALCRECT draws nothing but sets the height that the text needs at this width.
        // DT_NOPREFIX makes it measure "&" as a letter, as the control will show it.
        CDC().DrawText(m_question, &needed, DT_WORDBREAK | DT_NOPREFIX | DT_CALCRECT);
        const int edge = DialogUnitsFor(margin), room = DialogUnitsFor(width);
        // A longer question gets no more than the highest value, so that the answer and the
        // buttons keep their place below it.
        const int height = DialogUnitsFor(std::min(needed.Height(), highest));
        DialogTemplate layout{.caption = GetSubstringBefore(m_question, "\n"),  // who asks
                              .controls = {{.id = questionId,
                                            .text = m_question,
                                            .x = edge,
                                            .y = edge,
                                            .width = room,
                                            .height = height,
                                            .flags = static_cast<UINT>(ControlFlag::Multiline)},
                                           {.kind = ControlKind::Edit,
                                            .id = answerId,
                                            .text = m_text,
                                            .x = edge,
                                            .y = edge + height + DialogUnitsFor(Measure::groupGap),
                                            .width = room,
                                            .height = DialogUnitsFor(Measure::control)}}};
        layout.width = room + 2 * edge;
        // At this point back() is the answer field, the lowest control. The standard buttons must
        // therefore be appended afterwards.
        layout.height = layout.controls.back().y + layout.controls.back().height + edge;
        AppendStandardButtons(layout, {IDOK, IDCANCEL}, IDOK);
        return layout;
    }
    BOOL OnInitDialog() override
    {
        GetDlgItemAs<CStatic>(questionId)->ModifyStyle(0, SS_NOPREFIX);  // otherwise each "&" would be missing
        return CDialog::OnInitDialog();
    }
    void OnOK() override
    {
        // Copied while the control still exists, because GetText is called after the dialog has
        // closed.
        m_text = GetDlgItemText(answerId);
        CDialog::OnOK();
    }

private:
    static constexpr UINT questionId = 100, answerId = 101;

    CString m_question, m_text;
};

}  // namespace

std::optional<CString> CVELHtmlCtrl::AskForFile(bool allowsMany)
{
    // No value means that the user cancelled or was busy elsewhere, in which case the dialog is
    // not even opened.
    return AskAlone(*this, [&] {
        CFileDialog dialog(TRUE, "", "", allowsMany ? OFN_ALLOWMULTISELECT : 0, "", GetTopLevelWindow());
        // The paths are joined by a zero character, which no path can contain. Its length of 1 is
        // given because "\0" alone would count as an empty text. Two paths "a" and "b" give three
        // characters.
        return !IsUserElsewhere(*this) && dialog.DoModal() == IDOK
                   ? std::optional(Join(dialog.GetPathNames(), {"\0", 1}))
                   : std::nullopt;
    });
}

std::optional<CString> CVELHtmlCtrl::AskForText(cstr question, cstr proposal)
{
    // The page chooses both texts, so each is cut before the dialog measures and shows it.
    constexpr int mostLetters = 1000;
    return AskAlone(*this, [&] {
        CTextQuestionDlg dialog(GetTopLevelWindow(), CutToBig5Length(question, mostLetters),
                                CutToBig5Length(proposal, mostLetters));
        // OK with an empty field gives an empty text, which differs from the missing value after
        // Cancel.
        return !IsUserElsewhere(*this) && dialog.DoModal() == IDOK ? std::optional(dialog.GetText()) : std::nullopt;
    });
}
