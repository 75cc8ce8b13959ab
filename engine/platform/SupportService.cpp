#include "engine/platform/SupportService.h"

#include "engine/core/Immortal.h"
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"

#include <fmt/core.h>

namespace Engine {

SupportService& SupportService::Get() {
    return Immortal<SupportService>();
}

void SupportService::Install(std::string_view apiKey, std::string_view domain, std::string_view platformId,
                             const ValueMap& configuration) {
    Take("Install", fmt::format("{0}, {1}, {2}, {3}", apiKey, domain, platformId, ToJson(Value(configuration))));
    if (const Value* receiver = FindEntry(configuration, "motorGameObject"))
        m_Receiver = receiver->ToString();
}

void SupportService::UpdateMetaData(const ValueMap& metaData) {
    Take("UpdateMetaData", ToJson(Value(metaData)));
}

void SupportService::RequestUnreadMessagesCount() {
    Take("RequestUnreadMessagesCount");
    AnswerLater([this] { Deliver("didReceiveUnreadMessagesCount", std::to_string(m_UnreadCount)); });
}

void SupportService::ShowFAQs(const ValueMap& configuration) {
    Take("ShowFAQs", ToJson(Value(configuration)));
    AnswerLater([this] {
        ShowCard("This card stands in for the support pages.", /*fillsScreen=*/true,
                 [this] { AnswerLater([this] { Deliver("helpshiftSessionEnded", ""); }); });
        Deliver("helpshiftSessionBegan", "");
    });
}

void SupportService::OnApplicationQuit() {
    Take("OnApplicationQuit");
}

void SupportService::Take(const std::string& operation, std::string_view arguments) {
    Record(fmt::format("{0}({1})", operation, arguments));
    if (IsFailing(operation))
        throw std::runtime_error(operation + " has failed");
}

void SupportService::Deliver(std::string_view method, const Value& text) const {
    if (const SceneObject* receiver = Scene::Find(m_Receiver))
        for (const auto& component : receiver->Components())
            if (component->GetType().FindMethod(method))
                return void(CallMethod(*component, method, {&text, 1}));
    Log::Warning(fmt::format("The support service finds no object \"{0}\" with a method {1}", m_Receiver, method));
}

} // namespace Engine
