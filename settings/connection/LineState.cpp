/*
 * Turns the recorded state of the quote connection into texts for the user. Before any status has
 * arrived, the text depends on the coarse line state alone; afterwards the last status is looked
 * up in a table. In both cases the pull state decides whether HTTP is mentioned.
 */
#include "settings/connection/LineState.h"

#include "modules/login/LoginInfo.h"
#include "modules/quotes/Connection.h"
#include "platform/resources/Resources.h"
#include "protocol/feed/Events.h"

namespace {

constexpr UINT IDS_LINE_CONNECTED = 43778;   // 連線狀態：已連線
constexpr UINT IDS_LINE_DOWN = 43779;        // 連線狀態：未連線
constexpr UINT IDS_LINE_CONNECTING = 43780;  // 連線狀態：連線中 . . .
constexpr UINT IDS_PULLED = 63733;           // Http定時更新 - 已連線

constexpr struct {
    int status;
    UINT textId;
} channelTexts[] = {
    {LineStatus::Connected, 63727},         // Push - 已連線
    {LineStatus::Lost, 63728},              // Push - 未連線
    {LineStatus::ConnectFailed, 63729},     // 網路斷線
    {103, 63730},                           // 網路斷線
    {LineStatus::ServerGivesUp, 63729},     // 網路斷線
    {LineStatus::ServerSilent, 63732},      // 不處理(Server Check 連線用)
    {LineStatus::Reconnected, IDS_PULLED},  // Http定時更新 - 已連線
    {LineStatus::LostAgain, 63734},         // Http定時更新 - 未連線
    {LineStatus::Resumed, 63735},           // Http固定連線 - 已連線
    {LineStatus::Suspended, 63736},         // Http固定連線-未連線
};

}  // namespace

CString TextOf(QuoteLine line)
{
    if (line != QuoteLine::DataFlowing)
        return LoadString(line == QuoteLine::WaitingForData ? IDS_LINE_CONNECTING : IDS_LINE_DOWN);
    const CString name = VELSGetLoginInfo(LoginItem::ServerGroupName);
    // The group's ID stands in for a missing name. If both are empty, the bracketed prefix is left
    // out altogether.
    const CString group = name.empty() ? VELSGetLoginInfo(LoginItem::ServerGroupId) : name;
    return (group.empty() ? "" : "[" + group + "] ") + LoadString(IDS_LINE_CONNECTED)
           + (NyDRTGetPullState() ? "(HTTP)" : "");
}

CString ChannelTextOf(const LineRecord& record)
{
    if (record.status == 0)
        return TextOf(record.line);
    // This must come before the lookup, because the table's row for Connected speaks of push even
    // while quotes are being pulled.
    if (record.status == LineStatus::Connected && NyDRTGetPullState())
        return LoadString(IDS_PULLED);
    const auto found = std::ranges::find(channelTexts, record.status, [](const auto& row) { return row.status; });
    // A status without a row in the table gives an empty text.
    return found == std::end(channelTexts) ? CString() : LoadString(found->textId);
}

bool IsNetworkDown(const LineRecord& record)
{
    return record.status == LineStatus::ConnectFailed || record.status == LineStatus::ServerGivesUp;
}
