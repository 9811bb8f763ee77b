#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/String.h"
#include "platform/windows/SeenPicture.h"

#include <chrono>
#include <deque>

class CWnd;

// What a list has shown lately. A click counts only for what the user can have aimed at: what has stood under the
// pointer for half a second. Rows that he has moved himself he finds again sooner.
class CSeenCells {
public:
    struct Band {
        int begin;
        int end;
        CString key;  // of the record or column that it shows

        bool operator==(const Band&) const = default;
    };

    void Show(std::vector<Band> rows, std::vector<Band> columns);  // after each painting
    void MovedByUser() { m_usersMove = Clock::now(); }

    // Whether the press that is being handled can have been meant for the record with that key. What has come there
    // since `aimedAt` can't.
    bool HasStood(const CWnd& list, CPoint point, cstr rowKey,
                  CSeenPicture::Time aimedAt = CSeenPicture::GetAimTime()) const;

private:
    using Clock = std::chrono::steady_clock;

    struct Picture {
        std::vector<Band> rows;
        std::vector<Band> columns;
        Clock::time_point until = Clock::time_point::max();
        bool isLeftByUser = false;
    };

    Picture m_present;
    std::deque<Picture> m_former;   // the latest first
    Clock::time_point m_usersMove;  // not shown yet
};
