#include "platform/system/TrayIcon.h"

#include "platform/drawing/internal/Surface.h"
#include "platform/windows/internal/Input.h"
#include "platform/windows/internal/Loop.h"

#include <QCursor>
#include <QSystemTrayIcon>

namespace {

UINT MouseMessageOf(QSystemTrayIcon::ActivationReason reason)
{
    switch (reason) {
    case QSystemTrayIcon::Context: return WM_RBUTTONUP;
    case QSystemTrayIcon::DoubleClick: return WM_LBUTTONDBLCLK;
    case QSystemTrayIcon::MiddleClick: return WM_MBUTTONUP;
    default: return WM_LBUTTONUP;
    }
}

}  // namespace

CTrayIcon::CTrayIcon(std::function<void(UINT)> clicked)
    : m_clicked(std::make_shared<std::function<void(UINT)>>(std::move(clicked)))
{
    EnsureQtApplication();
    m_icon = std::make_unique<QSystemTrayIcon>();
    QObject::connect(m_icon.get(), &QSystemTrayIcon::activated, [handler = std::weak_ptr(m_clicked)](auto reason) {
        QueueInput([handler, reason] {
            NotePointer(FromQt(QCursor::pos()));
            if (const auto tell = handler.lock())
                (*tell)(MouseMessageOf(reason));
        });
    });
}

CTrayIcon::~CTrayIcon() = default;

bool CTrayIcon::IsAvailable()
{
    EnsureQtApplication();
    return !IsOffscreen() && QSystemTrayIcon::isSystemTrayAvailable();
}

void CTrayIcon::SetPicture(const CBitmap& picture)
{
    m_icon->setIcon(picture.IsEmpty() ? QIcon() : QIcon(QPixmap::fromImage(picture.GetSurface()->GetImage())));
}

void CTrayIcon::SetToolTip(cstr text)
{
    m_icon->setToolTip(ToQt(text));
}

void CTrayIcon::Show(bool show)
{
    m_icon->setVisible(show && IsAvailable());
}

void CTrayIcon::ShowBalloon(cstr title, cstr text)
{
    constexpr int shownMs = 10'000;
    if (IsShown())
        m_icon->showMessage(ToQt(title), ToQt(text), QSystemTrayIcon::Information, shownMs);
}

bool CTrayIcon::IsShown() const
{
    return m_icon->isVisible();
}

CRect CTrayIcon::GetScreenRect() const
{
    return FromQt(m_icon->geometry());
}
