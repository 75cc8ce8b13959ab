#pragma once

#include "engine/EngineTypes.h"
#include "engine/core/Files.h"
#include "engine/core/Loop.h"
#include "framework/FrameworkTypes.h"
#include "framework/commands/CommandChannel.h"
#include "framework/mvc/BaseControllerCenter.h"
#include "framework/mvc/BaseModelCenter.h"
#include "framework/mvc/BaseViewCenter.h"
#include "tests/support/LogCapture.h"
#include "tests/support/TestContent.h"

#include <gmock/gmock.h>

/// The three centres with the common commands, and content that holds the game's real UI root.
class PanelFixture : public testing::Test {
protected:
    PanelFixture() {
        using namespace LumoFramework;
        Engine::RegisterEngineTypes();
        RegisterFrameworkTypes();
        m_Content.Add("bundles/uiroot/UIRoot.prefab", Engine::ReadFile("content/bundles/uiroot/UIRoot.prefab"));

        CommandChannel& channel = CommandChannel::GetInstance();
        InjectorFactory::ToSingleton<BaseControllerCenter>(
            channel, *InjectorFactory::ToSingleton<BaseModelCenter>(channel),
            *InjectorFactory::ToSingleton<BaseViewCenter>(channel, nullptr));
    }

    /// Long enough for a bundle to load.
    static void Settle() { Engine::Loop::Frames(10); }

    TestContent m_Content;
    LogCapture m_Log;
};
