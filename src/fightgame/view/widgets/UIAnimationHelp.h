#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/Conversion.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

namespace Engine {
class Animation;
class Graphic;
class Outline;
class Shadow;
}  // namespace Engine

namespace MavoGame {

// Plays one of its node's clips, drawn by chance, and reports the end. Outline and shadow fade with the graphic
// meanwhile.
class UIAnimationHelp final : public Engine::Component {
 public:
  using AnimationHelpEnd = Engine::Callback<void(const Engine::Value&)>;

  static UIAnimationHelp* Get(Engine::Node& node) { return node.GetBelow<UIAnimationHelp>(true); }

  void Init();
  void Play(AnimationHelpEnd end);  // `end` gets m_param; nothing happens before Init

  void OnFrame() override;
  static void Describe(Engine::TypeInfo<UIAnimationHelp>& type);

  Engine::Value m_param;
  Engine::Array<std::string> m_animaList;  // the names of the clips

 private:
  AnimationHelpEnd m_animationHelpEnd;
  Engine::Ref<Engine::Animation> anima;
  Engine::Ref<Engine::Graphic> m_txt;
  Engine::Ref<Engine::Outline> m_outLine;
  Engine::Ref<Engine::Shadow> m_shadow;
  Engine::Colour m_outLineColor;
  bool m_bPlay = false;
  float m_curTime = 0, m_maxTime = 0;
};

}  // namespace MavoGame
