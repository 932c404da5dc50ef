#pragma once

#include <cstdint>
#include <string>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// The small components that act on renderers, their materials and their shaders.

namespace Engine {
class Renderer;
}

// Puts all renderers below its node into one render queue, each by its own material.
class RenderQueue final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<RenderQueue>& type);

  int32_t num = 15;

  void OnStart() override;
};

// Gives the renderer on its node a material of the resource manager, if that has it at hand.
class LoadMaterial final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<LoadMaterial>& type);

  std::string materialName;

  void OnCreated() override;
};

// Holds the renderer on its node in a sorting layer and order, whoever else changes them.
class SortLayerOrder final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<SortLayerOrder>& type);

  std::string layer;
  int32_t order = 0;

  void OnEnabled() override;
  void OnLateFrame() override;

 private:
  Engine::Ref<Engine::Renderer> m_renderer;
};

// The clock of animated shaders: the global vector "_RealTime" is (t / 20, t, 2t, 3t).
class ShaderSetGlobalVector final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ShaderSetGlobalVector>& type);

  bool use_real_time = true;  // else game time

  void OnStart() override { OnFrame(); }
  void OnFrame() override;
};

// Gives the shared material of a dragon, or of its fence, the built-in shader. False when there is no such renderer.
class ShaderUtil {
 public:
  static void Describe(Engine::TypeInfo<ShaderUtil>& type);

  static bool FixDragonModel(Engine::Node* trans);
  static bool FixDragonFence(Engine::Node* trans);
};
