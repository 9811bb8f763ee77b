#pragma once

#include "platform/windows/Messaging.h"

#include <condition_variable>
#include <deque>
#include <mutex>
#include <optional>
#include <unordered_set>
#include <vector>

struct QueuedMessage {
    MSG message;
    PostedObject object;
    bool isByUser = false;  // true: input of the user has caused the message
};

// CMessageQueue: messages that wait for the main thread. Other threads put theirs into a mailbox, which the main thread
// empties by one swap.
class CMessageQueue {
public:
    // runs a function on the main thread: the message's object is a std::function<void()>
    static constexpr UINT WM_CALL = 0xFFFFFFFF;

    static CMessageQueue& Get();

    // Functions that any thread may call.
    bool HasWindow(HWND hwnd);
    bool Post(QueuedMessage posted);
    LRESULT SendAndWait(const MSG& message);

    // Functions for the main thread only.
    void AddWindow(HWND hwnd);
    void RemoveWindow(HWND hwnd);
    void PostTyped(const MSG& character);  // puts a typed character before all posted messages
    bool HasTyped() const { return !m_typed.empty(); }
    bool HasMessages();
    std::optional<QueuedMessage> Take();
    bool Peek(MSG& found, const std::function<bool(const MSG&)>& fits, bool remove);
    void AnswerSenders();

private:
    struct Request {
        MSG message;
        std::optional<LRESULT> result;
    };

    void EmptyMailbox();

    std::mutex m_mutex;  // m_mutex guards m_windows, m_mailbox and m_requests
    std::unordered_set<HWND> m_windows;
    std::vector<QueuedMessage> m_mailbox;
    // messages of other threads that wait for an answer; each thread keeps its Request on its own stack
    std::deque<Request*> m_requests;
    std::condition_variable m_answered;
    std::atomic<bool> m_hasRequests = false;

    std::deque<QueuedMessage> m_typed;
    std::deque<QueuedMessage> m_posted;
    std::vector<QueuedMessage> m_spareMailbox;
};
