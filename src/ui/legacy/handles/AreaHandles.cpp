/*
 * Finds the polygons under the pointer and sends presses and clicks to their parent nodes, and
 * passes script messages on to the scene camera. A press remembers the parent it reached, because
 * the release goes by that memory and not by the pointer's new place.
 */
#include "ui/legacy/handles/AreaHandles.h"

#include <utility>

#include "engine/kit/KitButton.h"
#include "engine/kit/KitEventCamera.h"
#include "engine/physics/Collider.h"
#include "engine/values/Error.h"
#include "engine/values/ScriptReference.h"
#include "engine/values/Value.h"
#include "ui/root/TouchCamera.h"

using Engine::Node;
using Engine::PolygonCollider;
using Engine::Ref;
using Engine::Value;

namespace {

Node* OwnerOfArea(const PolygonCollider* area) {
  return area ? area->GetNode().Parent() : nullptr;
}

}  // namespace

// The pairs are made once, from the polygons known at this moment. Polygons put into pc2ds later
// still send their messages, but get no icon colours.
void OnClickPolyHandle::OnCreated() {
  if (GetNode().Name() != "totem_inlay_bg") return;
  for (PolygonCollider* area : pc2ds) {
    Node* owner = OwnerOfArea(area);
    for (const char* name : {"pos_icon", "quality_icon"}) {
      Node* icon = owner ? owner->Find(name) : nullptr;
      if (icon) buttons.push_back({area, icon->GetOrAdd<Engine::KitButtonColour>()});
    }
  }
}

// The result is a list of its own, so receivers may change pc2ds while Press or OnClick walks
// through it. A polygon without a parent can be in it, which is why the callers check the owner.
std::vector<Ref<PolygonCollider>> OnClickPolyHandle::TouchedAreas() const {
  std::vector<Ref<PolygonCollider>> touched;
  for (PolygonCollider* area : pc2ds) {
    // A polygon directly below this node would send the event back here.
    const bool counts = area && OwnerOfArea(area) != &GetNode();
    if (counts && area->Contains(Engine::KitEventCamera::LastWorldPosition())) touched.emplace_back(area);
  }
  return touched;
}

void OnClickPolyHandle::Press() {
  for (const Ref<PolygonCollider>& area : TouchedAreas()) {
    effect_trans = OwnerOfArea(area);
    if (effect_trans) effect_trans->Send("OnPress", true);
    for (const Feedback& feedback : buttons) {
      if (feedback.button && feedback.area.Get() == area.Get()) feedback.button->OnPress(true);
    }
  }
}

// Resets every paired icon, pressed or not, so none stays coloured when the pointer has left its
// polygon.
void OnClickPolyHandle::Release() {
  for (const Feedback& feedback : buttons) {
    if (feedback.button) feedback.button->OnPress(false);
  }
  // The field is emptied before the message goes out, so a second release sends nothing.
  if (Node* pressed = std::exchange(effect_trans, nullptr)) pressed->Send("OnPress", false);
}

void OnClickPolyHandle::OnClick() {
  for (const Ref<PolygonCollider>& area : TouchedAreas()) {
    if (Node* owner = OwnerOfArea(area)) owner->Send("OnClick");
  }
}

void OnSceneEventHandle::OnCreated() {
  SceneCamera = GetNode().Get<TouchCamera>();
}

void OnSceneEventHandle::OnClick(const Value& node) const {
  if (SceneCamera) SceneCamera->onClick(dynamic_cast<Node*>(node.AsObject()));
}

void OnSceneEventHandle::OnPress(const Value& arguments) const {
  // Without a listener the arguments aren't even looked at, so wrong ones throw only when there is
  // one.
  if (!SceneCamera || SceneCamera->onPress.IsEmpty()) return;
  const auto* table = arguments.Find<Engine::ScriptTable>();
  const std::optional<bool> isPressed = table ? table->Get(2).AsBool() : std::nullopt;
  if (!isPressed) throw Engine::ArgumentError("OnPress takes a table of a node and a boolean.");
  SceneCamera->onPress(dynamic_cast<Node*>(table->Get(1).AsObject()), *isPressed);
}
