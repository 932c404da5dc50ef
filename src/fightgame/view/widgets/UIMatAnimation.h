#pragma once

#include <string_view>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"
#include "fightgame/view/widgets/WidgetParts.h"

namespace Engine {
class RawImage;
}

namespace MavoGame {

// Shows a raw image as an animation whose frames are the columns of its texture. Their number ends the texture's name:
// "fire@8".
class UIMatAnimation final : public Engine::Component {
 public:
  UIMatAnimation();
  static UIMatAnimation* Get(Engine::Node* item);  // added when missing

  Engine::RawImage* GetImage();
  void SetAnimTexture(std::string_view textureName);
  void EnableAnim(bool enable);  // leaves a foreign material alone

  static void Describe(Engine::TypeInfo<UIMatAnimation>& type);

 private:
  void AtDestruction() override { m_mat.Destroy(); }

  Engine::Ref<Engine::RawImage> m_rawImage;
  LookMaterial m_mat;
};

}  // namespace MavoGame
