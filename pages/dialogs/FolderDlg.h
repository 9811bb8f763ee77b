#pragma once

#include "pages/dialogs/FolderListCtrl.h"
#include "platform/dialogs/XTResizeDialog.h"

// Opens a menu below `button`, in which the user chooses whether lists have one column or several. The choice holds for
// all page dialogs.
void ChooseListDisplay(const CWnd& button, CListCtrl& list);
void ApplyListDisplay(CListCtrl& list);

// A dialog with a list of folders and files and, if its template has one, a field for a file name. OK opens the
// selected folder; otherwise Ask returns the file that was named or selected.
class CFolderDlg : public CXTResizeDialog {
public:
    struct Setup {
        UINT templateId = 0;
        Path root;
        CString extension;
        Path* lastFolder = nullptr;  // the folder to start in; receives the one in which the dialog ended
        int displayButton = 0;
        int descriptionId = 0;
        UINT descriptionTextId = 0;
        CString proposedName{};
    };

    CFolderDlg(Setup setup, CWnd* owner);
    CFolderDlg(Setup setup, CWnd* owner, std::unique_ptr<CVELFolderListCtrl> list);

    std::optional<Path> Ask();

protected:
    static constexpr int IDC_UP = 1101, IDC_DELETE = 1102, IDC_NEW_FOLDER = 1103, IDC_RENAME = 1104;
    static constexpr int IDC_NAME = 1121, IDC_NUMBER = 1122, IDC_USE_NUMBER = 1216, IDC_NUMBER_SPIN = 26109,
                         IDC_LIST = 26089;

    virtual bool NeedsFile() const { return true; }
    // True: the dialog only picks files. The user can't rename, delete or make anything, and OK never opens a folder.
    virtual bool PicksOnly() const { return false; }
    virtual void UpdateControls();
    // Called when the user has chosen `file`; false keeps the dialog open.
    virtual bool Accept(const Path& /*file*/) { return true; }
    void EndWithOK();  // the next dialog begins in the folder that this one shows

    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override;
    BOOL OnCommand(WPARAM wParam, LPARAM lParam) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    std::unique_ptr<CVELFolderListCtrl> m_list;

private:
    void OnTool(UINT id);
    void OnSelectionChanged();
    void OnNameTyped();
    void OnItemOpened();

    void SetAnchors();
    std::optional<Path> GetNamedFile();

    Setup m_setup;
    CString m_caption, m_okText;
    Path m_file;
};
