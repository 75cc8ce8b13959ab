/*
 * Collects the tester's choices and hands them on when the start button is clicked. The controls
 * write each change straight into AppContext, so OpenPanel never reads the controls. Consents and
 * test model go to the bridge before the next scene is loaded, while the app id waits in the
 * context for VANTORDemoGui::OnAwake.
 */
#include "services/demos/StartSDK.h"

#include "engine/assets/SceneLoader.h"
#include "engine/core/Describe.h"
#include "services/ads/VANTORAndroid.h"
#include "services/demos/AdDemoSupport.h"

using namespace Engine;

namespace {

// The handler keeps a reference to the chosen value, which must therefore outlive the list; the
// members of the static context do. The shown value is separate because the consent lists start
// from what the bridge reports.
template <class Choice>
void Bind(DropDown& list, Choice& chosen, Choice shown) {
    list.OnValueChanged.Add([&chosen](int index) { chosen = static_cast<Choice>(index); });
    list.SetIndex(static_cast<int>(shown));
}

// Without a choice the bridge isn't called at all, so its own state stays as it was.
void PassOn(ConsentState consent, void (*set)(bool isShare)) {
    if (consent != ConsentState::ConsentStateUnknow)
        set(consent == ConsentState::ConsentStateSharePrivacy);
}

} // namespace

void StartSDK::Describe(TypeBuilder<StartSDK>& type) {
    type.Base<Component>()
        .Field("AppId", &StartSDK::m_AppId)
        .Field("Environment", &StartSDK::m_Environment)
        .Field("Ccpa", &StartSDK::m_Ccpa)
        .Field("Gdpr", &StartSDK::m_Gdpr)
        .Field("StartButton", &StartSDK::m_StartButton);
}

void StartSDK::OnStart() {
    AppContext& context = AppContext::context;
    m_AppId->OnValueChanged.Add({this, &StartSDK::OnAppIdChanged});
    Bind(*m_Environment, context.environment, context.environment);
    Bind(*m_Ccpa, context.CCPAConsentState, VANTOR::getConsentStateAboutCCPA());
    Bind(*m_Gdpr, context.GDPRConsentState, VANTOR::getConsentStateAboutGDPR());
    m_StartButton->OnClick.Add(OpenPanel);
}

void StartSDK::OnAppIdChanged(const std::string& text) {
    // Typing "a12b3" leaves "123" in both the context and the field. The silent write keeps this
    // handler from calling itself.
    AppContext::context.appId = AdDemo::DigitsOf(text);
    m_AppId->SetTextSilently(AppContext::context.appId);
}

void StartSDK::OpenPanel() {
    const AppContext& context = AppContext::context;
    PassOn(context.CCPAConsentState, VANTOR::setUserConsentSharePrivacyAboutCCPA);
    PassOn(context.GDPRConsentState, VANTOR::setUserConsentSharePrivacyAboutGDPR);
    // The local environment gives "4", the product one, which is the default, "3". An index
    // outside the table, even a negative one, which turns into a huge unsigned number, skips the
    // call.
    constexpr std::array TestModels{"4", "1", "2", "3"}; // by environment
    if (const auto index = static_cast<std::size_t>(context.environment); index < TestModels.size())
        VANTORAndroid::VANTORSDKLogicalApi().Call("setTestModel", TestModels[index]);
    SceneLoader::LoadAsync("VANTORDemo");
}
