#pragma once

#include <cstdint>
#include <string>

#include "engine/values/TypeInfoFwd.h"

// One reward, as the scripts pass it around.
struct Reward {
  static void Describe(Engine::TypeInfo<Reward>& type);

  // What kind of good it is, in the scripts' numbers; so is `m_id`.
  int32_t m_type = 0;
  int64_t m_id = 0;
  // How many there are; and the chance to get them.
  int32_t m_num = 0, m_rate = 0;
  std::string m_name, m_desc;
  int32_t m_price = 0;
  std::string m_icon_name, m_big_icon_name;
  // The place among other rewards; and the level of a hero or a building.
  int32_t m_dispaly_order = 0, m_level = 0;
  std::string m_quality_icon;
  int32_t m_purple_price = 0;
  // For scripts only, as all fields here: the program just passes them on.
  bool m_is_advance = false, m_is_chest = false;
  std::string m_chest_icon_name, m_chest_quality_name;
  bool m_show_dialog = false, m_big_icon = false, m_special_gem = false;
};
