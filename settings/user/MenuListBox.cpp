#include "settings/user/MenuListBox.h"

#include "platform/drawing/DC.h"
#include "platform/drawing/Icon.h"
#include "platform/drawing/Theme.h"

namespace {

constexpr int ICON_SIZE = 32, GAP = 4;

}

void CMenuListBox::AddItem(UINT icon, cstr text)
{
    SetItemData(AddString(text), icon);
}

void CMenuListBox::SetTextLines(int lines)
{
    SetItemHeight(0, ICON_SIZE + 3 * GAP + lines * GetFont()->GetHeight());
}

void CMenuListBox::DrawItemContent(CDC& dc, int index, const CRect& rect)
{
    const CRect icon(rect.left, rect.top + GAP, rect.right, rect.top + GAP + ICON_SIZE);
    DrawIconPicture(dc, static_cast<UINT>(GetItemData(index)), icon, ICON_SIZE, GetTheme().label);
    CRect text(rect.left, icon.bottom + GAP, rect.right, rect.bottom);
    dc.DrawText(GetText(index), &text, DT_CENTER | DT_NOPREFIX);
}
