#pragma once

#include "platform/controls/TreeCtrl.h"
#include "protocol/feed/News.h"

#include <map>

// A tree of two levels in which the user ticks codes. A parent shows whether all, some or none of its children are
// ticked.
class CNewsTree : public CTreeCtrl {
public:
    void Fill(const std::vector<NewsCategoryInfo>& entries, const std::vector<CString>& checked);
    void OnItemToggled(HTREEITEM item);
    void ClearAll();

    // Returns the codes that are ticked, wholly or partly, and those passed to Fill that were not in its entries.
    std::vector<CString> GetCheckedCodes() const;
    bool AnyChecked() const { return !GetCheckedCodes().empty(); }

private:
    void UpdateParent(HTREEITEM parent);

    std::map<HTREEITEM, CString> m_codes;
    std::vector<CString> m_unlisted;
};
