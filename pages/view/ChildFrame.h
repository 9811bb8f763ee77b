#pragma once

#include "platform/frames/MDIFrameWnd.h"

class CvelDoc;
class CvelView;

// The frame of one work-space, with one document for its whole life.
class CChildFrame : public CMDIChildWnd {
public:
    CvelView* GetView() const;
    CvelDoc* GetDocument() const;

    void OnUpdateFrameTitle(BOOL addToTitle) override;  // shows a "*" for each level of unsaved changes

protected:
    void OnMDIActivate(BOOL activate, CWnd* activated, CWnd* deactivated) override;
};
