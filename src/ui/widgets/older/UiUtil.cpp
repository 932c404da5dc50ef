/*
 * Reads and changes widgets of the older kit below a given node, turns colours into text and back,
 * and points a camera at one layer. The label and slider functions look for the first fitting
 * widget, while the size functions share one helper that scales the texture's own size. No state
 * is kept between calls. With a null node or a missing widget, setters do nothing and getters
 * return an empty text or 0.
 */
#include "ui/widgets/older/UiUtil.h"

#include <algorithm>

#include "base/runtime/Debuger.h"
#include "engine/kit/KitEventCamera.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitNodes.h"
#include "engine/kit/KitPicture.h"
#include "engine/kit/KitSlider.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/scene/Node.h"
#include "engine/values/HtmlColour.h"
#include "engine/values/Numbers.h"

using Engine::Node;

namespace {

// Logs only when there is a node but no slider in it; a null root stays silent.
Engine::KitSlider* FindKitSlider(const Node* root) {
  auto* slider = root ? root->GetBelow<Engine::KitSlider>(true) : nullptr;
  if (root && !slider) Debuger::Log("[SetSliderValue]: slider not exist.");
  return slider;
}

void SizeByTexture(Engine::KitWidget* widget, float scale) {
  const Engine::Texture* texture = widget ? widget->GetTexture() : nullptr;
  if (!texture) return;
  widget->SetSize(Engine::ToInteger(scale * static_cast<float>(texture->Width())),
                  Engine::ToInteger(scale * static_cast<float>(texture->Height())));
}

}  // namespace

Engine::Colour UiUtil::IntToColor(std::string_view c) {
  return Engine::ReadHtmlColour(c).value_or(Engine::Colour());
}

std::string UiUtil::ColorToString(const Engine::Colour& color) {
  return "<color=#" + Engine::ToHtmlColour(color) + ">";
}

void UiUtil::SetLabel(Node* trans, std::string_view label) {
  if (auto* found = trans ? trans->GetBelow<Engine::KitLabel>(true) : nullptr) found->SetText(label);
}

std::string UiUtil::GetLabel(Node* trans) {
  const auto* label = trans ? trans->GetBelow<Engine::KitLabel>(true) : nullptr;
  return label ? label->Text() : "";
}

void UiUtil::SetSlider(Node* root, float val) {
  if (Engine::KitSlider* slider = FindKitSlider(root)) slider->SetValue(val);
}

float UiUtil::GetSlider(Node* root) {
  const Engine::KitSlider* slider = FindKitSlider(root);
  return slider ? slider->Value() : 0;
}

void UiUtil::AdjustToMaxSize(Node* icon_tran, float max_size) {
  auto* picture = icon_tran ? icon_tran->Get<Engine::KitPicture>() : nullptr;
  const Engine::Texture* texture = picture ? picture->GetTexture() : nullptr;
  // The 0 for a missing texture also keeps the division below from running. A texture of 200 by
  // 100 with a max_size of 50 gets the scale 0.25, and so the size 50 by 25.
  const int32_t longerSide = texture ? std::max(texture->Width(), texture->Height()) : 0;
  if (longerSide > 0) SizeByTexture(picture, max_size / static_cast<float>(longerSide));
}

void UiUtil::MakePixelPerfect(Node* icon_tran) {
  if (icon_tran) SizeByTexture(icon_tran->Get<Engine::KitWidget>(), 1);
}

void UiUtil::SetObjAdaptTexture(Node* go, float size) {
  if (go) SizeByTexture(go->GetBelow<Engine::KitTexture>(true), size);
}

void UiUtil::SetUICameraLayer(Node* scroll_view_camera, int32_t layer) {
  if (!scroll_view_camera) return;
  Engine::SetBranchLayer(*scroll_view_camera, layer);
  if (scroll_view_camera->Layer() != layer) return;  // there is no such layer, as the log says
  // The shift comes after the check above, since a negative count or one of 32 or more is
  // undefined. It is unsigned so that layer 31 fits; layer 13 gives 8192.
  const auto mask = static_cast<int32_t>(1u << layer);
  if (auto* camera = scroll_view_camera->Get<Engine::Camera>()) camera->cullingMask = mask;
  if (auto* events = scroll_view_camera->Get<Engine::KitEventCamera>()) events->eventMask = mask;
}

void UiUtil::SetParent(Node* obj, Node* parent) {
  if (!obj || !parent) return;
  obj->SetParent(parent);
  // Local values are relative to the parent, so they are set once the new one is in place.
  obj->SetLocalPosition({});
  obj->SetLocalScale({1, 1, 1});
  obj->SetLocalRotation({});
}
