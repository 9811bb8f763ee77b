#pragma once

#include "panekit/framework/sheet/SettingsPages.h"
#include "platform/controls/Button.h"
#include "platform/dialogs/PropertySheet.h"

// A page that edits the settings object of its sheet.
class CModePropertyPage : public CPropertyPage {
public:
    using CPropertyPage::CPropertyPage;

    void SetModeData(CModeData& settings) { m_settings = &settings; }  // call it before the page is shown

    virtual BOOL ApplyPage();        // controls into settings; FALSE keeps the page in front
    virtual void RefreshControls();  // settings into controls

    BOOL OnSetActive() override;
    BOOL OnKillActive() override { return ApplyPage(); }

protected:
    // For pages with a template of their own: between the settings and the members that DoDataExchange moves.
    virtual void ReadModeData(const CModeData&) {}
    virtual void WriteModeData(CModeData&) {}

    CModeData& GetModeData() const { return *m_settings; }

private:
    CModeData* m_settings = nullptr;
};

std::unique_ptr<CModePropertyPage> MakeSettingsPage(SettingsPage description);

// Edits a copy of a pane's settings on the pages registered for their type. After IDOK the copy is valid.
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
