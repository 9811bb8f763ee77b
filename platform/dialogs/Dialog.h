#pragma once

#include "platform/controls/Control.h"
#include "platform/dialogs/DataExchange.h"
#include "platform/dialogs/DialogIds.h"
#include "platform/resources/DialogTemplate.h"

// A window with the controls of a template: modal, modeless, or as a child. It owns an object for each control;
// GetDlgItemAs reaches it, DDX_Control replaces it with a member.
class CDialog : public CWnd {
public:
    CDialog() = default;
    explicit CDialog(UINT templateId, CWnd* parent = nullptr);  // a null parent means the active window

    // Modeless or child; hidden until ShowWindow. FALSE for an unknown template.
    BOOL Create(UINT templateId, CWnd* parent = nullptr);
    BOOL CreateIndirect(const DialogTemplate& layout, CWnd* parent = nullptr);
    // DoModal runs the dialog, and returns the value that was given to EndDialog. IDCANCEL: the window was destroyed.
    // -1: it could not be made.
    virtual INT_PTR DoModal();
    // Runs `act` right after OK, with the dialog already hidden. DoModal alone may return late: it first waits for
    // nested loops that were started meanwhile, such as a wait for the broker.
    void DoModalThen(const std::function<void()>& act);
    // Shows a modeless dialog that the user has asked for, and gives it the focus.
    void BringUp();
    // Ends DoModal once the running handler has returned. A modeless dialog is hidden, a child dialog stays as it is.
    void EndDialog(int result);

    // UpdateData runs DoDataExchange: with TRUE from the controls into the members, with FALSE from the members into
    // the controls. Returns FALSE if a value was refused.
    BOOL UpdateData(BOOL saveAndValidate = TRUE);

    // GetDlgItemAs finds a control by its id; null when there is none, or when it is of another class.
    template <class Class>
    Class* GetDlgItemAs(int id) const
    {
        return dynamic_cast<Class*>(GetDlgItem(id));
    }
    // These functions take the id of a control, and do nothing if there is none.
    void EnableDlgItem(int id, bool enable);
    void ShowDlgItem(int id, bool show);
    CRect GetDlgItemRect(int id) const;  // returns where the control lies in the dialog's client area
    void SetDlgItemInt(int id, int value);
    int GetDlgItemInt(int id) const;
    void CheckDlgButton(int id, int check);
    int IsDlgButtonChecked(int id) const;
    void CheckRadioButton(int firstId, int lastId, int checkedId);
    // returns the id of the checked button in this range; 0: none is checked
    int GetCheckedRadioButton(int firstId, int lastId) const;

    void GotoDlgCtrl(CWnd* control);
    void NextDlgCtrl();
    int GetDefID() const;  // the button that Enter presses
    void SetDefID(int id);
    static void MapDialogRect(CRect* dialogUnits);
    // for the dialog with its labels and buttons; CLR_DEFAULT: the theme's colour
    void SetBackgroundColor(COLORREF color);
    // SetUnasked marks a dialog that opens without the user's doing. What he has just pressed or typed for the window
    // below must then not answer the dialog.
    void SetUnasked() { m_isUnasked = true; }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    // Called when the controls exist; by default runs UpdateData(FALSE). Return FALSE when you have set the focus.
    virtual BOOL OnInitDialog();
    virtual void DoDataExchange(CDataExchange*) {}
    virtual void OnOK();
    virtual void OnCancel();
    // The template from which DoModal makes the window.
    virtual std::optional<DialogTemplate> GetTemplate() { return LoadDialogTemplate(m_templateId); }
    UINT GetTemplateId() const { return m_templateId; }
    CWnd* GetIntendedParent() const { return FromHandle(m_hwndParent); }

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    BOOL OnEraseBkgnd(CDC* dc);
    HBRUSH OnCtlColor(CDC* dc, CWnd* control, UINT kind);
    void OnSetFocus(CWnd* old);
    void OnClose();

private:
    BOOL CreateFrame(const DialogTemplate& layout, CWnd* parent);
    bool IsInsideDialog() const;

    UINT m_templateId = 0;
    HWND m_hwndParent;
    std::vector<std::unique_ptr<CControl>> m_controls;
    HWND m_hwndFirstFocus;
    std::optional<int> m_result;
    std::function<void()> m_actOnce;  // calls the function given to DoModalThen, but only once
    std::optional<CBrush> m_background;
    bool m_modal = false;
    bool m_isUnasked = false;
};
