/*
 * Serves assets by path from one cache, and on a miss takes them from a bundle of package "ui" or
 * from the built-in resources. A listed bundle that is not on the device yet turns the load into a
 * continuation, which OnFrame runs after the bundle has come and which then starts Load again from
 * the top. Cached objects, open bundles, atlases and waiting continuations share one state object.
 * Init replaces that whole state, while UnInit releases only the objects and bundles.
 */
#include "assets/legacy/ResourceManager.h"

#include <algorithm>
#include <utility>

#include "assets/ManagerHelpers.h"
#include "assets/bundles/CloseBundle.h"
#include "assets/files/AssetNames.h"
#include "assets/legacy/IconCtrl.h"
#include "assets/legacy/PrefabCtrl.h"
#include "assets/resources/Deliveries.h"
#include "assets/update/AssetUpdateManager.h"
#include "assets/update/Load.h"
#include "core/scene/Effects.h"
#include "core/scene/NodeSearch.h"
#include "core/scene/NodeWork.h"
#include "core/scene/SortingOrder.h"
#include "data/servertables/BinDatabase.h"
#include "engine/animation/AnimationClip.h"
#include "engine/content/BasicAssets.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/device/Clock.h"
#include "engine/device/Guarded.h"
#include "engine/kit/KitPicture.h"
#include "engine/media/AudioClip.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "engine/values/Text.h"

using Assets::BundleAssets;
using Engine::Asset;
using Engine::Node;
using Engine::Ref;

namespace {

// Equality covers the callback too: DownLoadPrefabPath drops an exact repeat by it, and OnFrame
// erases by it the entry that it is about to run.
struct DeferredLoad {
  std::string path, package;
  Engine::Callback<void()> continuation;

  bool operator==(const DeferredLoad&) const = default;
};

// By path in lower case, since bundles and resources are found in any.
struct OlderLoaderState {
  // UnLoad looks here first, because an entry tells an asset with its own bundle from a built-in
  // one.
  Engine::Dictionary<std::string, Ref<Engine::Bundle>> s_asset_hash;
  Engine::Dictionary<std::string, Ref<Asset>> s_loaded_object;
  // The keys are built in ProcessAssetAltas and keep the case of the atlas name.
  Engine::Dictionary<std::string, Ref<Engine::SpriteAtlas>> s_altas_object;
  std::vector<DeferredLoad> down_load_prefab_dic;
};

OlderLoaderState& OlderLoader() {
  return Engine::FreshState<OlderLoaderState>();
}

// Continuations that compare equal, so that a callback that is given twice runs once.
struct LoadAgain {
  std::string path;
  ResourceManager::AssetCallback callback;

  void operator()() const { ResourceManager::Load(path, callback); }
  bool operator==(const LoadAgain&) const = default;
};

// Null for a damaged bundle, which is fetched again.
Asset* LoadFromUiBundle(std::string_view path, const std::string& key) {
  // A bundle that opened but gave no object stays in this slot, so a later Load reads it again
  // without opening it a second time.
  Ref<Engine::Bundle>& bundle = OlderLoader().s_asset_hash[path];
  if (!bundle) bundle = ResourceManager::LoadAssetBundleFormLocal(ResourceManager::m_pkg_name, key);
  // Set only after LoadMainAsset has returned, so it stays false when there is no bundle or when
  // reading it throws. A bundle that reads well but holds no asset counts as read and is not
  // fetched again.
  bool isRead = false;
  Asset* object = Engine::Guarded<Asset*>(nullptr, [&] {
    Asset* loaded = bundle ? Assets::LoadMainAsset(*bundle) : nullptr;
    isRead = bundle != nullptr;
    return loaded;
  });
  if (isRead) return object;
  // The reference above points into the dictionary and dies with Remove, so the bundle is held
  // here until it is closed.
  const Ref<Engine::Bundle> damaged = bundle;
  OlderLoader().s_asset_hash.Remove(path);
  Assets::CloseBundle(damaged, BundleAssets::Unload);
  AssetUpdateManager::AssetReDownload(ResourceManager::m_pkg_name, key);
  return nullptr;
}

// A null object is none of the kinds, since dynamic_cast of null gives null; CheckCanUnload is
// therefore false for null.
template <class... Kinds>
bool IsOneOf(Engine::Object* object) {
  return (dynamic_cast<Kinds*>(object) || ...);
}

}  // namespace

// Replacing the state only lets go of the references; closing bundles is the work of UnInit. The
// helper component has to exist, because its OnFrame is what resumes the waiting loads.
void ResourceManager::Init() {
  OlderLoader() = {};
  IconCtrl::Init();
  PrefabCtrl::Init();
  Assets::EnsureHelper<DynamicLoadPrefabHelp>();
}

void ResourceManager::UnInit() {
  // Both maps are emptied before anything is released, so a lookup made meanwhile can't find an
  // object or bundle that is on its way out.
  const auto objects = std::exchange(OlderLoader().s_loaded_object, {});
  const auto bundles = std::exchange(OlderLoader().s_asset_hash, {});
  for (const auto& [path, object] : objects) {
    if (CheckCanUnload(object)) Engine::Resources::Unload(object);
  }
  for (const auto& [path, bundle] : bundles) Assets::CloseBundle(bundle, BundleAssets::Unload);
  IconCtrl::UnInit();
}

Asset* ResourceManager::Load(std::string_view path, AssetCallback func_callback) {
  const std::string place = Engine::ToLower(path);
  // An entry whose object has become null counts as a miss and is overwritten below.
  const Ref<Asset>* cached = OlderLoader().s_loaded_object.Find(place);
  Ref<Asset> object = cached ? *cached : nullptr;
  if (!object) {
    const std::string key = Assets::BundleKey(path);
    const bool isListed = AssetUpdateManager::HasAssetKey(m_pkg_name, key);
    if (isListed && !AssetUpdateManager::IsAssetDownloaded(m_pkg_name, key)) {
      // The callback moves into the continuation and is not called here, so it runs once, when the
      // repeated Load gets past this point.
      DynamicLoadPrefabHelp::DownLoadPrefabPath(path, LoadAgain{std::string(path), std::move(func_callback)});
      return nullptr;
    }
    object = isListed ? LoadFromUiBundle(place, key) : Engine::Resources::Load(path);
    // A null result is not cached, so the next Load of the path tries again.
    if (object) OlderLoader().s_loaded_object.Set(place, object);
  }
  if (Assets::IsUsable(func_callback)) func_callback(object);
  return object;
}

// While the bundle is still to be downloaded this gives null and makes no copy later; the queued
// load only fills the cache, and the caller has to ask again.
Node* ResourceManager::LoadInstantiate(std::string_view path, Node* parent) {
  Asset* original = Load(path);
  if (!original) return nullptr;
  Node* copy = Engine::Instantiate(OriginalNode(*original), parent);
  copy->SetName(original->Name());
  return copy;
}

Engine::Bundle* ResourceManager::LoadAssetBundleFormLocal(std::string_view pkg_name, std::string_view asset_name) {
  // The leading colons pick the free function; without them the name would mean the member Load.
  return ::Load(pkg_name, asset_name, true).assetBundle();
}

void ResourceManager::UnLoad(std::string_view asset) {
  OlderLoaderState& state = OlderLoader();
  const std::string path = Engine::ToLower(asset);
  const Ref<Asset>* cached = state.s_loaded_object.Find(path);
  if (const Ref<Engine::Bundle>* held = state.s_asset_hash.Find(path)) {
    // The pointer leads into the dictionary, so the bundle is copied out before its entry goes.
    const Ref<Engine::Bundle> bundle = *held;
    state.s_asset_hash.Remove(path);
    state.s_loaded_object.Remove(path);
    Assets::CloseBundle(bundle, BundleAssets::Unload);
  } else if (cached && CheckCanUnload(*cached)) {
    Engine::Resources::Unload(*cached);
    state.s_loaded_object.Remove(path);
  }
}

bool ResourceManager::CheckCanUnload(Engine::Object* obj) {
  return IsOneOf<Engine::Texture, Engine::AudioClip, Engine::TextAsset, Engine::Sprite, Engine::AnimationClip>(obj);
}

bool ResourceManager::LoadIcon(Node* obj, std::string_view icon_name, std::string_view default_icon, bool is_default) {
  return IconCtrl::LoadIcon(obj, icon_name, is_default) ||
         (!default_icon.empty() && IconCtrl::LoadIcon(obj, default_icon, true));
}

// The effect is named after the last part of the path: "Effects/Boom" becomes "Boom" under the
// parent. An earlier one of that name is destroyed before the load, so it is gone even while the
// new one is awaited.
bool ResourceManager::LoadAnimation(Node* parent, std::string_view anim_path, Engine::Callback<void()> func_callback) {
  if (!parent) throw Engine::NullReference("LoadAnimation needs a parent.");
  const Ref<Node> holder = parent;
  const std::string_view name = Assets::AfterLast(anim_path, '/');
  Engine::DestroyNow(GetTrans(parent, name));
  Asset* original = Load(anim_path);
  if (!original) {
    // Null meant either a pending download or no such asset. In the first case this callback waits
    // and then finds the asset cached; in the second it gets null at once and ends. The path is
    // copied because the view may not outlive the wait, and the holder reads null if the parent
    // was destroyed meanwhile.
    Load(anim_path, [holder, path = std::string(anim_path), func_callback](Asset* arrived) {
      if (arrived && holder) LoadAnimation(holder, path, func_callback);
    });
    return true;
  }
  if (!holder) return true;  // it had that name itself

  constexpr int32_t kOverTheWindows = 4000;
  Node* effect = Engine::Instantiate(OriginalNode(*original), parent);
  // The next call for this path finds the effect by this name and replaces it.
  effect->SetName(name);
  effect->SetLocalPosition({});
  effect->SetLocalScale({1, 1, 1});
  SetLayer(effect, parent->Layer());
  AdaptParticles(effect);
  AdjustRenderQueue(effect, kOverTheWindows, -1);
  if (Assets::IsUsable(func_callback)) func_callback();
  return true;
}

void ResourceManager::ProcessAssetAltas(Node* obj) {
  if (!obj) return;
  auto& atlases = OlderLoader().s_altas_object;
  for (Engine::KitSprite* sprite : obj->GetAllBelow<Engine::KitSprite>(true)) {
    if (!sprite->Atlas() || !sprite->Atlas()->Name().ends_with("_ref")) continue;
    const std::string path = m_atlas_path + Engine::Replace(sprite->Atlas()->Name(), "_ref", "");
    // A null is stored as well, so a missing atlas is looked up once and its sprites keep the one
    // they have. For "Icons_ref" the path is "Atlas/Icons".
    if (!atlases.Contains(path)) atlases.Add(path, Engine::Resources::Load<Engine::SpriteAtlas>(path));
    if (Engine::SpriteAtlas* atlas = atlases.At(path)) sprite->SetAtlas(atlas);
  }
}

void DynamicLoadPrefabHelp::DownLoadPrefabPath(std::string_view prefab_path, Engine::Callback<void()> func_callback,
                                               std::string_view pkg_name) {
  DeferredLoad load{std::string(prefab_path), std::string(pkg_name), std::move(func_callback)};
  std::vector<DeferredLoad>& loads = OlderLoader().down_load_prefab_dic;
  if (std::ranges::find(loads, load) == loads.end()) loads.push_back(std::move(load));
}

void DynamicLoadPrefabHelp::OnFrame() {
  if (Engine::Clock::FrameNumber() % 5 != 0 || !BinDatabase::LoginOver()) return;
  // Over a copy, and each only while it still waits: a continuation may wait anew or reload the game.
  for (const DeferredLoad& load : std::vector(OlderLoader().down_load_prefab_dic)) {
    if (!AssetUpdateManager::IsAssetDownloaded(load.package, Assets::BundleKey(load.path), false)) continue;
    // Erased before it runs, so that a continuation can queue the same load again without losing
    // it. If the first of two ready loads calls Init, the second erases nothing and is skipped.
    if (std::erase(OlderLoader().down_load_prefab_dic, load) > 0) Engine::Guarded(load.continuation);
  }
}
