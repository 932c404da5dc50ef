#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/Curve.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Vectors.h"

namespace Engine {
class CanvasGroup;
class Image;
class Text;
}  // namespace Engine

namespace MavoGame {

class UIBase;

// How item tips move and fade. It stands on their root; both curves run from 0 to 1 over the duration.
class ItemTipAnimCurve final : public Engine::Component {
 public:
  float Duration = 0;
  Engine::Vector2 startPos, endPos;
  std::shared_ptr<Engine::Curve> posCurve, alphaCurve;

  static void Describe(Engine::TypeInfo<ItemTipAnimCurve>& type);
};

// A slot that shows one item tip at a time.
struct ItemTip {
  static constexpr float kFree = -1;

  Engine::Ref<Engine::Node> itemTrans;
  Engine::Ref<Engine::CanvasGroup> canvasGroup;
  Engine::Ref<Engine::Text> UGUIText;
  Engine::Ref<Engine::Image> icon;
  float curTime = kFree;

  static void Describe(Engine::TypeInfo<ItemTip>& type);
};

// The tips of UIPanelRotateTip that say what the player has gained. They wait in a queue for a free slot.
class ItemTips {
 public:
  // `type` is the icon's name.
  void ShowGetAward(std::string type, int32_t count) { ShowGetAward(std::move(type), "+" + std::to_string(count)); }
  void ShowGetAward(std::string type, std::string msg) { msgQueue.emplace_back(std::move(type), std::move(msg)); }
  // Makes a slot for the tips that say what the player has gained. Only those of `itemList` are filled.
  std::shared_ptr<ItemTip> CreateItemTip();
  // Hides a tip and frees its slot.
  void ResetItemTip(ItemTip& tip);

  int32_t MaxShowCount = 1;  // the number of slots, read when the screen is made
  std::vector<std::shared_ptr<ItemTip>> itemList;
  Engine::Ref<Engine::Node> m_ItemRoot, m_ItemPrototype;
  Engine::Ref<ItemTipAnimCurve> itemTipAnimCurve;

 protected:
  ~ItemTips() = default;

  void InitItemTips(UIBase& screen);
  void StepItemTips(float seconds);

 private:
  void Advance(ItemTip& tip, float seconds);
  void ShowNext(ItemTip& tip);

  std::deque<std::pair<std::string, std::string>> msgQueue;  // icon name and text
};

}  // namespace MavoGame
