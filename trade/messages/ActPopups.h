#pragma once

#include "platform/notices/PopupControl.h"
#include "trade/messages/ReportTexts.h"

#include <functional>

// Reports as slips in the column of popups. A success gives way when that is full, never a failure to a success.
class CActPopups : public CWnd {
public:
    static constexpr std::size_t mostShown = 12;  // no screen has room for more

    explicit CActPopups(std::function<void(const COrder&)> showDetail);
    ~CActPopups() override;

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

    void OnOrdersSettled(const OrderArray* orders);
    void OnActPopupNotify(WPARAM code, LPARAM subject);

    const std::function<void(const COrder&)> m_showDetail;
    std::vector<Shown> m_shown;
};
