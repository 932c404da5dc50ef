// The typed loads of ResMgr. Each is an address, a mode and a delivery.
#include "assets/AssetsUi.h"
#include "assets/FightGameAssets.h"
#include "assets/files/AssetNames.h"
#include "assets/resources/Addresses.h"
#include "assets/resources/Deliveries.h"
#include "assets/resources/PoolTable.h"
#include "assets/resources/ResMgr.h"
#include "assets/resources/ResMgrState.h"
#include "assets/update/AssetUpdateManager.h"
#include "core/device/DeviceProfile.h"
#include "core/scene/NodeWork.h"
#include "engine/canvas/Image.h"
#include "engine/content/BasicAssets.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/device/Application.h"
#include "engine/media/AudioClip.h"
#include "engine/media/VideoClip.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/values/Text.h"

using Assets::Address;
using Assets::At;
using Assets::PoolPtr;
using Engine::Asset;
using Engine::Node;
using Engine::Value;

namespace {

// These two name the isSync argument of the requests below. With kNow the asset is at hand when
// the request returns, so a method may use the result in its next step. With kLater a caller has
// to rely on the delivery alone.
constexpr bool kNow = true, kLater = false;

// The log is the only sign of a missing pool. The four helpers that call this then stop, so the
// caller's callback isn't told anything, not even null.
PoolPtr PoolOrComplain(std::string_view key) {
  PoolPtr pool = ResMgr::GetPool(key);
  if (!pool) Engine::Log::Error("load asset has not init !!");
  return pool;
}

// Puts the parts of an address into the argument order of Load, where the asset's name comes last,
// after the mode. Without a delivery the caller works with the returned asset itself, as the Get
// methods do.
Asset* Request(const Address& address, bool isSync, ResMgr::AssetCallback delivery = {}) {
  return ResMgr::Load(address.pool, address.Package(), address.path, std::move(delivery), isSync, address.name);
}

// A destroyed parent comes as null, too.
void CheckParent(const Address& address, const Node* parent) {
  if (parent) return;
  Engine::Log::Error("No instance of \"" + address.path + "\" is made: the call has no parent, or that was destroyed.");
}

// The parent check only logs, and the request still goes out, so the asset gets loaded even when
// there is nothing to hang an instance on. The parent is then left to the delivery that
// AddChildCallBack builds.
void RequestInstance(const Address& address, bool isSync, ResMgr::NodeCallback callback, Value param, Node* parent) {
  CheckParent(address, parent);
  if (const PoolPtr pool = PoolOrComplain(address.pool)) {
    Request(address, isSync,
            ResMgr::AddChildCallBack(*pool, address.path, parent, std::move(param), std::move(callback)));
  }
}

// Unlike RequestInstance it hands the instance back and doesn't complain about a null parent,
// since scenes and dragons are asked for without one. Null comes back when the pool is missing.
Node* InstanceNow(const Address& address, ResMgr::NodeCallback callback, Value param, Node* parent = nullptr) {
  const PoolPtr pool = PoolOrComplain(address.pool);
  return pool ? ResMgr::GetObj(*pool, address.path, address.name, std::move(callback), std::move(param), parent)
              : nullptr;
}

void RequestPreload(const Address& address, ResMgr::ParamCallback callback, Value param) {
  if (const PoolPtr pool = PoolOrComplain(address.pool)) {
    ResMgr::PreLoadObj(*pool, address.path, std::move(callback), std::move(param), address.name);
  }
}

// Without a pool it returns a null handle before SafeLoad is reached, so `earlier` isn't cancelled
// in that case. Callers that keep the handle must expect null.
ResMgr::SafeLoadHandle RequestSafely(const Address& address, bool isSync, ResMgr::NodeCallback callback, Value param,
                                     Node* parent, SafeLoadParam* earlier) {
  CheckParent(address, parent);
  const PoolPtr pool = PoolOrComplain(address.pool);
  if (!pool) return nullptr;
  return ResMgr::SafeLoadObj(*pool, address.path, std::move(callback), std::move(param), parent, isSync, address.name,
                             earlier);
}

// A delivery that puts an icon onto its parent, which then counts as a user of the bundle, unless the parent has asked
// for another one since: rows of lists are reused while their icons are on the way. `show` says whether the parent has
// something to show the icon with.
ResMgr::AssetCallback DeliverIcon(const Address& address, Node* parent, bool (*show)(Node& parent, Asset& icon)) {
  // Without a parent the delivery is empty, but the callers still make the request, so the icon is
  // loaded and shown nowhere.
  if (!parent) return {};
  Assets::ResMgrState& state = Assets::ResMgrState::Current();
  // The counter is shared by all parents, so no two requests get the same number. Say parent 7
  // asks for icon A as request 41 and then for B as request 42: the entry for 7 now holds 42. When
  // A arrives with 41 it is dropped and the entry stays; when B arrives with 42 it matches and is
  // shown, whichever of them comes first.
  const int64_t number = state.awaitedIcons.Set(parent->Id(), ++state.iconRequests);
  // The id is captured apart from the Ref because the parent may be destroyed by the time the icon
  // arrives, and its entry must still be found.
  return [pool = address.pool, path = address.path, id = parent->Id(), parent = Engine::Ref<Node>(parent), number,
          show](Asset* object) {
    auto& awaited = Assets::ResMgrState::Current().awaitedIcons;
    const int64_t* latest = awaited.Find(id);
    if (!latest || *latest != number) return;
    // The entry goes before the icon and the parent are looked at, so a failed load or a destroyed
    // parent leaves nothing behind. `latest` points to that entry and mustn't be read after this.
    awaited.Remove(id);
    // The parent is added to the pool under this path only once the icon is really shown. A null
    // asset, one of the wrong type or a parent without a fitting component adds no user.
    if (object && parent && show(*parent, *object)) ResMgr::GetPool(pool)->AddTrans(path, parent);
  };
}

// The image is looked up only when the asset is a sprite, so the returned pointer stands for both
// conditions at once. On false the old picture stays as it was.
bool ShowOnImage(Node& parent, Asset& icon) {
  auto* sprite = dynamic_cast<Engine::Sprite*>(&icon);
  auto* image = sprite ? parent.Get<Engine::Image>() : nullptr;
  if (image) image->SetSprite(sprite);
  return image;
}

// A RawImage takes precedence over an Image on the same node. If it is there but the asset is
// neither a sprite nor a texture, the result is false and the Image isn't tried.
bool ShowUiIcon(Node& parent, Asset& icon) {
  auto* rawImage = parent.Get<Engine::RawImage>();
  if (!rawImage) return ShowOnImage(parent, icon);
  const auto* sprite = dynamic_cast<Engine::Sprite*>(&icon);
  // A RawImage takes a texture, so a sprite is reduced to the texture it comes from, and any other
  // asset has to be a texture itself. The whole texture is set, not the sprite's own part of it.
  auto* texture = sprite ? sprite->GetTexture() : dynamic_cast<Engine::Texture*>(&icon);
  if (sprite || texture) rawImage->SetTexture(texture);
  return sprite || texture;
}

// Bubbles in the scene draw with a SpriteRenderer, which is tried first; a node without one falls
// back to its Image. An asset that isn't a sprite also takes the fallback, where it fails and
// gives false.
bool ShowBubbleIcon(Node& parent, Asset& icon) {
  auto* sprite = dynamic_cast<Engine::Sprite*>(&icon);
  auto* renderer = parent.Get<Engine::SpriteRenderer>();
  if (!sprite || !renderer) return ShowOnImage(parent, icon);
  renderer->SetSprite(sprite);
  return true;
}

}  // namespace

// The load runs with no callback, and its result goes straight to InstantceCallBack, null
// included, so a failed load is dealt with there and not here. The caller's callback is handed on
// to the same place.
Node* ResMgr::GetObj(ObjectPoolPro& obj_pro, Text path, Text asset_name, NodeCallback call_back, Value param,
                     Node* parent) {
  Asset* original = Load(obj_pro.m_pool_key, obj_pro.m_pkg_name, path, nullptr, kNow, asset_name);
  return InstantceCallBack(obj_pro, path, std::move(param), std::move(call_back), original, parent);
}

void ResMgr::PreLoadObj(ObjectPoolPro& obj_pro, Text path, ParamCallback call_back, Value param, Text asset_name) {
  // In the editor nothing is preloaded and the callback isn't called, so no caller may wait for it
  // there.
  if (Engine::Application::current.isEditor) return;
  Load(obj_pro.m_pool_key, obj_pro.m_pkg_name, path, PreLoadedCallBack(std::move(param), std::move(call_back)), kLater,
       asset_name);
}

// The package comes from the given pool object, not from the address. The delivery is given
// address.path, the same path that is loaded, rather than the caller's raw `path`, so that both
// speak of one key.
void ResMgr::LoadObj(ObjectPoolPro& obj_pro, Text path, NodeCallback call_back, Value param, Node* parent, bool is_syn,
                     Text asset_name) {
  const Address address = At(obj_pro.m_pool_key, path, asset_name);
  Load(address.pool, obj_pro.m_pkg_name, address.path,
       AddChildCallBack(obj_pro, address.path, parent, std::move(param), std::move(call_back)), is_syn, address.name);
}

void ResMgr::LoadPrefab(Text path, NodeCallback call_back, Value param, Node* parent, Text name) {
  RequestInstance(At(POOL_TYPE::Prefab, path, name), kNow, std::move(call_back), std::move(param), parent);
}

void ResMgr::LoadGuideCharacter(Text path, NodeCallback call_back, Value param, Node* parent, Text name) {
  RequestInstance(At(POOL_TYPE::GuideCharacter, path, name), kNow, call_back, param, parent);
}

void ResMgr::LoadAsset(Text pool_key, Text path, NodeCallback call_back, Value param, Node* parent, Text name) {
  // The callback runs arbitrary code and may destroy the parent during the request. The Ref then
  // reads as null, while the raw pointer would dangle, so it must be tested before `parent` is
  // used again below.
  const Engine::Ref<Node> holder = parent;
  RequestInstance(At(pool_key, path, name), kNow, call_back, param, parent);
  // Only the Effect pool needs the steps that follow. They work on the parent, not on the new
  // instance, and so come after the request.
  if (pool_key != POOL_TYPE::Effect || !holder) return;
  Assets::AdaptToWindow(*parent, parent);
  Assets::ClipInKitPanel(*parent);
}

void ResMgr::LoadMapAsset(Text path, NodeCallback call_back, Value param, Node* parent, Text name) {
  RequestInstance(At(POOL_TYPE::Map, path, name), kNow, call_back, param, parent);
}

void ResMgr::LoadWalkSoldier(Text path, NodeCallback call_back, Value param, Node* parent) {
  RequestInstance(At(POOL_TYPE::WalkPeople, path), kNow, call_back, param, parent);
}

// The callback is wrapped in WithLowProfile, as for the battle scenes below, which is the one
// difference from LoadPrefab apart from the missing asset name.
void ResMgr::LoadDungeonBasePrefab(Text path, NodeCallback call_back, Value param, Node* parent) {
  RequestInstance(At(POOL_TYPE::Prefab, path), kNow, Assets::WithLowProfile(call_back), param, parent);
}

void ResMgr::LoadPrefabAsyn(Text path, NodeCallback call_back, Value param, Node* parent) {
  RequestInstance(At(POOL_TYPE::Prefab, path), kLater, call_back, param, parent);
}

void ResMgr::LoadModel(Text name, NodeCallback call_back, Value param, Node* parent) {
  RequestInstance(Assets::CharacterAt(POOL_TYPE::Charactor, name), kNow, call_back, param, parent);
}

void ResMgr::LoadRPGModel(Text name, NodeCallback call_back, Value param, Node* parent) {
  RequestInstance(Assets::CharacterAt(POOL_TYPE::RPGCharactor, name), kNow, call_back, param, parent);
}

void ResMgr::LoadSLGBattleModel(Text name, NodeCallback call_back, Value param, Node* parent) {
  RequestInstance(Assets::SlgCharacterAt(name), kNow, call_back, param, parent);
}

void ResMgr::LoadDragon(Text name, NodeCallback call_back, Value param, Node* parent, bool low_level) {
  RequestInstance(Assets::DragonAt(name, low_level), kNow, call_back, param, parent);
}

void ResMgr::LoadDragonAsyn(Text name, NodeCallback call_back, Value param, Node* parent) {
  RequestInstance(Assets::DragonAt(name), kLater, call_back, param, parent);
}

void ResMgr::LoadLordNpc(Text name, NodeCallback call_back, Value param, Node* parent, bool low_level) {
  RequestInstance(Assets::CharacterAt(POOL_TYPE::Charactor, name, low_level), kNow, call_back, param, parent);
}

void ResMgr::LoadLordNpcAsyn(Text name, NodeCallback call_back, Value param, Node* parent, bool low_level) {
  RequestInstance(Assets::CharacterAt(POOL_TYPE::Charactor, name, low_level), kLater, call_back, param, parent);
}

// LoadAdaptEffect wraps the callback, so the fitting of the effect is part of the delivery and
// works the same for this load and the later one. GetEffect doesn't wrap it and leaves any fitting
// to its caller.
void ResMgr::LoadEffect(Text effect_name, NodeCallback call_back, Value param, Node* parent, Text name) {
  RequestInstance(Assets::EffectAt(effect_name, name), kNow, LoadAdaptEffect(call_back), param, parent);
}

void ResMgr::LoadEffectAsyn(Text effect_name, NodeCallback call_back, Value param, Node* parent, Text name) {
  RequestInstance(Assets::EffectAt(effect_name, name), kLater, LoadAdaptEffect(call_back), param, parent);
}

Node* ResMgr::LoadScene(Text path, NodeCallback call_back, Value param) {
  // By the template, not the result: the callback may have destroyed the instance.
  const Address address = At(POOL_TYPE::Scene, path);
  // The pool is asked for directly, so a missing one isn't logged here. The request doesn't depend
  // on it and is made either way.
  const PoolPtr pool = GetPool(address.pool);
  Asset* original = Request(address, kNow);
  Node* scene =
      pool ? InstantceCallBack(*pool, address.path, param, Assets::WithStillShaders(call_back), original) : nullptr;
  if (!original) Assets::Tell(call_back, param, nullptr);
  return scene;
}

// The wrapped callback gets the scene as part of InstanceNow, so it has already been told when the
// scene is returned. No parent is passed, hence the scene has to be placed by the callback or the
// caller.
Node* ResMgr::GetBattleScene(Text name, NodeCallback call_back, Value param, bool low_level) {
  return InstanceNow(Assets::BattleSceneAt(name, low_level), Assets::WithLowProfile(call_back), param);
}

Node* ResMgr::GetRPGBattleScene(Text name, NodeCallback call_back, Value param, bool low_level) {
  return InstanceNow(Assets::RpgSceneAt(name, low_level), Assets::WithLowProfile(call_back), param);
}

Node* ResMgr::GetDragon(Text name, NodeCallback call_back, Value param, bool low_level) {
  return InstanceNow(Assets::DragonAt(name, low_level), call_back, param);
}

Node* ResMgr::GetEffect(Text effect_name, NodeCallback call_back, Value param, Node* parent) {
  return InstanceNow(Assets::NamedEffectAt(effect_name), call_back, param, parent);
}

void ResMgr::PreLoadAsset(Text pool_key, Text path, ParamCallback call_back, Value param) {
  RequestPreload(At(pool_key, path), call_back, param);
}

void ResMgr::PreLoadMapAsset(Text path, ParamCallback call_back, Value param) {
  RequestPreload(At(POOL_TYPE::Map, path), call_back, param);
}

void ResMgr::PreLoadViewAsyn(Text path, ParamCallback call_back, Value param) {
  RequestPreload(At(POOL_TYPE::View, path), call_back, param);
}

void ResMgr::PreLoadBattleSceneAsync(Text name, ParamCallback call_back, Value param, bool low_level) {
  RequestPreload(Assets::BattleSceneAt(name, low_level), call_back, param);
}

void ResMgr::PreLoadRPGBattleSceneAsync(Text name, ParamCallback call_back, Value param, bool low_level) {
  RequestPreload(Assets::RpgSceneAt(name, low_level), call_back, param);
}

void ResMgr::PreLoadEffectAsync(Text effect_name, ParamCallback call_back, Value param) {
  RequestPreload(Assets::NamedEffectAt(effect_name), call_back, param);
}

void ResMgr::PreLoadTextureAsync(Text texture_name, ParamCallback call_back, Value param) {
  RequestPreload(Assets::IconAt(texture_name), call_back, param);
}

void ResMgr::PreLoadSLGBattleModelAsyn(Text name, ParamCallback call_back, Value param) {
  RequestPreload(Assets::SlgCharacterAt(name), call_back, param);
}

void ResMgr::PreLoadLordNpcAsyn(Text name, ParamCallback call_back, Value param, bool low_level) {
  RequestPreload(Assets::CharacterAt(POOL_TYPE::Charactor, name, low_level), call_back, param);
}

// Unlike the loads of dragons it also takes the name of a bundle.
void ResMgr::PreLoadDragonAsyn(Text name, ParamCallback call_back, Value param, bool low_level) {
  // The name is first read as that of a character's bundle. If the asset list has a key for that
  // path in its package, this address is preloaded; otherwise the name goes through DragonAt, as
  // in LoadDragon. So for a name that fits both, the bundle wins.
  const Address bundle = Assets::CharacterAt(POOL_TYPE::Charactor, name, low_level);
  const bool isListed = HasAssetKey(bundle.Package(), Assets::BundleKey(bundle.path));
  RequestPreload(isListed ? bundle : Assets::DragonAt(name, low_level), call_back, param);
}

void ResMgr::LoadObject(Text path, AssetCallback call_back, Text asset_name) {
  Request(At(POOL_TYPE::Prefab, path, asset_name), kNow, Assets::DeliverObject(call_back));
}

void ResMgr::LoadObjectInstantiate(Text path, CopyCallback call_back, Text asset_name) {
  Request(At(POOL_TYPE::Prefab, path, asset_name), kNow, Assets::DeliverCopy(call_back));
}

void ResMgr::LoadCommonAssetObject(Text path, AssetCallback call_back, Text asset_name) {
  Request(At(POOL_TYPE::CommonAsset, path, asset_name), kNow, Assets::DeliverObject(call_back));
}

void ResMgr::LoadCommonAssetObjectInstantiate(Text path, CopyCallback call_back, Text asset_name) {
  Request(At(POOL_TYPE::CommonAsset, path, asset_name), kNow, Assets::DeliverCopy(call_back));
}

void ResMgr::LoadMapData(Text path, AssetCallback call_back, Text asset_name) {
  Request(At(POOL_TYPE::MapData, path, asset_name), kNow, Assets::DeliverObject(call_back));
}

// The callback is passed on as the delivery itself, without the DeliverObject wrapper that
// LoadObject uses.
void ResMgr::LoadObjectAsyn(Text path, AssetCallback call_back) {
  Request(At(POOL_TYPE::Prefab, path), kLater, call_back);
}

Asset* ResMgr::LoadWalkPeople(Text path, AssetCallback call_back) {
  // The callback may destroy the asset, so it is held in a Ref across the call. In that case the
  // method returns null instead of a dangling pointer.
  const Engine::Ref<Asset> walker = Request(At(POOL_TYPE::WalkPeople, path), kNow);
  Assets::Tell(call_back, walker);
  return walker;
}

// The callback receives the asset as it was loaded, before the cast. If the asset isn't a
// template, the callback still gets it, while the caller gets null.
Engine::Template* ResMgr::GetPrefab(Text path, AssetCallback call_back, Text asset_name) {
  return dynamic_cast<Engine::Template*>(Request(At(POOL_TYPE::Prefab, path).Named(asset_name), kNow, call_back));
}

Asset* ResMgr::GetAtlas(Text name) {
  return Request({POOL_TYPE::Atlas, std::string(DIR_PATH_ATLAS).append(name)}, kNow);
}

Engine::AudioClip* ResMgr::GetMusic(Text name) {
  return dynamic_cast<Engine::AudioClip*>(Request(Assets::MusicAt(name), kNow));
}

// Only this overload lowers the case of the name. GetMaterial("Gold") asks for "gold" under
// DIR_PATH_MATERIALS with an empty asset name, whereas the overload below takes its path as it is
// given.
Engine::Material* ResMgr::GetMaterial(Text name) {
  return GetMaterial(Engine::ToLower(name), {});
}

Engine::Material* ResMgr::GetMaterial(Text abPath, Text asset_name) {
  const Address address{POOL_TYPE::Materials, std::string(DIR_PATH_MATERIALS).append(abPath), std::string(asset_name)};
  return dynamic_cast<Engine::Material*>(Request(address, kNow));
}

Asset* ResMgr::GetController(Text path, Node*, Text asset_name) {
  return Request(Assets::InFolder(POOL_TYPE::Controller, "controller/", path).Named(asset_name), kNow);
}

Engine::VideoClip* ResMgr::LoadVideo(Text path, Engine::Callback<void(Engine::VideoClip*)> call_back, Text name) {
  const Engine::Ref clip = dynamic_cast<Engine::VideoClip*>(Request(At(POOL_TYPE::Video, path).Named(name), kNow));
  Assets::Tell(call_back, clip);
  return clip;
}

// Reads from the engine's built-in resources, not through a pool or a bundle. A missing text
// throws, unlike the other loads here, which answer with null.
std::string ResMgr::LoadText(Text path) {
  const auto* text = Engine::Resources::Load<Engine::TextAsset>(path);
  if (!text) throw Engine::NullReference("There is no built-in text \"" + std::string(path) + "\".");
  return text->Text();
}

// Picks one folder for the tag: the UI folder if AssetsUi knows it as a UI atlas, otherwise the
// low one if the device lacks texture compression and the low bundle is already downloaded,
// otherwise the high one. For a tag "hero" outside the UI, on a device without compression, the
// path is ATLAS_LOW_PATH plus "hero", or ATLAS_HIGH_PATH plus "hero" while the low bundle is
// absent.
void ResMgr::RequestSpriteAtlas(Text tag, AssetCallback action) {
  const auto isOnDevice = [&](const char* folder) {
    return AssetUpdateManager::IsAssetDownloaded(Assets::PoolTable::PackageOf(POOL_TYPE::SpriteAtlas),
                                                 Assets::BundleKey(std::string(folder).append(tag)), false);
  };
  const char* folder = ATLAS_HIGH_PATH;
  if (AssetsUi::Current().IsUiAtlas(tag)) {
    folder = ATLAS_UGUI;
  } else if (!TextureSupportCompress() && isOnDevice(ATLAS_LOW_PATH)) {
    folder = ATLAS_LOW_PATH;
  }
  // The lambda borrows `action` by reference, so it may only run before this method returns. That
  // holds because the atlas is loaded with kNow; a later load would need a copy.
  LoadSpriteAtlas(std::string(folder).append(tag), [&](Engine::SpriteAtlas* atlas) { action(atlas); });
}

void ResMgr::LoadSpriteAtlas(Text path, Engine::Callback<void(Engine::SpriteAtlas*)> call_back, Text name) {
  auto* atlas = dynamic_cast<Engine::SpriteAtlas*>(Request(At(POOL_TYPE::SpriteAtlas, path).Named(name), kNow));
  // The loading atlas is registered before the callback is told, so the callback already finds it
  // in AssetsUi. The comparison uses the path as the caller gave it, not the one in the address.
  if (atlas && path == AssetsUi::Current().LoadingAtlasPath()) AssetsUi::Current().AddLoadingAtlas(*atlas);
  Assets::Tell(call_back, atlas);
}

// The result says whether the request gave back an asset, not whether the icon was shown: a parent
// without a fitting component, or one that has asked for another icon since, doesn't change it.
bool ResMgr::LoadUGUIIcon(Text icon_name, Node* parent, Action, bool is_syn) {
  const Address address{POOL_TYPE::Texture, std::string(icon_name)};
  return Request(address, is_syn, DeliverIcon(address, parent, ShowUiIcon));
}

void ResMgr::LoadCityBubbleIcon(Text path, Text icon_name, Node* parent, Action, bool is_syn) {
  const Address address = At(POOL_TYPE::CityBubble, path).Named(icon_name);
  Request(address, is_syn, DeliverIcon(address, parent, ShowBubbleIcon));
}

void ResMgr::LoadView(Text path, NodeCallback call_back, Value param, Node* parent) {
  const Address address = At(POOL_TYPE::View, path);
  const auto deliver = [path = address.path, call_back, param, parent = Engine::Ref<Node>(parent)](Asset* original) {
    // A null parent is allowed and gives a view without one, but a parent that was given and has
    // been destroyed since stops the delivery. The callback is checked before anything is made, so
    // no view is left without someone to receive it.
    if (!original || (parent.WasSet() && !parent) || !Assets::IsUsable(call_back)) return;
    const Engine::Ref<Node> view = Assets::MakeInstance(GetPool(POOL_TYPE::View).get(), path, *original, parent);
    // The instance is made into a view first, so the callback gets it ready for use.
    AssetsUi::Current().MakeView(*view);
    call_back(param, view);
  };
  // The delivery returns silently on a null asset, so the failure is told here, once. If the asset
  // came but the parent was gone, the callback hears nothing.
  if (!Request(address, kNow, deliver)) Assets::Tell(call_back, param, nullptr);
}

// The view's name is used twice, in the path and in the asset's name. For viewName "Shop" and
// itemName "Row" the path is the View package followed by "/View/Shop", and the name is
// "Shop/Row".
Asset* ResMgr::LoadViewItem(Text viewName, Text itemName, AssetCallback callback) {
  const std::string path = std::string(Assets::PoolTable::PackageOf(POOL_TYPE::View)).append("/View/").append(viewName);
  const Engine::Ref<Asset> item =
      Request(At(POOL_TYPE::View, path).Named(std::string(viewName).append("/").append(itemName)), kNow);
  Assets::Tell(callback, item);
  return item;
}

void ResMgr::LoadFightGameAsset(int32_t resId, NodeCallback call_back, Value param, Node* parent) {
  FightGameAssets::Current().Load(resId, [resId, call_back, param, parent = Engine::Ref<Node>(parent)](bool isFound) {
    // The outcome is recorded before the early return, even if the parent is gone by now.
    // Otherwise UnloadFightGameResource wouldn't know of a resource that was found but never
    // shown, and couldn't release it.
    Assets::ResMgrState::Current().m_fightgame_resource_dict.Set(resId, isFound);
    if (!isFound || !parent || !Assets::IsUsable(call_back)) return;
    Node* instance = FightGameAssets::Current().Instantiate(resId);
    if (!instance) return;
    // The instance is placed and given its parent's layer before the callback sees it, so the
    // callback can change either without being overruled.
    PlaceUnder(*instance, *parent);
    AssetsUi::Current().LayerChanged(*instance, parent->Layer());
    call_back(param, instance);
  });
}

// Releases only what a load recorded as found. An id that was never loaded, is still on its way or
// wasn't found is ignored.
void ResMgr::UnloadFightGameResource(int32_t resId) {
  const bool* isFound = Assets::ResMgrState::Current().m_fightgame_resource_dict.Find(resId);
  if (isFound && *isFound) FightGameAssets::Current().Release(resId);
}

ResMgr::SafeLoadHandle ResMgr::SafeLoad(Text type, Text pkg_name, Text path, AssetCallback call_back, bool is_syn,
                                        Text asset_name, SafeLoadParam* last_load_param) {
  // The earlier load is cancelled before the new one starts, so its result can't arrive in
  // between. This matters most with is_syn, where the new delivery may run inside Load.
  if (last_load_param) last_load_param->Cancel();
  // The handle has to exist before Load is called, because the delivery goes through its Finish
  // and may come before Load returns. The lambda keeps its own copy of the handle, so a caller may
  // ignore the returned one.
  const SafeLoadHandle load = SafeLoadParam::Make(type, path, std::move(call_back));
  Load(
      type, pkg_name, path, [load](Asset* object) { load->Finish(object); }, is_syn, asset_name);
  return load;
}

ResMgr::SafeLoadHandle ResMgr::SafeLoadObj(ObjectPoolPro& obj_pro, Text path, NodeCallback call_back, Value param,
                                           Node* parent, bool is_syn, Text asset_name, SafeLoadParam* last_load_param) {
  const Address address = At(obj_pro.m_pool_key, path, asset_name);
  return SafeLoad(address.pool, obj_pro.m_pkg_name, address.path,
                  AddChildCallBack(obj_pro, address.path, parent, std::move(param), std::move(call_back)), is_syn,
                  address.name, last_load_param);
}

ResMgr::SafeLoadHandle ResMgr::SafeLoadMusic(Text name, AssetCallback callback) {
  const Address address = Assets::MusicAt(name);
  return SafeLoad(address.pool, address.Package(), address.path, std::move(callback), kLater);
}

// Shares the address form of LoadAsset, but doesn't fit the parent of an effect to the window
// afterwards.
ResMgr::SafeLoadHandle ResMgr::SafeLoadAsset(Text pool_key, Text path, NodeCallback call_back, Value param,
                                             Node* parent, SafeLoadParam* last_load_param, Text name, bool is_syn) {
  return RequestSafely(At(pool_key, path, name), is_syn, call_back, param, parent, last_load_param);
}

ResMgr::SafeLoadHandle ResMgr::SafeLoadMapAsset(Text path, NodeCallback call_back, Value param, Node* parent,
                                                SafeLoadParam* last_load_param, Text name) {
  return RequestSafely(At(POOL_TYPE::Map, path, name), kLater, call_back, param, parent, last_load_param);
}

ResMgr::SafeLoadHandle ResMgr::SafeLoadPrefab(Text path, NodeCallback call_back, Value param, Node* parent,
                                              SafeLoadParam* last_load_param, Text name) {
  return RequestSafely(At(POOL_TYPE::Prefab, path, name), kLater, call_back, param, parent, last_load_param);
}

// Unlike LoadLordNpc it uses the pool, and so the package, of the map's characters.
ResMgr::SafeLoadHandle ResMgr::SafeLoadLordNpc(Text name, NodeCallback call_back, Value param, Node* parent,
                                               bool low_level, SafeLoadParam* last_load_param) {
  // This load is made with kNow, unlike those of map assets and prefabs above, so the callback may
  // already have run when the caller gets the handle.
  return RequestSafely(Assets::CharacterAt(POOL_TYPE::SLGCharactor, name, low_level), kNow, call_back, param, parent,
                       last_load_param);
}
