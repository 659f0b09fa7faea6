#include "screens/campaign/StillPicture.h"
#include "engine/core/Describe.h"
#include "engine/picture/Camera.h"

static constexpr int FRAMES = 3; // the first makes room for it, and what came in this one is only in its place in the next

void StillPicture::Take()
{
    Stop(m_drawing);
    StartTask(m_drawing, DrawOnce());
}

engine::Task StillPicture::DrawOnce()
{
    m_camera->SetEnabled(true);
    co_await engine::Frames(FRAMES);
    m_camera->SetEnabled(false);
}

const bool StillPicture::g_described = engine::Describe<StillPicture>("StillPicture").Set<&StillPicture::m_camera>("camera");
