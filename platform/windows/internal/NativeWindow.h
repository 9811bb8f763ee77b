#pragma once

#include "platform/windows/internal/WindowNode.h"

#include <QDeadlineTimer>
#include <QWidget>
#include <chrono>

// CNativeWindow: the desktop's window behind a top-level window of ours; children have none. Once a frame it takes over
// the changes of its WindowNode and copies the pictures to the screen. It queues what the user does, and never calls a
// handler.
class CNativeWindow : public QWidget {
public:
    enum Request { Raise = 1, Activate = 2, Alert = 4 };

    static void UpdateAll();
    static void ShowNow(WindowNode& topLevel);  // shows the window without waiting for the loop
    // How many pixels, across and down, the pictures of a top-level window and its children have for each unit: the
    // desktop's scale, rounded up. With a whole number no gaps open between areas or after scrolling.
    static int FinenessOf(const WindowNode& topLevel);

    explicit CNativeWindow(WindowNode& node);
    ~CNativeWindow() override;

    void Ask(Request request);  // does with the next frame what `request` says, such as raising the window

protected:
    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;

private:
    // These functions bring changes of the WindowNode to the desktop.
    static void Update(WindowNode& node);
    void UpdateAttributes();
    bool HasNews() const;  // true: the desktop does not know the window's present place or state yet
    void UpdateGeometry(const MINMAXINFO& limits);
    void FollowAfter(std::chrono::milliseconds timeToSettle);
    void UpdateTie();
    void UpdateInputMethod();
    void UpdateFineness();
    void UpdateGrab();
    void Show();
    void DoRequests();
    // true: one pixel of the pictures is one pixel on the screen
    bool HasWholePixels() const { return devicePixelRatioF() == m_fineness; }
    void DrawPictures(QPainter& painter, const QRegion& region);
    void DrawReduced(QPainter& painter, const QRect& part);

    // These functions bring changes by the desktop to the WindowNode.
    static void FollowGeometry(HWND hwnd);
    bool IsOnItsWay() const;
    static void FollowActivation(HWND hwnd);
    bool QueueEvent(QEvent& event);
    std::chrono::steady_clock::time_point FindPictureSeenAt(std::chrono::steady_clock::time_point time) const;

    static constexpr Qt::WindowStates filling = Qt::WindowMaximized | Qt::WindowFullScreen;

    WindowNode& m_node;
    int m_requests = 0;

    // m_rect to m_states: what the desktop was last told about the window, or has reported itself.
    CRect m_rect;
    CRect m_normalRect;
    int m_fineness;
    Qt::WindowStates m_states;
    QDeadlineTimer m_settles;  // runs after a change of m_states, while the desktop may still be carrying it out
    std::shared_ptr<CSurface> m_icon;
    std::optional<CRect> m_caret;
    bool m_hasGrab = false;
    std::uint32_t m_tie = 0;        // the full-screen window that this window belongs to for now; 0: none
    std::uint32_t m_tieBefore = 0;  // the window that m_node belongs to when m_tie is 0
    QDeadlineTimer m_comesUp;
    // Running while the desktop may give this window the keyboard only because it has just come up.
    QDeadlineTimer m_comesUnasked;

    struct Picture {
        std::chrono::steady_clock::time_point composedAt;
        std::chrono::steady_clock::time_point shownAt;
    };
    std::vector<Picture> m_pictures;  // the latest pictures on the screen, with their times
    std::chrono::steady_clock::time_point m_composedAt;
};

QCursor ToQCursor(HCURSOR cursor);
