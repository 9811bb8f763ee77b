#pragma once

#include "platform/notices/PopupControl.h"
#include "trade/messages/ReportTexts.h"

#include <functional>

// Reports as slips that pile up from the corner of the desktop.
class CActPopups : public CWnd {
public:
    // Beyond these the oldest gives way, but never a failure to a success.
    static constexpr std::size_t mostShown = 12;

    explicit CActPopups(std::function<void(const COrder&)> showDetail);

    void Show(const COrder& report, bool closesItself);
    void CloseAll() { m_shown.clear(); }
    std::vector<CXTPPopupControl*> GetShown() const;  // oldest first

protected:
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

private:
    struct Shown {
        std::unique_ptr<CXTPPopupControl> popup;
        COrder report;
    };

    void OnActPopupNotify(WPARAM code, LPARAM subject);
    bool MakeRoomFor(const COrder& report);

    const std::function<void(const COrder&)> m_showDetail;
    std::vector<Shown> m_shown;
};
