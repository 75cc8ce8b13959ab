#include "combat/bullets/BulletTypes.h"

#include "combat/bullets/BulletManager.h"
#include "combat/bullets/SkillBulletBaseView.h"

void RegisterBulletTypes() {
    Engine::Register<BulletManager>();
    // Templates may name the views, which are known by name from the first look at their table.
    SkillBulletBaseView::BulletTypeCS(0);
}
