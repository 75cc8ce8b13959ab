#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "framework/ui/Masks.h"

#include <map>

namespace LumoFramework {

/// One step of the guide.
class GuideConfig_SO : public Engine::Asset {
public:
    static void Describe(Engine::TypeBuilder<GuideConfig_SO>& type);

    int id = 0;
    std::string desText;
    /// For whoever drives the guide; the framework doesn't read it.
    int nextId = 0;
};

/// A guide step points at this element. A guide panel has to be there when it starts.
class GuideItemCollector : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<GuideItemCollector>& type);

    int guideId = 0;

protected:
    void OnStart() override;
};

/// The guide's overlay: it masks the screen but for one target, and shows the step's text beside that. Its object
/// carries a `RectMask`, the mask image's a `MaskFilter`. Half a second after it starts it shows step 1.
/// On the Guide layer it needs `UIManager::SetGuideCamera(false)`, or the target in the hole is blurred too.
class GuidePanel : public Engine::Component {
public:
    static void Describe(Engine::TypeBuilder<GuidePanel>& type);

    /// 0, and a step without a target, hide the guide. A step without an asset shows no text.
    void ShowGuide(int guideId);
    /// Shows step 1 on the controller's panel.
    void Test();
    /// Listens to the target's button: hides `dependOns`, and stays on the step.
    void ClickTarget();

    Engine::Handle<Engine::Image> maskImage;
    Engine::Handle<Engine::Text> displayText;
    Engine::Handle<Engine::RectTransform> displayMsgTransform;
    std::vector<std::shared_ptr<GuideConfig_SO>> datas;
    std::vector<Engine::Handle<Engine::SceneObject>> dependOns;

    /// By step id.
    std::map<int, Engine::Handle<Engine::RectTransform>> targets;
    /// The shown step and its target; 0 and none while hidden.
    int currentId = 0;
    Engine::Handle<Engine::RectTransform> targetOne;

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void TakeMask();
    void PlaceTextBox(Engine::RectTransform& target) const;

    Engine::Handle<RectMask> rectMask;
    Engine::Handle<MaskFilter> maskFilter;
};

} // namespace LumoFramework
