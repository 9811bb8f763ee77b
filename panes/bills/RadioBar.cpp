#include "panes/bills/RadioBar.h"

#include "platform/drawing/Scoped.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "platform/windows/WindowDC.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT FIRST_ID = 1;
constexpr int LINE_GAP = 6;

}  // namespace

const MessageMap CRadioBar::s_messages{&CWnd::s_messages,
                                       {
                                           {WM_CREATE, &CRadioBar::OnCreate},
                                           {WM_PAINT, &CRadioBar::OnPaint},
                                           {WM_SIZE, &CRadioBar::OnSize},
                                           {WM_CTLCOLOR, &CRadioBar::OnCtlColor},
                                           {Command{FIRST_ID, FIRST_ID + 99}, &CRadioBar::OnButton},
                                       }};

CRadioBar::CRadioBar(std::vector<Group> groups)
    : m_groups(std::move(groups))
{
}

BOOL CRadioBar::Create(CWnd* parent, UINT id)
{
    return CWnd::Create("RadioBar", {}, WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN, {}, parent, id);
}

int CRadioBar::OnCreate(CREATESTRUCT*)
{
    for (int group = 0; group < std::ssize(m_groups); ++group) {
        for (int option = 0; option < m_groups[group].count; ++option) {
            Option& made = m_options.emplace_back();
            made.group = group;
            made.option = option;
            made.button.Create(LoadString(m_groups[group].firstTextId + option),
                               WS_CHILD | WS_VISIBLE | WS_TABSTOP | BS_AUTORADIOBUTTON | (option == 0 ? WS_GROUP : 0),
                               {}, this, FIRST_ID + static_cast<UINT>(m_options.size()) - 1);
        }
    }
    SetFont(m_font);
    return 0;
}

void CRadioBar::SetFont(const CFontSize& font)
{
    m_font = font;
    for (Option& option : m_options)
        option.button.SetFont(&GetFontRef().GetFont());
    OnSize();
}

int CRadioBar::GetNeededHeight(int width)
{
    const std::vector<Item> items = PlaceItems(width);
    return items.empty() ? 0 : items.back().rect.bottom + LINE_GAP / 2;
}

int CRadioBar::GetChosen(int group) const
{
    const auto found = std::ranges::find_if(m_options, [&](const Option& option) {
        return option.group == group && option.button.GetCheck() == BST_CHECKED;
    });
    return found == m_options.end() ? -1 : found->option;
}

void CRadioBar::Choose(int group, int option)
{
    for (Option& other : m_options) {
        if (other.group == group)
            other.button.SetCheck(other.option == option ? BST_CHECKED : BST_UNCHECKED);
    }
}

BOOL CRadioBar::PreTranslateMessage(MSG* message)
{
    const auto focused = std::ranges::find_if(m_options, [](const Option& option) { return option.button.HasFocus(); });
    if (message->message != WM_KEYDOWN || message->wParam != VK_TAB || focused == m_options.end())
        return CWnd::PreTranslateMessage(message);
    const auto [group, option] = std::pair{focused->group, (focused->option + 1) % m_groups[focused->group].count};
    Option& next = *std::ranges::find_if(
        m_options, [&](const Option& other) { return other.group == group && other.option == option; });
    next.button.SetFocus();
    next.button.Click();
    return TRUE;
}

void CRadioBar::OnPaint()
{
    CPaintDC dc(this);
    dc.FillSolidRect(GetClientRect(), GetFrameColorSet(this)->GetColor(Color::BG));
    dc.SetBkMode(TRANSPARENT);
    const ScopedFont font(dc, GetFontRef().GetFont());
    dc.SetTextColor(GetFrameColorSet(this)->GetColor(Color::Title));
    for (const Item& item : PlaceItems(GetClientRect().Width())) {
        if (!item.button)
            dc.DrawText(item.text, item.rect, DT_VCENTER | DT_SINGLELINE);
    }
}

void CRadioBar::OnSize()
{
    for (const Item& item : PlaceItems(GetClientRect().Width())) {
        if (item.button)
            item.button->MoveWindow(item.rect);
    }
    Invalidate();
}

HBRUSH CRadioBar::OnCtlColor(CDC* dc, CWnd* /*control*/, UINT /*kind*/)
{
    const CColorSet& colors = *GetFrameColorSet(this);
    dc->SetTextColor(colors.GetColor(Color::Text));
    m_ground = CBrush(colors.GetColor(Color::BG));
    return m_ground;
}

void CRadioBar::OnButton(UINT id)
{
    const Option& chosen = *std::next(m_options.begin(), id - FIRST_ID);
    if (m_onChosen)
        m_onChosen(chosen.group, chosen.option);
}

// Places the groups one after the other. An item that does not fit into the line begins the next one.
std::vector<CRadioBar::Item> CRadioBar::PlaceItems(int width)
{
    std::vector<Item> items;
    CPoint place(Measure::cellPadding, LINE_GAP / 2);
    const int height = std::max<int>(GetFontRef().GetHeight() + LINE_GAP, m_options.front().button.GetIdealSize().cy);
    const auto add = [&](Item item, int itemWidth) {
        if (place.x > Measure::cellPadding && place.x + itemWidth > width)
            place = {Measure::cellPadding, place.y + height};
        item.rect = {place, CSize(itemWidth, height)};
        place.x += itemWidth + Measure::cellPadding;
        items.push_back(std::move(item));
    };
    int group = -1;
    for (Option& option : m_options) {
        if (std::exchange(group, option.group) != option.group) {
            const CString label = LoadString(m_groups[group].labelId);
            place.x += group > 0 ? Measure::groupGap : 0;
            add({{}, label}, GetFontRef().CalcTextSize(label).cx + Measure::cellPadding);
        }
        add({{}, {}, &option.button}, option.button.GetIdealSize().cx + Measure::cellPadding);
    }
    return items;
}
