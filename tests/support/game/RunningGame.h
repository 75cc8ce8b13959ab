#pragma once

#include "devserver/DevServer.h"
#include "tests/support/LogCapture.h"

#include <gtest/gtest.h>

#include <functional>

/// The whole game with its sample content, against a stand-in server on the loopback. Nothing runs before `Start`.
class RunningGame : public testing::Test {
protected:
    /// Starts the server and opens the first scene.
    void Start(bool tutorial = false);
    /// The same for a player who has consented before, up to the home screen.
    void StartAtHome();

    /// Runs frames until `condition` holds; fails the test, showing the log, after 20 s.
    void Await(const std::function<bool()>& condition, std::string_view what);
    void AwaitPanel(std::string_view name);
    /// Clicks the element as soon as it can be clicked.
    void Click(std::string_view path);
    /// From the home screen: opens the mode list unless it is open, scrolls to that entry (from 1) and clicks it.
    void ChooseMode(int number);

    LogCapture m_Log;
    std::unique_ptr<DevServer> m_Server;
    /// Where the server keeps its players; empty for nowhere.
    std::filesystem::path m_PlayersFile;
    /// Runs between the start of the server and the first frame.
    std::function<void()> m_Prepare = [] {};

private:
    void TearDown() override;
};
