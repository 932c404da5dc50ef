#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "assets/resources/PoolType.h"
#include "assets/resources/SafeLoadParam.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"
#include "engine/values/Value.h"

class ObjectPoolPro;

namespace Engine {
class Asset;
class AudioClip;
class Material;
class Node;
class SpriteAtlas;
class Template;
class VideoClip;
}  // namespace Engine

// Gets the game's assets by path and keeps them in named pools (POOL_TYPE, ObjectPoolPro).
//
// A path whose key its package lists ("ui/shop" is "ui%shop.assetbundle") comes from that bundle, which is downloaded
// first when it is missing; every other path is a built-in resource. All typed operations end in Load. A callback runs
// inside the call when everything is at hand, else in a later frame, even for a synchronous load; it does not run at
// all when there is no such asset. Operations that differ say so. `param` is any value and comes back unchanged. An
// empty object name is none.
//
//   ResMgr::LoadPrefab("UI/Shop/Item", [](Engine::Value, Engine::Node* item) { ... }, {}, parent);
class ResMgr {
 public:
  using Text = std::string_view;
  using Texts = std::vector<std::string>;
  using Asset = Engine::Asset;
  using Node = Engine::Node;
  using Value = Engine::Value;
  using SafeLoadParam = ::SafeLoadParam;
  using SafeLoadHandle = std::shared_ptr<SafeLoadParam>;

  using Action = Engine::Callback<void()>;
  using AssetCallback = Engine::Callback<void(Asset*)>;
  using CopyCallback = Engine::Callback<void(Engine::Object*)>;  // the copy of a template is a node
  using NodeCallback = Engine::Callback<void(Value param, Node*)>;
  using ParamCallback = Engine::Callback<void(Value param)>;
  using DeleteCallback = Engine::Callback<void(std::string objectPath)>;

  static constexpr const char* DIR_PATH_EFFECTS = "effects/";
  static constexpr const char* DIR_PATH_CHARACTOR = "character/";
  static constexpr const char* DIR_PATH_DRAGON = "character/";
  static constexpr const char* DIR_PATH_SLG_CHARACTOR = "SLG_Character/";
  static constexpr const char* DIR_PATH_BATTLE_SCENE = "scene/";
  static constexpr const char* DIR_PATH_ATLAS = "atlas/";
  static constexpr const char* DIR_PATH_MUSIC = "music/";
  static constexpr const char* DIR_PATH_MATERIALS = "materials/";
  static constexpr const char* DIR_PATH_SPRITEATLAS = "spriteatlas/";
  static constexpr const char* DIR_PATH_SKETCH = "character_sketch/";
  static constexpr const char* ATLAS_HIGH_PATH = "spriteatlas/high_quality/";
  static constexpr const char* ATLAS_LOW_PATH = "spriteatlas/low_quality/";
  static constexpr const char* ATLAS_UGUI = "spriteatlas/atlas_ugui/";
  static constexpr Engine::Vector3 hide_pos{-20000, -20000, -20000};  // where parked scene objects wait

  // The folder of built-in icons.
  static inline std::string TEXTURE_PATH = "texture/";
  // A path for scripts; nothing else reads it.
  static inline std::string FontLoadPath = "prefab/ui/label_font";
  static inline int32_t m_max_load_num = 5;  // loads of one kind that one pool may have in flight
  // The manager is ready for use.
  static inline bool m_has_init = false;
  static inline bool IS_LOADING_DOWNLOAD = false;  // the scripts' own flag

  // Gets the pools and the downloads ready. The program calls it.
  static void Init();
  // Gets the pools ready, without downloads. The program calls it.
  static void StaticInit();
  // Forgets the white lists of all pools and releases all that UnLoad would, shown windows, too. The program calls it.
  static void UnInit();
  // Answers the requests of templates for their atlases. The program calls it.
  static void InitAtlas();
  // Ends what InitAtlas began.
  static void UnInitAtlas();

  // Sets the device's level by how strong it is. The program calls it.
  static void InitResourceLevel();
  // Sets Engine.Device.qualityLevel, which only scripts read: 0 for a device of the highest level, 2 for the lowest.
  static void SwitchQualitySetting();
  // How strong the device is. Loads don't choose simpler assets by it; some of them have a parameter `low_level`.
  static RESOURCE_LEVEL GetResourceLevel();
  // The folder of the assets: "high".
  static std::string GetResourceLevelPath();
  // Whether the device is of the lowest level.
  static bool IsLowProfileDevice() { return GetResourceLevel() == RESOURCE_LEVEL::low; }
  // Whether the device is of the middle level.
  static bool IsMediumProfileDevice() { return GetResourceLevel() == RESOURCE_LEVEL::medium; }
  // Whether the device is of the highest level.
  static bool IsHighProfileDevice() { return GetResourceLevel() == RESOURCE_LEVEL::high; }
  // The folder of the simpler assets, "low", or that of the others, "high".
  static std::string GetResPathByResLevel(bool low_level) { return low_level ? "low" : "high"; }

  // The text in lower case.
  static std::string StringToLower(Text up);
  // The text with each occurrence of a part replaced.
  static std::string ReplaceString(Text raw, Text old_value, Text new_value);
  // The name itself.
  static std::string GetCardModelNameByCharacterName(Text c_name) { return std::string(c_name); }
  // The name up to its last "_", as the bundles of card battles' scenes are called.
  static std::string GetRPGBattleSceneModelNameBySceneName(Text name);
  // The name behind its last "_". GetEffect and PreLoadEffectAsync take the template of that name, LoadEffect doesn't.
  static std::string GetEffectFileName(Text effect_path);
  // Where the effect of that name is looked for.
  static std::string GetEffectPath(Text eff_name);
  // Where the file of a video is, or will be once it is downloaded; "" for one that its package doesn't list.
  static std::string GetVideoLoadPath(Text full_name);
  // Whether a content package lists such a file, on the device or not.
  static bool HasAssetKey(Text pkg_name, Text asset_name);

  // All pools by their keys.
  static Engine::Dictionary<std::string, std::shared_ptr<ObjectPoolPro>> pool_dic();
  // The keys of all pools.
  static Texts pool_keys();
  // The pool of a key such as POOL_TYPE.Prefab, or nil.
  static std::shared_ptr<ObjectPoolPro> GetPool(Text pool_key);
  // How many assets the pool keeps before it releases unused ones, and how many ClearAllUnusedObj leaves.
  static void SetPoolMaxMinSize(Text pool_key, int32_t max_size, int32_t min_size);
  // The same as SetObjCanRemove.
  static void SetPoolCanRemove(Text pool_key, bool can_remove);
  // Releases the bundles that nobody uses, until the pool is at its minimum. Without a key all pools do so. Who got an
  // asset itself, as LoadObject hands it over, doesn't count as its user, nor do hidden copies, which are destroyed; in
  // the pool of the world map they count.
  static void ClearAllUnusedObj(Text pool_key = {});
  // Calls the function with the path of each asset that the pool releases.
  static void AddDeleteCallback(Text type, DeleteCallback func);
  // Removes a function that AddDeleteCallback was given.
  static void RemoveDeleteCallback(Text type, const DeleteCallback& func);
  // Writes what all pools hold into a new file "ObjectPoolInfo_...txt" of the data folder.
  static void PrintAllPoolData();

  // Loads an asset of a package into a pool and hands it to the callback. Returns it when it is at hand now. `is_syn`
  // false spreads the work over frames. Most scripts take one of the typed operations below.
  static Asset* Load(Text pool_key, Text pkg_name, Text path, AssetCallback call_back, bool is_syn,
                     Text asset_name = {});
  // The same, but on_failed runs once when the request ends without an asset: inside the call, or later.
  static Asset* Load(Text pool_key, Text pkg_name, Text path, AssetCallback call_back, bool is_syn, Text asset_name,
                     Action on_failed);
  // Starts the next missing stage of a request; the action runs when that stage has ended.
  static void UpdateObjPool(ObjectPoolPro& pool_pro, Text pkg_name, Text path, Text obj_path, Action call_back_func,
                            bool is_syn);
  // Takes an asset out of a bundle that the pool has open, over several frames, then calls the function. Without such a
  // bundle it calls nobody; a missing file is downloaded.
  static void PreLoadAssetAsyn(Text pool_key, Text pkg_name, Text path, Text asset_name, Action call_back_func);

  // A function for Load that puts a copy of the template under the parent and calls `call_back` with `param` and the
  // copy.
  static AssetCallback AddChildCallBack(ObjectPoolPro& pro, Text path, Node* parent, Value param,
                                        NodeCallback call_back);
  // A function for Load that calls `call_back` with `param` and drops the asset.
  static AssetCallback PreLoadedCallBack(Value param, ParamCallback call_back);
  // A function for the loads of effects that sorts the effect into its window before it calls yours.
  static NodeCallback LoadAdaptEffect(NodeCallback call_back);
  // A copy of a template under the parent, now or never: nil when it isn't at hand.
  static Node* GetObj(ObjectPoolPro& obj_pro, Text path, Text asset_name, NodeCallback call_back, Value param = {},
                      Node* parent = nullptr);
  // A copy of a loaded template under the parent, handed to `call_back` with `param`.
  static Node* InstantceCallBack(ObjectPoolPro& pro, Text path, Value param, NodeCallback call_back, Asset* obj,
                                 Node* parent = nullptr);
  // Loads an asset into a pool over several frames, then calls the function with `param`.
  static void PreLoadObj(ObjectPoolPro& obj_pro, Text path, ParamCallback call_back, Value param = {},
                         Text asset_name = {});
  // Puts a copy of a template under the parent and calls `call_back` with `param` and the copy.
  static void LoadObj(ObjectPoolPro& obj_pro, Text path, NodeCallback call_back, Value param, Node* parent, bool is_syn,
                      Text asset_name = {});
  // Hides the child "high" of a node, unless the device is of the highest level.
  static void SplitTransLevel(Node* node);
  // Stops the animators of a node and all below it, and removes their particles. It does so on any device.
  static void SetLowProfile(Node* node);

  // Puts a copy of a template under the parent and calls `call_back` with `param` and the copy: inside the call when
  // all is on the device, later when a download comes first, and never when there is no such template. Without a parent
  // nothing is made. `name` picks one template of a bundle that has several.
  static void LoadPrefab(Text path, NodeCallback call_back, Value param, Node* parent, Text name = {});
  // LoadPrefab for the characters of guides.
  static void LoadGuideCharacter(Text path, NodeCallback call_back, Value param, Node* parent, Text name = {});
  // LoadPrefab with a pool of your choice, such as POOL_TYPE.Effect.
  static void LoadAsset(Text pool_key, Text path, NodeCallback call_back, Value param, Node* parent, Text name = {});
  // LoadPrefab for things of the world map.
  static void LoadMapAsset(Text path, NodeCallback call_back, Value param, Node* parent, Text name = {});
  // LoadPrefab for soldiers that walk about.
  static void LoadWalkSoldier(Text path, NodeCallback call_back, Value param, Node* parent);
  // LoadPrefab for scenes of dungeons, which are simplified on weak devices.
  static void LoadDungeonBasePrefab(Text path, NodeCallback call_back, Value param, Node* parent);
  // LoadPrefab, spread over several frames.
  static void LoadPrefabAsyn(Text path, NodeCallback call_back, Value param, Node* parent);
  // LoadPrefab for a character, by its name.
  static void LoadModel(Text name, NodeCallback call_back, Value param, Node* parent);
  // LoadPrefab for a character of the card battle, by its name.
  static void LoadRPGModel(Text name, NodeCallback call_back, Value param, Node* parent);
  // LoadPrefab for a character of the map battle, by its name.
  static void LoadSLGBattleModel(Text name, NodeCallback call_back, Value param, Node* parent);
  // LoadPrefab for a dragon, by its name. `low_level` takes the simpler one.
  static void LoadDragon(Text name, NodeCallback call_back, Value param, Node* parent, bool low_level = false);
  // LoadDragon, spread over several frames.
  static void LoadDragonAsyn(Text name, NodeCallback call_back, Value param, Node* parent);
  // LoadPrefab for a character, by its name. `low_level` takes the simpler one.
  static void LoadLordNpc(Text name, NodeCallback call_back, Value param, Node* parent, bool low_level = false);
  // LoadLordNpc, spread over several frames.
  static void LoadLordNpcAsyn(Text name, NodeCallback call_back, Value param, Node* parent, bool low_level = false);
  // LoadPrefab for a particle effect, which is sorted into the parent's window. `effect_name` is the bundle and `name`
  // the template in it.
  static void LoadEffect(Text effect_name, NodeCallback call_back, Value param, Node* parent, Text name = {});
  // LoadEffect, spread over several frames.
  static void LoadEffectAsyn(Text effect_name, NodeCallback call_back, Value param, Node* parent, Text name = {});

  // A copy of a scene's template at the top of the scene, now or never: nil, with an error in the log, when it isn't at
  // hand. The callback gets the same, so nil, too.
  static Node* LoadScene(Text path, NodeCallback call_back, Value param = {});
  // A copy of a battle's scene, by its name, now or never. `low_level` takes the simpler one.
  static Node* GetBattleScene(Text name, NodeCallback call_back, Value param = {}, bool low_level = false);
  // A copy of a card battle's scene, by its name, now or never. `low_level` takes the simpler one.
  static Node* GetRPGBattleScene(Text name, NodeCallback call_back, Value param = {}, bool low_level = false);
  // A copy of a dragon, by its name, now or never. `low_level` takes the simpler one.
  static Node* GetDragon(Text name, NodeCallback call_back, Value param = {}, bool low_level = false);
  // A copy of a particle effect, now or never. `effect_name` is the bundle; GetEffectFileName gives the template in it.
  static Node* GetEffect(Text effect_name, NodeCallback call_back, Value param = {}, Node* parent = nullptr);

  // Loads an asset into a pool over several frames, so that a later load of it is quick, then calls the function with
  // `param`; not when that fails.
  static void PreLoadAsset(Text pool_key, Text path, ParamCallback call_back, Value param = {});
  // PreLoadAsset for things of the world map.
  static void PreLoadMapAsset(Text path, ParamCallback call_back, Value param = {});
  // PreLoadAsset for windows.
  static void PreLoadViewAsyn(Text path, ParamCallback call_back, Value param = {});
  // PreLoadAsset for a battle's scene, by its name.
  static void PreLoadBattleSceneAsync(Text name, ParamCallback call_back, Value param = {}, bool low_level = false);
  // PreLoadAsset for a card battle's scene, by its name.
  static void PreLoadRPGBattleSceneAsync(Text name, ParamCallback call_back, Value param = {}, bool low_level = false);
  // PreLoadAsset for GetEffect. For LoadEffect take PreLoadAsset(POOL_TYPE.Effect, GetEffectPath(name)).
  static void PreLoadEffectAsync(Text effect_name, ParamCallback call_back, Value param = {});
  // PreLoadAsset for an icon, by its name.
  static void PreLoadTextureAsync(Text texture_name, ParamCallback call_back, Value param = {});
  // PreLoadAsset for a character of the map battle, by its name.
  static void PreLoadSLGBattleModelAsyn(Text name, ParamCallback call_back, Value param = {});
  // PreLoadAsset for a character, by its name.
  static void PreLoadLordNpcAsyn(Text name, ParamCallback call_back, Value param = {}, bool low_level = false);
  // PreLoadAsset for a dragon, by its name. That of a bundle is taken, too, but then the function is only called when
  // the bundle has a template of the same name.
  static void PreLoadDragonAsyn(Text name, ParamCallback call_back, Value param = {}, bool low_level = false);

  // Hands the asset at that path to the callback: a material, a template, a texture. It is shared: don't change it.
  static void LoadObject(Text path, AssetCallback call_back, Text asset_name = {});
  // Hands a copy of the asset at that path to the callback, which you destroy when you are done. That of a template is
  // a node at the top of the scene.
  static void LoadObjectInstantiate(Text path, CopyCallback call_back, Text asset_name = {});
  // LoadObject with a pool for what many screens use.
  static void LoadCommonAssetObject(Text path, AssetCallback call_back, Text asset_name = {});
  // LoadObjectInstantiate with a pool for what many screens use.
  static void LoadCommonAssetObjectInstantiate(Text path, CopyCallback call_back, Text asset_name = {});
  // LoadObject for the data files of the world map.
  static void LoadMapData(Text path, AssetCallback call_back, Text asset_name = {});
  // LoadObject, spread over several frames.
  static void LoadObjectAsyn(Text path, AssetCallback call_back);

  // The template of a townsman, now or never. The callback gets it at once, or nil.
  static Asset* LoadWalkPeople(Text path, AssetCallback call_back);
  // The template at that path when it is at hand now, else nil.
  static Engine::Template* GetPrefab(Text path, AssetCallback call_back = {}, Text asset_name = {});
  // Always nil, because POOL_TYPE::Atlas has no pool. LoadSpriteAtlas gives atlases.
  static Asset* GetAtlas(Text name);
  // The sound of that name when it is at hand now, else nil.
  static Engine::AudioClip* GetMusic(Text name);
  // The material of that name when it is at hand now, else nil.
  static Engine::Material* GetMaterial(Text name);
  // A material of a bundle below "materials/" when it is at hand now, else nil.
  static Engine::Material* GetMaterial(Text abPath, Text asset_name);
  // The animation controller of that name when it is at hand now, else nil. The node has no effect.
  static Asset* GetController(Text path, Node* go = nullptr, Text asset_name = {});
  // The video at that path when it is at hand now, else nil. The callback gets it at once, or nil.
  static Engine::VideoClip* LoadVideo(Text path, Engine::Callback<void(Engine::VideoClip*)> call_back = {},
                                      Text name = {});
  // The content of a built-in text file. A missing one is an error.
  static std::string LoadText(Text path);

  // Hands the atlas of that name to the callback at once, or nil when it isn't at hand.
  static void RequestSpriteAtlas(Text tag, AssetCallback action);
  // Hands the atlas at that path to the callback at once, or nil when it isn't at hand.
  static void LoadSpriteAtlas(Text path, Engine::Callback<void(Engine::SpriteAtlas*)> call_back, Text name = {});

  // Shows an icon, by its name, on the image of the parent node, and returns whether it was at hand. A built-in icon
  // goes by its path, with TEXTURE_PATH. The callback is never called. Of several icons for one node the last shows.
  static bool LoadUGUIIcon(Text icon_name, Node* parent, Action call_back = {}, bool is_syn = true);
  // Shows an icon of a bundle on the parent node, which has a sprite in the scene or an image. The callback is never
  // called.
  static void LoadCityBubbleIcon(Text path, Text icon_name, Node* parent, Action call_back = {}, bool is_syn = true);

  // Puts a copy of a window's template under the parent. When it isn't at hand the callback gets nil at once, and the
  // copy later if a download brings it.
  static void LoadView(Text path, NodeCallback call_back, Value param = {}, Node* parent = nullptr);
  // A template that belongs to a window, when it is at hand now, else nil. The callback gets the same at once.
  static Asset* LoadViewItem(Text viewName, Text itemName, AssetCallback callback = {});
  // Has no effect and gives false.
  static bool CreateViewFromXml(Text /*path*/, AssetCallback /*callback*/) { return false; }

  // Puts a copy of a fight game's asset under the parent, by its number in the table of resources.
  static void LoadFightGameAsset(int32_t resId, NodeCallback call_back, Value param, Node* parent);
  // Gives up a use of a fight game's asset, by its number in the table of resources.
  static void UnloadFightGameResource(int32_t resId);

  // Like Load, but returns a handle whose Cancel calls it off. It also calls off the earlier load that you pass, so
  // that only the last of several shows.
  static SafeLoadHandle SafeLoad(Text type, Text pkg_name, Text path, AssetCallback call_back, bool is_syn,
                                 Text asset_name = {}, SafeLoadParam* last_load_param = nullptr);
  // Like LoadObj, with a handle as SafeLoad returns it.
  static SafeLoadHandle SafeLoadObj(ObjectPoolPro& obj_pro, Text path, NodeCallback call_back, Value param,
                                    Node* parent, bool is_syn, Text asset_name = {},
                                    SafeLoadParam* last_load_param = nullptr);
  // Loads a sound, with a handle as SafeLoad returns it.
  static SafeLoadHandle SafeLoadMusic(Text name, AssetCallback callback);
  // Like LoadAsset, with a handle as SafeLoad returns it, but spread over several frames unless `is_syn` is true.
  static SafeLoadHandle SafeLoadAsset(Text pool_key, Text path, NodeCallback call_back, Value param, Node* parent,
                                      SafeLoadParam* last_load_param = nullptr, Text name = {}, bool is_syn = false);
  // Like LoadMapAsset, with a handle as SafeLoad returns it, but spread over several frames.
  static SafeLoadHandle SafeLoadMapAsset(Text path, NodeCallback call_back, Value param, Node* parent,
                                         SafeLoadParam* last_load_param = nullptr, Text name = {});
  // Like LoadPrefab, with a handle as SafeLoad returns it, but spread over several frames.
  static SafeLoadHandle SafeLoadPrefab(Text path, NodeCallback call_back, Value param, Node* parent,
                                       SafeLoadParam* last_load_param = nullptr, Text name = {});
  // Like LoadLordNpc, with a handle as SafeLoad returns it, but from the package of the map battle's characters.
  static SafeLoadHandle SafeLoadLordNpc(Text name, NodeCallback call_back, Value param, Node* parent,
                                        bool low_level = false, SafeLoadParam* last_load_param = nullptr);
  // UnLoad that first calls off the loads of that path which have a handle. Call it on an instance:
  // ResMgr():SafeUnload(type, path).
  void SafeUnload(Text type, Text path);

  // Releases the asset at that path from a pool, and destroys its hidden copies. Nothing happens while an active node
  // uses it, in the pool of the world map even a hidden one. The pool of windows releases at once.
  static void UnLoad(Text type, Text path);
  // Releases a window's template, and destroys all copies of it, even those that are shown.
  static void UnLoadView(Text path);
  // Releases what LoadObject and LoadPrefab have loaded from that path. It stays while a copy of LoadPrefab's is shown;
  // an asset of LoadObject's is lost to whoever still shows it.
  static void UnLoadObject(Text path);
  // Releases a thing of the world map; it stays while it is in use.
  static void UnLoadMapAsset(Text path);
  // Releases a sound, even while it is in use.
  static void UnLoadMusic(Text name);
  // Releases a material, by its name with "materials/" in front, even while it is in use.
  static void UnLoadMaterial(Text name);
  // Releases an icon, by its name or the path of a built-in one; it stays while an active node shows it.
  static void UnLoadIcon(Text icon_name);
  // UnLoadIcon within the next ten frames.
  static void AsynUnloadIcon(Text icon_name);
  // Releases a particle effect; it stays while a copy is shown.
  static void UnLoadEffect(Text effect_name);
  // Releases a dragon; it stays while a copy is shown.
  static void UnLoadDragon(Text name, bool low_level = false);
  // Releases a character; it stays while a copy is shown.
  static void UnLoadLordNpc(Text name, bool low_level = false);
  // Releases a battle's scene; it stays while a copy is shown.
  static void UnLoadBattleScene(Text name, bool low_level = false);
  // Releases a card battle's scene; it stays while a copy is shown.
  static void UnLoadRPGBattleScene(Text name, bool low_level = false);
  // Releases a character of the map battle; it stays while a copy is shown.
  static void UnloadSLGCharator(Text name);

  // With `add` true the asset at that path is never released, with false it may be again.
  static void SetWhiteList(Text type, Text path, bool add);
  // SetWhiteList for what LoadPrefab and LoadObject load.
  static void SetPrefabWhiteList(Text path, bool add);
  // SetWhiteList for townspeople.
  static void SetWalkPeopleWhiteList(Text path, bool add);
  // SetWhiteList for a particle effect, by its name.
  static void SetEffectWhiteList(Text effect_name, bool add);
  // SetWhiteList for a character, by its name.
  static void SetCharacterWhiteList(Text model_name, bool add);

  // Whether a pool releases unused assets by itself when it is full.
  static void SetObjCanRemove(Text type, bool can_remove) { SetPoolCanRemove(type, can_remove); }
  // Whether the pool of effects releases unused ones by itself when it is full.
  static void SetEffectCanRemove(bool can_remove) { SetObjCanRemove(POOL_TYPE::Effect, can_remove); }
  // Whether the pool of characters releases unused ones by itself when it is full.
  static void SetCharactorCanRemove(bool can_remove) { SetObjCanRemove(POOL_TYPE::Charactor, can_remove); }
  // Whether the pool of battle scenes releases unused ones by itself when it is full.
  static void SetBattleSceneCanRemove(bool can_remove) { SetObjCanRemove(POOL_TYPE::BattleScene, can_remove); }
  // Whether the pool of the map battle's characters releases unused ones by itself when it is full.
  static void SetSLGBattleCharactorCanRemove(bool can_remove) { SetObjCanRemove(POOL_TYPE::SLGCharactor, can_remove); }

  // Does what UnLoad does with all that a pool holds, but spares windows that are shown and sounds that are playing.
  static void ClearObjList(Text type);
  // Releases all characters that aren't shown, and destroys their hidden copies.
  static void ClearCharactorObjList() { ClearObjList(POOL_TYPE::Charactor); }
  // Releases all effects that aren't shown, and destroys their hidden copies.
  static void ClearEffectObjList() { ClearObjList(POOL_TYPE::Effect); }
  // Releases all battle scenes that aren't shown, and destroys their hidden copies.
  static void ClearBattleSceneObjList() { ClearObjList(POOL_TYPE::BattleScene); }

  // Keeps an icon in its pool as long as the node is active.
  static void AddLoadIcon(Node* obj, Text icon_name);
  // Ends what AddLoadIcon began.
  static void RemoveLoadIcon(Node* obj, Text icon_name);
  // Keeps an effect in its pool as long as the node is active; a hidden node is destroyed with it. `eff_name` is its
  // path, as GetEffectPath gives it.
  static void AddLoadEffect(Node* obj, Text eff_name);
  // Ends what AddLoadEffect began.
  static void RemoveLoadEffect(Node* obj, Text eff_name);
  // Puts a copy of a template or node under the parent, and counts it as a user of the asset at that path.
  static Node* AddChild(Text pool_key, Text path, Node* parent, Engine::Object* obj);

  // Downloads a bundle of a package in advance, in the background. One that no package lists is passed over. A greater
  // `priority` comes first. Without `need_suffix` the path is that of any file, with its extension.
  static void PreDownLoadAsset(Text pkg_name, Text path, int32_t priority = 0, bool need_suffix = true);
  // PreDownLoadAsset for several files.
  static void PreDownLoadAssetList(Text pkg_name, const Texts& paths, int32_t priority, bool need_suffix);
  // PreDownLoadAsset for several characters, by their names.
  static void PreDownLoadCharacterList(const Texts& names);

  // Downloads a file that a screen waits for. GetPreDownLoadProgress tells how far that is.
  static void BeginDownLoadAsset(Text pkg_name, Text path);
  // Downloads a bundle that a screen waits for.
  static void BeginDownLoadAssetBundle(Text pkg_name, Text path);
  // Downloads the bundles that a screen waits for, and begins a new list of them.
  static void BeginDownLoadAssetList(Text pkg_name, const Texts& paths);
  // BeginDownLoadAssetList for bundles of several packages; the two lists belong together.
  static void BeginDownLoadMultiPkgAssetList(const Texts& pkg_names, const Texts& paths);
  // Downloads the characters that a screen waits for, by their names, and begins a new list of them.
  static void BeginDownLoadCharacterList(const Texts& names);
  // How many bytes the files of the list have, with those that have come meanwhile.
  static int64_t GetDownLoadSize();
  // How much of the list is there, from 0 to 1.
  static float GetPreDownLoadProgress();
  // The size of a file in bytes, as its package lists it.
  static int32_t GetAssetSize(Text pkg_name, Text path);
  // The icons that are worth downloading in advance.
  static Texts GetPreDownloadDynIconList();

  static void Describe(Engine::TypeInfo<ResMgr>& type);
};
