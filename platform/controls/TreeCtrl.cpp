#include "platform/controls/TreeCtrl.h"

#include "platform/drawing/Icon.h"
#include "platform/drawing/ImageList.h"
#include "platform/drawing/Theme.h"

namespace {

constexpr int indent = 20;
constexpr int gap = 6;

}  // namespace

const MessageMap CTreeCtrl::s_messages{&CRowView::s_messages,
                                       {
                                           {WM_LBUTTONDOWN, &CTreeCtrl::OnLButtonDown},
                                           {WM_LBUTTONDBLCLK, &CTreeCtrl::OnLButtonDblClk},
                                           {WM_RBUTTONUP, &CTreeCtrl::OnRButtonUp},
                                           {WM_KEYDOWN, &CTreeCtrl::OnKeyDown},
                                       }};

void CTreeCtrl::SetImageList(const CImageList* images)
{
    m_images = images;
    RowsChanged();
}

HTREEITEM CTreeCtrl::InsertItem(cstr text, HTREEITEM parent, HTREEITEM after)
{
    return InsertItem(text, -1, -1, parent, after);
}

HTREEITEM CTreeCtrl::InsertItem(cstr text, int image, int selectedImage, HTREEITEM parent, HTREEITEM after)
{
    if (!m_nodes.contains(parent))
        return 0;
    std::vector<HTREEITEM>& siblings = m_nodes[parent].children;
    auto place = after == TVI_FIRST ? siblings.begin() : siblings.end();
    if (after == TVI_SORT)
        place = std::ranges::find_if(siblings,
                                     [&](HTREEITEM other) { return CompareNoCase(text, GetItemText(other)) < 0; });
    else if (IsItem(after) && GetParentItem(after) == parent)
        place = std::ranges::find(siblings, after) + 1;
    siblings.insert(place, ++m_lastMade);
    m_nodes[m_lastMade] = {.text = text,
                           .parent = parent,
                           .depth = NodeOf(parent).depth + 1,
                           .image = image,
                           .selectedImage = selectedImage};
    ShapeChanged();
    return m_lastMade;
}

BOOL CTreeCtrl::DeleteItem(HTREEITEM item)
{
    if (!IsItem(item))
        return FALSE;
    const bool takesChoice = item == m_chosen || IsBelow(m_chosen, item);
    HTREEITEM heir = GetNextSiblingItem(item) ? GetNextSiblingItem(item) : GetPrevSiblingItem(item);
    heir = heir ? heir : GetParentItem(item);
    std::erase(m_nodes[GetParentItem(item)].children, item);
    Forget(item);
    ShapeChanged();
    if (takesChoice)
        SelectItem(heir);
    return TRUE;
}

void CTreeCtrl::DeleteAllItems()
{
    m_nodes = {{TVI_ROOT, {}}};
    m_chosen = 0;
    ShapeChanged();
}

void CTreeCtrl::SetItemText(HTREEITEM item, cstr text)
{
    Change(item, [&](Node& node) { node.text = text; });
}

void CTreeCtrl::SetItemData(HTREEITEM item, DWORD_PTR data)
{
    Change(item, [&](Node& node) { node.data = data; });
}

void CTreeCtrl::SetItemImage(HTREEITEM item, int image, int selectedImage)
{
    Change(item, [&](Node& node) {
        node.image = image;
        node.selectedImage = selectedImage;
    });
}

void CTreeCtrl::SetItemIcon(HTREEITEM item, UINT iconId)
{
    Change(item, [&](Node& node) { node.iconId = iconId; });
}

void CTreeCtrl::SetCheck(HTREEITEM item, int check)
{
    Change(item, [&](Node& node) { node.check = check; });
}

BOOL CTreeCtrl::SelectItem(HTREEITEM item)
{
    item = IsItem(item) ? item : 0;
    if (item == m_chosen)
        return TRUE;
    if (NMTREEVIEW request{.hItem = item}; IsRefused(TVN_SELCHANGING, &request.hdr))
        return FALSE;
    m_chosen = item;
    EnsureVisible(item);
    Invalidate();
    return NotifyOf(TVN_SELCHANGED, item);
}

BOOL CTreeCtrl::Expand(HTREEITEM item, UINT action)
{
    const bool expand = action == TVE_TOGGLE ? !IsExpanded(item) : action == TVE_EXPAND;
    if (!IsItem(item) || expand == IsExpanded(item))
        return FALSE;
    NMTREEVIEW request{.hItem = item, .action = expand ? TVE_EXPAND : TVE_COLLAPSE};
    if (IsRefused(TVN_ITEMEXPANDING, &request.hdr))
        return FALSE;
    Change(item, [&](Node& node) { node.expanded = expand; });
    ShapeChanged();
    if (!NotifyOf(TVN_ITEMEXPANDED, item, request.action))
        return FALSE;
    if (!expand && IsBelow(m_chosen, item))
        SelectItem(item);
    return TRUE;
}

void CTreeCtrl::EnsureVisible(HTREEITEM item)
{
    for (HTREEITEM above = GetParentItem(item); above; above = GetParentItem(above))
        Expand(above, TVE_EXPAND);
    ScrollIntoView(RowOf(item));
}

CEdit* CTreeCtrl::EditLabel(HTREEITEM item)
{
    m_labelEdit.Cancel();
    NMTREEVIEW request{.hItem = item, .text = GetItemText(item)};
    if (!IsItem(item) || IsRefused(TVN_BEGINLABELEDIT, &request.hdr))
        return nullptr;
    EnsureVisible(item);
    m_labelEdit.Begin(*this, SplitRow(item, GetItemRect(item)).text.Inflated(Measure::cellPadding, 0),
                      GetItemText(item),
                      [this, item](std::optional<CString> text) { EndLabelEdit(item, std::move(text)); });
    return &m_labelEdit;
}

int CTreeCtrl::MeasureRow(int) const
{
    return std::max(GetTextRowHeight(), m_images ? m_images->GetImageSize().cy + Measure::cellPadding : 0);
}

void CTreeCtrl::DrawRow(CDC& dc, int row, const CRect& rect)
{
    const HTREEITEM item = ItemOfRow(row);
    const Node& node = NodeOf(item);
    const RowParts parts = SplitRow(item, rect);
    if (item == m_chosen)
        DrawChosenRow(dc, rect);
    else if (row == GetHotRow())
        dc.SetTextColor(GetTheme().accent);
    if (!node.children.empty())
        DrawChevron(dc, parts.button, node.expanded ? Direction::Down : Direction::Right, GetTheme().label);
    if (HasStyle(TVS_CHECKBOXES))
        DrawCheckMark(dc, parts.check, node.check, {.enabled = IsWindowEnabled() != FALSE});
    if (node.iconId)
        DrawIconPicture(dc, node.iconId, parts.picture, Measure::smallIcon, GetTheme().label);
    else if (m_images)
        m_images->Draw(&dc, item == m_chosen ? node.selectedImage : node.image, parts.picture.TopLeft());
    dc.DrawText(node.text, parts.text, DT_CELL);
}

void CTreeCtrl::OnLButtonDown(UINT, CPoint point)
{
    if (!TakeFocus())
        return;
    const HTREEITEM item = HitTest(point);
    const RowParts parts = SplitRow(item, GetItemRect(item));
    if (parts.button.PtInRect(point) && ItemHasChildren(item))
        Expand(item, TVE_TOGGLE);
    else if (parts.check.PtInRect(point))
        SwitchCheck(item);
    else if (!item || SelectItem(item))
        NotifyOf(NM_CLICK, item);
}

void CTreeCtrl::OnLButtonDblClk(UINT flags, CPoint point)
{
    const HTREEITEM item = HitTest(point);
    const RowParts parts = SplitRow(item, GetItemRect(item));
    if (parts.button.PtInRect(point) || parts.check.PtInRect(point))
        return OnLButtonDown(flags, point);
    if (NMTREEVIEW click{.hItem = item}; !IsRefused(NM_DBLCLK, &click.hdr) && ItemHasChildren(item))
        Expand(item, TVE_TOGGLE);
}

void CTreeCtrl::OnRButtonUp(UINT flags, CPoint point)
{
    NMTREEVIEW click{.hItem = HitTest(point)};
    if (TakeFocus() && (!click.hItem || SelectItem(click.hItem)) && !IsRefused(NM_RCLICK, &click.hdr))
        CRowView::OnRButtonUp(flags, point);
}

void CTreeCtrl::OnKeyDown(UINT key, UINT repeat, UINT flags)
{
    if (!NotifyOf(TVN_KEYDOWN, m_chosen, key))
        return;
    const HTREEITEM item = GetSelectedItem();
    const bool isOpen = ItemHasChildren(item) && IsExpanded(item);
    if (const auto row = RowAfterKey(key, RowOf(item)))
        SelectItem(ItemOfRow(*row));
    else if (key == VK_RIGHT && item && ItemHasChildren(item))
        isOpen ? SelectItem(GetChildItem(item)) : Expand(item, TVE_EXPAND);
    else if (key == VK_LEFT && (isOpen || GetParentItem(item)))
        isOpen ? Expand(item, TVE_COLLAPSE) : SelectItem(GetParentItem(item));
    else if (key == VK_SPACE && HasStyle(TVS_CHECKBOXES))
        SwitchCheck(item);
    else if (key == VK_F2 && HasStyle(TVS_EDITLABELS))
        EditLabel(item);
    else
        CRowView::OnKeyDown(key, repeat, flags);
}

const CTreeCtrl::Node& CTreeCtrl::NodeOf(HTREEITEM item) const
{
    static const Node none;
    const auto found = m_nodes.find(item);
    return found == m_nodes.end() ? none : found->second;
}

void CTreeCtrl::Change(HTREEITEM item, const std::function<void(Node&)>& change)
{
    if (IsItem(item))
        change(m_nodes[item]);
    Invalidate();
}

HTREEITEM CTreeCtrl::SiblingOf(HTREEITEM item, int step) const
{
    const std::vector<HTREEITEM>& siblings = NodeOf(GetParentItem(item)).children;
    const auto index = std::ranges::find(siblings, item) - siblings.begin() + step;
    return IsItem(item) && index >= 0 && index < std::ssize(siblings) ? siblings[index] : 0;
}

bool CTreeCtrl::IsBelow(HTREEITEM item, HTREEITEM ancestor) const
{
    const HTREEITEM parent = GetParentItem(item);
    return parent && (parent == ancestor || IsBelow(parent, ancestor));
}

void CTreeCtrl::Forget(HTREEITEM item)
{
    for (const HTREEITEM child : GetChildItems(item))
        Forget(child);
    m_nodes.erase(item);
}

void CTreeCtrl::ShapeChanged()
{
    if (std::exchange(m_rows, std::nullopt))
        PostCall(m_hWnd, [hwnd = m_hWnd] {
            if (auto* tree = FromHandleAs<CTreeCtrl>(hwnd))
                tree->RowsChanged();
        });
    Invalidate();
}

const std::vector<HTREEITEM>& CTreeCtrl::GetRows() const
{
    if (!m_rows) {
        m_rows.emplace();
        ListRowsBelow(TVI_ROOT);
    }
    return *m_rows;
}

void CTreeCtrl::ListRowsBelow(HTREEITEM item) const
{
    for (const HTREEITEM child : NodeOf(item).children) {
        m_rows->push_back(child);
        if (IsExpanded(child))
            ListRowsBelow(child);
    }
}

int CTreeCtrl::RowOf(HTREEITEM item) const
{
    const auto found = std::ranges::find(GetRows(), item);
    return found == GetRows().end() ? -1 : static_cast<int>(found - GetRows().begin());
}

CTreeCtrl::RowParts CTreeCtrl::SplitRow(HTREEITEM item, CRect row) const
{
    const Node& node = NodeOf(item);
    RowParts parts;
    row.DeflateRect(Measure::cellPadding + node.depth * indent, 0, Measure::cellPadding, 0);
    parts.button = TakeLeft(row, indent);
    if (HasStyle(TVS_CHECKBOXES)) {
        parts.check = TakeLeft(row, checkMarkSize);
        row.left += gap;
    }
    if (node.iconId || m_images) {
        const CSize size = node.iconId ? CSize(Measure::smallIcon, Measure::smallIcon) : m_images->GetImageSize();
        parts.picture = TakeLeft(row, size.cx).Centered(size);
        row.left += gap;
    }
    parts.text = row;
    return parts;
}

bool CTreeCtrl::NotifyOf(int code, HTREEITEM item, UINT action)
{
    NMTREEVIEW notice{.hItem = item, .action = action};
    return Notify(code, &notice.hdr);
}

void CTreeCtrl::SwitchCheck(HTREEITEM item)
{
    if (!IsItem(item))
        return;
    SetCheck(item, GetCheck(item) == BST_CHECKED ? BST_UNCHECKED : BST_CHECKED);
    NotifyOf(TVN_CHECKCHANGED, item);
}

void CTreeCtrl::EndLabelEdit(HTREEITEM item, std::optional<CString> text)
{
    const HWND self = m_hWnd;
    NMTREEVIEW notice{.hItem = item, .text = std::move(text)};
    if (SendNotification(TVN_ENDLABELEDIT, &notice.hdr) && notice.text && IsWindow(self))
        SetItemText(item, *notice.text);
}
