/*
 * Gives widget tests a running UI: windows built from template text, touches that take frames, and
 * access to the errors logged. Build puts a window under the UI root, OnScreen turns a node's
 * place into the screen position that the touch helpers expect, and TakeErrors empties the log
 * between checks. The helpers share one world, whose Step moves everything on.
 */
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "assets/resources/ResMgr.h"
#include "engine/canvas/Canvas.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/device/InputControl.h"
#include "engine/kit/KitNodes.h"
#include "engine/render/Camera.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/WidgetsOfRoot.h"

// A UI root on a screen of 1280 × 720, below which tests build their windows from template text.
class WidgetWorld : public testing::Test {
 protected:
  using Node = Engine::Node;
  using Vector2 = Engine::Vector2;
  using Texts = std::vector<std::string>;

  // The members are built before this body runs, so the widgets are plugged in when the managers
  // start. The log is cleared last, which keeps messages of the start-up out of TakeErrors.
  WidgetWorld() {
    ResMgr::Init();
    MVUIManager::Init();
    Engine::Canvas::UpdateAll();
    world.log.Clear();
  }

  // Under the view layer "Closed" unless a parent is given.
  Node* Build(const std::string& text, Node* parent = nullptr) {
    // References in the text are resolved by path and wanted class, so a test can name resources
    // just as a stored template does.
    const auto find = [](std::string_view path, const Engine::ClassInfo& wanted) {
      return Engine::Resources::Load(path, wanted);
    };
    const Engine::Template* content = Engine::ReadTemplate(text, "test", find);
    Node* node = Engine::Instantiate(*content, parent ? parent : MVUIManager::root()->Find("Closed"));
    // The node gets the name written in the text, whatever Instantiate called it, so it can be
    // found and described by that name.
    node->SetName(content->Root().Name());
    // Cameras pick what they draw by layer, so the whole branch takes the layer of the UI root.
    Engine::SetBranchLayer(*node, MVUIManager::root()->Layer());
    return node;
  }

  // The UI root has looked at the resources already, so they are read anew.
  void AddResource(const std::string& name, std::string_view text) {
    world.Write("resources/" + name, text);
    Engine::Resources::SetFolder(world.folder / "resources");
  }

  static Vector2 SizeOf(const Node* node) { return node->Rect()->Size(); }
  static Vector2 PlaceOf(const Node* node) { return node->Rect()->AnchoredPosition(); }
  // `local` is in the node's own coordinates; left out, it means the node's origin.
  static Vector2 OnScreen(const Node* node, Vector2 local = {}) {
    return Vector2(MVUIManager::uiCamera()->WorldToScreen(node->ToWorld(local)));
  }
  static Texts ActiveChildren(const Node* parent) {
    Texts names;
    for (const Node* child : parent->Children()) {
      if (child->IsActive()) names.push_back(child->Name());
    }
    return names;
  }

  // Each takes one frame.
  void Touch(Engine::TouchPhase phase, Vector2 position) {
    // The touch is set before the step, so that very frame handles it. It is always finger 0, so a
    // gesture has to end before another begins.
    Engine::InputControl::SetTouch(0, phase, position);
    world.Step();
  }
  void Press(Vector2 position) { Touch(Engine::TouchPhase::Began, position); }
  void MoveTo(Vector2 position) { Touch(Engine::TouchPhase::Moved, position); }
  void Release(Vector2 position) { Touch(Engine::TouchPhase::Ended, position); }
  void Tap(const Node* node) {
    // The position is taken once, before the press. A node that moves or shrinks while pressed
    // still gets its release at the same point.
    const Vector2 position = OnScreen(node);
    Press(position);
    Release(position);
  }

  static Engine::Callback<void()> Notes(std::string text) {
    // The text is captured by value, since the callback may run long after the caller's string is
    // gone.
    return [text] { World::Note(text); };
  }
  // Errors and exceptions since the last call.
  Texts TakeErrors() {
    Texts errors;
    for (const Engine::LogLine& line : world.log.Lines()) {
      if (line.type == Engine::LogType::Error || line.type == Engine::LogType::Exception) errors.push_back(line.text);
    }
    // The whole log goes, not only the errors, so lines of other types can't be looked up
    // afterwards.
    world.log.Clear();
    return errors;
  }

  // Declared before `widgets`, so it is built first and taken down last.
  GameWorld world;
  Plugged<WidgetsOfRoot> widgets;
};

// Both axes may differ by less than 0.02, which allows for rounding in the layout. The actual
// point is added to the failure message.
MATCHER_P2(IsAt, x, y, "") {
  *result_listener << "is " << arg.x << ", " << arg.y;
  return std::abs(arg.x - x) < 0.02 && std::abs(arg.y - y) < 0.02;
}
