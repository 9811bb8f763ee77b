#pragma once

#include "ui/split/VELSplitWnd.h"

class CBidAskChart;
class CBidAskPaneWnd;
class CBidAskQuoteTable;

// The chart above the table, or only one of them. The settings store how they share the height.
class CBidAskSplitWnd : public CVELSplitWnd {
public:
    explicit CBidAskSplitWnd(CBidAskPaneWnd& pane);

    void CreatePanes();
    void ShowParts();

    // GetChart and GetTable also work while that part is hidden.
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
