#pragma once

#include "panekit/framework/sheet/ModePropertySheet.h"

class CPaneWnd;
class CWizardPage;

// Lets the user choose a window type for the pane, unless that is fixed, and then its settings. Does not change the
// pane.
class CWizardPropertySheet : public CPropertySheet {
public:
    CWizardPropertySheet(CPaneWnd& pane, int mode, bool isModeFixed);
    ~CWizardPropertySheet() override;

    // Shows the dialog, and returns the settings that the user has chosen; null if he cancels.
    std::unique_ptr<CModeData> Run();

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Type {
        std::unique_ptr<CModeData> settings;
        std::vector<std::unique_ptr<CModePropertyPage>> pages;
    };

    // Messages
    void OnFinish();

    void AddType(CPaneWnd& pane, int mode);
    void ChooseType(int mode);

    std::map<int, Type> m_types;  // the window types that the user can choose, by their number
    int m_mode;
    std::unique_ptr<CWizardPage> m_typePage;  // the page on which the user chooses a window type; null if that is fixed
};
