/*
 * Shows an icon by name in the Image on its node, with a default icon or a loading picture until
 * the wanted one is there. SetIconName only stores the name and queues the component with
 * MVUIManager; LoadIcon requests the asset, and LoadFinishCallBack puts the sprite in once it has
 * arrived. Icons are registered with ResMgr as used by this node, under their names, so
 * ReleaseShownIcon must run before the sprite is replaced. While m_isLoading is set, ChangeMesh
 * draws the loading picture as a centred square.
 */
#include "ui/widgets/pictures/MVIcon.h"

#include <algorithm>

#include "assets/resources/ResMgr.h"
#include "assets/update/AssetUpdateManager.h"
#include "base/runtime/GameMistakes.h"
#include "core/scene/NodeSearch.h"
#include "core/settings/Const.h"
#include "engine/canvas/Image.h"
#include "engine/content/Resources.h"
#include "engine/render/Sprite.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/scene/Scene.h"
#include "engine/values/Rectangles.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/pictures/MVUIIconDebugEvent.h"

using Engine::Sprite;

namespace {

constexpr std::string_view kIconPackage = "dyn_resource_icon";

struct IconState {
  MVIcon::MissIconCallback missIconCallback;
};

Engine::Asset* LoadIconAsset(std::string_view name, ResMgr::AssetCallback callback = {}) {
  return ResMgr::Load(POOL_TYPE::Texture, kIconPackage, name, std::move(callback), true);
}

}  // namespace

void MVIcon::SetMissIconCallback(MissIconCallback callback) {
  Engine::FreshState<IconState>().missIconCallback = std::move(callback);
}

void MVIcon::SetIconName(std::string_view icon_name, bool, bool is_editor) {
  // An empty name is ignored outside the editor, so clearing an icon takes CleanIcon. In the
  // editor the name is only stored and nothing is queued.
  if (icon_name.empty() && !is_editor) return;
  m_icon_name = icon_name;
  if (!is_editor) MVUIManager::AddLastLateUpdate(this);
}

void MVIcon::OnCreated() {
  // An image that is linked already came with its icon, so that use is registered here; EnsureInit
  // gives it back before it clears the sprite.
  if (m_image && !m_icon_name.empty()) ResMgr::AddLoadIcon(&GetNode(), m_icon_name);
}

void MVIcon::OnEnabled() {
  MeshEffect::OnEnabled();
  if (!m_icon_name.empty()) MVUIManager::AddLastLateUpdate(this);
}

void MVIcon::OnDisabled() {
  MVUIManager::RemoveLastLateUpdate(this);
  m_isLoading = false;
  MeshEffect::OnDisabled();
}

void MVIcon::OnDestroyed() {
  MVUIManager::RemoveLastLateUpdate(this);
}

bool MVIcon::EnsureInit() {
  if (m_hasInit && m_image) return true;
  const bool wasLinked = m_image;
  m_image = GetNode().Get<Engine::Image>();
  if (!m_missing.Check(m_image, *this, "Image")) return false;
  m_hasInit = true;
  if (wasLinked) ReleaseShownIcon();  // a copy is a user of the icon that it came with
  m_image->SetSprite(nullptr);
  if (Const::ShowIconId) EnableDebugEvent();
  return true;
}

// Reads m_image without a test, so callers run EnsureInit first. The blank sprite doesn't count as
// an icon, whatever its name.
bool MVIcon::ShowsWantedIcon() const {
  const Sprite* shown = m_image->GetSprite();
  return shown && shown != MVUIManager::noneSprite() && shown->Name() == m_icon_name;
}

void MVIcon::ReleaseShownIcon() {
  const Sprite* shown = m_image->GetSprite();
  if (shown && shown != MVUIManager::noneSprite()) ResMgr::RemoveLoadIcon(&GetNode(), shown->Name());
}

void MVIcon::LoadIcon() {
  // The name is empty when CleanIcon came after it in the same frame.
  if (IsComponentNull(this) || m_icon_name.empty() || !EnsureInit() || ShowsWantedIcon()) return;
  ReleaseShownIcon();
  const bool exists = Const::IS_RELEASE || AssetUpdateManager::HasAssetKey(kIconPackage, m_icon_name + ".assetbundle");
  const bool isAtHand = LoadIconAsset(m_icon_name, {this, &MVIcon::LoadFinishCallBack});
  if (isAtHand) RemoveLoadingStatus();
  const bool showsDefault = !isAtHand && ShowStandIn();
  // DisableDebugEvent keeps the press handler while ShowIconId is on, so the first branch removes
  // it only when that setting is off.
  if (exists || showsDefault) {
    DisableDebugEvent();
  } else if (Const::ShowIconId) {
    EnableDebugEvent();
  }
}

void MVIcon::LoadNativeIcon() {
  if (IsComponentNull(this) || !EnsureInit() || ShowsWantedIcon()) return;
  ReleaseShownIcon();
  DisableDebugEvent();
  ShowStandIn();
}

// Also runs frames later, for an icon that had to be downloaded. Another one may be wanted by then.
void MVIcon::LoadFinishCallBack(Engine::Asset* asset) {
  auto* sprite = dynamic_cast<Sprite*>(asset);
  // A late result is dropped: if "a" was asked for and then "b", the sprite "a" no longer matches
  // m_icon_name. CleanIcon relies on the same test when it empties the name during a download.
  if (!sprite || sprite->Name() != m_icon_name || !EnsureInit()) return;
  ReleaseShownIcon();
  Show(*sprite, m_icon_name);
}

void MVIcon::Show(Sprite& sprite, std::string_view name) {
  m_image->SetSprite(&sprite);
  ResMgr::AddLoadIcon(&GetNode(), name);
  RemoveLoadingStatus();
}

bool MVIcon::ShowStandIn() {
  if (!m_default_icon_name.empty()) {
    // No callback is passed, so the default icon is used only if it can be had at once; otherwise
    // the loading picture takes its place.
    if (auto* sprite = dynamic_cast<Sprite*>(LoadIconAsset(m_default_icon_name))) {
      Show(*sprite, m_default_icon_name);
      return true;
    }
    LogMistake("[MVIcon] Set default icon name but not add it .force:" + m_default_icon_name);
  }
  SetLoadingStatus();
  return false;
}

void MVIcon::CleanIcon() {
  m_icon_name.clear();
  if (!EnsureInit()) return;
  ReleaseShownIcon();
  m_image->SetSprite(MVUIManager::noneSprite());
  RemoveLoadingStatus();
}

void MVIcon::SetLoadingStatus() {
  if (m_loadingIcon || !EnsureInit()) return;
  m_isLoading = true;
  m_image->SetSprite(Engine::Resources::Load<Sprite>("texture/1000-1"));
  MarkGraphic();
}

void MVIcon::RemoveLoadingStatus() {
  // The mesh is rebuilt only if a loading state ends here, so repeated calls cost nothing.
  if (std::exchange(m_isLoading, false)) MarkGraphic();
}

void MVIcon::ChangeMesh(Engine::MeshBuilder& builder) {
  if (!m_isLoading || !m_image) return;
  const Engine::Rectangle& room = m_image->Rect().Rect();
  // The square takes the smallest of the three sides: a room of 300 by 80 gives 80 by 80 around
  // the centre, provided MaxLoadingSize is at least 80. Without room, or with a room of exactly
  // MaxLoadingSize both ways, the mesh stays as it came in.
  const float side = std::min({MaxLoadingSize, room.width, room.height});
  if (side <= 0 || room.Size() == Engine::Vector2{MaxLoadingSize, MaxLoadingSize}) return;
  const Sprite* sprite = m_image->GetSprite();
  const Engine::Vector4 uv = sprite ? sprite->OuterCoordinates() : Engine::Vector4();
  const Engine::Vector2 half{side / 2, side / 2};
  const auto positions = Engine::CornersOf(Engine::Rectangle::FromMinMax(room.Centre() - half, room.Centre() + half));
  const auto coordinates = Engine::CornersOf(Engine::Rectangle::FromMinMax({uv.x, uv.y}, {uv.z, uv.w}));
  std::array<Engine::CanvasVertex, 4> quad;
  for (size_t corner = 0; corner < quad.size(); ++corner) {
    quad[corner].position = positions[corner];
    quad[corner].texture = coordinates[corner];
    quad[corner].colour = m_image->GetColour();
  }
  builder.Clear();
  builder.AddQuad(quad);
}

void MVIcon::EnableDebugEvent() {
  if (Const::IS_RELEASE) return;
  auto* press = GetNode().Get<MVUIIconDebugEvent>();
  // The old hit setting is saved only when the component is new. A second call would otherwise
  // save the true that the first one set, and DisableDebugEvent could not restore the original.
  if (!press) {
    press = GetNode().Add<MVUIIconDebugEvent>();
    press->previousRaycastTarget = m_image->TakesHits();
  }
  press->callback = {this, &MVIcon::OnClickDebug};
  m_image->SetTakesHits(true);
}

void MVIcon::DisableDebugEvent() {
  auto* press = Const::IS_RELEASE || Const::ShowIconId ? nullptr : GetNode().Get<MVUIIconDebugEvent>();
  if (!press) return;
  // Restored before DestroyNow, since the saved value lives in the component.
  m_image->SetTakesHits(press->previousRaycastTarget);
  Engine::DestroyNow(press);
}

void MVIcon::OnClickDebug(Engine::Node* node) {
  const std::string text = (Const::ShowIconId ? "Icon: " : "Icon缺失: ") + (m_icon_name.empty() ? "null" : m_icon_name);
  Engine::FreshState<IconState>().missIconCallback(m_icon_name, text, node);
}
