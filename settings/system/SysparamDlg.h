#pragma once

#include "platform/dialogs/PropertySheet.h"
#include "settings/system/SysparmTab1.h"
#include "settings/system/SysparmTab2.h"
#include "settings/system/SysparmTab3.h"

// The user's system parameters. OK saves them and tells every window what has changed.
class CSysparamDlg : public CPropertySheet {
public:
    CSysparamDlg(CWnd* owner, CSysparmTab2::PageSource currentPage);

protected:
    bool ApplyPages() override;

private:
    bool ConfirmFolderSwitch();

    SysParamValues m_values = GetSysParam();
    CSysparmTab1 m_general{m_values};
    CSysparmTab2 m_advanced;
    CSysparmTab3 m_markets{m_values};
};
