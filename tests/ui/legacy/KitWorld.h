/*
 * Builds screens of the older kit for tests and gives short ways to find and move what is on them.
 * KitWorld wraps markup in a panel with an orthographic camera. KitViewWorld puts a scroll view of
 * one of two generations onto such a screen, and Middle and MoveView hide the difference between
 * them: the first moves a camera over the content, the second moves a clipped panel. Drag goes
 * through finger input instead and works alike for both.
 */
#pragma once

#include "engine/kit/KitLabel.h"
#include "engine/physics/Collider.h"
#include "engine/values/Format.h"
#include "ui/legacy/list/MVListView.h"
#include "ui/widgets/WidgetWorld.h"
#include "ui/widgets/older/RenderContainer.h"

// A screen of the older kit on which a unit is a pixel, with the game's own resources.
class KitWorld : public WidgetWorld {
 protected:
  KitWorld() { GameWorld::UseResourcesOfGame(); }

  // The screen's top node becomes the global "screen".
  Node* BuildScreen(const std::string& inner) {
    screen = Build("<Node name='screen'><KitPanel/><Node name='camera'>" + Camera(1) + "</Node>" + inner + "</Node>",
                   world.Make("kit"));
    world.SetGlobal("screen", screen);
    return screen;
  }
  static std::string Camera(int depth) {
    // The size is half the height in units: 2 * 360 = 720, one for each pixel.
    return Engine::Format(
        "<Camera isOrthographic='true' orthographicSize='360' nearPlane='-200' farPlane='200' "
        "depth='{0}'/><KitEventCamera/>",
        depth);
  }
  static std::string Box(std::string_view name, int width, int height, std::string_view inner = "") {
    return Engine::Format(
        "<Node name='{0}'><RenderContainer m_size='{1} {2}' m_pivot='CenterCenter'/><KitSprite width='{1}' "
        "height='{2}'/>{3}</Node>",
        name, width, height, inner);
  }
  // Paths start below the screen's node, so BuildScreen has to come first.
  Node* At(std::string_view path) const { return screen->Find(path); }
  Vector2 LocalAt(std::string_view path) const { return Vector2(At(path)->LocalPosition()); }

  Node* screen = nullptr;
};

// A view of 300 by 600 in the middle of the screen, of the generation that is the test's parameter. It is the global
// "view".
class KitViewWorld : public KitWorld, public testing::WithParamInterface<int> {
 protected:
  bool IsFirst() const { return GetParam() == 1; }

  void BuildView(std::string kind, std::string_view direction, const std::string& content,
                 std::string_view attributes = "") {
    if (!IsFirst()) kind += "2";
    // This text becomes part of the format below, so its {1} is filled in with the direction
    // there.
    const std::string own = IsFirst() ? "m_dirction='{1}' m_camera_trans='view/mover' m_offset_index='1'"
                                      : "m_direction='{1}' m_drag_scrollview_trans='view/mover'";
    // The first generation looks through a second camera, fitted between the corner nodes a and b.
    // The second needs no camera here, as its panel does the clipping.
    const std::string mover =
        IsFirst() ? Camera(2) +
                        "<KitDraggableCamera/><BoxCollider size='300 600 0'/>"
                        "<MVViewport sourceCamera='camera' topLeft='view/a' bottomRight='view/b' fullSize='360'/>"
                  : "<BoxCollider/><KitScrollDragRelay/>";
    const std::string panel =
        IsFirst() ? "<KitPanel/>" : "<KitPanel clipping='Hard' baseRegion='0 0 300 600'/><KitScrollView/>";
    const bool isList = kind.starts_with("MVList");
    BuildScreen(Engine::Format(
        "<Node name='view'><{0} " + own +
            " m_objects_panel_trans='view/content' m_scroll_bar='view/bar' {2}/><RenderContainer m_size='300 600'/>"
            "<Node name='content'>{3}<RenderContainer m_size='300 600' m_auto_height='{6}' "
            "m_pivot='CenterCenter'/>{4}</Node>"
            "<Node name='mover'>{5}</Node><Node name='a' position='-150 300 0'/><Node name='b' position='150 -300 0'/>"
            "<Node name='bar'><KitWidget/><KitScrollBar/></Node><Node name='float'/></Node>",
        kind, direction, attributes, panel, content, mover, isList ? "false" : "true"));
    view = At("view")->Get<Legacy::ScrollViewBase>();
    world.SetGlobal("view", view);
  }

  // In the content's space.
  Vector2 Middle() const {
    // What the view looks at is the camera's place as seen from the content, or the offset of the
    // clipped region.
    return IsFirst() ? LocalAt("view/mover") - LocalAt("view/content")
                     : At("view/content")->Get<Engine::KitPanel>()->ClipOffset();
  }
  void MoveView(Vector2 by) const {
    // Returns here, because the content of the first generation has no KitScrollView to ask.
    if (IsFirst()) return At("view/mover")->SetLocalPosition(LocalAt("view/mover") + by);
    // MoveRelative shifts the content, which has to go the other way for the view to move by the
    // given amount.
    At("view/content")->Get<Engine::KitScrollView>()->MoveRelative(-by);
  }
  const Engine::KitScrollBar& Bar() const { return *view->m_scroll_bar; }

  // The finger rests before it lets go, so that nothing glides on.
  void Drag(Vector2 by) {
    const Vector2 start{640, 360};
    Press(start);
    MoveTo(start + by / 2);
    MoveTo(start + by);
    world.Step(30);
    Release(start + by);
  }

  Engine::Ref<Legacy::ScrollViewBase> view;
};

MATCHER_P2(IsNear, x, y, "") {
  *result_listener << "is " << arg.x << ", " << arg.y;
  // A difference of exactly half a unit already fails.
  return std::abs(arg.x - x) < 0.5 && std::abs(arg.y - y) < 0.5;
}
