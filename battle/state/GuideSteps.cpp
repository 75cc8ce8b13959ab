/*
 * Stores the tutorial's progress so that steps are recorded strictly in order, each with the time
 * since the one before.
 */
#include "battle/state/GuideSteps.h"

#include "engine/core/Time.h"
#include "framework/prefs/PrefsConst.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "services/analytics/GameAnalyze.h"

using namespace LumoFramework;

bool GuideSteps::IsTutorialDone() {
    return UPlayerPrefs::GetBool(PrefsConst::Newbie_Battle);
}

int GuideSteps::Current() {
    return UPlayerPrefs::GetInt(PrefsConst::Newbie_Guide_Step_Id);
}

bool GuideSteps::Record(int step) {
    if (Current() != step - 1)
        return false;
    const std::int64_t now = std::chrono::duration_cast<std::chrono::seconds>(Engine::Time::UtcNow()).count();
    // Must be read before the new time overwrites it: with step 3 stored at 1000, Record(4) at
    // 1012 logs 12.
    const std::int64_t before = step == 1 ? now : UPlayerPrefs::GetLong(PrefsConst::Newbie_Guide_Step_Time);
    UPlayerPrefs::SetInt(PrefsConst::Newbie_Guide_Step_Id, step);
    UPlayerPrefs::SetLong(PrefsConst::Newbie_Guide_Step_Time, now);
    GameAnalyze::Logguide(std::to_string(step), std::to_string(now - before));
    return true;
}
