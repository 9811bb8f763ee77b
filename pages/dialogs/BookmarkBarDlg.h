#pragma once

#include "pages/config/Bookmarks.h"
#include "pages/config/MenuConfig.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/TreeCtrl.h"
#include "platform/dialogs/Dialog.h"
#include "platform/windows/SeenPicture.h"

// A dialog for one bookmark bar: the user chooses pages from his own and from the menus, and arranges them in folders.
class CBookMarkSetCur : public CDialog {
public:
    // Edits the bar with the index `bar`. `topMenus` must outlive the dialog.
    CBookMarkSetCur(CWnd* owner, BookmarkModel bars, int bar, const std::vector<MenuEntry>& topMenus);

protected:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // The position of a bookmark in the tree of folders.
    struct Place {
        std::vector<CBookmark>* siblings = nullptr;
        int index = 0;
        int level = 1;  // level that a folder has at this position

        CBookmark& Get() const { return siblings->at(index); }
    };

    // Messages
    void OnContentGroupChanged();
    void OnAdd();
    void OnMove(UINT id);
    void OnRename() { m_chosen.EditLabel(m_chosen.GetSelectedItem()); }
    void OnEndLabelEdit(NMTREEVIEW* edit, LRESULT* accepted);
    void OnDelete();
    void OnNewFolder();
    void UpdateButtons();

    void OfferPages(const std::vector<MenuEntry>& entries, HTREEITEM parent);
    void FillSelectedTree(const Place& selected);
    void ShowChildren(std::vector<CBookmark>& children, HTREEITEM parent, int level, const Place& selected);

    const Place* GetSelection() const;
    Place FindTarget();
    void Insert(const Place& target, CBookmark bookmark);

    BookmarkModel m_bars;
    CBookmark& m_bar;
    const std::vector<MenuEntry>& m_topMenus;
    CComboBox m_groups;
    CTreeCtrl m_offered, m_chosen;
    CRowRemovals m_removals;
    std::map<HTREEITEM, CBookmark> m_pages;
    std::map<HTREEITEM, Place> m_places;
};
