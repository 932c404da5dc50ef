#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/kit/KitLabel.h"
#include "engine/scene/Routine.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Tween;
}

// Pops a kit label up to a large font, runs through a list of texts and shrinks it back. Then the label is as it was,
// but for its text, and the component removes itself.
class MyFontAnimation final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MyFontAnimation>& type);

  Engine::Ref<Engine::KitLabel> m_label;
  int32_t m_from_font = 16, m_to_font = 48;
  float m_font_duration = 1;  // of the growing, and of the shrinking; game time
  std::vector<std::string> m_text_list;
  float m_text_duration = 1;               // of all texts together; real time
  Engine::Callback<void()> animationOver;  // once

  void Init(Engine::KitLabel* label, int32_t fromFont, int32_t toFont, float fontDuration,
            std::vector<std::string> texts, float textDuration);
  void UnInit();
  void Play();  // without a label it is over at once

  void OnEnabled() override { Interrupt(); }
  void OnDisabled() override { Interrupt(); }
  void OnDestroyed() override { Interrupt(); }

 private:
  struct Look {
    Engine::KitOverflow overflow;
    Engine::KitPivot pivot;
    int32_t width, height, fontSize;
    Engine::Vector3 scale, position;
  };

  Engine::Routine Animate();
  bool ShowTextAt(float seconds);  // false from the last text on
  void Scale(float from, float to);
  void StopScaling();
  void RestoreLook();
  void Interrupt();

  std::optional<Look> m_savedLook;
  std::shared_ptr<Engine::Tween> m_scaling;
};
