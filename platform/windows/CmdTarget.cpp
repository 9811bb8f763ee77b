/*
 * Finds the entry for a command or notification in the object's message map and calls its handler,
 * or only reports the target. CCmdUI::DoUpdate passes itself through the same OnCmdMsg as `extra`,
 * so that an update handler can set its state.
 */
#include "platform/windows/CmdTarget.h"

const MessageMap CCmdTarget::s_messages{nullptr, {}};

BOOL CCmdTarget::OnCmdMsg(UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    return RunCommandEntry(MessageKey::Kind::Command, id, code, extra, handlerInfo);
}

BOOL CCmdTarget::RunCommandEntry(MessageKey::Kind kind, UINT id, int code, void* extra, CmdHandlerInfo* handlerInfo)
{
    const MessageEntry* const entry = Messages().Find(kind, code, id);
    if (!entry)
        return FALSE;
    if (handlerInfo) {
        handlerInfo->target = this;
        return TRUE;
    }

    // `extra` is read as a NotificationInfo only if this is true; otherwise it may be a CCmdUI or
    // null.
    const bool isNotification = code == NotificationCode(code);
    const auto* const notification = static_cast<NotificationInfo*>(extra);
    const LPARAM record = isNotification ? ToParam(notification->header) : ToParam(extra);
    const LPARAM result = isNotification ? ToParam(notification->result) : 0;
    const MessageEntry::Signature& signature = entry->GetSignature();
    using Arguments = MessageEntry::Arguments;
    const LRESULT answer =
        entry->Call(*this, signature.startsWithAddress ? Arguments{record, result} : Arguments{id, record, result});

    // Reads and clears the flag in one step: after ContinueRouting this returns FALSE, and the
    // next handler starts with a cleared flag.
    if (code == CN_UPDATE_COMMAND_UI)
        return !std::exchange(static_cast<CCmdUI*>(extra)->m_continueRouting, false);
    return !signature.answers || answer != FALSE;
}

BOOL CCmdUI::DoUpdate(CCmdTarget* target, BOOL disableIfNoHandler)
{
    constexpr UINT labelId = 0xFFFF;
    if (!target || m_nID == 0 || LOWORD(m_nID) == labelId)
        return TRUE;
    CmdHandlerInfo handler;
    const bool hasUpdateHandler = target->OnCmdMsg(m_nID, CN_UPDATE_COMMAND_UI, this, nullptr);
    // Passing `handler` makes this a question only: the command doesn't run.
    if (!hasUpdateHandler && disableIfNoHandler)
        Enable(target->OnCmdMsg(m_nID, CN_COMMAND, nullptr, &handler));
    return hasUpdateHandler;
}
