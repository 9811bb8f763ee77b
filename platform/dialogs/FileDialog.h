#pragma once

#include "platform/controls/ComboBox.h"
#include "platform/controls/ListCtrl.h"
#include "platform/core/Files.h"
#include "platform/dialogs/XTResizeDialog.h"

constexpr DWORD OFN_OVERWRITEPROMPT = 0x2;
constexpr DWORD OFN_ALLOWMULTISELECT = 0x200;  // the user may choose several files to open
constexpr DWORD OFN_NEWNAME = 0x10000000;      // the proposed name gets a number if the folder has such a file
constexpr DWORD OFN_NEEDSBUTTON = 0x20000000;  // a double click on a file only selects it
// Every file dialog behaves as if it had these three flags.
constexpr DWORD OFN_HIDEREADONLY = 0x4, OFN_NOCHANGEDIR = 0x8, OFN_FILEMUSTEXIST = 0x1000;

// Proposes a file name like "鴻海(2317.TW) 速覽.pdf". Slashes in the title are replaced: they would separate folders.
CString ProposeFileName(CString title, cstr extension);

// Lets the user name a file to open or to save. DoModal returns IDOK with GetPathName set.
class CFileDialog : public CXTResizeDialog {
public:
    // `filter` is "文字檔 (*.txt)|*.txt;*.csv|所有檔案|*.*||". `defaultExtension` has no dot. `fileName` may be a whole
    // path.
    explicit CFileDialog(BOOL open, cstr defaultExtension = "", cstr fileName = "", DWORD flags = OFN_OVERWRITEPROMPT,
                         cstr filter = "", CWnd* parent = nullptr);

    void SetTitle(cstr title) { m_title = title; }
    void SetFilterLabel(cstr label) { m_filterLabel = label; }
    // Sets the folder that the dialog opens. Without this call it opens the folder used last, else the user's home.
    void SetInitialDir(const Path& folder) { m_folder = folder; }

    CString GetPathName() const { return m_chosen.front(); }
    const std::vector<CString>& GetPathNames() const { return m_chosen; }  // for OFN_ALLOWMULTISELECT
    int GetFilterIndex() const { return m_chosenFilter; }                  // index of the chosen filter, from 0

protected:
    enum class Purpose { Open, Save, Folder };

    CFileDialog(Purpose purpose, CWnd* parent);

    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnUp() { ShowFolder(m_folder.parent_path()); }
    void OnFilterChosen() { ShowFolder(m_folder); }
    void OnItemChanged();
    void OnItemOpened(NMLISTVIEW* click);

    void SetAnchors();
    void ShowFolder(const Path& folder);
    bool FitsFilter(cstr name) const;
    std::vector<Path> GetTypedPaths() const;  // at least one
    Path MakePath(cstr name) const;
    bool IsAcceptable(const Path& file);

    Purpose m_purpose;
    DWORD m_flags = 0;
    CString m_title;
    CString m_filterLabel;
    CString m_defaultExtension;
    CString m_firstName;
    std::vector<CString> m_filter;  // title, patterns, title, patterns ... as in the constructor's `filter`
    Path m_folder;
    // the folder with which the dialog opened; if the user chooses another one, it is stored as LastFolder
    Path m_firstFolder;
    std::vector<CString> m_chosen{CString()};  // never empty
    int m_chosenFilter = 0;
    CListCtrl m_files;
    CComboBox m_kinds;
};

// CFolderPickerDialog: chooses a folder.
class CFolderPickerDialog : public CFileDialog {
public:
    explicit CFolderPickerDialog(const Path& initialFolder = {}, CWnd* parent = nullptr);
};
