#pragma once

#include "framework/core/InjectorFactory.h"
#include "framework/resources/ResourcesManager.h"
#include "framework/util/LoggerHelper.h"

namespace LumoFramework {

/// Loads an asset at once, for who can do without it: what goes wrong is logged, and answers null.
template <class T>
std::shared_ptr<T> LoadIfKnown(std::string_view name) {
    std::shared_ptr<T> asset;
    LoggerHelper::Guard([&] { asset = InjectorFactory::Get<ResourcesManager>().LoadAssetSync<T>(name); });
    return asset;
}

} // namespace LumoFramework
