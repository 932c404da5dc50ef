#pragma once

#include <cstdint>
#include <string_view>

#include "base/runtime/Singleton.h"
#include "engine/scene/Node.h"
#include "engine/values/Vectors.h"
#include "fightgame/client/story/FrameTimer.h"
#include "fightgame/view/widgets/UIEventListener.h"

namespace Engine {
class Camera;
class Text;
}  // namespace Engine

namespace MavoGame {

// The roots of the fight game's UI below the scene's top node "ui_root", the scale between screen and canvas, and the
// caption line. It also steps the rich texts' pictures.
class GUIMgr : public ServerSingleton<GUIMgr> {
 public:
  static inline Engine::Ref<Engine::Node> ms_UIRoot, m_PanelRoot, m_TimelineRoot;
  static inline Engine::Ref<UIEventListener> GlobalEventListener;
  static inline float m_screenWidth = 0, m_screenHeight = 0;  // pixels
  static inline Engine::Vector2 m_screenHalf;
  static inline float m_uiWidthScale = 0, m_uiHeightScale = 0;  // canvas units for each pixel
  static inline Engine::Vector2 m_uiScreenScale;
  static inline Engine::Vector2 m_UISize;  // canvas units

  // The initialised manager. When the scripts have not made it yet, this does, and has GameClientMgr update it.
  static GUIMgr& Prepare();

  void Init() override;
  void Update(float fTime, float fDTime) override;
  void Destroy() override;  // the UI root too

  static void InitParam();  // measures the screen and the root
  // Canvas units for each pixel, sideways.
  static float GetWidthScale();
  // Canvas units for each pixel, upward.
  static float GetHeightScale();
  // Canvas units for each pixel, on both axes.
  static Engine::Vector2 GetScale() { return m_uiScreenScale; }
  // In canvas units, from the middle of the UI root.
  static Engine::Vector2 GetUIPosByWorldPos(Engine::Vector3 position, Engine::Camera& camera);

  void ShowCaption(std::string_view info, int32_t duration);  // milliseconds of the frame timer
  // Ends the caption of ShowCaption.
  void HideCaption();

  static void Describe(Engine::TypeInfo<GUIMgr>& type);

 private:
  FrameTimer curTimer;
  bool m_hasCaption = false;
  Engine::Ref<Engine::Text> CaptionText;
};

}  // namespace MavoGame
