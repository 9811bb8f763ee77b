#include "platform/testing/WindowTesting.h"

#include "platform/core/Files.h"
#include "platform/drawing/SystemMetrics.h"
#include "platform/drawing/internal/Surface.h"
#include "platform/testing/Patience.h"
#include "platform/windows/WindowPicture.h"
#include "platform/windows/internal/Loop.h"

namespace {

[[maybe_unused]] const bool s_recordsTexts = (RecordPaintedTexts(), true);

CWnd* FindTopmost(bool (*fits)(const CWnd&))
{
    for (const HWND hwnd : CWnd::GetTopLevelWindows())
        if (CWnd* const window = CWnd::FromHandle(hwnd);
            window && window->IsWindowVisible() && window->IsWindowEnabled() && fits(*window))
            return window;
    return nullptr;
}

bool IsNotice(const CWnd& window)
{
    constexpr DWORD style = WS_EX_TOPMOST | WS_EX_NOACTIVATE;
    return (window.GetExStyle() & style) == style;
}

}  // namespace

CTestWindow::CTestWindow(CSize size)
{
    CreateEx(0, nullptr, "", WS_OVERLAPPEDWINDOW | WS_VISIBLE, {CPoint(), size}, nullptr);
}

BOOL CTestWindow::PreCreateWindow(CREATESTRUCT& cs)
{
    cs.background = GetSysColorBrush(COLOR_BTNFACE);
    return TRUE;
}

LRESULT CTestWindow::WindowProc(UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_COMMAND)
        m_commands.push_back({LOWORD(wParam), HIWORD(wParam)});
    if (const auto* const header = FromParam<NMHDR>(lParam); message == WM_NOTIFY && header)
        m_notifications.push_back({static_cast<UINT>(header->idFrom), header->code});
    return CWnd::WindowProc(message, wParam, lParam);
}

bool PumpUntil(const std::function<bool()>& condition)
{
    return RunLoopUntil(condition, PATIENCE * std::chrono::seconds(60));
}

CWnd* TopmostShownWindow()
{
    return FindTopmost([](const CWnd&) { return true; });
}

void WhenModal(std::function<void(CWnd& topmost)> act)
{
    CallWhenNestedLoopWaits([act = std::move(act), folder = DataFolder()] {
        if (folder != DataFolder())
            // This call is left over from a test that failed before its dialog came, and refers to objects that no
            // longer exist.
            return;
        PumpMessages();
        if (CWnd* const topmost = FindTopmost([](const CWnd& window) { return !IsNotice(window); }))
            act(*topmost);
    });
}

std::vector<PaintedText> GetPaintedTexts(CWnd& window)
{
    std::vector<PaintedText> texts = GetPaintedTexts(TakeClientPicture(window));
    std::ranges::stable_sort(texts, {},
                             [](const PaintedText& text) { return std::pair(text.rect.top, text.rect.left); });
    return texts;
}

std::optional<PaintedText> FindPaintedText(CWnd& window, cstr text)
{
    const std::vector<PaintedText> texts = GetPaintedTexts(window);
    const auto found = std::ranges::find(texts, text, &PaintedText::text);
    return found != texts.end() ? std::optional(*found) : std::nullopt;
}

bool ShowsText(CWnd& window, cstr part)
{
    return std::ranges::any_of(GetPaintedTexts(window),
                               [&](const PaintedText& text) { return text.text.Contains(part); });
}

bool ClickText(CWnd& window, cstr text)
{
    const std::optional<PaintedText> found = FindPaintedText(window, text);
    if (found)
        Click(window, found->rect.CenterPoint());
    return found.has_value();
}

COLORREF GetShownColor(CWnd& window, CPoint clientPoint)
{
    return TakeClientPicture(window).GetPixel(clientPoint);
}

bool LookAlike(const CBitmap& one, const CBitmap& other)
{
    if (one.IsEmpty() || other.IsEmpty())
        return one.IsEmpty() == other.IsEmpty();
    return one.GetSurface()->GetImage() == other.GetSurface()->GetImage();
}

void KeepPicture(CWnd& window, cstr name)
{
    const char* const folder = std::getenv("PELM_PICTURES");
    CString file = name + ".png";
    file.Replace('/', '-');
    if (folder && MakeFolders(folder))
        SaveWindowPicture(window, (Path(folder) / file.c_str()).string());
}
