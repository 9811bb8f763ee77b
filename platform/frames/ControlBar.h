#pragma once

#include "platform/bars/FrameLayout.h"
#include "platform/windows/Wnd.h"

#include <optional>

class CFloatingWnd;
class CFrameWnd;

// A panel of a frame that is either docked along one side or floats above it. It starts hidden, docked at the bottom.
// Derived classes make their child windows and lay them out on WM_SIZE.
class CControlBar : public CWnd {
public:
    CControlBar();
    ~CControlBar() override;

    BOOL Create(CFrameWnd& frame, cstr title, UINT id);
    CFrameWnd* GetDockingFrame() const;

    void Dock(Side side);
    void Float(CPoint screenTopLeft);
    BOOL IsFloating() const { return !m_side; }
    CWnd* GetFloatingFrame() const;  // null until it has floated

    BOOL IsVisible() const { return m_visible; }
    void SetVisible(BOOL visible);
    void SetTitle(cstr title);

    // Of the bar itself. Docked, only the size across its side counts; the floating size follows the user.
    CSize GetDockedSize() const { return m_dockedSize; }
    CSize GetFloatingSize() const { return m_floatingSize; }
    void SetDockedSize(CSize size);
    void SetFloatingSize(CSize size);

protected:
    virtual void OnDockFrameClose();  // the user closes the floating bar; the base hides it

    void OnDestroy();
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    BOOL OnEraseBkgnd(CDC* dc);
    void OnSizeParent(FrameLayout* layout);

    void Rearrange();

    HWND m_frame;
    std::optional<Side> m_side = Side::Bottom;  // none: floating
    std::unique_ptr<CFloatingWnd> m_floatingWnd;
    CSize m_dockedSize{200, 100};
    CSize m_floatingSize{400, 300};
    bool m_visible = false;
};

using CDialogBar = CControlBar;
