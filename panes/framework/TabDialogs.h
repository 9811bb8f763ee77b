// What the user is asked about the tabs of a pane, or of a page set. Nothing: cancelled.
#pragma once

#include "modules/xml/SettingsTable.h"

class CWnd;

// A name that is not empty and none of `taken`.
std::optional<CString> AskTabName(CWnd* owner, cstr name, const std::vector<CString>& taken);

// For each new place, the old index of the tab that comes there.
std::optional<std::vector<int>> AskTabOrder(CWnd* owner, const std::vector<CString>& titles);

struct TabRotation {
    bool isOn = false;
    int secs = 0;
};
std::optional<TabRotation> AskTabRotation(CWnd* owner, TabRotation rotation);
