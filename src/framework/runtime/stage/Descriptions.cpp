/*
 * Lists, for the loading state of a scene and for three managers, the members that go into their
 * type descriptions. Each function only fills the TypeInfo handed to it. Members are named by
 * pointer, so after one is renamed or removed in its class the list must follow before this
 * compiles again.
 */
#include "engine/canvas/Image.h"
#include "framework/config/combat/HeroTables.h"
#include "framework/config/stage/MapTables.h"
#include "framework/runtime/DescribeManager.h"
#include "framework/runtime/stage/HeroPhotoMgr.h"
#include "framework/runtime/stage/MaskMgr.h"
#include "framework/runtime/stage/SceneMgr.h"

namespace MavoGame {

void LoadProcess::Describe(Engine::TypeInfo<LoadProcess>& type) {
  using T = LoadProcess;
  DescribeMembers<&T::fPercent, &T::fPercentSize, &T::strCurInfo, &T::m_bDone, &T::ResetLoadProcess>(type);
}

void SceneMgr::Describe(Engine::TypeInfo<SceneMgr>& type) {
  using T = SceneMgr;
  // LoadScene is the one member here with three parameters after its first, as many as Defaults
  // has nulls.
  DescribeManager<&T::LoadRescoue, &T::UnLoadScene, &T::IsLoaded, &T::GetMapLoadProcess, &T::GetSceneData,
                  &T::GetStaticData, &T::GetHeightData, &T::GetDownloadAssetListBySceneId, &T::LoadScene>(type)
      .Defaults(nullptr, nullptr, nullptr);
}

void MaskMgr::Describe(Engine::TypeInfo<MaskMgr>& type) {
  using T = MaskMgr;
  DescribeManager<&T::ShowFadeOutEffect, &T::ShowFadeInEffect, &T::ShowBlackMask, &T::HideMask>(type);
}

void HeroPhotoMgr::Describe(Engine::TypeInfo<HeroPhotoMgr>& type) {
  using T = HeroPhotoMgr;
  DescribeManager<&T::rawImage, &T::SetRawImage, &T::ShowPhoto, &T::RotatePhoto, &T::ChangePhotoView, &T::ResetData>(
      type);
}

}  // namespace MavoGame
