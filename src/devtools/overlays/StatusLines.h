#pragma once

#include <string>

#include "devtools/overlays/RateMeter.h"
#include "engine/render/Gui.h"
#include "engine/scene/Component.h"
#include "engine/values/Dictionary.h"
#include "engine/values/TypeInfoFwd.h"

// Overlays of a line or two at the left edge of the screen.

namespace Engine {
class PipelineSettings;
}

// The frame rate beside its target, and the resolution at which the pipeline renders.
class ShowFPS final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ShowFPS>& type);
  static ShowFPS* GetInstance() { return instance; }

  float f_UpdateInterval = 0.5f;

  void OnStart() override;
  void OnFrame() override;
  void OnGui() override;

 private:
  static inline Engine::Ref<ShowFPS> instance;
  static inline Engine::Ref<Engine::PipelineSettings> URPAssets;

  DevTools::RateMeter m_meter;
  std::string f_Resoultion;
  Engine::GuiStyle style_FPS{{1, 0, 0, 1}, 55};
};

// The memory of the scripts, read in every 30th frame.
class ShowLuaMemory final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ShowLuaMemory>& type);

  void OnFrame() override;
  void OnGui() override;

 private:
  float m_lua_memory = 0;  // kilobytes
};

// The kind of network, and whether the game server is connected.
class ShowNetwork final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ShowNetwork>& type);

  void OnGui() override;
};

// The idle draw calls of the older kit that no active one is named like. It removes itself from release builds.
class DebugInfo final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<DebugInfo>& type);

  void OnCreated() override;
  void OnGui() override;

 private:
  Engine::Dictionary<std::string, bool> active_hash, inactive_hash;
};
