/*
 * Registers the asset classes with the engine's class registry, member by member, under string
 * names. DescribeAssetResources adds the classes, and ResMgr::Describe passes one type object
 * through six helpers, each of which adds a group of methods. A pointer to a function does not
 * carry the default arguments of its C++ declaration, so Defaults states them here, for the last
 * parameters of a method. Whoever changes a signature must therefore check its Defaults as well,
 * and whoever renames a member must decide whether its string changes too.
 */
#include "assets/module.h"

#include "assets/pools/ObjectPoolPro.h"
#include "assets/resources/DynamicLoadHelp.h"
#include "assets/resources/ResMgr.h"
#include "engine/content/Template.h"
#include "engine/media/AudioClip.h"
#include "engine/media/VideoClip.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/values/TypeInfo.h"

using Engine::Pick;
using Engine::TypeInfo;

namespace {

using ResMgrInfo = TypeInfo<ResMgr>;

// Covers the settings, start and end of ResMgr, the resource level, the name helpers and the
// upkeep of whole pools. What concerns a single asset is registered by the helpers below.
void DescribePoolAdministration(ResMgrInfo& type) {
  type.Field<&ResMgr::m_max_load_num>("m_max_load_num");
  type.Field<&ResMgr::m_has_init>("m_has_init");
  type.Field<&ResMgr::IS_LOADING_DOWNLOAD>("IS_LOADING_DOWNLOAD");
  type.Field<&ResMgr::TEXTURE_PATH>("TEXTURE_PATH");
  type.Field<&ResMgr::FontLoadPath>("FontLoadPath");
  // Property returns the type description again, so the two calls can be chained.
  type.Property<&ResMgr::pool_dic>("pool_dic").Property<&ResMgr::pool_keys>("pool_keys");
  type.Method<&ResMgr::Init>("Init");
  type.Method<&ResMgr::StaticInit>("StaticInit");
  type.Method<&ResMgr::UnInit>("UnInit");
  type.Method<&ResMgr::InitAtlas>("InitAtlas");
  type.Method<&ResMgr::UnInitAtlas>("UnInitAtlas");
  type.Method<&ResMgr::InitResourceLevel>("InitResourceLevel");
  type.Method<&ResMgr::SwitchQualitySetting>("SwitchQualitySetting");
  type.Method<&ResMgr::GetResourceLevel>("GetResourceLevel");
  type.Method<&ResMgr::GetResourceLevelPath>("GetResourceLevelPath");
  type.Method<&ResMgr::IsLowProfileDevice>("IsLowProfileDevice");
  type.Method<&ResMgr::IsMediumProfileDevice>("IsMediumProfileDevice");
  type.Method<&ResMgr::IsHighProfileDevice>("IsHighProfileDevice");
  type.Method<&ResMgr::GetResPathByResLevel>("GetResPathByResLevel");
  type.Method<&ResMgr::StringToLower>("StringToLower");
  type.Method<&ResMgr::ReplaceString>("ReplaceString");
  type.Method<&ResMgr::GetCardModelNameByCharacterName>("GetCardModelNameByCharacterName");
  type.Method<&ResMgr::GetRPGBattleSceneModelNameBySceneName>("GetRPGBattleSceneModelNameBySceneName");
  type.Method<&ResMgr::GetEffectFileName>("GetEffectFileName");
  type.Method<&ResMgr::GetEffectPath>("GetEffectPath");
  type.Method<&ResMgr::GetVideoLoadPath>("GetVideoLoadPath");
  type.Method<&ResMgr::HasAssetKey>("HasAssetKey");
  type.Method<&ResMgr::SetPoolMaxMinSize>("SetPoolMaxMinSize");
  // Only the last argument may be left out, and it is then false. SetPoolMaxMinSize above has no
  // defaults, so its callers give every argument.
  type.Method<&ResMgr::SetPoolCanRemove>("SetPoolCanRemove").Defaults(false);
  type.Method<&ResMgr::ClearAllUnusedObj>("ClearAllUnusedObj").Defaults("");
  type.Method<&ResMgr::AddDeleteCallback>("AddDeleteCallback");
  type.Method<&ResMgr::RemoveDeleteCallback>("RemoveDeleteCallback");
  type.Method<&ResMgr::PrintAllPoolData>("PrintAllPoolData");
}

// Holds the general loads, the callbacks that go with them, and the Safe family, whose loads can
// be cancelled.
void DescribeLoadCore(ResMgrInfo& type) {
  using Text = ResMgr::Text;
  // Pick selects the Load with exactly this signature. Its three defaults belong to the last three
  // parameters: nullptr for the AssetCallback, false for the bool and "" for the final Text. A
  // caller must therefore give at least the first three texts.
  type.Method<Pick<Engine::Asset*(Text, Text, Text, ResMgr::AssetCallback, bool, Text)>(&ResMgr::Load)>("Load")
      .Defaults(nullptr, false, "");
  type.Method<&ResMgr::UpdateObjPool>("UpdateObjPool").Defaults(nullptr, false);
  type.Method<&ResMgr::PreLoadAssetAsyn>("PreLoadAssetAsyn").Defaults("", nullptr);
  type.Method<&ResMgr::AddChildCallBack>("AddChildCallBack").Defaults(nullptr, nullptr, nullptr);
  type.Method<&ResMgr::PreLoadedCallBack>("PreLoadedCallBack").Defaults(nullptr, nullptr);
  type.Method<&ResMgr::LoadAdaptEffect>("LoadAdaptEffect").Defaults(nullptr);
  // Defaults are matched by position, so the "" belongs to the fourth parameter from the end and
  // the three nullptr values follow it. Reordering them would give a parameter a value of the
  // wrong kind.
  type.Method<&ResMgr::GetObj>("GetObj").Defaults("", nullptr, nullptr, nullptr);
  type.Method<&ResMgr::InstantceCallBack>("InstantceCallBack").Defaults(nullptr);
  type.Method<&ResMgr::PreLoadObj>("PreLoadObj").Defaults(nullptr, nullptr, "");
  type.Method<&ResMgr::LoadObj>("LoadObj").Defaults(nullptr, nullptr, nullptr, false, "");
  type.Method<&ResMgr::SplitTransLevel>("SplitTransLevel");
  type.Method<&ResMgr::SetLowProfile>("SetLowProfile");
  // These are the defaults of Load with one more nullptr at the end. SafeLoadObj stands to LoadObj
  // in the same way, so a parameter added to a plain load shifts the positions in its Safe form,
  // too.
  type.Method<&ResMgr::SafeLoad>("SafeLoad").Defaults(nullptr, false, "", nullptr);
  type.Method<&ResMgr::SafeLoadObj>("SafeLoadObj").Defaults(nullptr, nullptr, nullptr, false, "", nullptr);
  type.Method<&ResMgr::SafeLoadMusic>("SafeLoadMusic").Defaults(nullptr);
  // Does not follow LoadAsset with one value added at the end: it has four nullptr values instead
  // of three, and a false after the "". Arguments cannot be carried over from LoadAsset by
  // position alone.
  type.Method<&ResMgr::SafeLoadAsset>("SafeLoadAsset").Defaults(nullptr, nullptr, nullptr, nullptr, "", false);
  type.Method<&ResMgr::SafeLoadMapAsset>("SafeLoadMapAsset").Defaults(nullptr, nullptr, nullptr, nullptr, "");
  type.Method<&ResMgr::SafeLoadPrefab>("SafeLoadPrefab").Defaults(nullptr, nullptr, nullptr, nullptr, "");
  type.Method<&ResMgr::SafeLoadLordNpc>("SafeLoadLordNpc").Defaults(nullptr, nullptr, nullptr, false, nullptr);
  // Stands with the Safe loads because it cancels their handles before it unloads. It has no
  // defaults: both pool and path are needed to build the key under which the handles are
  // registered.
  type.Method<&ResMgr::SafeUnload>("SafeUnload");
}

// Groups the loads of prefabs, models, effects and scenes with their preloads. Many lines look
// alike but differ in the number or order of their defaults, so a line copied for a new method
// must be checked against that method's own parameters.
void DescribeInstanceLoads(ResMgrInfo& type) {
  type.Method<&ResMgr::LoadPrefab>("LoadPrefab").Defaults(nullptr, nullptr, nullptr, "");
  type.Method<&ResMgr::LoadGuideCharacter>("LoadGuideCharacter").Defaults(nullptr, nullptr, nullptr, "");
  type.Method<&ResMgr::LoadAsset>("LoadAsset").Defaults(nullptr, nullptr, nullptr, "");
  type.Method<&ResMgr::LoadMapAsset>("LoadMapAsset").Defaults(nullptr, nullptr, nullptr, "");
  type.Method<&ResMgr::LoadWalkSoldier>("LoadWalkSoldier").Defaults(nullptr, nullptr, nullptr);
  type.Method<&ResMgr::LoadDungeonBasePrefab>("LoadDungeonBasePrefab").Defaults(nullptr, nullptr, nullptr);
  type.Method<&ResMgr::LoadPrefabAsyn>("LoadPrefabAsyn").Defaults(nullptr, nullptr, nullptr);
  type.Method<&ResMgr::LoadModel>("LoadModel").Defaults(nullptr, nullptr, nullptr);
  type.Method<&ResMgr::LoadRPGModel>("LoadRPGModel").Defaults(nullptr, nullptr, nullptr);
  type.Method<&ResMgr::LoadSLGBattleModel>("LoadSLGBattleModel").Defaults(nullptr, nullptr, nullptr);
  type.Method<&ResMgr::LoadDragon>("LoadDragon").Defaults(nullptr, nullptr, nullptr, false);
  // Has three defaults where LoadDragon has four, the false at the end being absent.
  // LoadLordNpcAsyn, by contrast, has the same four as LoadLordNpc.
  type.Method<&ResMgr::LoadDragonAsyn>("LoadDragonAsyn").Defaults(nullptr, nullptr, nullptr);
  type.Method<&ResMgr::LoadLordNpc>("LoadLordNpc").Defaults(nullptr, nullptr, nullptr, false);
  type.Method<&ResMgr::LoadLordNpcAsyn>("LoadLordNpcAsyn").Defaults(nullptr, nullptr, nullptr, false);
  type.Method<&ResMgr::LoadEffect>("LoadEffect").Defaults(nullptr, nullptr, nullptr, "");
  type.Method<&ResMgr::LoadEffectAsyn>("LoadEffectAsyn").Defaults(nullptr, nullptr, nullptr, "");
  type.Method<&ResMgr::LoadScene>("LoadScene").Defaults(nullptr, nullptr);
  // The optional values here are two nullptr and a false. LoadScene above has the two nullptr
  // alone.
  type.Method<&ResMgr::GetBattleScene>("GetBattleScene").Defaults(nullptr, nullptr, false);
  type.Method<&ResMgr::GetRPGBattleScene>("GetRPGBattleScene").Defaults(nullptr, nullptr, false);
  type.Method<&ResMgr::GetDragon>("GetDragon").Defaults(nullptr, nullptr, false);
  type.Method<&ResMgr::GetEffect>("GetEffect").Defaults(nullptr, nullptr, nullptr);
  type.Method<&ResMgr::PreLoadAsset>("PreLoadAsset").Defaults(nullptr, nullptr);
  type.Method<&ResMgr::PreLoadMapAsset>("PreLoadMapAsset").Defaults(nullptr, nullptr);
  type.Method<&ResMgr::PreLoadViewAsyn>("PreLoadViewAsyn").Defaults(nullptr, nullptr);
  type.Method<&ResMgr::PreLoadBattleSceneAsync>("PreLoadBattleSceneAsync").Defaults(nullptr, nullptr, false);
  type.Method<&ResMgr::PreLoadRPGBattleSceneAsync>("PreLoadRPGBattleSceneAsync").Defaults(nullptr, nullptr, false);
  type.Method<&ResMgr::PreLoadEffectAsync>("PreLoadEffectAsync").Defaults(nullptr, nullptr);
  type.Method<&ResMgr::PreLoadTextureAsync>("PreLoadTextureAsync").Defaults(nullptr, nullptr);
  // Ends after two nullptr values, while the preloads of lord NPCs and dragons below take a
  // further false.
  type.Method<&ResMgr::PreLoadSLGBattleModelAsyn>("PreLoadSLGBattleModelAsyn").Defaults(nullptr, nullptr);
  type.Method<&ResMgr::PreLoadLordNpcAsyn>("PreLoadLordNpcAsyn").Defaults(nullptr, nullptr, false);
  type.Method<&ResMgr::PreLoadDragonAsyn>("PreLoadDragonAsyn").Defaults(nullptr, nullptr, false);
}

// Groups the loads of objects, atlases, icons, views and materials.
void DescribeObjectLoads(ResMgrInfo& type) {
  using Text = ResMgr::Text;
  type.Method<&ResMgr::LoadObject>("LoadObject").Defaults(nullptr, "");
  type.Method<&ResMgr::LoadObjectInstantiate>("LoadObjectInstantiate").Defaults(nullptr, "");
  type.Method<&ResMgr::LoadCommonAssetObject>("LoadCommonAssetObject").Defaults(nullptr, "");
  type.Method<&ResMgr::LoadCommonAssetObjectInstantiate>("LoadCommonAssetObjectInstantiate").Defaults(nullptr, "");
  type.Method<&ResMgr::LoadMapData>("LoadMapData").Defaults(nullptr, "");
  type.Method<&ResMgr::LoadObjectAsyn>("LoadObjectAsyn").Defaults(nullptr);
  type.Method<&ResMgr::LoadWalkPeople>("LoadWalkPeople").Defaults(nullptr);
  type.Method<&ResMgr::GetPrefab>("GetPrefab").Defaults(nullptr, "");
  type.Method<&ResMgr::GetAtlas>("GetAtlas");
  type.Method<&ResMgr::GetMusic>("GetMusic");
  type.Method<&ResMgr::GetController>("GetController").Defaults(nullptr, "");
  type.Method<&ResMgr::LoadVideo>("LoadVideo").Defaults(nullptr, "");
  type.Method<&ResMgr::LoadText>("LoadText");
  type.Method<&ResMgr::RequestSpriteAtlas>("RequestSpriteAtlas");
  type.Method<&ResMgr::LoadSpriteAtlas>("LoadSpriteAtlas").Defaults(nullptr, "");
  // The last argument is true when it is left out, here and in LoadCityBubbleIcon. A caller who
  // wants false has to give all the arguments before it as well.
  type.Method<&ResMgr::LoadUGUIIcon>("LoadUGUIIcon").Defaults(nullptr, nullptr, true);
  type.Method<&ResMgr::LoadCityBubbleIcon>("LoadCityBubbleIcon").Defaults(nullptr, nullptr, true);
  type.Method<&ResMgr::LoadView>("LoadView").Defaults(nullptr, nullptr, nullptr);
  type.Method<&ResMgr::LoadViewItem>("LoadViewItem").Defaults(nullptr);
  type.Method<&ResMgr::CreateViewFromXml>("CreateViewFromXml").Defaults(nullptr);
  type.Method<&ResMgr::LoadFightGameAsset>("LoadFightGameAsset").Defaults(nullptr, nullptr, nullptr);
  // Registered beside LoadFightGameAsset, its counterpart, rather than among the releases.
  type.Method<&ResMgr::UnloadFightGameResource>("UnloadFightGameResource");
  // GetMaterial is overloaded, so its bare address would be ambiguous as a template argument; Pick
  // names the signature that is meant. Both overloads share one registered name and differ in
  // taking one text or two. Neither has defaults: with one for the second text, a call with a
  // single text would fit both.
  type.Method<Pick<Engine::Material*(Text)>(&ResMgr::GetMaterial)>("GetMaterial");
  type.Method<Pick<Engine::Material*(Text, Text)>(&ResMgr::GetMaterial)>("GetMaterial");
}

// Groups what gives assets back or protects them: unloads, white lists, removal flags, the
// clearing of object lists and the filing of users.
void DescribeReleases(ResMgrInfo& type) {
  type.Method<&ResMgr::UnLoad>("UnLoad");
  type.Method<&ResMgr::UnLoadView>("UnLoadView");
  type.Method<&ResMgr::UnLoadObject>("UnLoadObject");
  type.Method<&ResMgr::UnLoadMapAsset>("UnLoadMapAsset");
  type.Method<&ResMgr::UnLoadMusic>("UnLoadMusic");
  type.Method<&ResMgr::UnLoadMaterial>("UnLoadMaterial");
  type.Method<&ResMgr::UnLoadIcon>("UnLoadIcon");
  type.Method<&ResMgr::AsynUnloadIcon>("AsynUnloadIcon");
  type.Method<&ResMgr::UnLoadEffect>("UnLoadEffect");
  // The optional value is low_level. Left out, it is false, so an asset loaded with low_level must
  // be unloaded with it too, since the flag goes into the making of the address.
  type.Method<&ResMgr::UnLoadDragon>("UnLoadDragon").Defaults(false);
  type.Method<&ResMgr::UnLoadLordNpc>("UnLoadLordNpc").Defaults(false);
  type.Method<&ResMgr::UnLoadBattleScene>("UnLoadBattleScene").Defaults(false);
  type.Method<&ResMgr::UnLoadRPGBattleScene>("UnLoadRPGBattleScene").Defaults(false);
  type.Method<&ResMgr::UnloadSLGCharator>("UnloadSLGCharator");
  // The optional value is add, and leaving it out removes the path. A call with the type and
  // "Fire" alone ends in RemoveWhiteList("fire"); to protect an asset, true must be passed. The
  // same holds for the four white-list methods below.
  type.Method<&ResMgr::SetWhiteList>("SetWhiteList").Defaults(false);
  type.Method<&ResMgr::SetPrefabWhiteList>("SetPrefabWhiteList").Defaults(false);
  type.Method<&ResMgr::SetWalkPeopleWhiteList>("SetWalkPeopleWhiteList").Defaults(false);
  type.Method<&ResMgr::SetEffectWhiteList>("SetEffectWhiteList").Defaults(false);
  type.Method<&ResMgr::SetCharacterWhiteList>("SetCharacterWhiteList").Defaults(false);
  // May be called without its last argument, which is then false. The four CanRemove methods that
  // follow have no defaults and need every argument.
  type.Method<&ResMgr::SetObjCanRemove>("SetObjCanRemove").Defaults(false);
  type.Method<&ResMgr::SetEffectCanRemove>("SetEffectCanRemove");
  type.Method<&ResMgr::SetCharactorCanRemove>("SetCharactorCanRemove");
  type.Method<&ResMgr::SetBattleSceneCanRemove>("SetBattleSceneCanRemove");
  type.Method<&ResMgr::SetSLGBattleCharactorCanRemove>("SetSLGBattleCharactorCanRemove");
  type.Method<&ResMgr::ClearObjList>("ClearObjList");
  type.Method<&ResMgr::ClearCharactorObjList>("ClearCharactorObjList");
  type.Method<&ResMgr::ClearEffectObjList>("ClearEffectObjList");
  type.Method<&ResMgr::ClearBattleSceneObjList>("ClearBattleSceneObjList");
  type.Method<&ResMgr::AddLoadIcon>("AddLoadIcon");
  type.Method<&ResMgr::RemoveLoadIcon>("RemoveLoadIcon");
  type.Method<&ResMgr::AddLoadEffect>("AddLoadEffect");
  type.Method<&ResMgr::RemoveLoadEffect>("RemoveLoadEffect");
  // All four arguments are required, though ResMgr::AddChild itself copes with a pool key that has
  // no pool.
  type.Method<&ResMgr::AddChild>("AddChild");
}

// Two ways of downloading ahead are registered here. The PreDownLoad methods go straight to
// AssetUpdateManager, while the BeginDownLoad methods fill the list that GetDownLoadSize and
// GetPreDownLoadProgress read, and so come before them.
void DescribeDownloadLists(ResMgrInfo& type) {
  // Left out, priority is 0 and need_suffix is true, so a call with package and path alone asks
  // for the bundle key of the path.
  type.Method<&ResMgr::PreDownLoadAsset>("PreDownLoadAsset").Defaults(0, true);
  // Only need_suffix is optional here, and it is false; priority must be given. A call with
  // package, paths and 0 therefore asks for the plain name of each path, where PreDownLoadAsset
  // with its defaults asks for the bundle key.
  type.Method<&ResMgr::PreDownLoadAssetList>("PreDownLoadAssetList").Defaults(false);
  type.Method<&ResMgr::PreDownLoadCharacterList>("PreDownLoadCharacterList");
  type.Method<&ResMgr::BeginDownLoadAsset>("BeginDownLoadAsset");
  type.Method<&ResMgr::BeginDownLoadAssetBundle>("BeginDownLoadAssetBundle");
  type.Method<&ResMgr::BeginDownLoadAssetList>("BeginDownLoadAssetList");
  type.Method<&ResMgr::BeginDownLoadMultiPkgAssetList>("BeginDownLoadMultiPkgAssetList");
  type.Method<&ResMgr::BeginDownLoadCharacterList>("BeginDownLoadCharacterList");
  type.Method<&ResMgr::GetDownLoadSize>("GetDownLoadSize");
  type.Method<&ResMgr::GetPreDownLoadProgress>("GetPreDownLoadProgress");
  // Looks the asset up in the catalogue, so it needs no download list.
  type.Method<&ResMgr::GetAssetSize>("GetAssetSize");
  // The icons that are worth downloading in advance: those whose names begin with "bg_" or "icon_".
  type.Method<[] { return Engine::Array<std::string>(ResMgr::GetPreDownloadDynIconList()); }>(
      "GetPreDownloadDynIconList");
}

}  // namespace

// Registers the pool names that callers pass as the type of a load or unload. Each string repeats
// the C++ spelling exactly, so Charactor and SLGCharactor stand beside GuideCharacter and
// Character_Sketch, and a lookup must use the spelling of the one it wants.
void POOL_TYPE::Describe(TypeInfo<POOL_TYPE>& type) {
  type.Field<&POOL_TYPE::View>("View");
  type.Field<&POOL_TYPE::Prefab>("Prefab");
  type.Field<&POOL_TYPE::Map>("Map");
  type.Field<&POOL_TYPE::Effect>("Effect");
  type.Field<&POOL_TYPE::Controller>("Controller");
  type.Field<&POOL_TYPE::Charactor>("Charactor");
  type.Field<&POOL_TYPE::Scene>("Scene");
  type.Field<&POOL_TYPE::BattleScene>("BattleScene");
  type.Field<&POOL_TYPE::Texture>("Texture");
  type.Field<&POOL_TYPE::UGUITexture>("UGUITexture");
  type.Field<&POOL_TYPE::SLGCharactor>("SLGCharactor");
  type.Field<&POOL_TYPE::GuideCharacter>("GuideCharacter");
  type.Field<&POOL_TYPE::Atlas>("Atlas");
  type.Field<&POOL_TYPE::Music>("Music");
  type.Field<&POOL_TYPE::Character_Sketch>("Character_Sketch");
  type.Field<&POOL_TYPE::Materials>("Materials");
  type.Field<&POOL_TYPE::WalkPeople>("WalkPeople");
  type.Field<&POOL_TYPE::MapData>("MapData");
  type.Field<&POOL_TYPE::CityBubble>("CityBubble");
  type.Field<&POOL_TYPE::SpriteAtlas>("SpriteAtlas");
  type.Field<&POOL_TYPE::CityBuilding>("CityBuilding");
  type.Field<&POOL_TYPE::CityCommander>("CityCommander");
  type.Field<&POOL_TYPE::Soldier>("Soldier");
  type.Field<&POOL_TYPE::Hero>("Hero");
  type.Field<&POOL_TYPE::Commander>("Commander");
  type.Field<&POOL_TYPE::BattleSkill>("BattleSkill");
  type.Field<&POOL_TYPE::CommonAsset>("CommonAsset");
  type.Field<&POOL_TYPE::MarchCommonAsset>("MarchCommonAsset");
  type.Field<&POOL_TYPE::Commander3D>("Commander3D");
  type.Field<&POOL_TYPE::RTSBattleEffect>("RTSBattleEffect");
  type.Field<&POOL_TYPE::Video>("Video");
  type.Field<&POOL_TYPE::Walker>("Walker");
  type.Field<&POOL_TYPE::RPGCharactor>("RPGCharactor");
}

// All helpers add to the same description. A new method of ResMgr belongs in just one of them, and
// a new helper has no effect until it is called here.
void ResMgr::Describe(ResMgrInfo& type) {
  type.Constructor<>();
  DescribePoolAdministration(type);
  DescribeLoadCore(type);
  DescribeInstanceLoads(type);
  DescribeObjectLoads(type);
  DescribeReleases(type);
  DescribeDownloadLists(type);
}

void SafeLoadParam::Describe(TypeInfo<SafeLoadParam>& type) {
  // Instances come from Make and not from a constructor, because Make also numbers the load and
  // registers it; an object built directly would be unknown to CancelAll. The default nullptr
  // stands for the callback. isDone is a method in C++ but is registered as a property.
  type.Maker<&Make>().Defaults(nullptr).Property<&SafeLoadParam::isDone>("isDone");
  type.State<&SafeLoadParam::_seq>("_seq");
  // Together with _path this forms the registry key, which Unregister computes afresh. If either
  // changes to give another key while the load is registered, Unregister no longer finds the
  // entry.
  type.State<&SafeLoadParam::_type>("_type");
  type.State<&SafeLoadParam::_path>("_path");
  type.State<&SafeLoadParam::_callBack>("_callBack");
  type.State<&SafeLoadParam::_status>("_status");
  type.Method<&SafeLoadParam::Cancel>("Cancel");
  type.Method<&SafeLoadParam::Finish>("Finish");
  // Writes the status and nothing else: the handle stays registered and no callback runs. After
  // any status but Loading, Cancel and Finish return at once.
  type.Method<&SafeLoadParam::SetStatus>("SetStatus");
}

// Registers only the base class. The queue for unloading icons is reached through
// ResMgr::AsynUnloadIcon instead.
void DynamicLoadHelp::Describe(TypeInfo<DynamicLoadHelp>& type) {
  type.Base<Engine::Component>();
}

// The entry point of this module: it adds the four classes described above to the registry it is
// given. SafeLoadStatus is not added as a type of its own.
void DescribeAssetResources(Engine::ClassRegistry& registry) {
  registry.Add<POOL_TYPE>();
  registry.Add<ResMgr>();
  registry.Add<SafeLoadParam>();
  registry.Add<DynamicLoadHelp>();
}
