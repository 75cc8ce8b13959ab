#pragma once

#include "engine/core/Asset.h"
#include "framework/core/IReference.h"
#include "framework/signals/Payload.h"

namespace LumoFramework {

/// What a pooled command leaves behind when it asks for an asset: its firing's arguments, and what to do with both when
/// the asset is there. The command itself serves other firings by then. Pooled, so that a warm request allocates
/// nothing.
class PendingLoad final : public Engine::Object, public IReference {
public:
    /// `asset` is null when it couldn't be loaded.
    using Continuation = void (*)(const Payload& data, const std::shared_ptr<Engine::Asset>& asset);

    /// Asks the resource module. For a name that this doesn't know it answers false, and nothing else happens.
    static bool Request(std::string_view viewName, const Engine::Type& type, bool resident, const Payload& data,
                        Continuation then);
    /// Goes on without an asset in the next frame.
    static void FailLater(const Payload& data, Continuation then);

    void Clear() override { m_Data = {}; }

private:
    void OnLoaded(std::shared_ptr<Engine::Asset> asset);

    Payload m_Data;
    Continuation m_Then = nullptr;
};

} // namespace LumoFramework
