/*
 * Fills a tool bar with the commands of one window type, taken from a table. ShowToolsOf removes
 * the old controls, adds a button or a drop-down menu for each row of the type, and ends with the
 * settings and close buttons, which do not depend on the type.
 */
#include "panekit/framework/ModeToolBar.h"

#include "app/commands/PaneCommands.h"
#include "panekit/framework/WindowTypes.h"
#include "platform/menus/Menu.h"

namespace {

constexpr UINT ID_INSPECTOR = 7163;        // 查價
constexpr UINT ID_SHOW_TITLE = 7502;       // 顯示欄框標題
constexpr UINT ID_PRICE_AXIS = 7920;       // 價位座標; its menu has the same number, as those of the next three
constexpr UINT ID_PRICE_RANGE = 7921;      // 座標範圍
constexpr UINT ID_LEADING = 7922;          // 繪圖指標
constexpr UINT ID_LEADING_SPAN = 7923;     // 繪圖方式
constexpr UINT ID_DRAWING_TOOLS = 6227;    // 畫線工具
constexpr UINT ID_FREQUENCY = 7101;        // 資料頻率設定
constexpr UINT ID_ARRANGEMENT = 7102;      // 排列方式設定
constexpr UINT ID_BENCHMARKS = 7103;       // 參考指標設定
constexpr UINT ID_COLUMNS = 7104;          // 顯示欄位設定
constexpr UINT ID_MAIN_CHART = 7105;       // 主圖設定
constexpr UINT ID_INDICATORS = 7106;       // 指標設定
constexpr UINT ID_OPTION_SETTINGS = 7107;  // 選擇權設定
constexpr UINT ID_SIGNAL_SETTINGS = 7108;  // 即時選股設定

constexpr UINT IDI_CLOSE = 6545;
constexpr UINT IDM_DRAWING_TOOLS = 19;
constexpr UINT IDM_COLUMN_COUNT = 9660;
constexpr UINT IDM_KLINE_FREQUENCIES = 9675, IDM_BID_ASK_FREQUENCIES = 9670, IDM_EFFECT_FREQUENCIES = 9654;

// The order of the rows is the order of the buttons. A row without a third value gets menuId 0 and
// so a plain button. The menu belongs to the row and not to the command: ID_FREQUENCY opens a
// different one for BidAsk, KChart and Effect. A type without rows gets only the two buttons at
// the end.
constexpr struct Tool {
    int mode;
    UINT command;
    UINT menuId = 0;  // menu that drops down from the button; 0: none
} tools[] = {
    {PaneMode::Tick, ID_INSPECTOR},
    {PaneMode::Tick, ID_PRICE_AXIS, ID_PRICE_AXIS},
    {PaneMode::Tick, ID_PRICE_RANGE, ID_PRICE_RANGE},
    {PaneMode::Tick, ID_SHOW_TITLE},
    {PaneMode::Tick, ID_BENCHMARKS},
    {PaneMode::Adv, ID_LEADING, ID_LEADING},
    {PaneMode::Adv, ID_LEADING_SPAN, ID_LEADING_SPAN},
    {PaneMode::Quote, ID_COLUMNS},
    {PaneMode::Quote, ID_ARRANGEMENT, IDM_COLUMN_COUNT},
    {PaneMode::Monitor, ID_ARRANGEMENT, IDM_COLUMN_COUNT},
    {PaneMode::Option, ID_OPTION_SETTINGS},
    {PaneMode::BidAsk, ID_FREQUENCY, IDM_BID_ASK_FREQUENCIES},
    {PaneMode::Signal, ID_SIGNAL_SETTINGS},
    {PaneMode::KChart, ID_FREQUENCY, IDM_KLINE_FREQUENCIES},
    {PaneMode::KChart, ID_DRAWING_TOOLS, IDM_DRAWING_TOOLS},
    {PaneMode::KChart, ID_MAIN_CHART},
    {PaneMode::KChart, ID_INDICATORS},
    {PaneMode::Effect, ID_FREQUENCY, IDM_EFFECT_FREQUENCIES},
};

}  // namespace

// Passes no WS_VISIBLE, since the user has to ask for this tool bar. It has no buttons before the
// first ShowToolsOf.
BOOL CModeToolBar::Create(CWnd* frame)
{
    return CreateToolBar(WS_CHILD, frame);
}

void CModeToolBar::ShowToolsOf(int mode)
{
    // Stores the new mode and compares the old one in one step, so a repeated call does not
    // rebuild the buttons. The initial -1 lets the first call with a real mode through.
    if (std::exchange(m_mode, mode) == mode)
        return;
    GetControls()->RemoveAll();
    for (const Tool& tool : tools) {
        if (tool.mode != mode)
            continue;
        CXTPControl* control = nullptr;
        if (tool.menuId) {
            auto popup = std::make_unique<CXTPControlPopup>();
            popup->SetMenu(CMenu::LoadPopup(tool.menuId));
            // The tool bar takes over the popup; `control` is only a plain pointer to it for
            // setting the style.
            control = GetControls()->Add(std::move(popup), tool.command);
        } else {
            control = GetControls()->AddButton(tool.command);
        }
        control->SetStyle(xtpButtonIconAndCaption);
    }
    GetControls()->AddButton(PaneCommand::Settings);
    CXTPControl& close = *GetControls()->AddButton(PaneCommand::ShowModeToolBar);
    // The command is the one that also shows the tool bar, so the button gets its closing icon
    // here.
    close.SetIconId(IDI_CLOSE);
    // xtpFlagManualUpdate keeps the button that closes the tool bar from looking pressed.
    close.SetFlags(xtpFlagRightAlign | xtpFlagManualUpdate);
    // Asks for the layout once, after the last control has been added.
    DelayLayout();
}
