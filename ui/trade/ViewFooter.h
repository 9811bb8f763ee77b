#pragma once

#include "ui/trade/ViewBase.h"

class CHtmlMessageWnd;

// A trade view that shows the broker's footer along its lower edge, where its configuration names one.
class CViewStrategyBaseFooter : public CViewBase {
public:
    ~CViewStrategyBaseFooter() override;

    CRect GetAreaAboveFooter() const;

protected:
    explicit CViewStrategyBaseFooter(UINT templateId);

    virtual void LayOutAboveFooter(CRect /*area*/) {}  // called from the initial update on
    void RecalcLayout();

    BOOL OnInitDialog() override;
    void OnInitialUpdate() override { RecalcLayout(); }
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    void OnSize(UINT type, int cx, int cy);

    void LoadFooter(int offset = 0);  // added to the view's own number

private:
    std::unique_ptr<CHtmlMessageWnd> m_footer;
    int m_footerHeight = 0;
};
