#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class Text;
}

namespace MavoGame {

class UIAnimationHelp;

// A text that is about to rise.
struct HUDInfo {
  std::string txt;
  Engine::Vector2 pos;  // where it starts, in the emitter's space
  int32_t fontSize = 0;

  static void Describe(Engine::TypeInfo<HUDInfo>& type);
};

// Emits one head's flying numbers of one type. Texts wait in a queue and leave one at a time, so that hits of one frame
// don't cover each other. A number is a copy of the child "item", whose own child "item" moves: by a clip when it has a
// UIAnimationHelp, else along an arc. Finished numbers are reused, and all of them are destroyed with the emitter.
class UIHUD final : public Engine::Component {
 public:
  void Add(std::string txt, Engine::Vector2 pos, int32_t fontSize);
  // Places a number's moving part on the arc, from 0 to 1.
  void OnItemMove(Engine::Node& trans, float value);
  void OnAnimaEnd(const Engine::Value& obj);  // ignores all but this emitter's flying numbers

  void OnStart() override;
  void OnFrame() override;
  void OnDestroyed() override;
  static void Describe(Engine::TypeInfo<UIHUD>& type);

  int32_t HudType = 0;
  float baseY = 400, baseA = 1000;  // the arc's upward speed and its rate of fall
  float defaultOffestX = -80, baseZ = -100;
  float m_curTime = 0, m_maxTime = 0.1f;  // since the last release while texts wait, and between two

 private:
  struct Number {
    Engine::Ref<Engine::Node> node, movingPart;
    Engine::Ref<Engine::Text> label;
    Engine::Ref<UIAnimationHelp> clips;
    std::optional<float> offsetX = {};  // set while it flies
  };

  void Release(const HUDInfo& info);
  size_t TakeNumber();
  void Launch(size_t index);
  void PlaceOnArc(Engine::Node& movingPart, float offsetX, float value) const;
  void Land(size_t index);

  Engine::Ref<Engine::Node> m_item;
  std::deque<HUDInfo> m_tempList;
  std::vector<Number> m_InstGoList;
  std::deque<size_t> m_cacheList;  // indices into m_InstGoList
};

}  // namespace MavoGame
