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
      // True for nil and for a node that is gone: after DestroyNow at once, after Destroy when the frame has ended.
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
      // Plays the state of that name on the node's animator, unless it is the present one, and fires the trigger of
      // that name. A missing animator is reported to the server.
      .Method<&PlayOrReport>("PlayAnimatorClip")
      // Plays the state of that name from a share of its length (0 to 1).
      .Method<Engine::Pick<void(Engine::Node*, std::string_view, float)>(&PlayAnimatorClip)>("PlayAnimatorClip")
      .Method<&SetAnimatorStatus>("SetAnimatorStatus")
      .Method<&SetLowProfile>("SetLowProfile")
      // The seconds that the first visible timeline on or below the node takes.
      .Method<[](Engine::Node* root, std::string_view path) {
        return GetTimelineDuration(MVUI::GetTrans(root, path));
      }>("GetTimelineDuration");

  type.Method<&SetContainsNameObjLocalScale>("SetContainsNameObjLocalScale")
      // The number of nodes below this one, at any depth, and the node itself.
      .Method<&GetTransAllNodeCount>("GetTransAllNodeCount")
      // Has no effect.
      .Method<[](Engine::Object*) {}>("ResetShader")
      // The name of a dragon's model: "dragon_3_2" for the id 3 at stage 2.
      .Method<&GetDragonModelName>("GetDragonModelName")
      // Gives the characters below the node the shader for real shadows, which nothing draws yet.
      .Method<[](Engine::Node* root, std::string_view path) {
        EnableCharacterRealtimeShadow(MVUI::GetTrans(root, path));
      }>("EnableCharacterRealtimeShadow")
      .Method<&InitSceneGlobalColor>("InitSceneGlobalColor")
      .Method<&SetSceneGlobalColor>("SetSceneGlobalColor")
      .Method<&TweenSceneGlobalColor>("TweenSceneGlobalColor")
      // The engine layers on which a scene camera takes taps, as a sum of powers of two.
      .Method<[](SceneCamera& camera, int32_t mask) { camera.eventReceiverMask = mask; }>("SetSceneCameraCullingMask")
      // Sets Engine.Camera.postProcessing of the node's camera, which the desktop only stores.
      .Method<&SetUrpBaseCameraPostProcessingActive>("SetUrpBaseCameraPostProcessingActive")
      // Whether textures stay sharp that are seen from the side: 0 never, 1 where a texture asks for it, 2 always. The
      // desktop only stores it.
      .Method<&SetQualitySettingAnisotropicFiltering>("SetQualitySettingAnisotropicFiltering");

  // Appends a member with a text to a JSON text that is put together by hand, and a comma. Nothing is escaped.
  type.Method<&Appending<&AddJsonString>::Run>("AddJsonString")
      // Appends a member with a text to a JSON text that is put together by hand, escaped, and a comma.
      .Method<&Appending<&AddJsonStringBetter>::Run>("AddJsonStringBetter")
      // Appends a text in quotes to a JSON text that is put together by hand, escaped.
      .Method<&Appending<&WriteString>::Run>("WriteString")
      // Appends a member with a whole number to a JSON text that is put together by hand, and a comma.
      .Method<&Appending<&AddJsonInt>::Run>("AddJsonInt")
      // Appends a member with a 64-bit number to a JSON text that is put together by hand, and a comma.
      .Method<&Appending<&AddJsonLong>::Run>("AddJsonLong")
      // Appends a member with a number to a JSON text that is put together by hand, and a comma.
      .Method<&Appending<&AddJsonFloat>::Run>("AddJsonFloat")
      // Appends a member with true or false to a JSON text that is put together by hand, and a comma.
      .Method<&Appending<&AddJsonBool>::Run>("AddJsonBool");
}
