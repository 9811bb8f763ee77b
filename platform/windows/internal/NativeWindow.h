#pragma once

#include "platform/windows/internal/WindowNode.h"

#include <QDeadlineTimer>
#include <QWidget>
#include <chrono>

// The desktop's window behind a top-level window of ours; children have none. It is brought in line with its node
// once a frame, copies pictures to the screen, and queues what the user does. It never calls a handler.
class CNativeWindow : public QWidget {
public:
    enum Request { Raise = 1, Activate = 2, Alert = 4 };

    static void UpdateAll();
    static void ShowNow(WindowNode& topLevel);  // shows the window without waiting for the loop
    // Pixels across and down for each unit, in the pictures of a top-level window and its children: what the desktop
    // scales by, rounded up. With whole ones no gaps open between areas or after scrolling.
    static int FinenessOf(const WindowNode& topLevel);

    explicit CNativeWindow(WindowNode& node);
    ~CNativeWindow() override;

    void Ask(Request request);  // done with the next frame

protected:
    bool event(QEvent* event) override;
    void paintEvent(QPaintEvent* event) override;
    QVariant inputMethodQuery(Qt::InputMethodQuery query) const override;

private:
    // From the node to the desktop
    static void Update(WindowNode& node);
    void UpdateAttributes();
    bool HasNews() const;  // true: place or state has changed
    void UpdateGeometry(const MINMAXINFO& limits);
    void FollowAfter(std::chrono::milliseconds timeToSettle);
    void UpdateTie();
    void UpdateInputMethod();
    void UpdateFineness();
    void UpdateGrab();
    void Show();
    void DoRequests();
    // true: a pixel of the pictures is one on the screen
    bool HasWholePixels() const { return devicePixelRatioF() == m_fineness; }
    void DrawPictures(QPainter& painter, const QRegion& region);
    void DrawReduced(QPainter& painter, const QRect& part);

    // From the desktop to the node
    static void FollowGeometry(HWND hwnd);
    bool IsOnItsWay() const;
    static void FollowActivation(HWND hwnd);
    bool QueueEvent(QEvent& event);

    static constexpr Qt::WindowStates filling = Qt::WindowMaximized | Qt::WindowFullScreen;

    WindowNode& m_node;
    int m_requests = 0;

    // State that the desktop was last told, or told us
    CRect m_rect;
    CRect m_normalRect;
    int m_fineness;
    Qt::WindowStates m_states;
    QDeadlineTimer m_settles;  // the desktop may still be changing m_states
    std::shared_ptr<CSurface> m_icon;
    std::optional<CRect> m_caret;
    bool m_hasGrab = false;
    std::uint32_t m_tie = 0;        // the full-screen window that it belongs to for now
    std::uint32_t m_tieBefore = 0;  // the window that it belongs to without the full-screen one
    QDeadlineTimer m_comesUp;
    QDeadlineTimer m_comesUnasked;  // while it may get the keys only because it has come up

    struct Picture {
        std::chrono::steady_clock::time_point composedAt;
        std::chrono::steady_clock::time_point shownAt;
    };
    std::vector<Picture> m_pictures;  // the last ones
    std::chrono::steady_clock::time_point m_composedAt;
};

QCursor ToQCursor(HCURSOR cursor);
