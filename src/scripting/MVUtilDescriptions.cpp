#include "scripting/MVUtil.h"

#include "assets/resources/ResMgr.h"
#include "assets/update/AssetUpdateManager.h"
#include "engine/values/TypeInfo.h"

void MVUtil::Describe(Engine::TypeInfo<MVUtil>& type) {
  type.Constructor<>();
  DescribeReports(type);
  DescribeDevice(type);
  DescribeProgram(type);
  DescribeAccount(type);
  DescribeServices(type);
  DescribeMessages(type);
  DescribeWebViews(type);
  DescribeScene(type);
  type.Method<&AssetUpdateManager::IsAssetDownloaded>("IsAssetDownloaded").Defaults(false, 0);
  // How much is there of the files that ResMgr.BeginDownLoadAssetList and its like fetch, from 0 to 1; 1 without any.
  type.Method<&ResMgr::GetPreDownLoadProgress>("GetDungeonPreDownloadProgress");
}
