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
// all when there is no such asset. `param` is any value and comes back unchanged. An empty object name is none.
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

  static inline std::string TEXTURE_PATH = "texture/";
  static inline std::string FontLoadPath = "prefab/ui/label_font";
  static inline int32_t m_max_load_num = 5;  // loads of one kind that one pool may have in flight
  static inline bool m_has_init = false;
  static inline bool IS_LOADING_DOWNLOAD = false;  // the scripts' own flag

  // Lifetime. Init needs the managers' node; StaticInit alone serves synchronous loads.
  static void Init();
  static void StaticInit();
  static void UnInit();
  static void InitAtlas();  // answers the engine's requests for atlases
  static void UnInitAtlas();

  // Resource level.
  static void InitResourceLevel();
  static void SwitchQualitySetting();
  static RESOURCE_LEVEL GetResourceLevel();
  static std::string GetResourceLevelPath();
  static bool IsLowProfileDevice() { return GetResourceLevel() == RESOURCE_LEVEL::low; }
  static bool IsMediumProfileDevice() { return GetResourceLevel() == RESOURCE_LEVEL::medium; }
  static bool IsHighProfileDevice() { return GetResourceLevel() == RESOURCE_LEVEL::high; }
  static std::string GetResPathByResLevel(bool low_level) { return low_level ? "low" : "high"; }

  // Names and paths.
  static std::string StringToLower(Text up);
  static std::string ReplaceString(Text raw, Text old_value, Text new_value);
  static std::string GetCardModelNameByCharacterName(Text c_name) { return std::string(c_name); }
  static std::string GetRPGBattleSceneModelNameBySceneName(Text name);  // up to the last "_"
  static std::string GetEffectFileName(Text effect_path);               // behind the last "_"
  static std::string GetEffectPath(Text eff_name);
  static std::string GetVideoLoadPath(Text full_name);
  static bool HasAssetKey(Text pkg_name, Text asset_name);

  // Pools. An unknown key changes nothing.
  static Engine::Dictionary<std::string, std::shared_ptr<ObjectPoolPro>> pool_dic();
  static Texts pool_keys();
  static std::shared_ptr<ObjectPoolPro> GetPool(Text pool_key);  // null for an unknown key
  static void SetPoolMaxMinSize(Text pool_key, int32_t max_size, int32_t min_size);
  static void SetPoolCanRemove(Text pool_key, bool can_remove);
  static void ClearAllUnusedObj(Text pool_key = {});  // without a key, of every pool
  static void AddDeleteCallback(Text type, DeleteCallback func);
  static void RemoveDeleteCallback(Text type, const DeleteCallback& func);
  static void PrintAllPoolData();

  // The core: gives the object when the pool has it after the call. Paths are taken as given.
  static Asset* Load(Text pool_key, Text pkg_name, Text path, AssetCallback call_back, bool is_syn,
                     Text asset_name = {});
  // The same, but on_failed runs once when the request ends without an asset: inside the call, or later.
  static Asset* Load(Text pool_key, Text pkg_name, Text path, AssetCallback call_back, bool is_syn, Text asset_name,
                     Action on_failed);
  // Starts the next missing stage of a request; the action runs when that stage has ended.
  static void UpdateObjPool(ObjectPoolPro& pool_pro, Text pkg_name, Text path, Text obj_path, Action call_back_func,
                            bool is_syn);
  static void PreLoadAssetAsyn(Text pool_key, Text pkg_name, Text path, Text asset_name, Action call_back_func);

  // Deliveries, and the loads that combine them with a pool.
  static AssetCallback AddChildCallBack(ObjectPoolPro& pro, Text path, Node* parent, Value param,
                                        NodeCallback call_back);
  static AssetCallback PreLoadedCallBack(Value param, ParamCallback call_back);
  static NodeCallback LoadAdaptEffect(NodeCallback call_back);
  static Node* GetObj(ObjectPoolPro& obj_pro, Text path, Text asset_name, NodeCallback call_back, Value param = {},
                      Node* parent = nullptr);
  static Node* InstantceCallBack(ObjectPoolPro& pro, Text path, Value param, NodeCallback call_back, Asset* obj,
                                 Node* parent = nullptr);
  static void PreLoadObj(ObjectPoolPro& obj_pro, Text path, ParamCallback call_back, Value param = {},
                         Text asset_name = {});
  static void LoadObj(ObjectPoolPro& obj_pro, Text path, NodeCallback call_back, Value param, Node* parent, bool is_syn,
                      Text asset_name = {});
  static void SplitTransLevel(Node* node);  // hides the child "high" on weaker devices
  static void SetLowProfile(Node* node);

  // An instance under the parent. Without a parent nothing is made and nobody is called.
  static void LoadPrefab(Text path, NodeCallback call_back, Value param, Node* parent, Text name = {});
  static void LoadGuideCharacter(Text path, NodeCallback call_back, Value param, Node* parent, Text name = {});
  static void LoadAsset(Text pool_key, Text path, NodeCallback call_back, Value param, Node* parent, Text name = {});
  static void LoadMapAsset(Text path, NodeCallback call_back, Value param, Node* parent, Text name = {});
  static void LoadWalkSoldier(Text path, NodeCallback call_back, Value param, Node* parent);
  static void LoadDungeonBasePrefab(Text path, NodeCallback call_back, Value param, Node* parent);
  static void LoadPrefabAsyn(Text path, NodeCallback call_back, Value param, Node* parent);
  static void LoadModel(Text name, NodeCallback call_back, Value param, Node* parent);
  static void LoadRPGModel(Text name, NodeCallback call_back, Value param, Node* parent);
  static void LoadSLGBattleModel(Text name, NodeCallback call_back, Value param, Node* parent);
  static void LoadDragon(Text name, NodeCallback call_back, Value param, Node* parent, bool low_level = false);
  static void LoadDragonAsyn(Text name, NodeCallback call_back, Value param, Node* parent);
  static void LoadLordNpc(Text name, NodeCallback call_back, Value param, Node* parent, bool low_level = false);
  static void LoadLordNpcAsyn(Text name, NodeCallback call_back, Value param, Node* parent, bool low_level = false);
  static void LoadEffect(Text effect_name, NodeCallback call_back, Value param, Node* parent, Text name = {});
  static void LoadEffectAsyn(Text effect_name, NodeCallback call_back, Value param, Node* parent, Text name = {});

  // An instance now or never: null, with an error in the log, when the template is not at hand.
  static Node* LoadScene(Text path, NodeCallback call_back, Value param = {});
  static Node* GetBattleScene(Text name, NodeCallback call_back, Value param = {}, bool low_level = false);
  static Node* GetRPGBattleScene(Text name, NodeCallback call_back, Value param = {}, bool low_level = false);
  static Node* GetDragon(Text name, NodeCallback call_back, Value param = {}, bool low_level = false);
  static Node* GetEffect(Text effect_name, NodeCallback call_back, Value param = {}, Node* parent = nullptr);

  // Into the pool, asynchronously.
  static void PreLoadAsset(Text pool_key, Text path, ParamCallback call_back, Value param = {});
  static void PreLoadMapAsset(Text path, ParamCallback call_back, Value param = {});
  static void PreLoadViewAsyn(Text path, ParamCallback call_back, Value param = {});
  static void PreLoadBattleSceneAsync(Text name, ParamCallback call_back, Value param = {}, bool low_level = false);
  static void PreLoadRPGBattleSceneAsync(Text name, ParamCallback call_back, Value param = {}, bool low_level = false);
  static void PreLoadEffectAsync(Text effect_name, ParamCallback call_back, Value param = {});
  static void PreLoadTextureAsync(Text texture_name, ParamCallback call_back, Value param = {});
  static void PreLoadSLGBattleModelAsyn(Text name, ParamCallback call_back, Value param = {});
  static void PreLoadLordNpcAsyn(Text name, ParamCallback call_back, Value param = {}, bool low_level = false);
  static void PreLoadDragonAsyn(Text name, ParamCallback call_back, Value param = {}, bool low_level = false);

  // The pooled object itself, or a plain copy of it.
  static void LoadObject(Text path, AssetCallback call_back, Text asset_name = {});
  static void LoadObjectInstantiate(Text path, CopyCallback call_back, Text asset_name = {});
  static void LoadCommonAssetObject(Text path, AssetCallback call_back, Text asset_name = {});
  static void LoadCommonAssetObjectInstantiate(Text path, CopyCallback call_back, Text asset_name = {});
  static void LoadMapData(Text path, AssetCallback call_back, Text asset_name = {});
  static void LoadObjectAsyn(Text path, AssetCallback call_back);

  // What is at hand now, else null.
  static Asset* LoadWalkPeople(Text path, AssetCallback call_back);  // calls back at once, also with null
  static Engine::Template* GetPrefab(Text path, AssetCallback call_back = {}, Text asset_name = {});
  static Asset* GetAtlas(Text name);
  static Engine::AudioClip* GetMusic(Text name);
  static Engine::Material* GetMaterial(Text name);
  static Engine::Material* GetMaterial(Text abPath, Text asset_name);
  static Asset* GetController(Text path, Node* go = nullptr, Text asset_name = {});
  static Engine::VideoClip* LoadVideo(Text path, Engine::Callback<void(Engine::VideoClip*)> call_back = {},
                                      Text name = {});
  static std::string LoadText(Text path);  // of the built-in resources; throws NullReference when there is none

  // Atlases call back at once, with null for one that is still downloading.
  static void RequestSpriteAtlas(Text tag, AssetCallback action);
  static void LoadSpriteAtlas(Text path, Engine::Callback<void(Engine::SpriteAtlas*)> call_back, Text name = {});

  // Icons go onto the parent's picture; the callback is never called. LoadUGUIIcon says whether the icon was at hand.
  static bool LoadUGUIIcon(Text icon_name, Node* parent, Action call_back = {}, bool is_syn = true);
  static void LoadCityBubbleIcon(Text path, Text icon_name, Node* parent, Action call_back = {}, bool is_syn = true);

  // A view that is not at hand calls back twice: at once with null, and later with its instance.
  static void LoadView(Text path, NodeCallback call_back, Value param = {}, Node* parent = nullptr);
  static Asset* LoadViewItem(Text viewName, Text itemName, AssetCallback callback = {});
  static bool CreateViewFromXml(Text /*path*/, AssetCallback /*callback*/) { return false; }

  static void LoadFightGameAsset(int32_t resId, NodeCallback call_back, Value param, Node* parent);
  static void UnloadFightGameResource(int32_t resId);

  // Loads that can be cancelled. Each cancels the earlier load that it is given.
  static SafeLoadHandle SafeLoad(Text type, Text pkg_name, Text path, AssetCallback call_back, bool is_syn,
                                 Text asset_name = {}, SafeLoadParam* last_load_param = nullptr);
  static SafeLoadHandle SafeLoadObj(ObjectPoolPro& obj_pro, Text path, NodeCallback call_back, Value param,
                                    Node* parent, bool is_syn, Text asset_name = {},
                                    SafeLoadParam* last_load_param = nullptr);
  static SafeLoadHandle SafeLoadMusic(Text name, AssetCallback callback);
  static SafeLoadHandle SafeLoadAsset(Text pool_key, Text path, NodeCallback call_back, Value param, Node* parent,
                                      SafeLoadParam* last_load_param = nullptr, Text name = {}, bool is_syn = false);
  static SafeLoadHandle SafeLoadMapAsset(Text path, NodeCallback call_back, Value param, Node* parent,
                                         SafeLoadParam* last_load_param = nullptr, Text name = {});
  static SafeLoadHandle SafeLoadPrefab(Text path, NodeCallback call_back, Value param, Node* parent,
                                       SafeLoadParam* last_load_param = nullptr, Text name = {});
  static SafeLoadHandle SafeLoadLordNpc(Text name, NodeCallback call_back, Value param, Node* parent,
                                        bool low_level = false, SafeLoadParam* last_load_param = nullptr);
  void SafeUnload(Text type, Text path);  // scripts call it on an instance

  // Releasing. A bundle stays while it is in use, on its pool's white list or being loaded.
  static void UnLoad(Text type, Text path);
  static void UnLoadView(Text path);
  static void UnLoadObject(Text path);
  static void UnLoadMapAsset(Text path);
  static void UnLoadMusic(Text name);
  static void UnLoadMaterial(Text name);  // with its "materials/"
  static void UnLoadIcon(Text icon_name);
  static void AsynUnloadIcon(Text icon_name);  // within ten frames
  static void UnLoadEffect(Text effect_name);
  static void UnLoadDragon(Text name, bool low_level = false);
  static void UnLoadLordNpc(Text name, bool low_level = false);
  static void UnLoadBattleScene(Text name, bool low_level = false);
  static void UnLoadRPGBattleScene(Text name, bool low_level = false);
  static void UnloadSLGCharator(Text name);

  static void SetWhiteList(Text type, Text path, bool add);
  static void SetPrefabWhiteList(Text path, bool add);
  static void SetWalkPeopleWhiteList(Text path, bool add);
  static void SetEffectWhiteList(Text effect_name, bool add);
  static void SetCharacterWhiteList(Text model_name, bool add);

  // Whether a pool evicts by itself when it grows past its maximum.
  static void SetObjCanRemove(Text type, bool can_remove) { SetPoolCanRemove(type, can_remove); }
  static void SetEffectCanRemove(bool can_remove) { SetObjCanRemove(POOL_TYPE::Effect, can_remove); }
  static void SetCharactorCanRemove(bool can_remove) { SetObjCanRemove(POOL_TYPE::Charactor, can_remove); }
  static void SetBattleSceneCanRemove(bool can_remove) { SetObjCanRemove(POOL_TYPE::BattleScene, can_remove); }
  static void SetSLGBattleCharactorCanRemove(bool can_remove) { SetObjCanRemove(POOL_TYPE::SLGCharactor, can_remove); }

  static void ClearObjList(Text type);
  static void ClearCharactorObjList() { ClearObjList(POOL_TYPE::Charactor); }
  static void ClearEffectObjList() { ClearObjList(POOL_TYPE::Effect); }
  static void ClearBattleSceneObjList() { ClearObjList(POOL_TYPE::BattleScene); }

  // The users of a bundle: the scene objects that keep it in its pool.
  static void AddLoadIcon(Node* obj, Text icon_name);
  static void RemoveLoadIcon(Node* obj, Text icon_name);
  static void AddLoadEffect(Node* obj, Text eff_name);
  static void RemoveLoadEffect(Node* obj, Text eff_name);
  static Node* AddChild(Text pool_key, Text path, Node* parent, Engine::Object* obj);  // a template or a node

  // Downloads ahead of need. Paths that no package lists are skipped.
  static void PreDownLoadAsset(Text pkg_name, Text path, int32_t priority = 0, bool need_suffix = true);
  static void PreDownLoadAssetList(Text pkg_name, const Texts& paths, int32_t priority, bool need_suffix);
  static void PreDownLoadCharacterList(const Texts& names);

  // The download list: the missing bundles that a screen waits for. The operations on lists begin a new one.
  static void BeginDownLoadAsset(Text pkg_name, Text path);
  static void BeginDownLoadAssetBundle(Text pkg_name, Text path);
  static void BeginDownLoadAssetList(Text pkg_name, const Texts& paths);
  static void BeginDownLoadMultiPkgAssetList(const Texts& pkg_names, const Texts& paths);
  static void BeginDownLoadCharacterList(const Texts& names);
  static int64_t GetDownLoadSize();
  static float GetPreDownLoadProgress();
  static int32_t GetAssetSize(Text pkg_name, Text path);
  static Texts GetPreDownloadDynIconList();

  static void Describe(Engine::TypeInfo<ResMgr>& type);
};
