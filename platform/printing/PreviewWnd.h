#pragma once

#include "platform/bars/ToolBar.h"
#include "platform/printing/Printing.h"

class CXTPControlComboBox;

// Shows the pages as they would be printed, over the window that asked for them. A click on the page zooms in, a right
// click zooms out.
class CPreviewWnd : public CWnd {
public:
    CPreviewWnd(IPrintable& printable, CPrintInfo& info, CWnd& owner);

    bool Run();  // modal; true: the user wants to print

    BOOL PreTranslateMessage(MSG* message) override;

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    void OnPaint();
    void OnSize();
    BOOL OnSetCursor(CWnd* under, UINT hitTest, UINT message);
    void OnClose();
    void OnPrint();
    void OnSettings();
    void OnZoomChosen();
    void OnTurnPage(UINT command);
    void OnUpdateTurnPage(CCmdUI* item);
    void OnLButtonDown(UINT flags, CPoint point);
    void OnRButtonDown(UINT flags, CPoint point);
    BOOL OnMouseWheel(UINT flags, short delta);
    void OnHScroll(UINT code, UINT position);
    void OnVScroll(UINT code, UINT position);

    void CreateBar();
    void ShowPage(int page);
    void DrawPage();  // draws the page anew, at its present size
    void SetZoom(int step, CPoint fixedPoint);
    void Scroll(int bar, UINT code, int position);
    void ScrollTo(CPoint offset);
    CRect GetViewRect() const;
    int GetShownDotsPerInch() const;
    CSize GetSheetSize() const;
    CRect GetSheetRect() const;

    IPrintable& m_printable;
    CPrintInfo& m_info;
    CWnd& m_owner;
    CXTPToolBar m_bar;
    CXTPControlComboBox* m_zoomBox = nullptr;
    CBitmap m_page;
    int m_pageDotsPerInch = 1;
    int m_zoomStep = 1;  // index into zoomPercents: 50%, which shows a whole sheet
    CPoint m_scrolled;
};
