/*
 * Reads the tiles of a strategy gallery, draws them in a grid and turns the user's choice into
 * combinations. CStrategyTiles reports a tile and an action to the callback from SetPanes;
 * CStrategyPane::Choose then runs a wizard, opens the comparison or builds the rule's default
 * combination. Button ids tie the parts together: each is ID_FIRST_BUTTON + tile * 2 + action, and
 * the handlers calculate back from it. The number of columns follows from the window's width, so
 * positions are computed anew whenever they are needed.
 */
#include "trade/strategy/gallery/StrategyPane.h"

#include "modules/common/Messages.h"
#include "modules/xml/AttrSet.h"
#include "platform/drawing/ImageList.h"
#include "platform/drawing/Theme.h"
#include "platform/resources/Resources.h"
#include "trade/strategy/gallery/StrategyLookDlg.h"
#include "trade/strategy/gallery/StrategyWizard.h"

namespace {

constexpr UINT IDS_ACTIONS_BASE = 38977;      // 快選, 比較
constexpr UINT IDS_ACTION_TIPS_BASE = 38979;  // 以近價平履約價選取送出, 查看各履約價組合分析比較
constexpr UINT IDS_NOTHING_FITS = 63584;      // 無符合條件商品
constexpr UINT IDB_DEFAULT_STRATEGIES = 400;

// With 100 tiles of two buttons, the ids run from 740 to 939. Load keeps to this limit, and the
// message map covers just this range.
constexpr int mostPanes = 100, actionCount = 2;
constexpr int tileEdge = 8, lineHeight = 22;
constexpr CSize buttonSize{46, 22};

// The width of one picture, by which the image list cuts the strip into pieces.
int GetPictureWidth(UINT strip)
{
    switch (strip) {
    case 26020: return 96;  // pictures for the views of the market
    case 26026: return 24;  // picture for "refresh"
    case 26027: return 48;  // pictures for the market categories
    default: return strip >= 26021 && strip <= 26025 ? 32 : 204;
    }
}

}  // namespace

CBitmap GetStrategyPicture(StrategyPicture picture)
{
    CImageList strip;
    if (picture.strip == 0 || !strip.Create(picture.strip, GetPictureWidth(picture.strip), 0, CLR_NONE))
        return {};
    return strip.GetImage(picture.index).Tinted(GetTheme().accent);
}

std::vector<CStrategyPane> CStrategyPane::Load(IAttrSet& section)
{
    // A missing, zero or negative "ViewData" selects the default strip.
    const int viewData = section.Get<int>("ViewData").value_or(0);
    const UINT strip = viewData > 0 ? viewData : IDB_DEFAULT_STRATEGIES;
    std::vector<CStrategyPane> panes;
    for (const auto& entry : section.GetChildren("Strategy")) {
        // Further entries are dropped once the limit is reached. An entry without "Type" is no
        // wizard, because an empty optional is unequal to 1.
        if (panes.size() < mostPanes)
            panes.push_back({entry->GetText("Name").value_or(""), entry->GetText("Description").value_or(""),
                             GetStrategyPicture({strip, entry->Get<int>("IconIndex").value_or(-1)}),
                             entry->Get<int>("Type") == 1, entry->GetText("ClassRule").value_or("")});
    }
    return panes;
}

CStrategyPackVector CStrategyPane::Choose(Action action, CWnd& owner) const
{
    if (isWizard)
        return RunStrategyWizard(ruleName, name, owner);
    // An unknown rule name gives null, which skips the comparison and ends in the message that
    // nothing fits.
    const StrategyRule* rule = FindStrategyRule(ruleName);
    if (rule && action == Action::Compare) {
        CStrategyLookDlg dialog(*rule, name, &owner);
        return dialog.DoModal() == IDOK ? dialog.GetChosen() : CStrategyPackVector();
    }
    // The quick choice takes the rule's default combination of the near month, without a dialog.
    const CRuleBase market;
    if (const auto pack =
            rule ? rule->BuildDefault(market.GetChain(OptionMonth::Near), market.GetReferencePrice()) : std::nullopt)
        return {*pack};
    ShowMessageBoxById(&owner, IDS_NOTHING_FITS);
    return {};
}

void CStrategyPane::Draw(CDC& dc, const CRect& cell) const
{
    const Theme& theme = GetTheme();
    dc.FillSolidRect(cell.Deflated(2, 2), theme.panel);
    const CRect inside = cell.Deflated(tileEdge, tileEdge);
    const CRect title(inside.TopLeft(), CSize(inside.Width(), lineHeight));
    dc.SetFont(GetThemeFont().WithWeight(FW_BOLD));
    dc.SetTextColor(theme.ink);
    dc.DrawText(name, title, DT_CELL);
    dc.SetFont(GetThemeFont(ThemeFont::PageTab));
    dc.SetTextColor(theme.label);
    dc.DrawText(description, title + CSize(0, lineHeight), DT_CELL);

    CRect frame = inside;
    // Leaves 44 pixels at the top for the two lines of text and 22 plus the padding at the bottom,
    // where PlaceButtons puts the buttons.
    frame.DeflateRect(Measure::cellPadding, 2 * lineHeight, Measure::cellPadding, lineHeight + Measure::cellPadding);
    dc.FillSolidRect(frame, theme.ground);
    dc.FrameSolidRect(frame, theme.line);
    dc.DrawBitmap(picture, frame.Centered(picture.GetSize()).TopLeft());
}

const MessageMap CStrategyTiles::s_messages{
    &CRowView::s_messages,
    {
        {WM_GETDLGCODE, &CStrategyTiles::OnGetDlgCode},
        {WM_SIZE, &CStrategyTiles::OnSize},
        {WM_KEYDOWN, &CStrategyTiles::OnKeyDown},
        {WM_LBUTTONDOWN, &CStrategyTiles::OnLButtonDown},
        {Command{ID_FIRST_BUTTON, ID_FIRST_BUTTON + mostPanes* actionCount - 1}, &CStrategyTiles::OnButton},
    }};

void CStrategyTiles::SetPanes(std::vector<CStrategyPane> panes, Buttons buttons, Chosen whenChosen)
{
    m_panes = std::move(panes);
    m_selected = -1;
    m_whenChosen = std::move(whenChosen);
    m_buttons.clear();
    // SetPanes can be called again, and the tooltip window is then reused.
    if (!m_tips.m_hWnd)
        m_tips.Create(this);
    // A wizard has no buttons, but its ids stay unused, so the tile can still be calculated from
    // an id. Tile 3 has 746 and 747 whatever comes before it.
    for (UINT index = 0; buttons == Buttons::Shown && index < m_panes.size() * actionCount; ++index) {
        if (m_panes[index / actionCount].isWizard)
            continue;
        CButton& button = *m_buttons.emplace_back(std::make_unique<CButton>());
        button.Create(LoadString(IDS_ACTIONS_BASE + index % actionCount), WS_CHILD | WS_VISIBLE, {}, this,
                      ID_FIRST_BUTTON + index);
        button.SetNoFocus();
        m_tips.AddTool(&button, LoadString(IDS_ACTION_TIPS_BASE + index % actionCount));
    }
    SetTopIndex(0);
    // New tiles bring no WM_SIZE, so the rows and buttons are updated directly.
    OnSize();
}

int CStrategyTiles::CountRows() const
{
    // Rounds up: 7 tiles in 3 columns need (7 + 2) / 3 = 3 rows, and no tiles need 0.
    return (static_cast<int>(m_panes.size()) + CountColumns() - 1) / CountColumns();
}

void CStrategyTiles::DrawRow(CDC& dc, int row, const CRect&)
{
    // The last row may be only partly filled.
    const int end = std::min((row + 1) * CountColumns(), static_cast<int>(m_panes.size()));
    for (int pane = row * CountColumns(); pane < end; ++pane) {
        m_panes[pane].Draw(dc, GetCell(pane));
        if (pane == m_selected)
            dc.FrameSolidRect(GetCell(pane).Deflated(2, 2), GetTheme().accent);
    }
}

void CStrategyTiles::OnSize()
{
    // A new width can change the number of columns, and with it the number of rows and the place
    // of each button.
    RowsChanged();
    PlaceButtons();
}

void CStrategyTiles::OnKeyDown(UINT key)
{
    const int last = static_cast<int>(m_panes.size()) - 1, columns = CountColumns();
    // Calls a copy of the callback here and below, so that the function object survives if the
    // callback calls SetPanes, which replaces m_whenChosen. The tile is passed by value for the
    // same reason.
    if ((key == VK_RETURN || key == VK_SPACE) && m_selected >= 0)
        return Chosen(m_whenChosen)(m_panes[m_selected], CStrategyPane::Action::Compare);
    // From -1, either arrow key selects tile 0. Keys that change the row keep the column: in 3
    // columns, tile 4 moves down to 7, or to the last tile if there are fewer.
    if (last >= 0 && (key == VK_LEFT || key == VK_RIGHT))
        m_selected = std::clamp(m_selected + (key == VK_LEFT ? -1 : 1), 0, last);
    else if (const auto row = RowAfterKey(key, m_selected < 0 ? -1 : m_selected / columns))
        m_selected = key == VK_END ? last : std::min(*row * columns + std::max(m_selected, 0) % columns, last);
    else
        return;
    ScrollIntoView(m_selected / columns);
    Invalidate();
}

void CStrategyTiles::OnLButtonDown(UINT, CPoint point)
{
    if (!m_buttons.empty() && !TakeFocus())
        return;
    for (int pane = 0; pane < std::ssize(m_panes); ++pane) {
        // A tile with buttons ignores clicks beside them. Wizards, and all tiles when no buttons
        // are shown, react to a click anywhere on the tile.
        if (GetCell(pane).PtInRect(point) && !GetDlgItem(ID_FIRST_BUTTON + pane * actionCount))
            return Chosen(m_whenChosen)(m_panes[pane], CStrategyPane::Action::Compare);
    }
}

void CStrategyTiles::OnButton(UINT id)
{
    // Id 745 gives index 5, which is tile 2 and action 1, Compare. The values of Action must
    // therefore keep the order of the captions.
    const UINT index = id - ID_FIRST_BUTTON;
    Chosen{m_whenChosen}(m_panes.at(index / actionCount), static_cast<CStrategyPane::Action>(index % actionCount));
}

int CStrategyTiles::CountColumns() const
{
    // At least one column, even in a very narrow window, because callers divide by this number.
    return std::max(GetClientRect().Width() / CStrategyPane::size.cx, 1);
}

CRect CStrategyTiles::GetCell(int pane) const
{
    const CSize size = CStrategyPane::size;
    // The top index counts rows. With 3 columns and row 1 on top, tile 7 is at x = 232, y = 243;
    // tiles scrolled off the top get a negative y.
    return {CPoint(pane % CountColumns() * size.cx, (pane / CountColumns() - GetTopIndex()) * size.cy), size};
}

// Places the buttons in the lower right corners of the tiles, from right to left.
void CStrategyTiles::PlaceButtons()
{
    for (const auto& button : m_buttons) {
        // The index comes from the id and not from the position in m_buttons, which has no entries
        // for wizards.
        const int index = button->GetDlgCtrlID() - static_cast<int>(ID_FIRST_BUTTON);
        const CPoint corner = GetCell(index / actionCount).Deflated(tileEdge, tileEdge).BottomRight();
        button->MoveWindow(
            {corner - buttonSize - CSize(index % actionCount * (buttonSize.cx + Measure::cellPadding), 0), buttonSize});
    }
}
