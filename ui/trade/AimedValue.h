#pragma once

#include "platform/windows/SeenPicture.h"

#include <deque>
#include <functional>

// What stands at one place and changes by itself. A value that has come just before a press, or came and went in a
// blink, is not the one that the press was for.
template <class Value>
class CAimedValue {
public:
    const Value& Get() const { return m_value; }
    // What the press that is being handled was for. A part that is named counts by itself.
    template <class Part = std::identity>
    decltype(auto) GetAimed(Part partOf = {}) const
    {
        using Time = CSeenPicture::Time;
        const Time seen = CSeenPicture::GetNoticedTime();
        const Value *aimed = &m_value, *stoodThen = nullptr;
        Time until = Time::max();
        for (const Former& former : m_former) {
            if (std::invoke(partOf, former.value) == std::invoke(partOf, *aimed))
                continue;
            const Time since = former.until;
            if (since <= seen && until - since >= timeToRead)
                break;
            if (since <= seen && !stoodThen)
                stoodThen = aimed;
            if (since <= seen - CSeenPicture::timeToReact)  // the market is too fast for anyone to read
                return std::invoke(partOf, *stoodThen);
            aimed = &former.value;
            until = since;
        }
        return std::invoke(partOf, *aimed);
    }

    bool Set(Value value, CSeenPicture::Time now = std::chrono::steady_clock::now())  // false: it is as it was
    {
        if (value == m_value)
            return false;
        m_former.push_front({std::exchange(m_value, std::move(value)), now});
        m_former.resize(std::min(m_former.size(), rememberedChanges));
        return true;
    }
    void ForgetFormer() { m_former.clear(); }  // they were of something else

private:
    static constexpr std::chrono::milliseconds timeToRead{150};
    static constexpr std::size_t rememberedChanges = 32;

    struct Former {
        Value value;
        CSeenPicture::Time until;
    };

    Value m_value{};
    std::deque<Former> m_former;  // the latest first
};
