/*
 * Puts the given text in the dialog, lifts the body for 0.8 seconds and then closes the dialog by
 * itself.
 */
#include "presentation/widgets/UICommonTipsDialog.h"

#include "engine/core/Describe.h"
#include "engine/tween/Tween.h"

using namespace Engine;
using namespace LumoFramework;

void UICommonTipsDialog::Describe(TypeBuilder<UICommonTipsDialog>& type) {
    type.Base<UIBase>()
        .Field("mainObj", &UICommonTipsDialog::mainObj)
        .Field("contentText", &UICommonTipsDialog::contentText);
}

void UICommonTipsDialog::SetData(const ValueList& objs) {
    UIBase::SetData(objs);
    // With no data, or a first value that isn't a string, the text stays as it was.
    if (const std::string* text = objs.empty() ? nullptr : objs.front().If<std::string>())
        contentText->SetText(*text);
}

void UICommonTipsDialog::OnOpen() {
    m_MutiShow = true;
    Transform& body = mainObj->GetTransform();
    const auto getY = [](Transform& moved) { return moved.LocalPosition().y; };
    const auto setY = [](Transform& moved, float y) {
        const Vec3 at = moved.LocalPosition();
        moved.SetLocalPosition({at.x, y, at.z});
    };
    // The 100 is a distance, not a goal: a body at y 40 rises to 140.
    Tween::Property(body, getY, setY, 100, 0.8f)
        .SetRelative()
        .SetEase(Ease::OutCubic)
        .SetUnscaled()
        .OnComplete(InThisLife(*this, [this] { Close(true); }));
}
