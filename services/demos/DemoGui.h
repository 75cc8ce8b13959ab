#pragma once

#include "services/ActionList.h"
#include "services/analytics/QorvelListeners.h"
#include "services/demos/TestPanel.h"

/// The attribution bridge's test screen, in the scene "QorvelDemo": a button for each operation, with fixed values.
/// What comes back is in the log.
class DemoGui : public Engine::Component {
public:
    struct MyListener : QvOnattributeChangedListener {
        void onAttributionChanged(const std::string& jsonAttr) override;
    };
    struct MyHttpCallback : QvHttpCallback {
        void onReponse(int code, const std::string& request, const std::string& mResponse) override;
    };

    static void Describe(Engine::TypeBuilder<DemoGui>& type);

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnFocus(bool hasFocus) override;
    void OnBackground(bool inBackground) override;

private:
    static constexpr float scrollHeight = 1000;

    void OnFrame(float deltaTime) override;
    void BuildPanel();
    void Arrange();
    void OnPolicyToggled(bool isAgreed);
    static void SendOnlineTimeParams();

    static inline ActionList actionlist;
    static inline int onlineTimeParamsValue = 1;

    std::string android_appId, android_appKey, android_signWay;
    /// Unused until there is an iOS half.
    std::string ios_appId, ios_appKey, ios_signWay;

    TestPanel m_Panel;
    std::vector<std::vector<Engine::Handle<Engine::RectTransform>>> m_Rows;
    Engine::Handle<Engine::Toggle> m_PolicyToggle;
};
