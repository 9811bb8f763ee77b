#pragma once

#include "platform/controls/Edit.h"
#include "platform/controls/Static.h"
#include "platform/controls/TreeCtrl.h"

struct MenuEntry;

// The functions of the program as a tree, with a filter above and the description of the selected node below.
class CFuncTreeDlg : public CControl {
public:
    struct Node {
        CString text;
        CString url;  // an address or a command, as CCommandStrings runs it
        CString description;
        int pageNumber = -1;
        UINT command = 0;  // a command for the active pane, in place of an address
        std::vector<Node> children;
    };

    // Fills the tree with `menus`, all page numbers, the indicators and the web pages.
    void Rebuild(const std::vector<MenuEntry>& menus);
    void Navigate(cstr url);  // selects the node of `url`, or none

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    int OnCreate(CREATESTRUCT* cs);
    void OnSize();
    void OnChosen();
    void OnActivated() { Activate(m_tree.GetSelectedItem()); }

    void Fill();
    bool AddMatches(const Node& node, HTREEITEM parent, cstr filter);
    void Activate(HTREEITEM item);

    std::vector<Node> m_branches;
    std::map<HTREEITEM, const Node*> m_shown;  // the node behind each item of the tree that the user can open
    CEdit m_filter;
    CTreeCtrl m_tree;
    CStatic m_description;
};
