#pragma once

#include <mutex>
#include <utility>

// Guarded: data that several threads use. They can be reached only while their lock is held.
template <class T>
class Guarded {
public:
    Guarded() = default;
    explicit Guarded(T value)
        : m_value(std::move(value))
    {
    }

    template <class Use>
    auto With(Use&& use)
    {
        const std::scoped_lock lock(m_mutex);
        return use(m_value);
    }

    template <class Use>
    auto With(Use&& use) const
    {
        const std::scoped_lock lock(m_mutex);
        return use(m_value);
    }

    T Get() const
    {
        return With([](const T& value) { return value; });
    }

    // Stores `next` and returns the old value.
    T Exchange(T next)
    {
        return With([&](T& value) { return std::exchange(value, std::move(next)); });
    }

private:
    mutable std::mutex m_mutex;
    T m_value{};
};
