/*
 * Floats a text off an entity for a hit, a heal or a message. `ShowHit` chooses a template by the
 * outcome, `ShowLanguage` uses the one for misses, and both go through `Show`, which has the
 * effect manager spawn an instance and fills it in on arrival.
 */
#include "combat/damage/FloatingText.h"

#include "battle/entities/Entity.h"
#include "battle/world/GameNode.h"
#include "combat/damage/DamageResult.h"
#include "combat/effects/EffectManager.h"
#include "engine/scene/SceneObject.h"
#include "framework/core/InjectorFactory.h"
#include "framework/prefs/UPlayerPrefs.h"
#include "framework/ui/LanguageManager.h"
#include "framework/util/ViewConst.h"
#include "presentation/field/BleedCritiView.h"

using namespace Engine;
using namespace LumoFramework;

namespace {

bool AreNumbersShown() {
    static std::uint64_t revision = 0;
    static bool areShown = true;
    // The exchange stores the current revision and yields the last one seen, so the preference is
    // read only after some preference has changed.
    if (std::exchange(revision, UPlayerPrefs::Revision()) != UPlayerPrefs::Revision())
        areShown = UPlayerPrefs::GetBool(FloatingText::ShowNumbersKey, true);
    return areShown;
}

// The first match wins. A critical heal gets the critical template, and a miss is tested before
// the amount, since with 0 damage it would pass for a recovery.
std::string_view TemplateOf(const DamageResult& result) {
    if (result.Crit)
        return ViewConst::prefab_UI_Scene_Fnt_CriticalStrike;
    if (result.Miss)
        return ViewConst::prefab_UI_Scene_Fnt_Hit_Miss;
    if (result.Damage <= 0)
        return ViewConst::prefab_UI_Scene_Fnt_Recovery;
    if (result.Parry)
        return ViewConst::prefab_UI_Scene_Fnt_Hit_Miss;
    return ViewConst::prefab_UI_Scene_Fnt_Hit_Standard;
}

/// `fill` gets the text's view and the entity's transform. With the handle it must fit a callback's five words, or
/// every hit allocates.
template <class Fill>
void Show(std::string_view templateName, Entity& entity, Fill fill) {
    // Holds a handle, as the entity may be gone when the instance arrives; `fill` must therefore
    // bear a null transform.
    const auto onArrival = [over = Handle<Transform>(&entity.GetTransform()), fill](Transform* instance) {
        if (!instance)
            return;
        if (auto* view = instance->GetComponent<BleedCritiView>())
            fill(*view, over.Get());
        instance->SetAsFirstSibling();
    };
    static_assert(sizeof onArrival <= 5 * sizeof(void*));
    InjectorFactory::Get<EffectManager>().AddEffect(templateName, GameNode::UI3DRoot(), onArrival);
}

} // namespace

void FloatingText::ShowHit(Entity& entity, const DamageResult& result) {
    if (AreNumbersShown())
        Show(TemplateOf(result), entity,
             [result](BleedCritiView& view, Transform* over) { view.SetValue(over, result); });
}

void FloatingText::ShowLanguage(Entity& entity, int languageId) {
    Show(ViewConst::prefab_UI_Scene_Fnt_Hit_Miss, entity, [languageId](BleedCritiView& view, Transform* over) {
        view.SetTextValue(over, LanguageManager::Get(languageId));
    });
}
