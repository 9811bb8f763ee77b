#include "news/filter/NewsTree.h"

#include "platform/controls/Button.h"

void CNewsTree::Fill(const std::vector<NewsCategoryInfo>& entries, const std::vector<CString>& checked)
{
    ModifyStyle(0, TVS_CHECKBOXES);
    DeleteAllItems();
    m_codes.clear();
    m_unlisted = checked;

    // The top-level items by their codes. An unknown code gives null, which stands for the root.
    std::map<CString, HTREEITEM> parents;
    for (const bool isTop : {true, false}) {
        for (const NewsCategoryInfo& entry : entries) {
            if (entry.parent.empty() != isTop)
                continue;
            const HTREEITEM item = InsertItem(entry.name, isTop ? TVI_ROOT : parents[entry.parent]);
            if (isTop)
                parents[entry.code] = item;
            m_codes[item] = entry.code;
            if (std::erase_if(m_unlisted, [&](cstr code) { return EqualsNoCase(Trimmed(code), entry.code); }) > 0)
                SetCheck(item);
        }
    }
    for (const HTREEITEM item : GetChildItems(TVI_ROOT)) {
        Expand(item, TVE_EXPAND);
        const bool isChecked = GetCheck(item) == BST_CHECKED;
        UpdateParent(item);
        if (isChecked && GetCheck(item) == BST_UNCHECKED)
            SetCheck(item, BST_INDETERMINATE);
    }
}

void CNewsTree::OnItemToggled(HTREEITEM item)
{
    for (const HTREEITEM child : GetChildItems(item))
        SetCheck(child, GetCheck(item));
    if (GetParentItem(item) != TVI_ROOT)
        UpdateParent(GetParentItem(item));
}

void CNewsTree::ClearAll()
{
    m_unlisted.clear();
    for (const auto& [item, code] : m_codes)
        SetCheck(item, BST_UNCHECKED);
}

std::vector<CString> CNewsTree::GetCheckedCodes() const
{
    std::vector<CString> codes;
    for (const auto& [item, code] : m_codes) {
        if (GetCheck(item) != BST_UNCHECKED)
            codes.push_back(code);
    }
    codes.insert(codes.end(), m_unlisted.begin(), m_unlisted.end());
    return codes;
}

void CNewsTree::UpdateParent(HTREEITEM parent)
{
    const std::vector<HTREEITEM> children = GetChildItems(parent);
    const auto checked =
        std::ranges::count_if(children, [&](HTREEITEM child) { return GetCheck(child) == BST_CHECKED; });
    if (!children.empty())
        SetCheck(parent, checked == 0                      ? BST_UNCHECKED
                         : checked == std::ssize(children) ? BST_CHECKED
                                                           : BST_INDETERMINATE);
}
