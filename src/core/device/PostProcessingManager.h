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
// FinishGrabKawasePic. A request that comes before the answer ends the one before it as unfinished, but its cameras
// stay.
class PostProcessingManager {
 public:
  using Finished = Engine::Callback<void(int32_t, bool)>;  // the request's id, and whether the screenshot was taken

  // Kept for scripts; the program measures no overdraw.
  static inline double maxOverdraw = 0;
  // Null with another pipeline; then the switches of the pipeline do nothing.
  static inline Engine::Ref<Engine::PipelineSettings> universalRenderPipelineAsset;
  static inline Engine::Ref<Engine::RenderFeature> m_RenderXray;  // shows characters behind walls
  // A blurred picture of the screen was asked for and isn't there yet; the fields below say for whom.
  static inline bool OpenKawaseGrab = false;
  static inline std::vector<Engine::Ref<Engine::Camera>> NeedKawaseCameras;
  static inline int32_t KawaseCountIndex = 0;
  static inline Finished FinishCallback;
  // Only kept: nothing calls it.
  static inline Engine::Callback<void()> FinishCacheCallback;
  static inline bool NeedCache = false;  // the present blurred picture is to be kept under ViewName
  static inline std::string ViewName;
  // The picture is blurred away from its middle, as at high speed.
  static inline bool OpenRadialGrab = false;
  // Characters cast flat shadows.
  static inline bool OpenPlannrShadow = false;

  // Gets the effects ready. The program calls it.
  static void Init();
  // Only on devices of the high level; on others they stay off.
  static void SetXRay(bool isOn);
  // Notes whether shaders may read what is already drawn; on devices below the high level they never may. No pass reads
  // the note.
  static void SetOpaqueTexture(bool isOn);
  // Has no effect.
  static void SetOutLine(bool) {}
  // Notes how the main light is to be computed: 0 not at all, 1 per vertex, 2 per pixel. No pass reads it.
  static void SetMainLightMode(int32_t mode);
  // Whether a blurred picture of that camera was asked for.
  static bool CameraNeedGrab(Engine::Camera* camera);
  // Blurs the picture of one of these cameras, the first that is drawn, into the global texture "_GrabPassTexture". The
  // callback gets your number and whether it was done.
  static void StartGrabKawasePic(const std::vector<Engine::Ref<Engine::Camera>>& cameras, int32_t index,
                                 Finished callback);
  // Says that the picture is there. The program calls it.
  static void FinishGrabKawasePic();
  // Takes back a request, by its number.
  static void StopGrabKawasePic(int32_t index);
  // Has the scene's KawaseMaskCacheManager keep a copy of the present blurred picture for a window, in this frame; when
  // there is no picture yet, of the first that comes.
  static void StartCacheKawasePic(const std::string& viewName);
  // Has no effect.
  static void FinishCacheKawasePic(const std::string&) {}

  static void Describe(Engine::TypeInfo<PostProcessingManager>& type);
};
