#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/CommandBuffer.h"
#include "engine/render/ShownList.h"

namespace Engine {

// Sort criteria for drawing, as a sum of flags.
enum class DrawOrder : int32_t {
  None = 0,
  SortingLayer = 1,
  RenderQueue = 2,
  BackToFront = 4,
  FrontToBack = 8,
  StateChanges = 16,
  Transparent = 23,  // the usual ones
  Opaque = 27
};

struct RenderQueueRange {
  int32_t from = 0, to = 5000;
  static constexpr int32_t kLastOpaque = 2500;
  static RenderQueueRange Opaque() { return {0, kLastOpaque}; }
  static RenderQueueRange Transparent() { return {kLastOpaque + 1, 5000}; }
};

// Which of the things in the camera's view are drawn, and how.
struct DrawSettings {
  std::vector<std::string> shaderTags;  // light modes of the passes wanted; none counts as "SRPDefaultUnlit"
  RenderQueueRange queues;
  int32_t layerMask = -1;
  DrawOrder order = DrawOrder::Opaque;
  Ref<Material> overrideMaterial;  // replaces the things' own materials
  bool withCanvases = false;       // also all canvases and kit panels, whatever their shaders and layers
};

// What passes are told of a camera that is being drawn.
struct RenderingData {
  Camera& camera;
  RenderTextureSize targetSize;
  const ShownList* shown = nullptr;  // while the camera's passes are executed
};

// Carries out commands for one camera.
class RenderContext {
 public:
  explicit RenderContext(const RenderingData& data) : m_data(data) {}
  void Execute(const CommandBuffer& buffer);
  void Draw(const DrawSettings& settings);
  // In the order of drawing.
  std::vector<ShownList::Thing> Find(const DrawSettings& settings) const;

 private:
  void Run(const RenderCommand& command);
  const RenderingData& m_data;
};

// A step in the drawing of a camera. For each camera that has it: set-up, execution, clean-up; at the end of the frame
// the last clean-up.
class RenderPass {
 public:
  static constexpr int32_t kAfterOpaques = 300, kBeforeTransparents = 450, kAfterTransparents = 500;

  virtual ~RenderPass() = default;
  virtual void SetUpCamera(CommandBuffer& /*buffer*/, const RenderingData& /*data*/) {}
  virtual void Execute(RenderContext& context, const RenderingData& data) = 0;
  virtual void CleanUpCamera(CommandBuffer& /*buffer*/) {}
  virtual void CleanUpFrame(CommandBuffer& /*buffer*/) {}

  int32_t event = kAfterTransparents;  // passes run in this order
};

// The passes of one camera.
class PassQueue {
 public:
  void Enqueue(RenderPass& pass) { m_passes.push_back(&pass); }
  RenderTarget CameraColour() const { return {}; }
  const std::vector<RenderPass*>& Passes() const { return m_passes; }
  void Sort();

  bool drawsScene = true;  // off: the camera shows only what the passes draw

 private:
  std::vector<RenderPass*> m_passes;
};

// Adds passes of its own to cameras.
class RenderFeature : public Asset {
 public:
  static void Describe(TypeInfo<RenderFeature>& type);
  virtual void Create() {}  // once, before the first camera
  virtual void SetUpPasses(PassQueue& /*queue*/, const RenderingData& /*data*/) {}
  virtual void AddPasses(PassQueue& queue, const RenderingData& data) = 0;

  bool isActive = true;

 private:
  friend class PipelineRenderer;
  bool m_isCreated = false;
};

// Draws cameras with the passes of its features. Others bring passes of their own.
class PipelineRenderer : public Asset {
 public:
  static void Describe(TypeInfo<PipelineRenderer>& type);
  virtual void SetUp(PassQueue& queue, const RenderingData& data);
  RenderFeature* Find(std::string_view name) const;

  std::vector<Ref<RenderFeature>> features;  // destroyed with it

 protected:
  void AtDestruction() override;
};

}  // namespace Engine
