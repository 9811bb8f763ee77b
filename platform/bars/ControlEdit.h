#pragma once

#include "platform/bars/Control.h"
#include "platform/controls/Edit.h"

class CXTPControlEdit;

// The window in which an edit or combo control is typed into. It reports keys, focus and changes to its control.
class CXTPControlEditCtrl : public CEdit {
public:
    explicit CXTPControlEditCtrl(CXTPControlEdit& control)
        : m_control(control)
    {
    }

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnSetFocus(CWnd* old);
    void OnKillFocus(CWnd* next);
    void OnChange();
    HBRUSH OnOwnColors(CDC* dc);

    CXTPControlEdit& m_control;
    CBrush m_ground;
};

// A text field on a bar; with xtpButtonCaption its caption stands before it. Enter executes it, Escape takes back what
// was typed and gives up the focus.
class CXTPControlEdit : public CXTPControl {
public:
    enum class KeyResult {
        Taken,
        PassOn,  // the control does not use the key, so the accelerators and the field get it
    };

    ~CXTPControlEdit() override;

    int GetWidth() const { return m_width; }
    void SetWidth(int width);  // width of the field, without the caption
    virtual CString GetEditText() const;
    void SetEditText(cstr text);  // does not call OnEditChanged
    CXTPControlEditCtrl* GetEditCtrl() const { return m_edit.get(); }
    BOOL HasFocus() const { return m_edit && m_edit->HasFocus(); }
    void FocusAndSelectAll();

    // Called for each key before the field gets it, except for keys of an input method that is composing.
    virtual KeyResult OnHookKeyDown(UINT key);

    void SetEnabled(BOOL enabled) override;
    void OnAdded() override;
    void OnCalcDynamicSize(bool upright) override;
    CSize GetSize(CDC* dc) override;
    void SetRect(const CRect& rect) override;
    void Draw(CDC* dc) override;
    bool OnPress(CPoint point) override;
    void OnUpdateCmdUI(CWnd& target, BOOL disableIfNoHandler) override;
    void AddToOverflowMenu(CMenu&) override {}

protected:
    virtual void OnEditChanged() {}  // called when the user has changed the text
    virtual void OnSetFocus(CWnd* old);
    virtual void OnKillFocus(CWnd* next);
    virtual bool IsActive() const { return HasFocus(); }
    virtual CRect GetTextRect() const;
    CRect GetFieldRect() const;
    void GiveFocusBack();

private:
    friend class CXTPControlEditCtrl;

    int GetCaptionWidth() const;

    std::unique_ptr<CXTPControlEditCtrl> m_edit;
    int m_width = 100;
    CString m_textAtFocus;
    bool m_settingText = false;
};
