#pragma once

#include "ui/split/VELSplitWnd.h"

class CBidAskChart;
class CBidAskPaneWnd;
class CBidAskQuoteTable;

// The chart above the table, or one of them alone. The settings keep their proportion.
class CBidAskSplitWnd : public CVELSplitWnd {
public:
    explicit CBidAskSplitWnd(CBidAskPaneWnd& pane);

    void CreatePanes();
    void ShowParts();

    // These exist also while they are hidden
    CBidAskChart& GetChart() const;
    CBidAskQuoteTable& GetTable() const;

protected:
    void OnPanesChanged() override;

    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    // Messages
    void OnPaint();
    void OnColorSetChanged() { Invalidate(); }

    CBidAskPaneWnd& m_pane;
};
