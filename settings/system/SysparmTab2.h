#pragma once

#include "app/settings/SysParam.h"
#include "platform/dialogs/PropertyPage.h"

// The advanced page: keyboard, saving, the start pages, and how panes and quote tables look.
class CSysparmTab2 : public CPropertyPage {
public:
    // Returns "title@address" of the page that is shown, or why it cannot be a home page.
    using PageSource = std::function<Result<CString>()>;

    CSysparmTab2(SysParamValues& values, PageSource currentPage);

    BOOL OnApply() override;

protected:
    BOOL OnInitDialog() override;
    void DoDataExchange(CDataExchange* exchange) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnClearRecentSymbols();
    void OnKeyboardHelp();
    void OnHomePageKind(UINT radio);
    void OnUseCurrentPage();
    void ShowHomePage();
    void EnableDependents();

    int GetChosenWorkspace() const;

    SysParamValues& m_values;
    PageSource m_currentPage;
};
