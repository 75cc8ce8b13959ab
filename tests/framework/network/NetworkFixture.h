/*
 * Gives the network tests a NetworkManager that runs in the engine loop beside a local server.
 * Messages flow from the server through the manager into handlers made by Note, which copy them to
 * `arrivals`, where the tests read them. Nothing moves unless frames run, which Await and the
 * helpers of RunUntil.h do.
 */
#pragma once

#include "devserver/DevServer.h"
#include "framework/network/NetworkManager.h"
#include "framework/timers/TimersManager.h"
#include "protocol/Frame.h"
#include "tests/framework/network/RunUntil.h"
#include "tests/support/LogCapture.h"

#include <gmock/gmock.h>

/// The network module in the frame loop, beside a running stand-in server.
struct NetworkFixture : testing::Test {
    struct Arrival {
        int OpCode;
        int RequestId;
        LumoFramework::ResponseStatus Status;
        std::string Body;
    };

    NetworkFixture() {
        server.Start();
        // Execute gets 0 here, yet timeouts pass under RunFor, so they follow the loop's time and
        // not this argument.
        Engine::Loop::Add(Engine::Phase::Frame, {&network, [this] {
                                                     timers.Execute(0);
                                                     network.Execute(0);
                                                 }});
    }

    /// A handler that notes its messages in `arrivals`.
    LumoFramework::IncommingMessageHandler Note() {
        return [this](const LumoFramework::IncommingMessage& message) {
            arrivals.push_back({message.OpCode(), message.AckRequestId(), message.Status(), message.AsBytes()});
        };
    }

    // The count is the total in `arrivals`, including messages noted before the call.
    [[nodiscard]] bool Await(std::size_t count) {
        return RunUntil([&] { return arrivals.size() >= count; });
    }

    std::vector<int> OpCodes() const {
        std::vector<int> opCodes;
        for (const Arrival& arrival : arrivals)
            opCodes.push_back(arrival.OpCode);
        return opCodes;
    }

    // Declared first and so destroyed last, after the server and the network.
    LogCapture log;
    DevServer server{{.KeepRequests = true}};
    LumoFramework::TimersManager timers;
    LumoFramework::NetworkManager network;
    std::vector<Arrival> arrivals;
};
