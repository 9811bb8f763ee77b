#include "ui/widgets/GifAnimation.h"

#include "platform/drawing/Theme.h"

namespace {

constexpr UINT_PTR frameTimer = 1;
constexpr UINT frameMs = 100;

}  // namespace

const MessageMap CGifAnimation::s_messages{&CControl::s_messages,
                                           {
                                               {WM_GETDLGCODE, &CGifAnimation::OnGetDlgCode},
                                               {WM_TIMER, &CGifAnimation::OnTimer},
                                           }};

BOOL CGifAnimation::Start(UINT stripId)
{
    Stop();
    CBitmap strip;
    return strip.LoadBitmap(stripId) && m_frames.Create(stripId, strip.GetSize().cy, 0, CLR_NONE)
           && SetTimer(frameTimer, frameMs) != 0;
}

void CGifAnimation::Stop()
{
    KillTimer(frameTimer);
    m_frames.DeleteImageList();
    m_frame = 0;
    Invalidate();
}

void CGifAnimation::Paint(CDC& dc)
{
    FillGround(dc, CTLCOLOR_STATIC);
    if (m_frames.GetImageCount() > 0)
        m_frames.DrawTinted(&dc, m_frame, GetClientRect().Centered(m_frames.GetImageSize()).TopLeft(),
                            GetTheme().accent);
}

void CGifAnimation::OnTimer(UINT_PTR id)
{
    if (id != frameTimer || m_frames.GetImageCount() == 0)
        return CControl::OnTimer(id);
    m_frame = (m_frame + 1) % m_frames.GetImageCount();
    Invalidate();
}
