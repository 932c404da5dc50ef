#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/pointer/PointerHandlers.h"
#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"
#include "fightgame/view/widgets/WidgetParts.h"

namespace Engine {
class GridLayout;
class Image;
class Text;
}  // namespace Engine

namespace MavoGame {

// How a button looks.
enum class eBtnEffectTpye : int32_t { None, Light, Dark, Gray };

// Gives a node the feedback of a button: light while hovered, dark while pressed, grey while disabled. The item of a
// grid also grows and comes to the front while it is pressed. Clicks are the business of a UIEventListener or an engine
// button.
class UIButton final : public Engine::Component,
                       public Engine::PointerDownHandler,
                       public Engine::PointerUpHandler,
                       public Engine::PointerEnterHandler,
                       public Engine::PointerExitHandler,
                       public Engine::DeselectHandler {
 public:
  UIButton();
  // Added when missing. Only a new button takes `conChild`.
  static UIButton* Get(Engine::Node& go);
  static UIButton* Get(Engine::Node& go, bool canClickScale, bool conChild, bool canClickBig);

  // Nothing happens when the button has no text.
  void SetText(std::string_view text);
  void SetTextColor(Engine::Colour col);
  // Gives the text the colour back that it had at first.
  void SetTextRawColor();

  // Makes the button normal, or grey and dead to taps.
  void SetActiveNew(bool active);
  // Makes the button normal or grey. It can be tapped either way.
  void SetEnable(bool active);

  void SetShader(eBtnEffectTpye type);  // images with a UIGray are left to that
  // Makes an item of a grid smaller, or gives it its size back. Nothing happens without `m_canClickScale`.
  void SetScale(bool bTrue);
  // Makes an item of a grid larger and brings it to the front, as while it is pressed, or puts it back. Nothing happens
  // without `m_canClickBig`.
  void SetScaleBig(bool bTrue);
  int32_t RecordingTransPos() const;
  void RestoreTrans();
  void DestroyCurBtn();

  void OnStart() override { Init(); }
  void OnDisabled() override;
  void OnPointerDown(Engine::PointerEvent& event) override;
  void OnPointerUp(Engine::PointerEvent& event) override;
  void OnPointerEnter(Engine::PointerEvent& event) override;
  void OnPointerExit(Engine::PointerEvent& event) override;
  void OnDeselect() override;

  static void Describe(Engine::TypeInfo<UIButton>& type);

  Engine::Ref<Engine::Image> m_image;
  Engine::Ref<Engine::Text> m_text;
  bool m_isIncChild = true;  // the looks apply to all images at and below the node
  bool m_canClickScale = true, m_canClickBig = true;
  bool m_gray = false;
  Engine::Vector2 selfAnMin{0, 1}, selfAnMax{0, 1}, selfPovit{0, 1};  // what a press restores

 private:
  void AtDestruction() override;
  void Init();
  void GatherImages();
  void SetGrayed(bool gray, bool takesHits);
  Engine::GridLayout* BeginPressAnimation();  // null when the parent has no grid
  void EndPressAnimation();
  void BringToFront(Engine::GridLayout& grid);
  void EndPress();

  Engine::Colour m_rawColor;
  bool m_init = false;
  std::vector<Engine::Ref<Engine::Image>> m_imageList;
  LookMaterial m_matLight, m_matDark, m_matGray;

  bool m_isPressed = false;
  bool hadChange = false;  // the press has moved the pivot to the middle
  Engine::Vector2 selfSize;
  Engine::Vector3 selfPos;
  std::string parentName;
  int32_t oldPos = -1;  // the sibling index to return to, while it is in front
  Engine::Ref<Engine::GridLayout> m_restingGrid;
};

}  // namespace MavoGame
