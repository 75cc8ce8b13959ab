#pragma once

class Entity;
struct DamageResult;

/// The texts that drift off an entity. Each is drawn behind those that are there already.
namespace FloatingText {

/// The preference that switches the numbers of hits on and off; a bool, true when absent.
inline constexpr char ShowNumbersKey[] = "User_Setting_Show_Damage_Number";

/// The number, or "miss". Nothing when the player has switched damage numbers off.
void ShowHit(Entity& entity, const DamageResult& result);
/// A text of the language table.
void ShowLanguage(Entity& entity, int languageId);

} // namespace FloatingText
