#pragma once

#include "app/settings/SysParam.h"
#include "platform/dialogs/PropertyPage.h"

// The general page: unsuitable symbols, fonts, the user's own symbol pages, settings by account.
class CSysparmTab1 : public CPropertyPage {
public:
    explicit CSysparmTab1(SysParamValues& values);

    BOOL OnApply() override;

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnBrowse(UINT button);
    void EnablePathFields();

    void FillFonts();
    void TakeFonts();
    void FillHotkeys();
    bool TakeHotkeys();
    bool TakeOwnPages();

    SysParamValues& m_values;
};
