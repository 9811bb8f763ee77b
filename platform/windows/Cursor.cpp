/*
 * Holds the program's pointer shape, its last known place and the number of presses in three
 * variables. Shapes are kept as numbers and become Qt cursors only when a window shows them. The
 * place and the count are reported through NotePointer and NotePress; SetCursorPos also changes
 * the place itself.
 */
#include "platform/windows/Cursor.h"

#include "platform/resources/PictureResource.h"
#include "platform/windows/internal/Input.h"
#include "platform/windows/internal/Loop.h"
#include "platform/windows/internal/NativeWindow.h"

#include <QCursor>
#include <QPixmap>

namespace {

// Number 0 is the null HCURSOR, so a hidden pointer needs no case of its own in ToQCursor.
constexpr std::pair<UINT, Qt::CursorShape> standardShapes[] = {
    {0, Qt::BlankCursor},
    {IDC_ARROW, Qt::ArrowCursor},
    {IDC_IBEAM, Qt::IBeamCursor},
    {IDC_WAIT, Qt::WaitCursor},
    {IDC_CROSS, Qt::CrossCursor},
    {IDC_SIZENWSE, Qt::SizeFDiagCursor},
    {IDC_SIZENESW, Qt::SizeBDiagCursor},
    {IDC_SIZEWE, Qt::SizeHorCursor},
    {IDC_SIZENS, Qt::SizeVerCursor},
    {IDC_SIZEALL, Qt::SizeAllCursor},
    {IDC_NO, Qt::ForbiddenCursor},
    {IDC_HAND, Qt::PointingHandCursor},
    {IDC_APPSTARTING, Qt::BusyCursor},
};

HCURSOR s_cursor{IDC_ARROW};
CPoint s_pointer;
// Only grows: callers compare an earlier count with the present one, as CRestingPointer does.
int s_presses = 0;

std::optional<Qt::CursorShape> StandardShape(UINT id)
{
    const auto found = std::ranges::find(standardShapes, id, &std::pair<UINT, Qt::CursorShape>::first);
    return found != std::end(standardShapes) ? std::optional(found->second) : std::nullopt;
}

}  // namespace

QCursor ToQCursor(HCURSOR cursor)
{
    if (const std::optional<Qt::CursorShape> shape = StandardShape(cursor.GetId()))
        return *shape;
    const std::optional<PictureResource> resource = LoadCursorResource(cursor.GetId());
    QPixmap picture;
    // A missing resource and a picture that can't be read both end as the arrow, so the pointer
    // stays visible.
    if (!resource || !picture.loadFromData(QByteArray(resource->png.data(), std::ssize(resource->png))))
        return Qt::ArrowCursor;
    return QCursor(picture, resource->hotX, resource->hotY);
}

HCURSOR LoadCursor(UINT id)
{
    // Refuses 0 although the table knows it, because loading must not yield the hidden pointer.
    return HCURSOR(id != 0 && (StandardShape(id) || LoadCursorResource(id)) ? id : IDC_ARROW);
}

HCURSOR SetCursor(HCURSOR cursor)
{
    const HCURSOR old = std::exchange(s_cursor, cursor);
    // Shows the new pointer at once, not with the next frame: a busy program paints none, and its busy pointer would
    // never appear.
    if (cursor != old)
        for (const NodePtr& topLevel : WindowNode::TopLevels())
            if (topLevel->native)
                topLevel->native->setCursor(ToQCursor(cursor));
    return old;
}

HCURSOR GetCursor()
{
    return s_cursor;
}

CPoint GetCursorPos()
{
    return s_pointer;
}

CPoint GetCursorPosNow()
{
    // Leaves s_pointer alone, so this can differ from GetCursorPos until the move has been
    // handled.
    return FromQt(QCursor::pos());
}

BOOL GetCursorPos(CPoint* screenPoint)
{
    *screenPoint = s_pointer;
    return TRUE;
}

void SetCursorPos(int x, int y)
{
    EnsureQtApplication();
    // Set before any message arrives, so GetCursorPos returns the new place at once.
    s_pointer = {x, y};
    if (IsOffscreen())  // without a desktop nobody reports the move, so a mouse message is queued here
        QueueInput([point = s_pointer] {
            // The place was copied when the input was queued, but the button is looked up only
            // when it is delivered.
            DeliverMouse({WM_MOUSEMOVE, point, IsKeyDown(VK_LBUTTON) ? MK_LBUTTON : 0});
        });
    else
        QCursor::setPos(ToQt(s_pointer));
}

int CountPresses()
{
    return s_presses;
}

void NotePress()
{
    ++s_presses;
}

void NotePointer(CPoint screenPoint)
{
    s_pointer = screenPoint;
}
