#pragma once

#include <cstdint>

#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Button;
class Canvas;
}  // namespace Engine

namespace MavoGame {

// One item of a circular list. Its owner gives it a place and the limits, and calls UpdateActiveSelf, which shows or
// hides it through its own canvas.
class UICircleItem final : public Engine::Component, public Engine::PointerClickHandler {
 public:
  using DelegateCircleItemClicked = Engine::Callback<void(UICircleItem*)>;

  void Init();
  void OnReset() { UpdateActiveSelf(); }
  void UpdateActiveSelf();
  void SetActiveNew(bool show);
  void OnChangeLayoutIndex(int32_t /*preIdx*/, int32_t /*newIdx*/) {}
  int32_t SortOrder() const;
  void SetSortOrder(int32_t order);

  void OnPointerClick(Engine::PointerEvent& event) override;
  void OnBtnClicked(Engine::Node* /*go*/) { m_onClickItem(this); }

  static void Describe(Engine::TypeInfo<UICircleItem>& type);

  int32_t m_layoutIndex = 0, m_circleID = 0;
  int32_t m_maxLayoutIndex = 0, m_maxCicleID = 0;
  DelegateCircleItemClicked m_onClickItem;
  float m_rad = 0, CurNormalizedValue = 0;  // for the owner

 private:
  Engine::Ref<Engine::Node> m_go;
  Engine::Ref<Engine::Button> m_button;
  Engine::Ref<Engine::Canvas> m_canvas;
};

}  // namespace MavoGame
