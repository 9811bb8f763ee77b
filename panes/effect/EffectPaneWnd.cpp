/*
 * Runs the pane that compares a main symbol with up to six others. Adding, removing or choosing
 * something changes the settings and then calls SetupSymbol, which opens the symbol, reloads the
 * chart, sets the time bar and lays out the windows. Quote events go to the chart, whose answer
 * decides whether the title bar is redrawn. Painting, hovering and clicking share m_name, the
 * label whose rectangle tells where the main symbol's name is.
 */
#include "panes/effect/EffectPaneWnd.h"

#include "market/choosers/SearchSymbol.h"
#include "modules/common/Messages.h"
#include "modules/common/SingleDBChecker.h"
#include "modules/quotes/Connection.h"
#include "platform/drawing/DC.h"
#include "platform/menus/Menu.h"
#include "ui/alerts/AlertMarks.h"
#include "ui/style/ColorSet.h"

namespace {

constexpr UINT IDS_WINDOW_TYPE = 36017;  // 績效比較
const WindowType<CEffectModeData, CEffectPaneWnd> windowType(IDS_WINDOW_TYPE);

constexpr UINT IDM_EFFECT_PANE = 9653;
constexpr UINT ID_CHART = 9206;
constexpr UINT ID_TIME_BAR = 9207;

constexpr UINT IDS_ALREADY_COMPARED = 60060;  // 比較商品已經存在。
constexpr UINT IDS_COMPARED_FULL = 60061;     // 比較商品已達上限。
constexpr UINT IDS_NONE_COMPARED = 60062;     // 已無可刪除的比較商品。
constexpr UINT IDS_NOT_COMPARED = 60063;      // 該商品不在比較商品列表中。
constexpr UINT IDS_IS_MAIN_SYMBOL = 60064;    // 不能添加主商品為比較商品。
constexpr UINT IDS_DUPLICATES = 60071;        // 比較組合中出現的重覆商品，將只保留一個

}  // namespace

using namespace EffectCommand;

// An entry with two IDs covers the whole range between them, so the IDs of a group must stay
// consecutive.
const MessageMap CEffectPaneWnd::s_messages{
    &CSymbolPaneWnd::s_messages,
    {
        {WM_CREATE, &CEffectPaneWnd::OnCreate},
        {WM_SIZE, &CEffectPaneWnd::RecalcLayout},
        {WM_QUOTE_EVENT, &CEffectPaneWnd::OnQuoteEvent},
        {WM_KEYDOWN, &CEffectPaneWnd::OnKeyDown},
        {WM_MOUSEMOVE, &CEffectPaneWnd::OnMouseMove},
        {WM_MOUSELEAVE, &CEffectPaneWnd::OnMouseLeave},
        {WM_LBUTTONDOWN, &CEffectPaneWnd::OnLButtonDown},
        {WM_CONTEXTMENU, &CEffectPaneWnd::OnContextMenu},
        {Command{FirstFrequency, LastFrequency}, &CEffectPaneWnd::OnChoice},
        {UpdateCommand{FirstFrequency, LastFrequency}, &CEffectPaneWnd::OnUpdateChoice},
        {Command{FirstPeriod, LastPeriod}, &CEffectPaneWnd::OnChoice},
        {UpdateCommand{FirstPeriod, LastPeriod}, &CEffectPaneWnd::OnUpdateChoice},
        {Command{HidePrice, DrawTitle}, &CEffectPaneWnd::OnChoice},
        {UpdateCommand{HidePrice, DrawTitle}, &CEffectPaneWnd::OnUpdateChoice},
        {Command{PaneCommand::AddToListByKey}, &CEffectPaneWnd::OnAddCompared},
        {Command{RemoveCompared}, &CEffectPaneWnd::OnRemoveCompared},
    }};

// The first reason that applies is the one shown: a symbol that is already compared is reported as
// a full list when no position is free. Otherwise the symbol takes the first empty position, which
// may be a gap left by a removal, and the other curves keep their colours.
void CEffectPaneWnd::AddCompareSymbol(cstr id)
{
    std::vector<CString>& others = Settings().m_othersID;
    const auto free = std::ranges::find(others, CString());
    const UINT refusal = id == Settings().m_symbolID          ? IDS_IS_MAIN_SYMBOL
                         : free == others.end()               ? IDS_COMPARED_FULL
                         : std::ranges::count(others, id) > 0 ? IDS_ALREADY_COMPARED
                                                              : 0;
    if (refusal != 0) {
        ShowMessageBoxById(this, refusal);
        return;
    }
    *free = id;
    SetupSymbol();
    SetPageModified(Modified::Settings);
}

void CEffectPaneWnd::RemoveCompareSymbol(cstr id)
{
    const auto found = std::ranges::find(Settings().m_othersID, id);
    if (found == Settings().m_othersID.end()) {
        ShowMessageBoxById(this, IDS_NOT_COMPARED);
        return;
    }
    // Leaves a gap, so the symbols behind it stay in their positions.
    found->clear();
    SetupSymbol();
    SetPageModified(Modified::Settings);
}

void CEffectPaneWnd::SetTabActive(BOOL active)
{
    CSymbolPaneWnd::SetTabActive(active);
    if (!active)
        m_chart.ClearHistories();
}

void CEffectPaneWnd::ApplyModeData(CModeData* edited)
{
    CPaneWnd::ApplyModeData(edited);
    // SetupSymbol removes duplicates as well but ignores the result. They are removed here first
    // to learn whether the user must be told.
    const bool hadDuplicates = Settings().RemoveDuplicateCompares();
    SetupPane();
    RefreshFrameTabs();
    BroadcastSymbol();
    BroadcastSymbolList();
    // The message comes last, when the pane has already been set up with the reduced list.
    if (hadDuplicates)
        ShowMessageBoxById(this, IDS_DUPLICATES);
}

void CEffectPaneWnd::SetupSymbol()
{
    // A new main symbol may be one of those compared. If 2317.TW is compared and then becomes the
    // main symbol, its position is emptied here.
    Settings().RemoveDuplicateCompares();
    // The result is held until the function ends, so that whatever it owns outlasts the reload of
    // the chart.
    const auto oldSymbol = OpenSymbol();
    m_chart.ReloadAll();
    m_timeBar.SetRange(Settings().GetPeriod(GetMarketDate()));
    RecalcLayout();
}

void CEffectPaneWnd::PaintBackground(CDC* dc)
{
    dc->FillSolidRect(GetClientRect(), GetColorSet().GetColor(Color::BG));
    // Without this reset, a title bar that is now hidden would leave the old name rectangle
    // reacting to the mouse.
    m_name = {};
    if (!m_titleBar.IsRectEmpty())
        DrawTitleBar(*dc);
}

int CEffectPaneWnd::OnCreate(CREATESTRUCT* cs)
{
    constexpr DWORD STYLE = WS_CHILD | WS_VISIBLE | WS_CLIPCHILDREN;
    // The child windows are created before the base class handles the message. Returning -1 makes
    // Windows abandon the creation of the pane.
    if (!m_chart.Create(nullptr, "", STYLE, {}, this, ID_CHART)
        || !m_timeBar.Create(nullptr, "", STYLE, {}, this, ID_TIME_BAR) || !m_tips.Create(this))
        return -1;
    m_tips.AddHitTestTool(this);
    return CSymbolPaneWnd::OnCreate(cs);
}

void CEffectPaneWnd::OnQuoteEvent(int event, const NyDNotify* notice)
{
    if (!IsLive() || !notice)
        return;
    // These events rebuild everything, so nothing further is passed on. The group events below do
    // go on to the chart.
    if (event == NyDEvent::ExchChange || event == NyDEvent::ExchSymbolChange)
        return SetupSymbol();
    if (event == NyDEvent::GroupChange || event == NyDEvent::GroupTypeChange)
        OnListsChanged();
    if (m_chart.OnDataNotify(event, notice))
        InvalidateRect(m_titleBar);
    // A preset period ends today, so its dates have to be computed again from the market date.
    if (event == NyDEvent::Sunrise)
        m_timeBar.SetRange(Settings().GetPeriod(GetMarketDate()));
}

void CEffectPaneWnd::OnKeyDown(UINT key)
{
    // The chart gets the key first, and Delete removes a compared symbol only if the chart returns
    // 0. The command is posted, so its dialog opens after this key message has been handled.
    if (!m_chart.SendMessage(WM_KEYDOWN, key) && key == VK_DELETE)
        PostMessage(WM_COMMAND, RemoveCompared);
}

void CEffectPaneWnd::OnMouseMove(UINT, CPoint point)
{
    TrackMouseEvent();
    PassMouseToAlertMarks(MarkMouse::Move, *this, point);
    const bool isHovered = m_symbol && m_name.GetNameRect().PtInRect(point);
    // Stores the new state and compares it with the old one, so the name is redrawn only when the
    // mouse enters or leaves it. OnMouseLeave passes the point (-1, -1) to end the hovering.
    if (std::exchange(m_isNameHovered, isHovered) != isHovered)
        InvalidateRect(m_name.GetNameRect());
}

void CEffectPaneWnd::OnLButtonDown(UINT, CPoint point)
{
    // SetPageSymbol gets a copy of the ID, which stays intact even if the call changes this pane's
    // own settings.
    if (m_symbol && m_name.GetNameRect().PtInRect(point))
        SetPageSymbol(CString(Settings().m_symbolID), FALSE, TRUE);
    else
        PassMouseToAlertMarks(MarkMouse::Click, *this, point);
}

void CEffectPaneWnd::OnContextMenu(CWnd* /*clicked*/, CPoint screenPoint)
{
    CRect name = m_name.GetNameRect();
    // The message gives screen coordinates, while the name rectangle is in client coordinates.
    ClientToScreen(&name);
    if (m_symbol && name.PtInRect(screenPoint))
        return ShowSymbolMenu({name.left, name.bottom});
    CMenu menu = CMenu::LoadPopup(IDM_EFFECT_PANE);
    ShowContextMenu(menu, screenPoint);
}

void CEffectPaneWnd::OnChoice(UINT command)
{
    CEffectModeData& settings = Settings();
    // The comparisons depend on the numeric order of the groups: frequencies, then periods, then
    // the two switches. Command 60031, for example, is 60026 + 5 and selects one year.
    if (command <= LastFrequency) {
        settings.m_freqType = static_cast<int>(command - FirstFrequency);
    } else if (command <= LastPeriod) {
        // Choosing a preset also ends a period that was set by dates.
        settings.m_rangeMode = CEffectModeData::Preset;
        settings.m_rangeType = static_cast<int>(command - FirstPeriod);
    } else {
        (command == HidePrice ? settings.m_hidePrice : settings.m_drawTitle) ^= true;
    }
    SetupSymbol();
    SetPageModified(Modified::Settings);
}

void CEffectPaneWnd::OnUpdateChoice(CCmdUI* item)
{
    // While the period is set by dates, no preset is marked, although m_rangeType keeps its last
    // value.
    const CEffectModeData& settings = Settings();
    if (item->m_nID <= LastFrequency)
        item->SetRadio(item->m_nID == FirstFrequency + settings.m_freqType);
    else if (item->m_nID <= LastPeriod)
        item->SetRadio(settings.m_rangeMode == CEffectModeData::Preset
                       && item->m_nID == FirstPeriod + settings.m_rangeType);
    else
        item->SetCheck(item->m_nID == HidePrice ? settings.m_hidePrice : settings.m_drawTitle);
}

void CEffectPaneWnd::OnAddCompared()
{
    if (const std::optional<CString> id = AskForCompared())
        AddCompareSymbol(*id);
}

void CEffectPaneWnd::OnRemoveCompared()
{
    // With all six positions empty there is nothing to remove, so the user isn't asked for a
    // symbol.
    if (std::ranges::count(Settings().m_othersID, CString()) == CEffectModeData::MOST_OTHERS)
        ShowMessageBoxById(this, IDS_NONE_COMPARED);
    else if (const std::optional<CString> id = AskForCompared())
        RemoveCompareSymbol(*id);
}

void CEffectPaneWnd::RecalcLayout()
{
    constexpr int TITLE_PADDING = 6;
    CRect rest = GetClientRect();
    // A height of 0 makes m_titleBar empty, and PaintBackground then draws no title.
    const int titleHeight =
        Settings().m_drawTitle ? Settings().GetLargerFont(FontKind::Digits).GetHeight() + TITLE_PADDING : 0;
    m_titleBar = {rest.left, rest.top, rest.right, rest.top + titleHeight};
    rest.top = m_titleBar.bottom;
    // In a pane too low for everything, the chart shrinks to height 0 and the time bar stays
    // directly below the title.
    rest.bottom = std::max(rest.bottom - CPFTimeWnd::HEIGHT, rest.top);
    m_timeBar.MoveWindow({rest.left, rest.bottom, rest.right, rest.bottom + CPFTimeWnd::HEIGHT});
    m_chart.MoveWindow(rest);
    // Called explicitly because settings can change while the chart keeps its size, in which case
    // Windows sends it no WM_SIZE.
    m_chart.CalcLayout();
    RemoveAlertMarks(*this);
    Invalidate();
}

// Asks the user for a symbol to compare. Nothing when he cancels, or when the pane was closed meanwhile.
std::optional<CString> CEffectPaneWnd::AskForCompared()
{
    return AskAlone(*this, [this] { return AskForSymbol(this, {}); });
}
