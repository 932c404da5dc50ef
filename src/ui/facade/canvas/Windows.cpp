/*
 * Carries out for scripts what concerns windows: closing one through a function handed in earlier,
 * taking a canvas out of the sorting, and showing and removing the picture behind the windows
 * during a reload. The setter and the caller of the closing function meet in one WindowHooks
 * record, so the function has to be set before a window is closed through it. The reload picture
 * is not remembered in a variable: adding and removing both look it up by the name "_reload_bg",
 * which must stay the same in both places.
 */
#include "ui/facade/canvas/Windows.h"

#include <algorithm>

#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "engine/canvas/Image.h"
#include "engine/content/Resources.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/Error.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/windows/MVUILayerAdapter.h"

using Engine::Image;
using Engine::Node;
using Engine::Vector2;

namespace {

struct WindowHooks {
  Engine::Callback<void(std::string, int32_t)> luaRemoveWindowFunc;
};

Node& MakeReloadPart(std::string_view name, Node& parent, Vector2 place) {
  Node& node = *Node::Make(name, &parent);
  node.SetLayer(parent.Layer());
  node.Add<Image>();
  node.SetLocalPosition(place);
  return node;
}

// The node's image when it had no sprite and has got this one.
Image* ShowIfEmpty(const Node& node, std::string_view spritePath) {
  auto* image = node.Get<Image>();
  // A sprite that is already there stays, and the null tells AddReloadBackground to leave the size
  // alone too. A failed load also gives null and is tried again at the next call.
  if (!image || image->GetSprite()) return nullptr;
  image->SetSprite(Engine::Resources::Load<Engine::Sprite>(spritePath));
  return image->GetSprite() ? image : nullptr;
}

Vector2 CoveringSize(const Engine::Texture& picture, Vector2 area) {
  const Vector2 size(static_cast<float>(picture.Width()), static_cast<float>(picture.Height()));
  // The larger ratio fills the area both ways and keeps the proportions: 1000 by 500 over 1200 by
  // 900 takes max(1.2, 1.8) and becomes 1800 by 900. Neither side of the picture may be 0.
  return size * std::max(area.x / size.x, area.y / size.y);
}

}  // namespace

void UiFacade::LeaveWindowSorting(Engine::Canvas& canvas) {
  MVUILayerAdapter::RemoveSortEntryByTransform(&canvas.GetNode());
}

void MVUINew::SetRemoveWindowFunc(Engine::Callback<void(std::string, int32_t)> function) {
  Engine::FreshState<WindowHooks>().luaRemoveWindowFunc = std::move(function);
}

void MVUINew::LuaRemoveWindow(const std::string& name, int32_t index) {
  Engine::FreshState<WindowHooks>().luaRemoveWindowFunc(name, index);
}

void MVUINew::AddReloadBackground() {
  Node* root = MVUIManager::root();
  if (!root) return;

  Node* background = root->Find("_reload_bg");
  if (!background) {
    background = &MakeReloadPart("_reload_bg", *root, {});
    background->SetSiblingIndex(1);
  }
  if (const Image* image = ShowIfEmpty(*background, "texture/loading_bg"); image && image->MainTexture()) {
    image->Rect().SetSize(CoveringSize(*image->MainTexture(), root->Rect()->Size()));
  }

  Node* logo = background->Find("logo");
  if (!logo) logo = &MakeReloadPart("logo", *background, {0, 180});
  if (const Image* image = ShowIfEmpty(*logo, "texture/loading_logo_0")) image->Rect().SetSize({400, 240});
}

void MVUINew::RemoveReloadBackground() {
  Engine::DestroyNow(Engine::Scene::Find("MVUIManager/_reload_bg"));
}

void MVUINew::LoadingOver() {
  MsgManager::Broadcast(MsgHelper::Action("system", "loadingover"));
}

void MVUINew::TestCrash(std::string_view reason) {
  throw Engine::Error("Exception", std::string(reason));
}
