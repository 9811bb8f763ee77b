#pragma once

#include "app/settings/SysParam.h"
#include "platform/dialogs/PropertyPage.h"

// The general page: what to do with symbols that a pane cannot show, fonts, the user's own pages for symbols, and
// whether settings are kept by account.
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
