// Dialogs for the tabs of a pane or of a page set. nullopt: cancelled.
#pragma once

#include "platform/core/String.h"

class CWnd;

// Asks for another name, neither empty nor among `taken`. Returns `name` if the user leaves it as it is.
std::optional<CString> AskTabName(CWnd* owner, cstr name, const std::vector<CString>& taken);

// A tab after AskTabOrder: its former index, and its title, which the user may have changed.
struct OrderedTab {
    int oldIndex = 0;
    CString title;
};
enum class TabRenaming { Offered, NotOffered };
std::optional<std::vector<OrderedTab>> AskTabOrder(CWnd* owner, const std::vector<CString>& titles,
                                                   TabRenaming renaming = TabRenaming::Offered);

struct TabRotation {
    bool isOn = false;
    int secs = 0;
};
std::optional<TabRotation> AskTabRotation(CWnd* owner, TabRotation rotation);
