#include "engine/core/Log.h"
#include "engine/script/ScriptState.h"
#include "framework/network/OpCodeConst.h"
#include "framework/network/SocketWsClient.h"

#include <benchmark/benchmark.h>

using namespace LumoFramework;

namespace {

constexpr const char* Handler = "NetResponse.HandleMessage";

struct Scripts : Engine::ScriptState {
    Scripts() : ScriptState(std::make_shared<Engine::ScriptFileReader>()) {
        DoString("NetResponse = {bytes = 0}\n"
                 "function NetResponse.HandleMessage(opCode, body) NetResponse.bytes = NetResponse.bytes + #body end");
    }
};

/// From a body to its frame, and from the frame through peer and client to the script, which is looked up by name.
void FrameAndDispatchToScript(benchmark::State& state) {
    const Engine::Log::Sink log = Engine::Log::SetSink([](auto&&...) {});
    Scripts scripts;
    SocketWsClient client;
    client.Connect("ws://"); // fails at once, and leaves a peer to feed
    client.SetResponseHandler([&](const IncommingMessage& message) {
        scripts.GetFunction(Handler)->Call(message.OpCode(), message.AsBytes());
    });
    const Message answer{OpCodeConst::SC_HOOK_SHOW_MSG, std::string(static_cast<std::size_t>(state.range()), 'x')};
    for (auto _ : state)
        client.Peer()->HandleDataReceived(answer.ToBytes(), 0);
    Engine::Log::SetSink(log);
}
BENCHMARK(FrameAndDispatchToScript)->Arg(100)->Arg(30000);

void FrameAndDispatchToScript_Bare(benchmark::State& state) {
    Scripts scripts;
    const Engine::ScriptFunctionPtr handler = scripts.GetFunction(Handler);
    const std::string body(static_cast<std::size_t>(state.range()), 'x');
    for (auto _ : state)
        handler->Call(OpCodeConst::SC_HOOK_SHOW_MSG, body);
}
BENCHMARK(FrameAndDispatchToScript_Bare)->Arg(100)->Arg(30000);

} // namespace
