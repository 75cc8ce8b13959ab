/*
 * Steps the load of one file: `Start` opens the request, and `Update` polls it and hands the
 * bundle to the owner.
 */
#include "framework/resources/ResourcesLoaderTask.h"

#include "framework/resources/ResourcesConfig.h"

namespace LumoFramework {

void ResourcesManager::ResourcesLoaderTask::Start() {
    m_Request.emplace(ResourcesConfig::GetAssetBundleFileUrl(BundleName));
}

void ResourcesManager::ResourcesLoaderTask::Update(float) {
    // `OnFileLoaded` removes or restarts this task, so nothing may follow it here.
    if (m_Request && m_Request->Poll())
        Owner->OnFileLoaded(*this, m_Request->Bundle());
}

void ResourcesManager::ResourcesLoaderTask::Clear() {
    Owner = nullptr;
    BundleName.clear();
    BResident = false;
    m_Request.reset();
    SetTransactionId(0);
}

} // namespace LumoFramework
