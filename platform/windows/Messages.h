// Window messages, the values they carry and their records.
#pragma once

#include "platform/windows/Messaging.h"

class CDC;

// Life, place and state of a window.
constexpr UINT WM_NULL = 0x0, WM_CREATE = 0x1, WM_DESTROY = 0x2, WM_MOVE = 0x3, WM_SIZE = 0x5, WM_ACTIVATE = 0x6;
constexpr UINT WM_SETFOCUS = 0x7, WM_KILLFOCUS = 0x8, WM_ENABLE = 0xA, WM_SETREDRAW = 0xB;
constexpr UINT WM_SETTEXT = 0xC;  // sets the text of a window; lParam: const char*
constexpr UINT WM_CLOSE = 0x10, WM_QUERYENDSESSION = 0x11, WM_QUIT = 0x12, WM_SYSCOLORCHANGE = 0x15,
               WM_ENDSESSION = 0x16;
constexpr UINT WM_SHOWWINDOW = 0x18, WM_ACTIVATEAPP = 0x1C, WM_TIMECHANGE = 0x1E, WM_CANCELMODE = 0x1F;
constexpr UINT WM_GETMINMAXINFO = 0x24, WM_SETFONT = 0x30, WM_GETFONT = 0x31;
constexpr UINT WM_WINDOWPOSCHANGING = 0x46, WM_WINDOWPOSCHANGED = 0x47, WM_NCDESTROY = 0x82;
constexpr UINT WM_SIZING = 0x214, WM_MOVING = 0x216, WM_ENTERSIZEMOVE = 0x231, WM_EXITSIZEMOVE = 0x232,
               WM_TIMER = 0x113;

// Painting. wParam is a CDC*.
constexpr UINT WM_PAINT = 0xF, WM_ERASEBKGND = 0x14, WM_PRINT = 0x317, WM_PRINTCLIENT = 0x318;

// Messages for the non-client area: frame, caption and scroll bars.
constexpr UINT WM_NCCALCSIZE = 0x83, WM_NCHITTEST = 0x84, WM_NCPAINT = 0x85, WM_NCACTIVATE = 0x86;
constexpr UINT WM_NCMOUSEMOVE = 0xA0, WM_NCLBUTTONDOWN = 0xA1, WM_NCLBUTTONUP = 0xA2, WM_NCLBUTTONDBLCLK = 0xA3;
constexpr UINT WM_NCRBUTTONDOWN = 0xA4, WM_NCRBUTTONUP = 0xA5, WM_NCRBUTTONDBLCLK = 0xA6;
constexpr UINT WM_NCMBUTTONDOWN = 0xA7, WM_NCMBUTTONUP = 0xA8, WM_NCMBUTTONDBLCLK = 0xA9, WM_NCMOUSELEAVE = 0x2A2;

// Keys. WM_CHAR carries one whole Unicode character.
constexpr UINT WM_KEYDOWN = 0x100, WM_KEYUP = 0x101, WM_CHAR = 0x102, WM_SYSKEYDOWN = 0x104, WM_SYSKEYUP = 0x105,
               WM_SYSCHAR = 0x106;
constexpr UINT WM_KEYFIRST = WM_KEYDOWN, WM_KEYLAST = WM_SYSCHAR;
constexpr UINT WM_IME_STARTCOMPOSITION = 0x10D, WM_IME_ENDCOMPOSITION = 0x10E;
constexpr UINT WM_IME_COMPOSITION = 0x10F;  // the input method's unfinished text has changed: see GetCompositionText

constexpr UINT WM_MOUSEMOVE = 0x200, WM_LBUTTONDOWN = 0x201, WM_LBUTTONUP = 0x202, WM_LBUTTONDBLCLK = 0x203;
constexpr UINT WM_RBUTTONDOWN = 0x204, WM_RBUTTONUP = 0x205, WM_RBUTTONDBLCLK = 0x206;
constexpr UINT WM_MBUTTONDOWN = 0x207, WM_MBUTTONUP = 0x208, WM_MBUTTONDBLCLK = 0x209, WM_MOUSEWHEEL = 0x20A;
constexpr UINT WM_MOUSEFIRST = WM_MOUSEMOVE, WM_MOUSELAST = WM_MOUSEWHEEL;
constexpr UINT WM_SETCURSOR = 0x20, WM_MOUSEACTIVATE = 0x21, WM_CONTEXTMENU = 0x7B, WM_CAPTURECHANGED = 0x215;
constexpr UINT WM_MOUSELEAVE = 0x2A3;

// Commands, and what controls tell their parents.
constexpr UINT WM_COMMAND = 0x111, WM_SYSCOMMAND = 0x112, WM_NOTIFY = 0x4E, WM_HSCROLL = 0x114, WM_VSCROLL = 0x115;
constexpr UINT WM_DRAWITEM = 0x2B, WM_MEASUREITEM = 0x2C;
constexpr UINT WM_CTLCOLOR = 0x19;  // asks a parent for a control's colours; sent by CWnd::QueryControlColors
constexpr UINT WM_CUT = 0x300, WM_COPY = 0x301, WM_PASTE = 0x302, WM_CLEAR = 0x303, WM_UNDO = 0x304;

// Dialogs, menus and frames
constexpr UINT WM_GETDLGCODE = 0x87, WM_INITDIALOG = 0x110, WM_INITMENUPOPUP = 0x117, WM_MENUSELECT = 0x11F,
               WM_MDIACTIVATE = 0x222;
constexpr UINT WM_SIZEPARENT = 0x361, WM_SETMESSAGESTRING = 0x362, WM_IDLEUPDATECMDUI = 0x363, WM_INITIALUPDATE = 0x364;
constexpr UINT WM_KICKIDLE = 0x36A;

// Values of wParam in WM_SIZE and WM_ACTIVATE, and results of WM_MOUSEACTIVATE.
constexpr UINT SIZE_RESTORED = 0, SIZE_MINIMIZED = 1, SIZE_MAXIMIZED = 2;
constexpr UINT WA_INACTIVE = 0, WA_ACTIVE = 1, WA_CLICKACTIVE = 2;
constexpr int MA_ACTIVATE = 1, MA_ACTIVATEANDEAT = 2, MA_NOACTIVATE = 3, MA_NOACTIVATEANDEAT = 4;

// Flags of mouse and key messages.
constexpr UINT MK_LBUTTON = 0x1, MK_RBUTTON = 0x2, MK_SHIFT = 0x4, MK_CONTROL = 0x8, MK_MBUTTON = 0x10;
constexpr UINT KF_ALTDOWN = 0x2000, KF_REPEAT = 0x4000;
constexpr int WHEEL_DELTA = 120;

// Results of WM_NCHITTEST: the part of a window under a point.
constexpr int HTERROR = -2, HTTRANSPARENT = -1, HTNOWHERE = 0, HTCLIENT = 1, HTCAPTION = 2, HTSYSMENU = 3,
              HTHSCROLL = 6, HTVSCROLL = 7;
constexpr int HTMINBUTTON = 8, HTMAXBUTTON = 9, HTLEFT = 10, HTRIGHT = 11, HTTOP = 12, HTTOPLEFT = 13, HTTOPRIGHT = 14;
constexpr int HTBOTTOM = 15, HTBOTTOMLEFT = 16, HTBOTTOMRIGHT = 17, HTBORDER = 18, HTCLOSE = 20;

// Values of wParam in WM_SIZING: the edge or corner that is being dragged.
constexpr UINT WMSZ_LEFT = 1, WMSZ_RIGHT = 2, WMSZ_TOP = 3, WMSZ_TOPLEFT = 4, WMSZ_TOPRIGHT = 5, WMSZ_BOTTOM = 6;
constexpr UINT WMSZ_BOTTOMLEFT = 7, WMSZ_BOTTOMRIGHT = 8;

// Values of wParam in WM_SYSCOMMAND. Its low four bits mean nothing: apply SC_MASK first.
constexpr UINT SC_SIZE = 0xF000, SC_MOVE = 0xF010, SC_MINIMIZE = 0xF020, SC_MAXIMIZE = 0xF030, SC_NEXTWINDOW = 0xF040;
constexpr UINT SC_PREVWINDOW = 0xF050, SC_CLOSE = 0xF060, SC_KEYMENU = 0xF100, SC_RESTORE = 0xF120, SC_MASK = 0xFFF0;

// Results of WM_GETDLGCODE: the keys that a control wants for itself, and its kind.
constexpr UINT DLGC_WANTARROWS = 0x1, DLGC_WANTTAB = 0x2, DLGC_WANTALLKEYS = 0x4, DLGC_WANTMESSAGE = 0x4,
               DLGC_HASSETSEL = 0x8;
constexpr UINT DLGC_DEFPUSHBUTTON = 0x10, DLGC_UNDEFPUSHBUTTON = 0x20, DLGC_RADIOBUTTON = 0x40, DLGC_WANTCHARS = 0x80;
constexpr UINT DLGC_STATIC = 0x100, DLGC_BUTTON = 0x2000;
constexpr UINT DLGC_DROPSDOWN = 0x4000;  // a press on the control only opens its list

// Kinds of controls that WM_CTLCOLOR names.
constexpr UINT CTLCOLOR_EDIT = 1, CTLCOLOR_LISTBOX = 2, CTLCOLOR_BTN = 3, CTLCOLOR_DLG = 4, CTLCOLOR_SCROLLBAR = 5,
               CTLCOLOR_STATIC = 6;

// Flags of WM_PRINT: what is to be drawn.
constexpr UINT PRF_CHECKVISIBLE = 0x1, PRF_NONCLIENT = 0x2, PRF_CLIENT = 0x4, PRF_ERASEBKGND = 0x8, PRF_CHILDREN = 0x10,
               PRF_OWNED = 0x20;

// Kinds of owner-drawn controls, and what is to be drawn, for WM_DRAWITEM.
constexpr UINT ODT_MENU = 1, ODT_LISTBOX = 2, ODT_COMBOBOX = 3, ODT_BUTTON = 4, ODT_STATIC = 5, ODT_TAB = 101,
               ODT_LISTVIEW = 102;
constexpr UINT ODA_DRAWENTIRE = 0x1, ODA_SELECT = 0x2, ODA_FOCUS = 0x4;
constexpr UINT ODS_SELECTED = 0x1, ODS_GRAYED = 0x2, ODS_DISABLED = 0x4, ODS_CHECKED = 0x8, ODS_FOCUS = 0x10,
               ODS_DEFAULT = 0x20;
constexpr UINT ODS_HOTLIGHT = 0x40, ODS_COMBOBOXEDIT = 0x1000;

// Codes of WM_NOTIFY that many controls share
constexpr int NM_CLICK = -2, NM_DBLCLK = -3, NM_RETURN = -4, NM_RCLICK = -5, NM_RDBLCLK = -6, NM_SETFOCUS = -7,
              NM_KILLFOCUS = -8;
constexpr int NM_CUSTOMDRAW = -12, NM_KEYDOWN = -15;

// A point travels in a message parameter as two signed 16-bit numbers.
constexpr LPARAM PackPoint(CPoint point)
{
    return static_cast<LPARAM>((static_cast<std::uint32_t>(point.y) << 16)
                               | (static_cast<std::uint32_t>(point.x) & 0xFFFF));
}

constexpr CPoint UnpackPoint(LPARAM packed)
{
    return {static_cast<std::int16_t>(packed), static_cast<std::int16_t>(packed >> 16)};
}

// ToParam turns an address into a message parameter. FromParam does the reverse.
template <class T>
LPARAM ToParam(T* pointer)
{
    return reinterpret_cast<LPARAM>(pointer);
}

template <class T>
T* FromParam(LPARAM parameter)
{
    return reinterpret_cast<T*>(parameter);
}

// NMHDR: the head of every record that WM_NOTIFY carries.
struct NMHDR {
    HWND hwndFrom;
    UINT_PTR idFrom = 0;
    int code = 0;
};

struct WINDOWPOS {
    HWND hwnd;
    int x = 0, y = 0, cx = 0, cy = 0;
    UINT flags = 0;
};

struct MINMAXINFO {
    CPoint ptMinTrackSize{0, 0};
    CPoint ptMaxTrackSize{0x7FFF, 0x7FFF};
};

// NCCALCSIZE_PARAMS: comes with WM_NCCALCSIZE. rgrc[0] is the window's rectangle, which the handler changes to the
// client area.
struct NCCALCSIZE_PARAMS {
    CRect rgrc[1];
};

struct DRAWITEMSTRUCT {
    UINT CtlType = 0;
    UINT CtlID = 0;
    int itemID = -1;
    UINT itemAction = ODA_DRAWENTIRE;
    UINT itemState = 0;
    HWND hwndItem;
    CDC* pDC = nullptr;
    CRect rcItem;
    UINT_PTR itemData = 0;
};

struct MEASUREITEMSTRUCT {
    UINT CtlType = 0;
    UINT CtlID = 0;
    int itemID = -1;
    int itemWidth = 0;
    int itemHeight = 0;
    HWND hwndItem;
    UINT_PTR itemData = 0;
};
