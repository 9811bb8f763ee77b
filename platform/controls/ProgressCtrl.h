#pragma once

#include "platform/controls/Control.h"

// Shows how far some work has come or, while nobody can tell, a piece that runs along the bar.
class CProgressCtrl : public CControl {
public:
    void SetRange(int lowest, int highest);
    int SetPos(int position);  // returns the old position
    int GetPos() const { return m_position; }
    void SetMarquee(BOOL running);

protected:
    void Paint(CDC& dc) override;
    const MessageMap& Messages() const override { return s_messages; }
    static const MessageMap s_messages;

    // Messages
    UINT OnGetDlgCode() { return DLGC_STATIC; }
    void OnTimer(UINT_PTR id);

private:
    int m_lowest = 0;
    int m_highest = 100;
    int m_position = 0;
    std::optional<int> m_marqueeFrame;
};
