#pragma once

#include <cstdint>
#include <string_view>

#include "engine/values/TypeInfoFwd.h"
#include "framework/config/show/BindType.h"

// The names of the bones and nodes of creature models. Where there is none, a lookup gives the empty name.
namespace MavoGame {

// The parts of a body that can be exchanged.
enum class ViewPart { Hair, Torso, Legs, Feet, BackPark };

// Where effects are placed.
struct SBindPont {
  static constexpr std::string_view ATTACK01_R = "r_attack01", ATTACK01_L = "l_attack01", ATTACK02_R = "r_attack02",
                                    ATTACK02_L = "l_attack02", LeftHand = "m_left_hand", RightHand = "m_right_hand",
                                    BLOOD = "blood", HIT = "hit", SHADOW = "Root", SHOOT = "shoot", HEAD = "m_head",
                                    CHEST = "chest", ORIGIN = "origin";

  static std::string_view GetBindPont(eBindType type);

  static void Describe(Engine::TypeInfo<SBindPont>& type);
};

// The parts of a base body that pieces replace.
struct SPartPoint {
  static constexpr std::string_view HAIR = "ManNaked_Hair1_0", TORSO = "ManNaked_Torso_0", LEGS = "ManNaked_Legs_0",
                                    FEET = "ManNaked_Feet_0", BACK_PART = "ManNaked_Backpack_0";

  static std::string_view GetPartPoint(ViewPart part);

  static void Describe(Engine::TypeInfo<SPartPoint>& type);
};

// Where a weapon is held.
struct SWeaponPoint {
  static constexpr std::string_view CLEAVER_SLOT = "r_weapon01", GUN_SLOT = "r_weapon02";

  static std::string_view GetWeaponPoint(int32_t weaponType);

  static void Describe(Engine::TypeInfo<SWeaponPoint>& type);
};

}  // namespace MavoGame
