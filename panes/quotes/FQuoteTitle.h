/*
 * Declares a dialog that works on a set manager owned elsewhere and keeps a set's ID in a string
 * of its own, which the caller can read through GetTitleListID for as long as the dialog object
 * lives.
 */
#pragma once

#include "platform/controls/ComboBox.h"
#include "platform/dialogs/Dialog.h"

class CVELTitleMgr;

// Picks the column set of a quote table, with a preview of its fields.
class CFQuoteTitle : public CDialog {
public:
    static constexpr UINT IDC_SETS = 26139, IDC_NEW = 1102, IDC_EDIT = 1103, IDC_PREVIEW = 1121;

    CFQuoteTitle(CVELTitleMgr& sets, cstr titleListID, CWnd* owner);

    cstr GetTitleListID() const { return m_titleListID; }

protected:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnSetChosen();
    void OnNew();
    void OnEdit();

    void ShowSets();
    void ShowPreview();

    // Held by reference: the manager must outlive the dialog.
    CVELTitleMgr& m_sets;
    CString m_titleListID;
    CComboBox m_combo;
};
