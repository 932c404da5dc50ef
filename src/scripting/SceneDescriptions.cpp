#include "city/input/SceneCamera.h"
#include "core/json/JsonText.h"
#include "core/scene/Effects.h"
#include "core/scene/NodeSearch.h"
#include "core/scene/NodeWork.h"
#include "core/scene/SceneColours.h"
#include "core/text/Parameters.h"
#include "engine/animation/Animator.h"
#include "engine/device/Log.h"
#include "engine/render/Camera.h"
#include "engine/render/SceneSettings.h"
#include "engine/scene/Node.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "engine/values/TextBuilder.h"
#include "engine/values/TypeInfo.h"
#include "framework/runtime/stage/SceneMgr.h"
#include "scripting/MVUtil.h"
#include "telemetry/LogUtil.h"
#include "ui/root/paths/Rows.h"

namespace {

int32_t GetTransAllNodeCount(Engine::Node* root) {
  if (!root) Engine::Log::Error("FindTrans par_trans null");
  return GetChildCount(root);
}

void SetUrpBaseCameraPostProcessingActive(bool isActive, Engine::Node* root, std::string_view path) {
  const Engine::Node* node = MVUI::GetTrans(root, path);
  Engine::Camera* camera = node ? node->Get<Engine::Camera>() : nullptr;
  if (camera && camera->hasPipelineData) camera->postProcessing = isActive;
}

void SetQualitySettingAnisotropicFiltering(int32_t mode) {
  Engine::SceneSettings::current.anisotropicFiltering = static_cast<Engine::AnisotropicFiltering>(mode);
}

// An animator that isn't there is a fault of the content, which is reported to the game server.
void PlayOrReport(Engine::Node* node, std::string_view name) {
  if (PlayAnimatorClip(node, name) || !node) return;
  std::string report = "[bugtracker]" + std::string(name) + ">";
  for (int names = 0; node && names < 5; ++names, node = node->Parent()) report += node->Name() + ":";
  LogUtil::OperateLog(report);
}

std::string GetDragonModelName(int32_t id, int32_t stage) {
  return "dragon_" + Engine::ToText(id) + "_" + Engine::ToText(stage);
}

// Scripts give a builder and get it back, so that calls can be chained.
template <auto Append>
struct Appending;
template <class... Args, void (*Append)(std::string&, Args...)>
struct Appending<Append> {
  using Builder = std::shared_ptr<Engine::TextBuilder>;
  static Builder Run(Builder builder, Args... args) {
    if (!builder) throw Engine::NullReference("There is no text builder.");
    Append(builder->Text(), args...);
    return builder;
  }
};

}  // namespace

void MVUtil::DescribeScene(Engine::TypeInfo<MVUtil>& type) {
  type.Method<&IsTransNull>("IsTransNull")
      .Method<&IsSceneObjectNull>("IsSceneObjectNull")
      .Method<&IsSceneObjectNull>("IsGameObjectNull")
      .Method<&IsComponentNull>("IsComponentNull");

  type.Method<&MavoGame::SceneMgr::GetDownloadAssetListBySceneId>("GetDownloadAssetListBySceneId");

  type.Method<&AddParam>("AddParam")
      .Method<&AddParamList>("AddParamList")
      .Method<[](std::string_view text) { return Engine::Array<std::string>(GetParamList(text)); }>("GetParamList")
      .Method<&RemoveParamList>("RemoveParamList");

  type.Method<&ReStartAnimtor>("ReStartAnimtor")
      .Method<&GetAnimtorLength>("GetAnimtorLength")
      .Method<&GetAnimationClipLength>("GetAnimationClipLength")
      .Method<&PlayOrReport>("PlayAnimatorClip")
      .Method<Engine::Pick<void(Engine::Node*, std::string_view, float)>(&PlayAnimatorClip)>("PlayAnimatorClip")
      .Method<&SetAnimatorStatus>("SetAnimatorStatus")
      .Method<&SetLowProfile>("SetLowProfile")
      .Method<[](Engine::Node* root, std::string_view path) {
        return GetTimelineDuration(MVUI::GetTrans(root, path));
      }>("GetTimelineDuration");

  type.Method<&SetContainsNameObjLocalScale>("SetContainsNameObjLocalScale")
      .Method<&GetTransAllNodeCount>("GetTransAllNodeCount")
      .Method<[](Engine::Object*) {}>("ResetShader")
      .Method<&GetDragonModelName>("GetDragonModelName")
      .Method<[](Engine::Node* root, std::string_view path) {
        EnableCharacterRealtimeShadow(MVUI::GetTrans(root, path));
      }>("EnableCharacterRealtimeShadow")
      .Method<&InitSceneGlobalColor>("InitSceneGlobalColor")
      .Method<&SetSceneGlobalColor>("SetSceneGlobalColor")
      .Method<&TweenSceneGlobalColor>("TweenSceneGlobalColor")
      .Method<[](SceneCamera& camera, int32_t mask) { camera.eventReceiverMask = mask; }>("SetSceneCameraCullingMask")
      .Method<&SetUrpBaseCameraPostProcessingActive>("SetUrpBaseCameraPostProcessingActive")
      .Method<&SetQualitySettingAnisotropicFiltering>("SetQualitySettingAnisotropicFiltering");

  type.Method<&Appending<&AddJsonString>::Run>("AddJsonString")
      .Method<&Appending<&AddJsonStringBetter>::Run>("AddJsonStringBetter")
      .Method<&Appending<&WriteString>::Run>("WriteString")
      .Method<&Appending<&AddJsonInt>::Run>("AddJsonInt")
      .Method<&Appending<&AddJsonLong>::Run>("AddJsonLong")
      .Method<&Appending<&AddJsonFloat>::Run>("AddJsonFloat")
      .Method<&Appending<&AddJsonBool>::Run>("AddJsonBool");
}
