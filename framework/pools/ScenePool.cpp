#include "framework/pools/ScenePool.h"

#include "framework/resources/ResourcesManager.h"
#include "framework/util/AppConst.h"
#include "framework/util/LoggerHelper.h"

namespace LumoFramework {

namespace {

/// The descendants too, so that their renderers and lines start clean.
void BeginNewLives(Engine::Transform& root) {
    root.GetObject().BeginNewLife();
    for (Engine::Transform* child : root.Children())
        BeginNewLives(*child);
}

} // namespace

using namespace Engine;

ScenePool::ScenePool(std::string holderName, Transform* parent)
    : m_ParentTrans(&SceneObject::Create(std::move(holderName), parent).GetTransform()) {}

Transform& ScenePool::Instantiate(std::string_view assetName, Transform& prefab, bool refCountIncrease) {
    if (refCountIncrease && m_ResMgr) {
        // The module throws for a name that it doesn't know, and a pool may have any.
        if (m_ResMgr->GetBundleName(assetName))
            m_ResMgr->IncreaseRefCount(assetName);
        else
            LoggerHelper::ErrorFormat("BundleNameMap not contains {0}", assetName);
    }
    constexpr std::string_view CloneSuffix = "(Clone)";
    SceneObject& copy = prefab.GetObject().Instantiate();
    if (copy.Name().ends_with(CloneSuffix))
        copy.SetName(copy.Name().substr(0, copy.Name().size() - CloneSuffix.size()));
    return copy.GetTransform();
}

void ScenePool::DestroyInstance(std::string_view logPrefix, Transform& instance) {
    instance.GetObject().Destroy();
    if (AppConst::DebugMode)
        LoggerHelper::LogFormat("{0}-> {1} Destroyed", logPrefix, instance.GetObject().Name());
}

void ScenePool::ReleaseBundle(std::string_view assetName) {
    if (m_ResMgr)
        m_ResMgr->UnloadViewConstBundle(assetName, false, true);
}

void ScenePool::OnBecameVisible(Object& target) {
    BeginNewLives(static_cast<Transform&>(target));
}

void ScenePool::OnBecameInvisible(Object& target) {
    auto& instance = dynamic_cast<Transform&>(target);
    instance.SetParent(m_ParentTrans.Get());
    instance.GetObject().SetActive(false);
}

} // namespace LumoFramework
