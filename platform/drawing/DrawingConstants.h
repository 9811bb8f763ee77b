// Flags and modes of the drawing calls.
#pragma once

#include "platform/core/Types.h"

// Styles of pens. PS_DOT is 1 pixel on, 1 off; PS_SHORTDASH 2 on, 2 off.
constexpr int PS_SOLID = 0, PS_DASH = 1, PS_DOT = 2, PS_DASHDOT = 3, PS_DASHDOTDOT = 4, PS_NULL = 5, PS_INSIDEFRAME = 6;
constexpr int PS_SHORTDASH = 9, PS_STYLE_MASK = 0xF, PS_ENDCAP_FLAT = 0x200;

constexpr int FW_NORMAL = 400, FW_BOLD = 700;

// How texts are drawn: with or without a filled background.
constexpr int TRANSPARENT = 1, OPAQUE = 2;

// Modes of SetROP2: how drawing changes the pixels that are already there.
constexpr int R2_NOT = 6, R2_XORPEN = 7, R2_NOTXORPEN = 10, R2_COPYPEN = 13;

// Flags of DrawText.
constexpr UINT DT_TOP = 0, DT_LEFT = 0, DT_CENTER = 0x1, DT_RIGHT = 0x2, DT_VCENTER = 0x4, DT_BOTTOM = 0x8;
constexpr UINT DT_WORDBREAK = 0x10, DT_SINGLELINE = 0x20, DT_EXPANDTABS = 0x40, DT_NOCLIP = 0x100, DT_CALCRECT = 0x400;
constexpr UINT DT_NOPREFIX = 0x800, DT_EDITCONTROL = 0x2000, DT_END_ELLIPSIS = 0x8000, DT_HIDEPREFIX = 0x100000;

// Flags of SetTextAlign: which point of a text TextOut puts at the given place.
constexpr UINT TA_LEFT = 0, TA_TOP = 0, TA_RIGHT = 2, TA_CENTER = 6, TA_BOTTOM = 8, TA_BASELINE = 24;

// How two regions are combined, and the kinds of regions that come of it.
constexpr int RGN_AND = 1, RGN_OR = 2, RGN_XOR = 3, RGN_DIFF = 4, RGN_COPY = 5;
constexpr int NULLREGION = 1, SIMPLEREGION = 2, COMPLEXREGION = 3;
constexpr int ALTERNATE = 1, WINDING = 2;

// Modes of SetMapMode.
constexpr int MM_TEXT = 1, MM_ANISOTROPIC = 8;

// Values that GetDeviceCaps can be asked for.
constexpr int HORZRES = 8, VERTRES = 10, BITSPIXEL = 12, LOGPIXELSX = 88, LOGPIXELSY = 90;

// Kinds of edges, and sides of the rectangle, for DrawEdge.
constexpr UINT EDGE_RAISED = 0x5, EDGE_SUNKEN = 0xA, EDGE_ETCHED = 0x6;
constexpr UINT BF_LEFT = 1, BF_TOP = 2, BF_RIGHT = 4, BF_BOTTOM = 8, BF_RECT = 0xF;

// How pictures of an image list are drawn.
constexpr UINT ILD_NORMAL = 0, ILD_TRANSPARENT = 1;

constexpr COLORREF CLR_NONE = 0xFFFFFFFF, CLR_DEFAULT = 0xFF000000;
