#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Camera;
class Template;
}  // namespace Engine

// Shows the effect templates of a folder of the built-in resources, one at a time, at the world's origin.
class EffectPlayHandle final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<EffectPlayHandle>& type);

  Engine::Ref<Engine::Node> skill_name, next_btn, pre_btn;  // a label and two buttons
  Engine::Ref<Engine::Camera> sceneCam;                     // only stored
  std::string SkillPath = "Skill";

  // Shows the next effect; after the last one the first.
  void Next() { Show(int64_t{index} + 1); }
  // Shows the effect before; before the first one the last.
  void Previous() { Show(int64_t{index} - 1); }

  void OnStart() override;

 private:
  void Show(int64_t position);

  int32_t index = 0;
  std::vector<Engine::Ref<Engine::Template>> objs;
  Engine::Ref<Engine::Node> CurSkill;
};
