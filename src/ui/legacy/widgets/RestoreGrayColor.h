#pragma once

#include <vector>

#include "engine/kit/KitWidget.h"
#include "engine/physics/Collider.h"
#include "engine/values/TypeInfoFwd.h"

// Greys out the sprites and labels of a subtree and switches its collider off. The colours to go back to are those that
// the widgets had when the component was first enabled or used.
class RestoreGrayColor final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RestoreGrayColor>& type);

  void SetGray() { Show(true); }
  void Reset() { Show(false); }

  void OnEnabled() override { TryInit(); }
  void OnDisabled() override { Reset(); }

 private:
  struct WidgetColor {
    Engine::Ref<Engine::KitWidget> widget;
    Engine::Colour normal, gray;
  };

  void TryInit();
  void Show(bool isGray);

  std::vector<WidgetColor> m_widgets;
  Engine::Ref<Engine::BoxCollider> m_box;
  bool mInit = false;
};
