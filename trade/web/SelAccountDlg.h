#pragma once

#include "platform/dialogs/Dialog.h"
#include "protocol/broker/LoginRecords.h"

// Asks for one of several accounts.
class CSelAccountDlg : public CDialog {
public:
    // Modal. nullopt: there is no account, or the user has declined.
    static std::optional<AccInfo> Choose(const std::vector<AccInfo>& accounts);

private:
    explicit CSelAccountDlg(const std::vector<AccInfo>& accounts);

    BOOL OnInitDialog() override;
    void OnOK() override;

    const std::vector<AccInfo>& m_accounts;
    int m_chosen = 0;
};
