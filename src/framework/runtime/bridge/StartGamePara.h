#pragma once

#include <optional>

#include "engine/values/Conversion.h"

namespace MavoGame {

// A hero with whom a fight is started.
struct StartHeroPara {
  int32_t HeroId = 0, Level = 0, StarNum = 0, HeroType = 0;
  Engine::Array<int32_t> SkillLv;  // one level for each skill

  static void Describe(Engine::TypeInfo<StartHeroPara>& type);
};

// The parameter of the event FG_GameEvent::StartGame. Story graphs send the map's id alone, as a number.
struct StartGamePara {
  using Heroes = std::optional<std::vector<std::shared_ptr<StartHeroPara>>>;

  StartGamePara(int32_t sceneId, Heroes heroes) : m_sceneId(sceneId), m_HeroPara(std::move(heroes)) {}
  // Raises the event with such a record.
  static void Dispatch(int32_t sceneId, Heroes heroes = std::nullopt);

  int32_t m_sceneId;  // the stage's map id; 0 leaves the choice to the scripts
  Heroes m_HeroPara;  // without a list the stage has its default heroes

  static void Describe(Engine::TypeInfo<StartGamePara>& type);
};

}  // namespace MavoGame
