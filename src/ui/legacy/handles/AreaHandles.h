#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class KitButtonColour;
class PolygonCollider;
class Value;
}  // namespace Engine
class TouchCamera;

// Splits the box collider of its node into polygons. The parent of each polygon under the pointer hears the press and
// the click. On the node "totem_inlay_bg" the icons beside a polygon also take their pressed colour.
class OnClickPolyHandle final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<OnClickPolyHandle>& type);

  std::vector<Engine::Ref<Engine::PolygonCollider>> pc2ds;

  void OnPress(bool isPressed) { isPressed ? Press() : Release(); }
  void OnClick();

  void OnCreated() override;

 private:
  struct Feedback {
    Engine::Ref<Engine::PolygonCollider> area;
    Engine::Ref<Engine::KitButtonColour> button;
  };

  std::vector<Engine::Ref<Engine::PolygonCollider>> TouchedAreas() const;
  void Press();
  void Release();

  std::vector<Feedback> buttons;
  Engine::Ref<Engine::Node> effect_trans;  // the parent that was pressed last
};

// Lets scripts click and press through the scene camera on its node, by sending it messages.
class OnSceneEventHandle final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<OnSceneEventHandle>& type);

  Engine::Ref<TouchCamera> SceneCamera;

  void OnClick(const Engine::Value& node) const;
  // Takes the script table {node, isPressed}; throws ArgumentError for anything else.
  void OnPress(const Engine::Value& arguments) const;

  void OnCreated() override;
};
