#include "cardbattle/sim/data/BattleInput.h"

#include "engine/values/RecordJson.h"

// No value of a relic stands for the camp Fire.
bool RPGBattleRelic::IsFitCamp(EnumCampType camp_type) const {
  switch (camp_value) {
    case 0:
      return camp_type != EnumCampType::None;
    case 1:
      return camp_type == EnumCampType::Water;
    case 2:
      return camp_type == EnumCampType::Wind;
    case 3:
      return camp_type == EnumCampType::Ghost;
    default:
      return false;
  }
}

bool RPGBattleRelic::IsFitProperty(EnumMainProperty main_property) const {
  if (property_value == 0) return main_property != EnumMainProperty::None;
  return property_value >= 1 && property_value <= 3 && property_value == static_cast<int32_t>(main_property);
}

bool RPGBattleRelic::IsFit(EnumMainProperty main_property, EnumCampType camp_type) const {
  return IsFitProperty(main_property) && IsFitCamp(camp_type);
}

RPGBattleInput LogicBattleUtil::FromJsonToBattleInput(std::string_view text) {
  return Engine::FromJson<RPGBattleInput>(text);
}
