/*
 * Tells the type system about the index records and the two components. The field strings are the
 * JSON keys through which GooglePackConfig reads its index, from packs to assets to path, offet
 * and size, so changing one breaks the match with the index.
 */
#include "assets/module.h"
#include "assets/bundles/DPResMgr.h"
#include "assets/bundles/GoogleAssetMgr.h"
#include "assets/bundles/GooglePackConfig.h"
#include "engine/values/TypeInfo.h"

using Engine::TypeInfo;

void GooglePackConfig::AssetInfo::Describe(TypeInfo<AssetInfo>& type) {
  type.Field<&AssetInfo::path>("path");
  type.Field<&AssetInfo::offet>("offet");
  type.Field<&AssetInfo::size>("size");
}

void GooglePackConfig::AssetPack::Describe(TypeInfo<AssetPack>& type) {
  type.Field<&AssetPack::name>("name");
  type.Field<&AssetPack::assets>("assets");
}

void GooglePackConfig::AssetConfig::Describe(TypeInfo<AssetConfig>& type) {
  type.Field<&AssetConfig::packs>("packs");
}

void DPResMgr::Describe(TypeInfo<DPResMgr>& type) {
  type.Base<Engine::Component>();
}

void GoogleAssetMgr::Describe(TypeInfo<GoogleAssetMgr>& type) {
  type.Base<Engine::Component>();
}

// Adds just the components; the index records are reached through FromJson by their type.
void DescribeAssetBundles(Engine::ClassRegistry& registry) {
  registry.Add<DPResMgr>();
  registry.Add<GoogleAssetMgr>();
}
