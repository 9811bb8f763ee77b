// Steps of a user on a page with four K-line charts, each of another share.
#pragma once

#include "panes/kline/KChartPaneWnd.h"
#include "tests/client/TestClient.h"

class CPaneData;
class CPaneFrame;
class CvelDoc;

using Client = std::optional<CTestClient>;  // reset() and emplace() restart the client

CvelDoc& DocOf(const Client& client, int frame = 0);
CPaneFrame& PaneFrame(const Client& client, int pane, int frame = 0);
CKChartPaneWnd& Chart(const Client& client, int pane, int frame = 0);

// Makes a page that is saved as "four", with a line on each of the first two shares.
void MakePage(const Client& client);
// Makes the page, opens it in a second main window, too, and returns its address.
CString MakePageInTwoWindows(const Client& client);
void FillPane(const Client& client, int pane, cstr symbol);
void DeletePane(const Client& client, int pane);
void DrawLine(CKChartPaneWnd& pane, double value);

// Returns the symbol of each pane, and how many drawn lines it shows: "2330.TW 1, 2317.TW 1 ..."
CString Shown(const Client& client, int frame = 0);
CString Stored(cstr url);  // the symbols that the page's file holds
CString SymbolOf(const CPaneData& tab);

// Logs in, and waits for the user's page, which opens at the start.
void LogInToPage(const Client& client, cstr user);
void AddList(cstr name);  // makes a watch list of the user
