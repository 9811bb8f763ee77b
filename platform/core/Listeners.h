#pragma once

#include "platform/core/String.h"

#include <functional>
#include <map>
#include <memory>

// ListenerCaller: calls a listener of an add-in, and notes that the add-in's code runs.
using ListenerCaller = std::function<void(const std::function<void()>& call)>;
// The callers of all add-ins, by the file name of the library. Null once an add-in has ended: what it has left behind
// is not called any more.
inline std::map<CString, std::shared_ptr<const ListenerCaller>> listenerCallers;

// Returns the caller of the add-in that the class of `listener` comes from, or one for the program's own classes.
std::shared_ptr<const ListenerCaller> FindListenerCaller(const void* listener);

// Objects that hear of events, in the order in which they were added. They are not owned. While it is called, a
// listener may add and remove listeners, itself included.
template <class Listener>
class CListeners {
public:
    // false for null, and for a listener that was added before
    bool Add(Listener* listener)
    {
        std::erase_if(m_listeners, [](const Entry& entry) { return entry.caller.expired(); });
        if (!listener || IsListening(listener))
            return false;
        m_listeners.push_back({listener, FindListenerCaller(listener)});
        return true;
    }

    bool Remove(const Listener* listener)  // false for null only
    {
        std::erase_if(m_listeners, [&](const Entry& entry) { return entry.listener == listener; });
        return listener != nullptr;
    }

    template <class... Parameters, class... Arguments>
    void Call(void (Listener::*event)(Parameters...), Arguments&&... arguments) const
    {
        for (const auto& [listener, caller] : std::vector(m_listeners)) {
            if (const auto alive = caller.lock(); alive && IsListening(listener))
                (*alive)([&] { (listener->*event)(arguments...); });
        }
    }

private:
    struct Entry {
        Listener* listener;
        std::weak_ptr<const ListenerCaller> caller;
    };

    bool IsListening(const Listener* listener) const
    {
        return std::ranges::count(m_listeners, listener, &Entry::listener) > 0;
    }

    std::vector<Entry> m_listeners;
};
