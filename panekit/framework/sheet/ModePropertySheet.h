#pragma once

#include "panekit/framework/sheet/SettingsPages.h"
#include "platform/controls/Button.h"
#include "platform/dialogs/PropertySheet.h"

// A page that edits the settings object of its sheet.
class CModePropertyPage : public CPropertyPage {
public:
    using CPropertyPage::CPropertyPage;

    // sets the settings that the page edits; must be called before the page is shown
    void SetModeData(CModeData& settings) { m_settings = &settings; }

    // Copies the controls into the settings; FALSE: an entry is invalid, and the page stays in front.
    virtual BOOL ApplyPage();
    virtual void RefreshControls();  // copies the settings into the controls

    BOOL OnSetActive() override;
    BOOL OnKillActive() override { return ApplyPage(); }

protected:
    // Overridden by pages with a dialog template of their own: copy between the settings and the page's members.
    virtual void ReadModeData(const CModeData&) {}
    virtual void WriteModeData(CModeData&) {}

    CModeData& GetModeData() const { return *m_settings; }

private:
    CModeData* m_settings = nullptr;
};

std::unique_ptr<CModePropertyPage> MakeSettingsPage(SettingsPage description);

// Edits a copy of a pane's settings, on the pages registered for the window type. After IDOK, GetModeData is valid.
class CModePropertySheet : public CPropertySheet {
public:
    static constexpr UINT ID_SET_AS_DEFAULT = 5051;
    static constexpr UINT ID_USE_DEFAULT = 5052;

    CModePropertySheet(const CModeData& settings, CWnd* parent, int firstPage = 0);
    CModePropertySheet(const CModeData& settings, std::vector<SettingsPage> pages, CWnd* parent, int firstPage);

    void SetShowDefaultButtons(BOOL show) { m_showsDefaultButtons = show; }
    CModeData& GetModeData() const { return *m_settings; }

protected:
    bool ApplyPages() override;
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnUseDefault();
    void OnSetAsDefault();

    void CreateDefaultButtons();
    bool Confirm(UINT actionTextId);

    std::unique_ptr<CModeData> m_settings;
    std::vector<std::unique_ptr<CModePropertyPage>> m_ownPages;
    bool m_showsDefaultButtons = true;
    CButton m_useDefault;
    CButton m_setAsDefault;
};
