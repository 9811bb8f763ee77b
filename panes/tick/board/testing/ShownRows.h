// For tests: reads back the texts that a view has painted.
#pragma once

#include "market/testing/TestMarket.h"
#include "panes/tick/testing/TestTickPane.h"

using ShownRow = std::vector<PaintedText>;  // the texts of one row, from left to right

std::vector<ShownRow> GetShownRows(CWnd& view);
CString Join(const ShownRow& row);  // joins the texts with spaces

// The text to the right of `label`; empty when the label is not shown.
PaintedText GetValueOf(CWnd& view, cstr label);

CString TimeText(int seconds);

// Runs the market from 08:46 until after the close, painting as it goes.
void RunToTheClose(CTestMarket& market, CWnd& pane);
