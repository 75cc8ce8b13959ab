#include "framework/pools/ScenePool.h"

#include "framework/resources/ResourcesManager.h"
#include "framework/util/AppConst.h"
#include "framework/util/LoggerHelper.h"

namespace LumoFramework {

namespace {

/// The descendants turn with the root, so that their renderers and lines start clean and their handles end too.
void TurnLives(Engine::Transform& root, void (Engine::Object::*turn)()) {
    (root.GetObject().*turn)();
    for (Engine::Transform* child : root.Children())
        if (!child->GetObject().IsPoolInstance())
            TurnLives(*child, turn);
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
    copy.MarkPoolInstance();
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
        m_ResMgr->UnloadViewConstBundle(assetName, /*isUnloadResident=*/false, /*bDependencies=*/true);
}

void ScenePool::OnBecameVisible(Object& target) {
    TurnLives(static_cast<Transform&>(target), &Object::BeginNewLife);
}

void ScenePool::OnBecameInvisible(Object& target) {
    auto& instance = dynamic_cast<Transform&>(target);
    instance.SetParent(m_ParentTrans.Get());
    const std::uint32_t life = instance.Life();
    instance.GetObject().SetActive(false);
    if (instance.Life() == life) // unless one of its hooks has had it handed out again
        TurnLives(instance, &Object::EndLife);
}

} // namespace LumoFramework
