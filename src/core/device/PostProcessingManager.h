#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/render/PipelineSettings.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Camera;
}  // namespace Engine

// The post-processing effects. The scripts set it, and the passes of the map and of the windows look here in
// every frame.
//
// A blurred screenshot is made on request: StartGrabKawasePic names the cameras, the blur pass answers with
// FinishGrabKawasePic. A request that comes before the answer ends the one before it as unfinished, but its cameras stay.
class PostProcessingManager {
 public:
  using Finished = Engine::Callback<void(int32_t, bool)>;  // the request's id, and whether the screenshot was taken

  static inline double maxOverdraw = 0;
  // Null with another pipeline; then the switches of the pipeline do nothing.
  static inline Engine::Ref<Engine::PipelineSettings> universalRenderPipelineAsset;
  static inline Engine::Ref<Engine::RenderFeature> m_RenderXray;  // shows characters behind walls
  static inline bool OpenKawaseGrab = false;
  static inline std::vector<Engine::Ref<Engine::Camera>> NeedKawaseCameras;
  static inline int32_t KawaseCountIndex = 0;
  static inline Finished FinishCallback;
  static inline Engine::Callback<void()> FinishCacheCallback;
  static inline bool NeedCache = false;  // the next blurred screenshot is cached under ViewName
  static inline std::string ViewName;
  static inline bool OpenRadialGrab = false;
  static inline bool OpenPlannrShadow = false;

  static void Init();
  // Only on devices of the high level; on others they stay off.
  static void SetXRay(bool isOn);
  static void SetOpaqueTexture(bool isOn);
  static void SetOutLine(bool) {}
  static void SetMainLightMode(int32_t mode);
  static bool CameraNeedGrab(Engine::Camera* camera);
  static void StartGrabKawasePic(const std::vector<Engine::Ref<Engine::Camera>>& cameras, int32_t index,
                                 Finished callback);
  static void FinishGrabKawasePic();
  static void StopGrabKawasePic(int32_t index);
  static void StartCacheKawasePic(const std::string& viewName);
  static void FinishCacheKawasePic(const std::string&) {}

  static void Describe(Engine::TypeInfo<PostProcessingManager>& type);
};
