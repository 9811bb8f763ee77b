// Helpers for the tests of windows: some that log their messages and fill themselves with one colour.
#pragma once

#include "platform/testing/WindowTesting.h"
#include "platform/windows/WindowDC.h"
#include "tests/support/Testing.h"

constexpr DWORD SHOWN_CHILD = WS_CHILD | WS_VISIBLE;
constexpr COLORREF RED = RGB(255, 0, 0), BLUE = RGB(0, 0, 255);
using Log = std::vector<CString>;

// A window that writes chosen messages into a log, which several windows share, and fills itself with one colour.
class CProbe : public CWnd {
public:
    CProbe(CString name, Log& log)
        : m_name(std::move(name))
        , m_log(log)
    {
    }

    void Place(CWnd& parent, const CRect& rect, DWORD style = SHOWN_CHILD, DWORD exStyle = 0)
    {
        REQUIRE(CreateEx(exStyle, nullptr, m_name, style, rect, &parent, 7));
    }

    std::map<UINT, CString> m_watched;
    std::map<UINT, std::function<void()>> m_actions;
    COLORREF m_color = RED;
    std::vector<CRect> m_painted;
    MSG m_last;

protected:
    LRESULT WindowProc(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (m_watched.contains(message)) {
            m_log.push_back(m_name + " " + m_watched[message]);
            m_last = {m_hWnd, message, wParam, lParam};
        }
        if (m_actions.contains(message))
            return m_actions[message](), 0;
        if (message != WM_PAINT)
            return CWnd::WindowProc(message, wParam, lParam);

        CPaintDC dc(this);
        m_painted.push_back(dc.m_ps.rcPaint);
        if (m_color != CLR_NONE)
            dc.FillSolidRect(GetClientRect(), m_color);
        dc.SetBkMode(TRANSPARENT);
        dc.TextOut(0, 0, m_name);
        return 0;
    }

private:
    CString m_name;
    Log& m_log;
};

struct Windows {
    Log log;
    CTestWindow host{{400, 300}};
    CProbe a{"a", log};
    CProbe b{"b", log};
};
