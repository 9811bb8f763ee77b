/*
 * Turns typed codes and pressed keys into command ids by searching two constant tables. The
 * keyboard type selects the column of the code table and the rows of the key table; for keys, it
 * also matters whether a drawing tool is current. The first match wins, and 0 stands for no
 * command. No state is kept, and running the command is left to the caller.
 */
#include "panes/kline/KeyBoardMap.h"

#include "charts/kline/window/TABaseWnd.h"
#include "panekit/framework/PaneMessages.h"
#include "panes/kline/KChartCommands.h"

namespace {

using namespace ChartCommand;
using namespace KChartCommand;
using namespace KeyBoard;
using enum ChartKey::Modifier;

// Relies on the tool commands having the same order and spacing as the Tool values, counted from
// ID_TOOL_FIRST.
constexpr UINT CommandOf(int tool)
{
    return ID_TOOL_FIRST + tool;
}

// One command with its code under either keyboard type. An empty string means that the command has
// no code there.
struct Code {
    std::string_view star;
    std::string_view slash;
    UINT command;
};

// The digits of the two columns may differ: "*02" and "/28" both choose an indicator. Within a
// column a code should occur once, since a second row with it would not be reached.
constexpr Code CODES[] = {
    {"*00", "/00", ChooseFrequency},
    {"*01", "/01", ChooseMainChart},
    {"*02", "/28", ChooseIndicator},
    {"*03", "/32", EditParameters},
    {"*04", "/27", AddSubChart},
    {"*05", "/05", RemoveArea},
    {"*07", "/07", ShowHighLowPrice},
    {"*08", "/08", Inspector},
    {"*09", "/09", ShowGrid},
    {"", "/23", ShowIndicatorTitles},
    {"", "/26", SearchSymbol},
    {"*71", "/71", CommandOf(Tool::Inspector)},
    {"*72", "/72", CommandOf(Tool::Eraser)},
    {"*73", "/73", CommandOf(Tool::Regression)},
    {"*74", "/74", CommandOf(Tool::RateBlock)},
    {"*75", "/75", CommandOf(Tool::FibSection)},
    {"*76", "/76", CommandOf(Tool::FibFan)},
    {"*77", "/77", CommandOf(Tool::FibArc)},
    {"*78", "/78", CommandOf(Tool::Gann)},
    {"*79", "/79", CommandOf(Tool::Retracement)},
    {"*80", "/80", CommandOf(Tool::Parallels)},
    {"*81", "/81", CommandOf(Tool::Horizontal)},
    {"*82", "/82", CommandOf(Tool::Vertical)},
    {"*83", "/83", CommandOf(Tool::Trend)},
    {"*84", "/84", CommandOf(Tool::Pointer)},
    {"*85", "/85", CommandOf(Tool::Segment)},
    {"*86", "/86", CommandOf(Tool::ArrowUp)},
    {"*87", "/87", CommandOf(Tool::ArrowDown)},
    {"*88", "/88", CommandOf(Tool::Rectangle)},
    {"*89", "/89", CommandOf(Tool::Circle)},
    {"*90", "/90", CommandOf(Tool::Note)},
    {"*91", "/91", CommandOf(Tool::TimeSection)},
};

// Tells whether a binding holds while a drawing tool is current. Bindings that name nothing get
// WithoutTool, which leaves the key free for other use while a tool is current.
enum When { WithoutTool, WithTool, Always };

struct Binding {
    int keyBoard;
    ChartKey key;
    UINT command;
    When when = WithoutTool;
};

// A key without a modifier means Plain and must match exactly, which is why Home and Ctrl+Home
// have separate rows under StarCodes.
constexpr Binding BINDINGS[] = {
    {StarCodes, {VK_LEFT, Control}, FewerBars},
    {StarCodes, {VK_RIGHT, Control}, MoreBars},
    {StarCodes, {VK_ADD, Control}, FewerBars, WithTool},
    {StarCodes, {VK_SUBTRACT, Control}, MoreBars, WithTool},
    {StarCodes, {VK_HOME}, DefaultBarWidth},
    {StarCodes, {VK_HOME, Control}, DefaultBarWidth},
    {StarCodes, {VK_F5, Alt}, LogScale},

    {SlashCodes, {VK_PRIOR}, PaneCommand::PreviousSymbol, Always},
    {SlashCodes, {VK_NEXT}, PaneCommand::NextSymbol, Always},
    {SlashCodes, {VK_ADD}, FewerBars, Always},
    {SlashCodes, {VK_SUBTRACT}, MoreBars, Always},
    {SlashCodes, {VK_HOME, Control}, DefaultBarWidth, Always},
    {SlashCodes, {VK_F2}, Inspector, Always},
    {SlashCodes, {VK_MULTIPLY}, ChooseFrequency},
    {SlashCodes, {VK_F3}, ShowIndicatorTitles, Always},
    {SlashCodes, {VK_F6}, SearchSymbol, Always},
    {SlashCodes, {VK_F7}, AddSubChart, Always},
    {SlashCodes, {VK_F8}, ChooseIndicator, Always},
    {SlashCodes, {VK_F9}, MagnifyArea, Always},
    {SlashCodes, {VK_F12}, EditParameters, Always},
    {SlashCodes, {'D', Control}, ShowBackMarks},
    {SlashCodes, {'M', Control}, ShowAverageTitles},
    {SlashCodes, {VK_F3, Control}, ShowGrid},
    {SlashCodes, {VK_F4, Control}, ShowHighLowPrice},
    {SlashCodes, {VK_F10, Control}, ShowValueAxis},
    {SlashCodes, {VK_F5, Alt}, LogScale},
};

}  // namespace

UINT GetCommandOfCode(int keyBoard, cstr code)
{
    // The projection picks the column to compare: "/27" gives AddSubChart under SlashCodes and
    // nothing under StarCodes. Any type other than StarCodes reads the slash column.
    const auto found =
        std::ranges::find(CODES, std::string_view(code), keyBoard == StarCodes ? &Code::star : &Code::slash);
    // An empty code would match the first row whose star column is empty and run
    // ShowIndicatorTitles, so it is turned away here.
    return found == std::end(CODES) || code.empty() ? 0 : found->command;
}

UINT GetCommandOfKey(int keyBoard, ChartKey key, bool isToolCurrent)
{
    // Names the opposite case, so that Always passes without a test of its own. With a tool
    // current, WithoutTool is excluded: Home under StarCodes then gives 0, while Ctrl+Add gives
    // FewerBars.
    const When excluded = isToolCurrent ? WithoutTool : WithTool;
    const auto found = std::ranges::find_if(BINDINGS, [&](const Binding& binding) {
        return binding.keyBoard == keyBoard && binding.key == key && binding.when != excluded;
    });
    return found == std::end(BINDINGS) ? 0 : found->command;
}
