#pragma once

#include <algorithm>
#include <vector>

// Objects that hear of events, in the order in which they were added. They are not owned. While it is called, a
// listener may add and remove listeners, itself included.
template <class Listener>
class CListeners {
public:
    // false for null, and for a listener that was added before
    bool Add(Listener* listener)
    {
        if (!listener || IsListening(listener))
            return false;
        m_listeners.push_back(listener);
        return true;
    }

    bool Remove(const Listener* listener)  // false for null only
    {
        std::erase(m_listeners, listener);
        return listener != nullptr;
    }

    template <class... Parameters, class... Arguments>
    void Call(void (Listener::*event)(Parameters...), Arguments&&... arguments) const
    {
        for (Listener* listener : std::vector(m_listeners)) {
            if (IsListening(listener))
                (listener->*event)(arguments...);
        }
    }

private:
    bool IsListening(const Listener* listener) const { return std::ranges::count(m_listeners, listener) > 0; }

    std::vector<Listener*> m_listeners;
};
