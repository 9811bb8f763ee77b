#pragma once

#include "platform/dialogs/Dialog.h"

class CPropertySheet;

// CPropertyPage: a page of a sheet. Its window is made when it is first shown; pages that never were hear nothing of OK
// or Cancel.
class CPropertyPage : public CDialog {
public:
    explicit CPropertyPage(UINT templateId, UINT captionId = 0);  // without a caption: the template's

    void SetTitle(cstr title) { m_title = title; }  // before the sheet opens
    CPropertySheet* GetSheet() const;

    // FALSE keeps the page from coming, going or being applied.
    virtual BOOL OnSetActive() { return TRUE; }
    virtual BOOL OnKillActive() { return UpdateData(); }
    virtual BOOL OnApply();  // calls OnOK
    void OnOK() override {}
    void OnCancel() override {}

    // In a wizard. 0: the neighbour; -1: stay; else the template number of the page to go to.
    virtual LRESULT OnWizardBack() { return 0; }
    virtual LRESULT OnWizardNext() { return 0; }
    virtual BOOL OnWizardFinish() { return UpdateData(); }

protected:
    // For OnApply: the page comes to the front, the control is marked and gets the focus. Always FALSE.
    BOOL Refuse(int controlId, cstr message);

private:
    friend class CPropertySheet;

    CString GetTitle();

    CString m_title;
};
