/*
 * Passes messages to windows and calls to the main thread. A send on the main thread goes straight
 * to the window's node, while a send from another thread and everything posted goes through the
 * one message queue. A posted call travels as an owned object under WM_CALL.
 */
#include "platform/windows/Messaging.h"

#include "platform/windows/internal/MessageQueue.h"
#include "platform/windows/internal/WindowNode.h"

#include <unistd.h>

bool IsMainThread()
{
    static thread_local const bool isMain = gettid() == getpid();
    return isMain;
}

BOOL IsWindow(HWND hwnd)
{
    return IsMainThread() ? WindowNode::Find(hwnd) != nullptr : CMessageQueue::Get().HasWindow(hwnd);
}

LRESULT SendMessage(HWND hwnd, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (!IsMainThread())
        return CMessageQueue::Get().SendAndWait({hwnd, message, wParam, lParam});
    const NodePtr node = WindowNode::Find(hwnd);
    return node ? node->Send(message, wParam, lParam) : 0;
}

BOOL PostMessage(HWND hwnd, UINT message, WPARAM wParam, LPARAM lParam)
{
    return CMessageQueue::Get().Post({{hwnd, message, wParam, lParam}});
}

BOOL PostObject(HWND hwnd, UINT message, WPARAM wParam, PostedObject object)
{
    // Taken before the next line moves the object out, after which Get() would give null.
    const LPARAM address = ToParam(object.Get());
    return CMessageQueue::Get().Post({{hwnd, message, wParam, address}, std::move(object)});
}

BOOL PeekMessage(MSG* found, HWND hwnd, UINT first, UINT last, UINT remove)
{
    // WM_CALL is left out even for the range 0, 0, since removing a call here would free it before
    // it has run.
    const auto fits = [&](const MSG& queued) {
        const bool inRange = (first == 0 && last == 0) || (queued.message >= first && queued.message <= last);
        return inRange && queued.message != CMessageQueue::WM_CALL && (!hwnd || queued.hwnd == hwnd);
    };
    return CMessageQueue::Get().Peek(*found, fits, remove & PM_REMOVE);
}

void PostCall(std::function<void()> call)
{
    PostOwned(nullptr, CMessageQueue::WM_CALL, std::move(call));
}

void PostCall(HWND hwnd, std::function<void()> call)
{
    if (hwnd)
        PostOwned(hwnd, CMessageQueue::WM_CALL, std::move(call));
}
