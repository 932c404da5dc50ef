#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"
#include "fightgame/view/widgets/UIButton.h"
#include "fightgame/view/widgets/WidgetParts.h"

namespace Engine {
class Graphic;
class RawImage;
}  // namespace Engine

namespace MavoGame {

// Greys the node's image and raw image and its label "text". Ungreying resets the materials of all graphics below it.
class UIGray final : public Engine::Component {
 public:
  using Graphics = std::vector<Engine::Ref<Engine::Graphic>>;

  UIGray();
  static UIGray* Get(Engine::Node& go);  // added when missing

  void SetGray(bool isgray, bool isactive);  // `isactive`: whether the node takes pointer hits
  void SetGrayButActive(bool isgray) { SetGray(isgray, true); }
  void SetShader(eBtnEffectTpye type);
  static void GetAllChild(Engine::Node& parent, Graphics& list);  // appends, depth first
  void DestroyCurBtn();

  static void Describe(Engine::TypeInfo<UIGray>& type);

  Engine::Ref<Engine::Image> m_image;
  Engine::Ref<Engine::RawImage> m_rawimage;
  Engine::Ref<Engine::Text> m_text;
  bool m_gray = false;

 private:
  void AtDestruction() override { m_matGray.Destroy(); }
  void Init();

  LookMaterial m_matGray;
  Graphics m_childList;
  bool m_init = false;
};

}  // namespace MavoGame
