#pragma once

#include "ui/trade/ViewBase.h"

class CHtmlMessageWnd;

// A trade view with the broker's footer at its lower edge, if the configuration has one for it.
class CViewStrategyBaseFooter : public CViewBase {
public:
    ~CViewStrategyBaseFooter() override;

    CRect GetAreaAboveFooter() const;

protected:
    explicit CViewStrategyBaseFooter(UINT templateId);

    // Places the view's controls in the area above the footer. Called at the initial update and for each change of
    // size.
    virtual void LayOutAboveFooter(CRect /*area*/) {}
    void RecalcLayout();

    BOOL OnInitDialog() override;
    void OnInitialUpdate() override { RecalcLayout(); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnSize(UINT type, int cx, int cy);

    void LoadFooter(int offset = 0);  // loads the footer with the number GetFooterID() + offset

private:
    std::unique_ptr<CHtmlMessageWnd> m_footer;
    int m_footerHeight = 0;
};
