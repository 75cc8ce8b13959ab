#pragma once

/// How far the tutorial has come, kept in the preferences and told to analytics.
struct GuideSteps {
    /// Whether the tutorial's battle has been won.
    static bool IsTutorialDone();
    /// The last step that was recorded; 0 before the first.
    static int Current();
    /// Does nothing and answers false unless `step` is the one after `Current`. Else stores it with the time, and logs
    /// it with the seconds since the step before (0 for step 1).
    static bool Record(int step);
};
