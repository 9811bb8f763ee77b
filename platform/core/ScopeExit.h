#pragma once

#include <utility>

// ScopeExit runs an action when its scope is left, in whatever way.
template <class Action>
class [[nodiscard]] ScopeExit {
public:
    explicit ScopeExit(Action action)
        : m_action(std::move(action))
    {
    }
    ScopeExit(const ScopeExit&) = delete;
    ~ScopeExit() { m_action(); }

private:
    Action m_action;
};

// ScopedValue gives a variable another value until the scope is left.
template <class T>
class [[nodiscard]] ScopedValue {
public:
    ScopedValue(T& variable, T value)
        : m_variable(variable)
        , m_before(std::exchange(variable, std::move(value)))
    {
    }
    ScopedValue(const ScopedValue&) = delete;
    ~ScopedValue() { m_variable = std::move(m_before); }

private:
    T& m_variable;
    T m_before;
};
