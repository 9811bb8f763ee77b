// For tests: what a view shows, read back from its picture.
#pragma once

#include "market/testing/TestMarket.h"
#include "panes/tick/testing/TestTickPane.h"

using ShownRow = std::vector<PaintedText>;  // left to right

std::vector<ShownRow> GetShownRows(CWnd& view);
CString Join(const ShownRow& row);  // the texts with blanks between them

// The text to the right of a label; empty when that is not shown.
PaintedText GetValueOf(CWnd& view, cstr label);

CString TimeText(int seconds);

// Runs the market from 08:46 until after the close, painting as it goes.
void RunToTheClose(CTestMarket& market, CWnd& pane);
