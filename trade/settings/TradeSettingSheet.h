#pragma once

#include "modules/trade/logic/TradeSetting.h"
#include "platform/controls/Button.h"
#include "platform/dialogs/PropertySheet.h"

// A page of a trade settings dialog. It edits its part of the dialog's copy of the settings.
class CTradeSettingTabBase : public CPropertyPage {
public:
    using CPropertyPage::CPropertyPage;

    virtual void LoadFromSetting() = 0;

protected:
    CTradePriceSetting& GetSetting() const;
    BOOL OnInitDialog() override;
};

// CTradeSettingSheet: base of both trade settings dialogs. It contains the edited copy of the settings, the pages, and
// a button that restores the defaults.
class CTradeSettingSheet : public CPropertySheet {
public:
    CTradePriceSetting& GetSetting() { return m_setting; }

    void Run();  // opens the dialog, unless another settings dialog is open or the settings are not loaded yet

protected:
    CTradeSettingSheet(UINT captionId, UINT defaultsCaptionId, CWnd& owner);

    void Add(std::unique_ptr<CTradeSettingTabBase> page);
    virtual void RestoreDefaults() = 0;

    BOOL OnInitDialog() override;
    BOOL PreTranslateMessage(MSG* message) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnDefaults();

    int GetDefaultsWidth() const;

    const CString m_defaultsCaption;
    CTradePriceSetting m_setting;
    std::vector<std::unique_ptr<CTradeSettingTabBase>> m_tabs;
    CButton m_defaults;
};
