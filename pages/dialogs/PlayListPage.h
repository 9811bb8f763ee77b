#pragma once

#include "pages/config/MenuConfig.h"
#include "pages/config/PlayLists.h"
#include "platform/controls/ComboBox.h"
#include "platform/controls/ListBox.h"
#include "platform/controls/TreeCtrl.h"
#include "platform/dialogs/PropertyPage.h"
#include "platform/windows/SeenPicture.h"

// True when a list can have this name. Otherwise tells the user why not.
bool CheckPlayListName(CWnd& owner, cstr name, const std::vector<CPlayList>& others);

// Edits one play list: its pages, their order and time, and the name of a list that has none yet.
class CSubAutoDlg : public CPropertyPage {
public:
    // Edits a copy of `list`. `others` and `topMenus` must outlive the page.
    CSubAutoDlg(CPlayList list, const std::vector<CPlayList>& others, const std::vector<MenuEntry>& topMenus);

    const CPlayList& GetList() const { return m_list; }

protected:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    BOOL OnApply() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void FillTree();
    void OnAdd();
    void OnRemove();
    void OnMove(UINT id);
    void UpdateButtons();

    std::vector<MenuEntry> GetSource() const;
    void AddToTree(const std::vector<MenuEntry>& entries, HTREEITEM parent);
    void ShowChosen(int selected);

    CPlayList m_list;
    const bool m_isNew;
    const std::vector<CPlayList>& m_others;
    const std::vector<MenuEntry>& m_topMenus;
    int m_seconds;

    CComboBox m_sources;
    CTreeCtrl m_tree;
    CListBox m_chosen;
    CRowRemovals m_removals;
    std::map<HTREEITEM, CPlayItem> m_offered;
};
