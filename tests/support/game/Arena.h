#pragma once

#include "tests/support/LogCapture.h"
#include "tests/support/game/Battlefield.h"

#include <gtest/gtest.h>

/// The fixture of tests of the fight.
class Arena : public testing::Test, public Battlefield {
protected:
    // The test framework's base has a private one of that name.
    using Battlefield::Run;

    /// Shows the errors of a test that has failed.
    void TearDown() override {
        if (HasFailure())
            for (const std::string& line : m_Log.Errors())
                std::printf("logged: %s\n", line.c_str());
    }

    LogCapture m_Log;
};
