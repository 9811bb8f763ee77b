#pragma once

#include "modules/alerts/AlertItem.h"
#include "platform/controls/CheckListBox.h"
#include "platform/dialogs/Dialog.h"

// The dialog in which the user chooses the sources whose alerts are shown; at least one stays on.
class CAlertSignalSourceSettingDlg : public CDialog {
public:
    struct Source {
        AlertSource source;
        bool isAllowed = true;
        bool isOn = false;
    };

    CAlertSignalSourceSettingDlg(std::vector<Source> sources, CWnd* owner);

    const std::vector<Source>& GetSources() const { return m_sources; }

protected:
    BOOL OnInitDialog() override;
    void OnOK() override;

private:
    CCheckListBox& GetList() const;

    std::vector<Source> m_sources;
};
