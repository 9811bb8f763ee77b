// Window styles and the flags of the calls that show, place and scroll windows.
#pragma once

#include "platform/core/Geometry.h"
#include "platform/core/Types.h"

constexpr DWORD WS_OVERLAPPED = 0, WS_POPUP = 0x80000000, WS_CHILD = 0x40000000, WS_MINIMIZE = 0x20000000,
                WS_VISIBLE = 0x10000000;
constexpr DWORD WS_DISABLED = 0x08000000, WS_MAXIMIZE = 0x01000000;
// Every window behaves as if it had WS_CLIPSIBLINGS and WS_CLIPCHILDREN.
constexpr DWORD WS_CLIPSIBLINGS = 0x04000000, WS_CLIPCHILDREN = 0x02000000;
constexpr DWORD WS_BORDER = 0x00800000, WS_DLGFRAME = 0x00400000, WS_CAPTION = WS_BORDER | WS_DLGFRAME;
constexpr DWORD WS_VSCROLL = 0x00200000, WS_HSCROLL = 0x00100000, WS_SYSMENU = 0x00080000, WS_THICKFRAME = 0x00040000;
constexpr DWORD WS_GROUP = 0x00020000, WS_TABSTOP = 0x00010000, WS_MINIMIZEBOX = 0x00020000,
                WS_MAXIMIZEBOX = 0x00010000;
constexpr DWORD WS_OVERLAPPEDWINDOW = WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_MINIMIZEBOX | WS_MAXIMIZEBOX;
constexpr DWORD WS_POPUPWINDOW = WS_POPUP | WS_BORDER | WS_SYSMENU;

constexpr DWORD WS_EX_DLGMODALFRAME = 0x1, WS_EX_TOPMOST = 0x8, WS_EX_MDICHILD = 0x40, WS_EX_TOOLWINDOW = 0x80;
// WS_EX_STATICEDGE draws one flat line, like WS_BORDER.
constexpr DWORD WS_EX_CLIENTEDGE = 0x200, WS_EX_STATICEDGE = 0x20000;
constexpr DWORD WS_EX_CONTROLPARENT = 0x10000, WS_EX_APPWINDOW = 0x40000;
// A child window with this style shows the windows below it wherever it paints nothing.
constexpr DWORD WS_EX_TRANSPARENT = 0x20;
// A top-level window with this style never takes the focus and stays above the others: menus, drop-down lists, tips.
constexpr DWORD WS_EX_NOACTIVATE = 0x08000000;
// A top-level window with this style draws its caption and frame itself, in place of the desktop.
constexpr DWORD WS_EX_OWNCAPTION = 0x10000000;

// Values of CREATESTRUCT::classStyle.
constexpr UINT CS_VREDRAW = 0x1, CS_HREDRAW = 0x2, CS_DBLCLKS = 0x8;

constexpr int CW_USEDEFAULT = static_cast<int>(0x80000000);

// Commands of ShowWindow.
constexpr int SW_HIDE = 0, SW_SHOWNORMAL = 1, SW_NORMAL = 1, SW_SHOWMINIMIZED = 2, SW_SHOWMAXIMIZED = 3,
              SW_MAXIMIZE = 3;
constexpr int SW_SHOWNOACTIVATE = 4, SW_SHOW = 5, SW_MINIMIZE = 6, SW_SHOWMINNOACTIVE = 7, SW_SHOWNA = 8,
              SW_RESTORE = 9;

// Flags of SetWindowPos.
constexpr UINT SWP_NOSIZE = 0x1, SWP_NOMOVE = 0x2, SWP_NOZORDER = 0x4, SWP_NOREDRAW = 0x8, SWP_NOACTIVATE = 0x10;
constexpr UINT SWP_FRAMECHANGED = 0x20, SWP_SHOWWINDOW = 0x40, SWP_HIDEWINDOW = 0x80, SWP_NOOWNERZORDER = 0x200;

// Flags of RedrawWindow.
constexpr UINT RDW_INVALIDATE = 0x1, RDW_ERASE = 0x4, RDW_ALLCHILDREN = 0x80, RDW_UPDATENOW = 0x100, RDW_FRAME = 0x400;

// Relations for GetWindow.
constexpr UINT GW_HWNDFIRST = 0, GW_HWNDLAST = 1, GW_HWNDNEXT = 2, GW_HWNDPREV = 3, GW_OWNER = 4, GW_CHILD = 5;

// Scroll bars, and the codes of WM_HSCROLL and WM_VSCROLL.
constexpr int SB_HORZ = 0, SB_VERT = 1, SB_CTL = 2;
constexpr UINT SB_LINEUP = 0, SB_LINELEFT = 0, SB_LINEDOWN = 1, SB_LINERIGHT = 1, SB_PAGEUP = 2, SB_PAGELEFT = 2;
constexpr UINT SB_PAGEDOWN = 3, SB_PAGERIGHT = 3, SB_THUMBPOSITION = 4, SB_THUMBTRACK = 5;
constexpr UINT SB_TOP = 6, SB_LEFT = 6, SB_BOTTOM = 7, SB_RIGHT = 7, SB_ENDSCROLL = 8;
constexpr UINT SIF_RANGE = 0x1, SIF_PAGE = 0x2, SIF_POS = 0x4, SIF_TRACKPOS = 0x10;
constexpr UINT SIF_ALL = SIF_RANGE | SIF_PAGE | SIF_POS | SIF_TRACKPOS;

struct SCROLLINFO {
    UINT fMask = SIF_ALL;
    int nMin = 0;
    int nMax = 0;  // the last value of the range
    int nPage = 0;
    int nPos = 0;
    int nTrackPos = 0;
};

struct WINDOWPLACEMENT {
    int showCmd = SW_SHOWNORMAL;
    CRect rcNormalPosition;
};
