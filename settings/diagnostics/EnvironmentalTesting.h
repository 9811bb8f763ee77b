#pragma once

#include "platform/controls/ListCtrl.h"
#include "platform/dialogs/XTResizeDialog.h"

// CEnvironmentalTesting: compares this machine with what the program needs, and shows to which servers it is connected.
class CEnvironmentalTesting : public CXTResizeDialog {
public:
    explicit CEnvironmentalTesting(CWnd* owner);

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Row {
        UINT itemId;
        CString value;
        UINT adviceId = 0;
    };

    static std::vector<Row> Gather();

    // Messages
    void OnRowClicked(NMLISTVIEW* click);

    CListCtrl m_list;
};
