#include "app/settings/StepWatch.h"

#include "app/settings/AppIni.h"
#include "modules/log/Log.h"

void CStepWatch::Check(std::string_view step, Limit limit) const
{
    if (!GetAppIni().logPerformance)
        return;
    if (const auto taken = std::chrono::floor<Limit>(std::chrono::steady_clock::now() - m_start); taken > limit)
        MainLog().Info("[{}]{} {} over elapse([{}]millisecs)!", m_symbolID.c_str(), m_window, step, taken.count());
}

void CStepWatch::Lap(std::string_view step, Limit limit)
{
    Check(step, limit);
    m_start = std::chrono::steady_clock::now();
}
