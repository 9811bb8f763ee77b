#pragma once

#include "platform/controls/ListCtrl.h"
#include "platform/core/Files.h"

struct FolderEntry {
    Path path;
    CString name;  // the name of the folder or file, without the file's extension
    bool isFolder = false;
};

// Returns the folders in a folder and its files of one extension (".velp"), each kind by name. Links to folders are
// left out.
std::vector<FolderEntry> ListFolder(const Path& folder, cstr extension);

// CVELFolderListCtrl: lists the files of one folder, and lets the user open, rename, delete, make, copy and move them
// below a root folder. The owner gets LVN_ITEMCHANGED also when another folder is shown.
class CVELFolderListCtrl : public CListCtrl {
public:
    // Shows the folder `start`, or `root` if `start` lies outside it.
    void Show(const Path& root, const Path& start, cstr extension);

    const Path& GetFolder() const { return m_folder; }
    const FolderEntry* GetEntry(int index) const;
    const FolderEntry* GetSelection() const { return GetEntry(GetNextItem(-1, LVNI_SELECTED)); }
    bool CanMoveUp() const { return m_folder != m_root; }

    void MoveUp();
    bool EnterSelection();  // shows the selected folder; returns false if none is selected
    void DeleteSelection();
    void RenameSelection();
    void NewFolder();

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnKeyDown(UINT key, UINT repeat, UINT flags);
    void OnLabelEdited(NMLVDISPINFO* edit, LRESULT* accepted);

    void Fill(Path folder, const Path& selected = {});
    void Paste();
    bool IsFree(const Path& target);
    void Report(const std::error_code& failure);

    Path m_root, m_folder;
    CString m_extension;
    std::vector<FolderEntry> m_entries;
    Path m_taken;  // the file or folder that the user has cut or copied, to be pasted
    bool m_isCut = false;
};
