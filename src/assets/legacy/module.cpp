/*
 * Describes the older loaders to the engine's type system and adds them to a class registry. Each
 * Describe pairs member pointers with the strings they are registered under, so renaming a member
 * in C++ leaves its registered name as it was. Defaults applies to the method registered just
 * before it and supplies values for the last parameters.
 */
#include "assets/module.h"

#include "assets/legacy/IconCtrl.h"
#include "assets/legacy/PrefabCtrl.h"
#include "assets/legacy/ResourceManager.h"
#include "engine/content/Bundle.h"
#include "engine/render/Texture.h"
#include "engine/values/TypeInfo.h"

using Engine::TypeInfo;

// Default arguments are not part of a C++ function type, so a member pointer doesn't carry them.
// Those in the class declaration are therefore repeated here, and both places must change
// together.
void ResourceManager::Describe(TypeInfo<ResourceManager>& type) {
  type.Base<Manager>();
  type.Method<&ResourceManager::Init>("Init");
  type.Method<&ResourceManager::UnInit>("UnInit");
  type.Method<&ResourceManager::Load>("Load").Defaults(nullptr);
  type.Method<&ResourceManager::LoadInstantiate>("LoadInstantiate").Defaults(nullptr);
  type.Method<&ResourceManager::LoadAssetBundleFormLocal>("LoadAssetBundleFormLocal");
  type.Method<&ResourceManager::UnLoad>("UnLoad");
  type.Method<&ResourceManager::CheckCanUnload>("CheckCanUnload");
  // Two values for four parameters: default_icon becomes empty and is_default false, while the
  // node and the icon name must be given.
  type.Method<&ResourceManager::LoadIcon>("LoadIcon").Defaults("", false);
  type.Method<&ResourceManager::LoadAnimation>("LoadAnimation").Defaults(nullptr);
  type.Method<&ResourceManager::ProcessAssetAltas>("ProcessAssetAltas");
  type.Method<&ResourceManager::PlayMusic>("PlayMusic");
}

// The default is the same constant that the declaration uses, so a new package name needs no
// change here.
void DynamicLoadPrefabHelp::Describe(TypeInfo<DynamicLoadPrefabHelp>& type) {
  type.Base<Engine::Component>()
      .Method<&DownLoadPrefabPath>("DownLoadPrefabPath")
      .Defaults(ResourceManager::m_pkg_name);
}

void Assets::IconUsers::Describe(TypeInfo<IconUsers>& type) {
  type.State<&IconUsers::nodes>("nodes");
}

// The false is for the flag that ResourceManager::LoadIcon sets to true when it falls back to the
// default icon.
void IconCtrl::Describe(TypeInfo<IconCtrl>& type) {
  type.Field<&IconCtrl::TEXTURE_PATH>("TEXTURE_PATH");
  type.Field<&IconCtrl::s_dyn_prefix>("s_dyn_prefix");
  type.Field<&IconCtrl::s_icon_pool_size>("s_icon_pool_size");
  type.Field<&IconCtrl::texture>("texture");
  type.Method<&IconCtrl::Init>("Init");
  type.Method<&IconCtrl::UnInit>("UnInit");
  type.Method<&IconCtrl::LoadIcon>("LoadIcon").Defaults(false);
  type.Method<&IconCtrl::LoadTexture>("LoadTexture");
  type.Method<&IconCtrl::GetDynTextureName>("GetDynTextureName");
  type.Method<&IconCtrl::SetTexture>("SetTexture");
  type.Method<&IconCtrl::CanRemoveIconTexture>("CanRemoveIconTexture");
  type.Method<&IconCtrl::RemoveIconTexture>("RemoveIconTexture");
  type.Method<&IconCtrl::GetBetterList>("GetBetterList");
  type.Method<&IconCtrl::DelBetterList>("DelBetterList");
}

// No defaults are registered for these methods, unlike those of DynamicLoadPrefab.
void DynamicLoadIcon::Describe(TypeInfo<DynamicLoadIcon>& type) {
  type.Base<Engine::Component>();
  type.State<&DynamicLoadIcon::m_icon_name>("m_icon_name");
  type.State<&DynamicLoadIcon::m_icon_size>("m_icon_size");
  type.State<&DynamicLoadIcon::m_icon_relative_size>("m_icon_relative_size");
  type.State<&DynamicLoadIcon::m_pixel_perfect>("m_pixel_perfect");
  type.Method<&DynamicLoadIcon::SetIcon>("SetIcon");
  type.Method<&DynamicLoadIcon::StopSetIcon>("StopSetIcon");
  type.Method<&DynamicLoadIcon::CheckLoadIcon>("CheckLoadIcon");
  type.Method<&DynamicLoadIcon::DelayLoadIcon>("DelayLoadIcon");
  type.Method<&DynamicLoadIcon::RealDelayLoadIcon>("RealDelayLoadIcon");
  type.Method<&DynamicLoadIcon::SetIconLimitSize>("SetIconLimitSize");
  type.Method<&DynamicLoadIcon::SetIconRelativeSize>("SetIconRelativeSize");
  type.Method<&DynamicLoadIcon::SetPixelPerfect>("SetPixelPerfect");
  type.Method<&DynamicLoadIcon::CacheTexInfo>("CacheTexInfo");
}

// The C++ declarations of these methods have no default arguments, so the null ones exist only
// here: C++ callers must pass a callback or an object, even an empty one. The package name is not
// registered.
void PrefabCtrl::Describe(TypeInfo<PrefabCtrl>& type) {
  // Registered with Field because it is static and shared; State is used in DynamicLoadPrefab for
  // the members that each component has for itself.
  type.Field<&PrefabCtrl::m_object_pool_size>("m_object_pool_size");
  type.Method<&PrefabCtrl::Init>("Init");
  type.Method<&PrefabCtrl::UnInit>("UnInit");
  type.Method<&PrefabCtrl::LoadPrefab>("LoadPrefab").Defaults(nullptr);
  type.Method<&PrefabCtrl::StopLoadPrefab>("StopLoadPrefab");
  type.Method<&PrefabCtrl::DownloadPrefab>("DownloadPrefab").Defaults(nullptr);
  type.Method<&PrefabCtrl::CanRemovePrefab>("CanRemovePrefab").Defaults(nullptr);
  type.Method<&PrefabCtrl::RemovePrefab>("RemovePrefab").Defaults(nullptr);
}

// The two paths and both callbacks are registered as state, since they are what a wait consists
// of. Poll and HasArrived are private and stay out.
void DynamicLoadPrefab::Describe(TypeInfo<DynamicLoadPrefab>& type) {
  type.Base<Engine::Component>();
  type.State<&DynamicLoadPrefab::m_prefab_path>("m_prefab_path");
  type.State<&DynamicLoadPrefab::m_prefab_name>("m_prefab_name");
  type.State<&DynamicLoadPrefab::m_callback>("m_callback");
  type.State<&DynamicLoadPrefab::m_resource_callback>("m_resource_callback");
  // As in PrefabCtrl, the callback may be left out only through this registration.
  type.Method<&DynamicLoadPrefab::SetPrefab>("SetPrefab").Defaults(nullptr);
  type.Method<&DynamicLoadPrefab::LoadResource>("LoadResource").Defaults(nullptr);
  type.Method<&DynamicLoadPrefab::CheckLoadPrefab>("CheckLoadPrefab");
  type.Method<&DynamicLoadPrefab::CheckLoadResource>("CheckLoadResource");
  type.Method<&DynamicLoadPrefab::StopSetPrefab>("StopSetPrefab");
}

// A new class of this folder needs its own Describe and also a line here, since writing the
// Describe alone doesn't put it into the registry.
void DescribeOlderLoaders(Engine::ClassRegistry& registry) {
  registry.Add<ResourceManager>();
  registry.Add<DynamicLoadPrefabHelp>();
  registry.Add<IconCtrl>();
  registry.Add<DynamicLoadIcon>();
  registry.Add<PrefabCtrl>();
  registry.Add<DynamicLoadPrefab>();
}
