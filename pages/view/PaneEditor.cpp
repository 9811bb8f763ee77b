/*
 * Carries out the pane commands of a page view by calls on the split window of the active page and
 * on its active frame. IsEnabled decides which commands the user can give, and the handlers rely
 * on it: they use the active frame without testing it for null. A copied pane travels as XML text
 * under a clipboard format of its own. Pasting reads it back into a pane data set, cuts it to what
 * was chosen and what fits, and hands its tabs to the frame. Questions come before the change they
 * ask about, so a refusal leaves the pane as it was.
 */
#include "pages/view/PaneEditor.h"

#include "app/commands/PageCommands.h"
#include "app/commands/PaneCommands.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/xml/XmlDoc.h"
#include "pages/view/PageSplitWnd.h"
#include "pages/view/PageViewWnd.h"
#include "panekit/framework/PaneFrame.h"
#include "platform/dialogs/Dialog.h"
#include "platform/system/Clipboard.h"

namespace {

constexpr UINT IDS_PANE_FULL = 35086;        // 無法貼上，欄框內至多只能有%d個資訊內容
constexpr UINT IDS_ASK_DELETE_PANE = 21711;  // 是否刪除欄框?
constexpr UINT IDS_ASK_CUT_TABS = 21712;  // 欄框內至多只能有%d個資訊內容，若確定加入，超過的內容會自動被剔除！
constexpr UINT IDD_PASTE_SPECIAL = 216;
// Copying, pasting and the test for enabling the paste commands must all use this same name, or a
// copied pane is not found.
constexpr const char* clipboardFormat = "PELM 1.0 Clip board Data";

class CChoose_PasteDlg : public CDialog {
public:
    explicit CChoose_PasteDlg(CWnd* owner)
        : CDialog(IDD_PASTE_SPECIAL, owner)
    {
    }

    // Zero-based index of the marked radio button. AskPasteChoice casts it to PasteChoice, so the
    // buttons must stand in the order of that enum. The start value 0 marks InsertAll.
    int m_choice = 0;

private:
    // DDX_Radio counts the buttons of the group from this one.
    static constexpr int firstChoiceId = 1196;

    void DoDataExchange(CDataExchange* exchange) override { DDX_Radio(exchange, firstChoiceId, m_choice); }
};

// Finds the kind by the distance of the command from SplitTwoRows, so the four split commands need
// consecutive IDs in the order of the array: SplitTwoRows + 2 gives TwoColumns. Any other command
// would index outside the array.
SplitKind SplitKindOf(UINT command)
{
    constexpr SplitKind kinds[] = {SplitKind::TwoRows, SplitKind::ThreeRows, SplitKind::TwoColumns,
                                   SplitKind::ThreeColumns};
    return kinds[command - PageCommand::SplitTwoRows];
}

void CopyPaneToClipboard(const CMultiPaneDataSet& pane)
{
    const CXmlDoc document("Page");
    // If saving fails, the clipboard keeps what it held before.
    if (pane.Save(CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Write).get(), PAGE_VERSION))
        SetClipboardData(clipboardFormat, XmlTextOf(document.GetRoot()));
}

// Returns the pane on the clipboard. If it cannot be read the clipboard is cleared, so that it is not offered again.
std::optional<CMultiPaneDataSet> ReadPaneFromClipboard()
{
    CXmlDoc document;
    CMultiPaneDataSet pane;
    if (document.LoadString(GetClipboardData(clipboardFormat).value_or(""))
        && pane.Load(CXmlAttrSet::Create(document.GetRoot(), CXmlAttrSet::Access::Read).get(), PAGE_VERSION))
        return pane;
    SetClipboardText("");
    return std::nullopt;
}

}  // namespace

// Ranges take in the IDs between their ends. A command that is added to an update range also needs
// a case in IsEnabled, whose default treats it as a split.
const MessageMap CPaneEditor::s_messages{
    &CCmdTarget::s_messages,
    {
        {Command{PageCommand::UndoDrag}, &CPaneEditor::OnUndo},
        {Command{PageCommand::DeletePane}, &CPaneEditor::OnDelete},
        {Command{PageCommand::SplitTwoRows, PageCommand::SplitThreeColumns}, &CPaneEditor::OnSplit},
        {Command{PaneCommand::Zoom}, &CPaneEditor::OnZoom},
        {Command{PageCommand::Copy}, &CPaneEditor::OnCopy},
        {Command{PageCommand::Paste}, &CPaneEditor::OnPaste},
        {Command{PageCommand::PasteSpecial}, &CPaneEditor::OnPaste},
        {UpdateCommand{PageCommand::UndoDrag}, &CPaneEditor::OnUpdateCommand},
        {UpdateCommand{PageCommand::DeletePane, PageCommand::Paste}, &CPaneEditor::OnUpdateCommand},
        {UpdateCommand{PageCommand::PasteSpecial}, &CPaneEditor::OnUpdateCommand},
        {UpdateCommand{PaneCommand::Zoom}, &CPaneEditor::OnUpdateCommand},
    }};

void CPaneEditor::OnUndo()
{
    Split().Undo();
}

void CPaneEditor::OnDelete()
{
    const auto& tabs = Split().GetActiveFrame()->GetPane()->tabs;
    // A pane whose tabs are all unassigned holds nothing to lose, so it is deleted without a
    // question.
    const bool isEmpty =
        std::ranges::all_of(tabs, [](const auto& tab) { return tab->GetMode() == PaneMode::Unassigned; });
    if (isEmpty || AskAlone(m_view, [this] { return AskUser(&m_view, LoadString(IDS_ASK_DELETE_PANE)); }))
        Split().DeleteActivePane();
}

void CPaneEditor::OnSplit(UINT command)
{
    if (m_view.CheckRoomForTabs(CArea::GetPartCount(SplitKindOf(command))))
        Split().SplitActivePane(SplitKindOf(command));
}

void CPaneEditor::OnZoom()
{
    Split().SetZoom(!Split().IsPaneZoomed());
    m_view.SetPageModified(Modified::View);
}

void CPaneEditor::OnCopy()
{
    // The pane window may copy content of its own. The pane with its tabs goes to the clipboard
    // only if the window declines.
    if (!m_view.GetActivePaneWnd()->CopyToClipboard())
        CopyPaneToClipboard(*Split().GetActiveFrame()->GetPane());
}

void CPaneEditor::OnPaste(UINT command)
{
    // Plain paste inserts one tab without asking. Paste special leaves the choice empty when the
    // dialog is cancelled.
    const std::optional<PasteChoice> choice =
        command == PageCommand::Paste ? PasteChoice::InsertOne : AskAlone(m_view, [this] { return AskPasteChoice(); });
    // Read only after a choice is made, because a failed read clears the clipboard and a cancelled
    // dialog should not.
    std::optional<CMultiPaneDataSet> pasted = choice ? ReadPaneFromClipboard() : std::nullopt;
    if (!pasted || !Paste(*pasted, *choice))
        return;
    CPaneFrame& frame = *Split().GetActiveFrame();
    if (frame.IsMultiSync()) {
        frame.SyncTabLists();
        frame.SyncTabs();
    }
    frame.SetActive(TRUE);
    frame.SetFocus();
    m_view.SetPageModified(Modified::Settings);
}

void CPaneEditor::OnUpdateCommand(CCmdUI* item)
{
    item->Enable(IsEnabled(item->m_nID));
    if (item->m_nID == PaneCommand::Zoom)
        item->SetCheck(Split().IsPaneZoomed());
}

bool CPaneEditor::IsEnabled(UINT command) const
{
    const CPaneFrame* frame = Split().GetActiveFrame();
    if (!frame)
        return false;
    switch (command) {
    // Undo tests the lock alone, so unlike the editing commands below it stays possible on a
    // system page set.
    case PageCommand::UndoDrag: return !m_view.GetPages().Lock && !Split().IsPaneZoomed() && Split().CanUndo();
    case PageCommand::DeletePane: return m_view.IsEditable() && Split().CanDeleteActivePane();
    case PaneCommand::Zoom: return Split().CanZoom();
    case PageCommand::Copy:
        // Copying changes nothing on the page, so it is allowed on locked and system sets too.
        return !Split().GetPage().IsWarrantPage() && frame->GetActiveTabData()->GetMode() != PaneMode::Unassigned;
    case PageCommand::Paste:
    case PageCommand::PasteSpecial:
        return m_view.IsEditable() && !frame->IsRotating() && HasClipboardData(clipboardFormat);
    default: return m_view.IsEditable() && Split().CanSplit(frame, SplitKindOf(command));
    }
}

CPageSplitWnd& CPaneEditor::Split() const
{
    // Needs an active page that has been shown, since the view has no split window before that.
    return *m_view.GetActivePageSplit();
}

std::optional<CPaneEditor::PasteChoice> CPaneEditor::AskPasteChoice() const
{
    CChoose_PasteDlg dialog(&m_view);
    return dialog.DoModal() == IDOK ? std::optional(static_cast<PasteChoice>(dialog.m_choice)) : std::nullopt;
}

// Returns false if there is no room, the user refuses or the frame does not take the tabs. The
// caller then skips syncing, focus and the modified mark.
bool CPaneEditor::Paste(CMultiPaneDataSet& pasted, PasteChoice choice)
{
    CPaneFrame& frame = *Split().GetActiveFrame();
    // Reduced before the room check, so that inserting one of five copied tabs asks for room for
    // one.
    if (choice == PasteChoice::InsertOne || choice == PasteChoice::ReplaceOne)
        pasted.tabs = {pasted.tabs[pasted.Active]};
    if (!m_view.CheckRoomForTabs(pasted.GetTabCount()))
        return false;
    for (const auto& tab : pasted.tabs) {
        // Pasted tabs join the sync group of the target pane and take its place on the page,
        // instead of keeping those they were copied with.
        tab->SetSyncID(frame.GetTabData(0)->GetSyncID());
        tab->SetRect(frame.GetActiveTabData()->GetRect());
    }
    // The single tab left is at index 0, while Active may still hold its old index, such as 3.
    if (choice == PasteChoice::InsertOne || choice == PasteChoice::ReplaceOne)
        pasted.Active = 0;
    // A lone unassigned tab is replaced whatever the choice, so that no blank tab stays beside the
    // pasted ones.
    const bool isEmpty = frame.GetTabCount() == 1 && frame.GetTabData(0)->GetMode() == PaneMode::Unassigned;
    if (choice == PasteChoice::ReplaceAll || isEmpty)
        return frame.RebuildTabs(pasted.Active, pasted.tabs);
    if (choice == PasteChoice::ReplaceOne)
        return frame.ReplaceTab(frame.GetActiveTabIndex(), pasted.tabs.front());
    return FitIntoActivePane(pasted) && frame.InsertTabsAfter(frame.GetActiveTabIndex(), pasted.tabs);
}

// With room for 2 tabs and 5 pasted, the user is asked and the first 2 are kept. A full pane only
// gives a message, as there is nothing to choose.
bool CPaneEditor::FitIntoActivePane(CMultiPaneDataSet& pasted)
{
    const int room = CMultiPaneDataSet::MAX_TABS - Split().GetActiveFrame()->GetTabCount();
    if (room <= 0) {
        ShowMessageBox(&m_view, Format(LoadString(IDS_PANE_FULL), CMultiPaneDataSet::MAX_TABS));
        return false;
    }
    if (pasted.GetTabCount() > room
        && !AskUser(&m_view, Format(LoadString(IDS_ASK_CUT_TABS), CMultiPaneDataSet::MAX_TABS)))
        return false;
    // The minimum matters when fewer tabs are pasted than fit: resizing to the room would append
    // empty entries.
    pasted.tabs.resize(std::min(room, pasted.GetTabCount()));
    return true;
}
