#pragma once

#include "panes/kline/KChartPaneWnd.h"
#include "tests/client/TestClient.h"

// Returns the first K-line pane that can be seen in a window; null when there is none.
CKChartPaneWnd* FindChartPane(CWnd& window);

// Makes the page's K-line pane the active one.
CKChartPaneWnd& ClickChartPane(const CTestClient& client);
