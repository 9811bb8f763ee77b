#pragma once

#include "platform/dialogs/XTResizeDialog.h"
#include "settings/user/MenuListBox.h"

class CUpdates;

// The page "軟體版本": shows which programs of this family are installed, and which versions each has had.
class CUserUpDlg : public CXTResizeDialog {
public:
    static constexpr UINT TEMPLATE = 378;

    explicit CUserUpDlg(const CUpdates& updates)
        : m_updates(updates)
    {
    }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override {}

private:
    const CUpdates& m_updates;
    CMenuListBox m_programs;
};
