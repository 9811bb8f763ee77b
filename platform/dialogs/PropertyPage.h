#pragma once

#include "platform/dialogs/Dialog.h"

class CPropertySheet;

// CPropertyPage: a page of a sheet. Its window is made when the page is first shown. OnOK and OnCancel are called only
// for pages that were shown.
class CPropertyPage : public CDialog {
public:
    // A captionId of 0 means the caption of the template.
    explicit CPropertyPage(UINT templateId, UINT captionId = 0);

    void SetTitle(cstr title) { m_title = title; }  // call it before the sheet opens
    CPropertySheet* GetSheet() const;

    // OnSetActive is called before the page is shown, OnKillActive before it is left. Each can prevent that by
    // returning FALSE.
    virtual BOOL OnSetActive() { return TRUE; }
    virtual BOOL OnKillActive() { return UpdateData(); }
    virtual BOOL OnApply();  // called for the sheet's OK; by default calls OnOK
    void OnOK() override {}
    void OnCancel() override {}

    // Called for the buttons of a wizard. Return 0 for the next or previous page, -1 to stay, else the template number
    // of another page.
    virtual LRESULT OnWizardBack() { return 0; }
    virtual LRESULT OnWizardNext() { return 0; }
    virtual BOOL OnWizardFinish() { return UpdateData(); }

protected:
    // Refuse is called by OnApply for a wrong entry. It brings the page to the front, shows the message, marks the
    // control and gives it the focus. Always returns FALSE.
    BOOL Refuse(int controlId, cstr message);

private:
    friend class CPropertySheet;

    CString GetTitle();

    CString m_title;
};
