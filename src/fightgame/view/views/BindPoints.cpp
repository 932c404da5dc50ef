/*
 * Turns the numbers of bind types, body parts and weapon types into node names, each by its own
 * table and one shared lookup that checks the range.
 */
#include "fightgame/view/views/BindPoints.h"

#include <span>

namespace MavoGame {
namespace {

// The signed size keeps the comparison with index signed.
std::string_view PointAt(std::span<const std::string_view> names, int32_t index) {
  return index >= 0 && index < std::ssize(names) ? names[index] : "";
}

}  // namespace

std::string_view SBindPont::GetBindPont(eBindType type) {
  // Shoot is on "blood", as the tables expect. The last has a number but no member.
  static constexpr std::string_view kBones[] = {"", ATTACK01_R, BLOOD, HIT,    SHADOW,   BLOOD,      "",
                                                "", HEAD,       CHEST, ORIGIN, LeftHand, ATTACK02_R, RightHand};
  return PointAt(kBones, static_cast<int32_t>(type));
}

std::string_view SPartPoint::GetPartPoint(ViewPart part) {
  // The order has to match ViewPart: Legs is 2 and gives LEGS.
  static constexpr std::string_view kNodes[] = {HAIR, TORSO, LEGS, FEET, BACK_PART};
  return PointAt(kNodes, static_cast<int32_t>(part));
}

std::string_view SWeaponPoint::GetWeaponPoint(int32_t weaponType) {
  // The position is the weapon type, so 4 gives GUN_SLOT.
  static constexpr std::string_view kBones[] = {"", CLEAVER_SLOT, "", "", GUN_SLOT};
  return PointAt(kBones, weaponType);
}

}  // namespace MavoGame
