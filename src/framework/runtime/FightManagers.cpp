/*
 * Loads the tables, lists the managers with their creators, asks for the resource list, and takes
 * the loaded content down again for a reload. Loading runs from the tables through the managers to
 * the resources and shaders. Releasing goes the other way: users of resources first, then scene
 * and entities, then the resources, and the bundles at the end.
 */
#include "framework/runtime/FightManagers.h"

#include "assets/bundles/DPResMgr.h"
#include "assets/update/Load.h"
#include "engine/content/BasicAssets.h"
#include "engine/device/Guarded.h"
#include "engine/values/TypeInfo.h"
#include "framework/runtime/entities/CEffectMgr.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "framework/runtime/entities/KeyMgr.h"
#include "framework/runtime/entities/ShaderMgr.h"
#include "framework/runtime/entities/SoundMgr.h"
#include "framework/runtime/resources/DPResourceMgr.h"
#include "framework/runtime/resources/NewResourceMgr.h"
#include "framework/runtime/resources/ResourceFactory.h"
#include "framework/runtime/resources/ResourceKinds.h"
#include "framework/runtime/resources/TextureMgr.h"
#include "framework/runtime/stage/HeroPhotoMgr.h"
#include "framework/runtime/stage/MaskMgr.h"
#include "framework/runtime/stage/SceneMgr.h"

namespace MavoGame {
namespace {

// Gives the creators one common signature, so that managers of different types fit the same table
// column.
template <class Manager>
BaseSingleton* CreateManager(bool isUpdated) {
  return Manager::CreateInstance(isUpdated);
}

// The position of an entry sets its turn in the updates, so a new manager belongs where its update
// is due. Entries without a creator still hold their name and place.
constexpr FrameworkManager kFrameworkManagers[] = {
    {"mtManager", true},
    {"res", true, CreateManager<NewResourceMgr>},
    {"resFac", false, CreateManager<ResourceFactory>},
    {"dpRes", true, CreateManager<DPResourceMgr>},
    {"scene", true, CreateManager<SceneMgr>},
    {"entity_mgr", true, CreateManager<EntityMgr>},
    {"layout", false},
    {"key", false, CreateManager<KeyMgr>},
    {"event", true},
    {"camera", true},
    {"sound", true, CreateManager<SoundMgr>},
    {"effect", true, CreateManager<CEffectMgr>},
    {"TimelineManager", true},
    {"Texture", false, CreateManager<TextureMgr>},
    {"Video", false, CreateManager<MaskMgr>},
    {"BattleField", false},
    {"shader", true, CreateManager<ShaderMgr>},
    {"photo", true, CreateManager<HeroPhotoMgr>},
};

}  // namespace

bool LoadConfigByAB() {
  // Comes before the load, so tables of an earlier run are gone even when the bundle is missing.
  CsvMgr::InstanceClear();
  Engine::Bundle* bundle = Load(ResInfo::PKG_NAME, ResInfo::OfTables().GetAssetBundlePath(), true).assetBundle();
  if (!bundle) return false;
  // An exception in here must not skip the unloading of the bundle below.
  Engine::Guarded([&] {
    const std::vector<Engine::Asset*> texts = bundle->LoadAll(Engine::ClassOf<Engine::TextAsset>());
    // Exactly one text is expected; with none or several, no table is filled.
    if (texts.size() != 1) return;
    CsvListResource::SetCsvList(CsvMgr::Instance()->m_mapCSV);
    CsvListResource::OnLoadedLogic(static_cast<Engine::TextAsset*>(texts[0])->Bytes());
  });
  bundle->Unload(true);
  return true;
}

std::span<const FrameworkManager> FrameworkManagers() {
  return kFrameworkManagers;
}

void LoadResourceList() {
  ResourceFactory::Required().LoadResource(std::make_shared<ResInfo>(ResInfo::OfResourceList()),
                                           [](std::shared_ptr<Resource> list) {
                                             // Read before the list is given back, because the
                                             // answer is still needed afterwards.
                                             const bool isLoaded = list->IsLoaded();
                                             ResourceFactory::Required().UnLoadResource(list, true);
                                             if (isLoaded) ShaderMgr::Required().LoadAllShader();
                                           });
}

void ReleaseFightContent() {
  // Those that use others' resources first.
  BaseSingleton* const users[] = {HeroPhotoMgr::Instance(), CEffectMgr::Instance(), SoundMgr::Instance(),
                                  TextureMgr::Instance()};
  for (BaseSingleton* manager : users) {
    // Guarded one by one, so a manager that fails does not keep the next from being destroyed.
    if (manager) Engine::Guarded([&] { manager->Destroy(); });
  }
  if (SceneMgr* scene = SceneMgr::Instance()) Engine::Guarded([&] { scene->UnLoadScene(true); });
  if (EntityMgr* entities = EntityMgr::Instance()) {
    for (const int32_t handle : entities->m_entityMap.Keys()) {
      Engine::Guarded([&] { entities->RemoveEntity(handle, false, false); });
    }
    // Follows the removals, so that entities which went into the pool are given up too.
    entities->ClearCache();
  }
  if (NewResourceMgr* resources = NewResourceMgr::Instance()) resources->Destroy();
  // Bundles close last, after everything loaded from them has been released.
  DPResMgr::GetInstance()->CloseAll();
}

}  // namespace MavoGame
