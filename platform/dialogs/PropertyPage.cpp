/*
 * Gives a page its defaults within a sheet: the caption, consent to the sheet's OK, and the
 * refusal of a wrong entry, for which the sheet first brings the page forward so that the control
 * can be seen.
 */
#include "platform/dialogs/PropertyPage.h"

#include "platform/dialogs/DataExchange.h"
#include "platform/dialogs/PropertySheet.h"
#include "platform/resources/Resources.h"

CPropertyPage::CPropertyPage(UINT templateId, UINT captionId)
    : CDialog(templateId)
    , m_title(captionId ? LoadString(captionId) : "")
{
}

CPropertySheet* CPropertyPage::GetSheet() const
{
    return dynamic_cast<CPropertySheet*>(GetParent());
}

BOOL CPropertyPage::OnApply()
{
    OnOK();
    return TRUE;
}

BOOL CPropertyPage::Refuse(int controlId, cstr message)
{
    GetSheet()->SetActivePage(this);
    RefuseEntry(*this, controlId, message);
    return FALSE;
}

CString CPropertyPage::GetTitle()
{
    return m_title.IsEmpty() ? GetTemplate().value_or(DialogTemplate()).caption : m_title;
}
