#pragma once

#include "pages/config/PageNoTable.h"
#include "pages/dialogs/MovedPages.h"
#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/XTResizeDialog.h"

// Links the user's page numbers to pages. Only OK keeps the changes.
class CPageNoDlg : public CXTResizeDialog {
public:
    explicit CPageNoDlg(CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    void OnOK() override;
    void OnCancel() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnLink();
    void OnUnlink();
    void OnShowAll();
    void UpdateButtons();

    void SetPage(int row, cstr path);

    std::map<int, CFollowedUrl> m_before;  // the page that each number opened which was changed here; empty: none
    CListCtrl m_list;
};

// Saves the page numbers, and tells all windows that show them.
void SavePageNumbers();
