#pragma once

#include "platform/dialogs/Dialog.h"

// How far a corner of a control moves when the window's size changes: 0 not at all, 1 as far as the window's corner.
struct CXTResizePoint {
    double x = 0;
    double y = 0;
};

constexpr CXTResizePoint SZ_TOP_LEFT{0, 0}, SZ_TOP_CENTER{0.5, 0}, SZ_TOP_RIGHT{1, 0};
constexpr CXTResizePoint SZ_MIDDLE_LEFT{0, 0.5}, SZ_MIDDLE_CENTER{0.5, 0.5}, SZ_MIDDLE_RIGHT{1, 0.5};
constexpr CXTResizePoint SZ_BOTTOM_LEFT{0, 1}, SZ_BOTTOM_CENTER{0.5, 1}, SZ_BOTTOM_RIGHT{1, 1};

// A dialog whose controls follow its size. With a sizing border it cannot be made smaller than its template, unless the
// screen is smaller.
class CXTResizeDialog : public CDialog {
public:
    using CDialog::CDialog;

    // Ties the corners of a control to the window's size, starting from its present place. A further call replaces the
    // earlier one.
    void SetResize(int id, CXTResizePoint topLeft, CXTResizePoint bottomRight);
    void SetResize(const CWnd* control, CXTResizePoint topLeft, CXTResizePoint bottomRight);
    void SetMinSize(CSize windowSize) { m_minSize = windowSize; }

    // Gives the dialog the size that was stored under `name`, and stores its size there when it closes. To be called
    // after SetResize.
    void LoadPlacement(cstr name);

protected:
    BOOL OnInitDialog() override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    void OnSize(UINT type, int cx, int cy);
    void OnGetMinMaxInfo(MINMAXINFO* limits);
    void OnDestroy();

private:
    struct Anchored {
        HWND control;
        CXTResizePoint topLeft;
        CXTResizePoint bottomRight;
        // The control's rectangle when the client area had the size `clientSize`. All later places are calculated from
        // it, so that rounding errors do not add up.
        CRect rect;
        CSize clientSize;
    };

    std::vector<Anchored> m_anchored;
    CSize m_minSize;
    CString m_placementName;
};
