#pragma once

#include "platform/windows/SeenPicture.h"

#include <deque>

// What stands at one place and changes by itself. A value that has come just before a press is not the one that the
// press was for.
template <class Value>
class CAimedValue {
public:
    const Value& Get() const { return m_value; }
    const Value& GetAimed() const  // by the press that is being handled
    {
        const Value* aimed = &m_value;
        // A busy program paints it late.
        const CSeenPicture::Time seen =
            std::min(CSeenPicture::GetTime(), CSeenPicture::GetPressTime() - CSeenPicture::timeToReact);
        for (const Former& former : m_former) {
            if (former.until <= seen)
                break;
            aimed = &former.value;
        }
        return *aimed;
    }

    bool Set(Value value)  // false: it is as it was
    {
        if (value == m_value)
            return false;
        m_former.push_front({std::exchange(m_value, std::move(value)), std::chrono::steady_clock::now()});
        m_former.resize(std::min(m_former.size(), rememberedChanges));
        return true;
    }
    void ForgetFormer() { m_former.clear(); }  // they were of something else

private:
    static constexpr std::size_t rememberedChanges = 32;

    struct Former {
        Value value;
        CSeenPicture::Time until;
    };

    Value m_value{};
    std::deque<Former> m_former;  // the latest first
};
