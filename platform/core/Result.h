#pragma once

#include "platform/core/String.h"
#include "platform/core/Types.h"

#include <optional>
#include <variant>

// Error: the resource number of a text for the user, and a detail for the log.
struct Error {
    UINT textId = 0;  // number of the text for the user; 0: the caller chooses a text
    CString detail;
};

// Result: a value, or the reason why there is none.
template <class T = void, class E = Error>
class [[nodiscard]] Result {
public:
    Result(T value)
        : m_content(std::in_place_index<0>, std::move(value))
    {
    }
    Result(E error)
        : m_content(std::in_place_index<1>, std::move(error))
    {
    }

    bool has_value() const { return m_content.index() == 0; }
    explicit operator bool() const { return has_value(); }

    T& operator*() & { return std::get<0>(m_content); }
    const T& operator*() const& { return std::get<0>(m_content); }
    T operator*() && { return std::get<0>(std::move(m_content)); }
    T* operator->() { return &**this; }
    const T* operator->() const { return &**this; }
    T value_or(T fallback) const { return has_value() ? **this : std::move(fallback); }

    const E& error() const { return std::get<1>(m_content); }

private:
    std::variant<T, E> m_content;
};

// Result<void>: success, written {}, or the reason of the failure.
template <class E>
class [[nodiscard]] Result<void, E> {
public:
    Result() = default;
    Result(E error)
        : m_error(std::move(error))
    {
    }

    bool has_value() const { return !m_error; }
    explicit operator bool() const { return has_value(); }

    const E& error() const { return m_error.value(); }

private:
    std::optional<E> m_error;
};
