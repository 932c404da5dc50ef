/*
 * Gathers the passes of one camera from a renderer's features and carries out their drawing
 * commands. PipelineRenderer::SetUp fills a PassQueue, Sort orders it, and a pass works through a
 * RenderContext, whose Execute and Draw hand the work to the current RenderDevice. While a record
 * is on, the same calls add entries to RenderRecord, and Find works out what a Draw covers and in
 * which order. Temporary targets and shader globals outlive a single command, so a command can
 * depend on those run before it.
 */
#include "engine/render/RenderPass.h"

#include <algorithm>
#include <optional>
#include <tuple>

#include "engine/render/RenderDevice.h"
#include "engine/render/RenderRecord.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"
#include "engine/scene/Scene.h"

namespace Engine {

// The sort is stable, so passes with the same event keep the order in which they were enqueued.
void PassQueue::Sort() {
  std::ranges::stable_sort(m_passes, {}, &RenderPass::event);
}

void PipelineRenderer::SetUp(PassQueue& queue, const RenderingData& data) {
  for (const Ref<RenderFeature>& feature : features) {
    if (!feature || !feature->isActive) continue;
    // The flag is set before Create runs, so Create is called once at most. A feature that starts
    // inactive is created at the first set-up that finds it active.
    if (!std::exchange(feature->m_isCreated, true)) feature->Create();
    feature->SetUpPasses(queue, data);
    feature->AddPasses(queue, data);
  }
}

void PipelineRenderer::AtDestruction() {
  for (const Ref<RenderFeature>& feature : features) DestroyNow(feature);
}

RenderFeature* PipelineRenderer::Find(std::string_view name) const {
  const auto feature = std::ranges::find_if(
      features, [&](const Ref<RenderFeature>& feature) { return feature && feature->Name() == name; });
  return feature == features.end() ? nullptr : feature->Get();
}

namespace {

// Opaque is 27 = 16 + 8 + 2 + 1, so testing it for FrontToBack gives 8, which converts to true,
// and for BackToFront 0.
bool HasFlag(DrawOrder order, DrawOrder flag) {
  return static_cast<int32_t>(order) & static_cast<int32_t>(flag);
}

// A pass without any LightMode tag answers to "SRPDefaultUnlit" alone, which is why a failed
// FindPass isn't final for that name.
bool HasPass(const Shader& shader, const std::string& lightMode) {
  const auto hasNoLightMode = [](const Shader::Pass& pass) {
    return std::ranges::none_of(pass.tags, [](const auto& tag) { return tag.first == "LightMode"; });
  };
  return shader.FindPass(lightMode) >= 0 ||
         (lightMode == "SRPDefaultUnlit" && std::ranges::any_of(shader.Passes(), hasNoLightMode));
}

// The mask has one bit per layer: layer 3 needs bit 8. Both ends of the queue range count, so
// queue 2500 is still opaque and 2501 is the first transparent one. The shader tested is that of
// the renderer's own material, even when the settings override the material.
bool IsWanted(const Renderer& renderer, int32_t queue, const DrawSettings& settings) {
  if (!(1 << renderer.GetNode().Layer() & settings.layerMask)) return false;
  if (queue < settings.queues.from || queue > settings.queues.to) return false;
  const Shader* shader = renderer.DrawnMaterial()->GetShader();
  return shader &&
         std::ranges::any_of(settings.shaderTags, [&](const std::string& tag) { return HasPass(*shader, tag); });
}

}  // namespace

std::vector<ShownList::Thing> RenderContext::Find(const DrawSettings& settings) const {
  // Holds a list made just for this call when the camera's passes aren't being executed; it must
  // outlive the reference below.
  std::optional<ShownList> now;
  if (!m_data.shown) now.emplace(m_data.camera);
  const ShownList& shown = m_data.shown ? *m_data.shown : *now;

  struct Found {
    // Compared from left to right. A criterion that the settings leave out is 0 for all things and
    // so decides nothing; the tree order settles what is still equal.
    std::tuple<int32_t, int32_t, DrawPlace::Kind, int32_t, float, uint32_t> key;
    ShownList::Thing thing;
  };
  std::vector<Found> found;
  const bool byLayer = HasFlag(settings.order, DrawOrder::SortingLayer);
  const bool byQueue = HasFlag(settings.order, DrawOrder::RenderQueue);
  const float fromBack = HasFlag(settings.order, DrawOrder::BackToFront)   ? 1.0f
                         : HasFlag(settings.order, DrawOrder::FrontToBack) ? -1.0f
                                                                           : 0.0f;
  for (const ShownList::Thing& thing : shown.All()) {
    const DrawPlace& place = thing.place;
    if (!thing.drawable->IsActiveAndEnabled()) continue;  // an earlier pass may have ended it
    const bool isRenderer = place.kind == DrawPlace::Kind::Renderer;
    if (isRenderer ? !IsWanted(static_cast<Renderer&>(*thing.drawable), place.rank, settings) : !settings.withCanvases)
      continue;
    // Renderer::FindPlace negates the depth of opaque things, and this undoes it. Depths -10 (far)
    // and -2 (near) sort far first with fromBack 1; with -1 they become 10 and 2, so the near one
    // comes first.
    const float nearness = place.isTransparent ? place.nearness : -place.nearness;
    found.push_back({{byLayer ? place.layer : 0, byLayer ? place.order : 0, place.kind, byQueue ? place.rank : 0,
                      nearness * fromBack, place.tree},
                     thing});
  }
  std::ranges::stable_sort(found, {}, &Found::key);
  std::vector<ShownList::Thing> things(found.size());
  std::ranges::transform(found, things.begin(), &Found::thing);
  return things;
}

void RenderContext::Draw(const DrawSettings& settings) {
  RenderDevice::Current().Draw(m_data, settings);
  if (!RenderRecord::IsOn()) return;
  RenderCommand command;
  command.kind = RenderCommand::Kind::Draw;
  command.material = settings.overrideMaterial;
  command.size = m_data.targetSize;
  std::vector<Ref<Drawable>> drawn;
  // The device has already drawn by now; this search serves the record alone.
  for (const ShownList::Thing& thing : Find(settings)) drawn.emplace_back(thing.drawable);
  RenderRecord::Add({command, settings, std::move(drawn)});
}

void RenderContext::Execute(const CommandBuffer& buffer) {
  for (const RenderCommand& command : buffer.Commands()) Run(command);
}

void RenderContext::Run(const RenderCommand& command) {
  const auto find = [](const RenderTarget& target) -> Texture* {
    if (target.kind == RenderTarget::Kind::Temporary) return TemporaryTargets::Find(target.temporary);
    return target.texture;
  };
  // Null means the camera's target to the device, so a command whose texture is gone is skipped.
  const auto exists = [&](const RenderTarget& target) {
    return target.kind == RenderTarget::Kind::Camera || find(target);
  };
  // Null also for a texture that isn't a RenderTexture, so Copy and SetTarget skip such a target
  // instead of falling back to the camera's.
  auto* const target = dynamic_cast<RenderTexture*>(find(command.target));
  const bool hasTarget = target || command.target.kind == RenderTarget::Kind::Camera;
  RenderDevice& device = RenderDevice::Current();
  switch (command.kind) {
    case RenderCommand::Kind::Copy:
      if (hasTarget && exists(command.source))
        device.Copy(find(command.source), target, command.material, command.pass);
      break;
    case RenderCommand::Kind::SetTarget:
      if (hasTarget) device.SetTarget(target);
      break;
    case RenderCommand::Kind::TakeTemporary:
      TemporaryTargets::Take(command.name, command.size);
      break;
    case RenderCommand::Kind::ReleaseTemporary:
      TemporaryTargets::Release(command.name);
      break;
    case RenderCommand::Kind::SetGlobalFloat:
      ShaderGlobals::Values().SetFloat(command.name, command.value.x);
      break;
    case RenderCommand::Kind::SetGlobalVector:
      ShaderGlobals::Values().SetVector(command.name, command.value);
      break;
    case RenderCommand::Kind::SetGlobalTexture:
      // There is no check for existence here: a source that can't be found is passed on as null.
      ShaderGlobals::Values().SetTexture(command.name, find(command.source));
      break;
    default:
      break;
  }
  if (!RenderRecord::IsOn()) return;
  RenderCommand done = command;
  if (target) {
    done.size = target->Size();
  } else if (command.kind != RenderCommand::Kind::TakeTemporary) {
    // A TakeTemporary command keeps the size it asked for, since that is the size of the new
    // texture.
    done.size = m_data.targetSize;
  }
  RenderRecord::Add({done, {}, {}});
}

}  // namespace Engine
