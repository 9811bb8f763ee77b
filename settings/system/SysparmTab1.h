#pragma once

#include "app/settings/SysParam.h"
#include "platform/dialogs/PropertyPage.h"

// The general page: what to do with symbols that a pane cannot show, fonts, the user's own pages for symbols, and
// whether settings are kept by account.
class CSysparmTab1 : public CPropertyPage {
public:
    explicit CSysparmTab1(SysParamValues& values);

    BOOL OnApply() override;
    void TakeHotkeys();  // call it once all pages are applied, since the keys work at once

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
    UINT GetChosenHotkey(int id) const;
    bool TakeOwnPages();

    SysParamValues& m_values;
};
