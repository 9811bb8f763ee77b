// Questions about the tabs of a pane, or of a page set. An empty answer: cancelled.
#pragma once

#include "platform/core/String.h"

class CWnd;

// A name that is not empty and none of `taken`.
std::optional<CString> AskTabName(CWnd* owner, cstr name, const std::vector<CString>& taken);

// The tabs in their new order; they can be renamed there too.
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
