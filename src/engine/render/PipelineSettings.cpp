/*
 * Holds the pipeline in use, works out the size at which cameras render the screen, and reads
 * pipelines from XML. The size is that of the screen unless the current pipeline overrides
 * CurrentSize(), as PipelineSettings does to apply its caps. While a file is read, each renderer
 * is handed to TakeRenderer(), which the base class refuses; PipelineSettings keeps the renderers
 * and destroys them along with itself.
 */
#include "engine/render/PipelineSettings.h"

#include <algorithm>

#include "engine/content/PartReader.h"
#include "engine/device/Screen.h"

namespace Engine {
namespace {

Ref<RenderPipeline> g_current;

}  // namespace

RenderPipeline* RenderPipeline::Current() {
  return g_current;
}
void RenderPipeline::SetCurrent(RenderPipeline* pipeline) {
  g_current = pipeline;
}

RenderTextureSize RenderPipeline::CurrentSize() const {
  return {Screen::current.width, Screen::current.height};
}
RenderTextureSize RenderPipeline::ScreenSize() {
  return g_current ? g_current->CurrentSize() : RenderTextureSize{Screen::current.width, Screen::current.height};
}

// Scales a camera's rectangle from screen pixels to rendered ones. With a screen of 1920x1080
// rendered at 1280x720, x 960 and width 960 both become 640. A camera with its own target isn't
// scaled, and an empty screen returns early because its size is a divisor below.
Rectangle RenderPipeline::RenderedPixels(const Camera& camera) {
  const Rectangle pixels = camera.PixelRectangle();
  if (camera.Target() || Screen::current.width <= 0 || Screen::current.height <= 0) return pixels;
  const RenderTextureSize size = ScreenSize();
  const float x = static_cast<float>(size.width) / static_cast<float>(Screen::current.width);
  const float y = static_cast<float>(size.height) / static_cast<float>(Screen::current.height);
  return {pixels.x * x, pixels.y * y, pixels.width * x, pixels.height * y};
}

void RenderPipeline::TakeRenderer(PipelineRenderer* renderer) {
  // The caller has already given the renderer away, so it must be destroyed before the throw.
  DestroyNow(renderer);
  throw ArgumentError("This pipeline has no renderers");
}

Asset* RenderPipeline::Load(AssetFile file) {
  return PartReader::Load<RenderPipeline>(file, [](PartReader& reader, pugi::xml_node root, RenderPipeline& pipeline) {
    const auto readFields = [&](pugi::xml_node element, Asset& asset, const FieldReader::ElementReader& readOther) {
      asset.SetName(element.attribute("name").value());
      reader.ReadFields(element, asset, "name", readOther);
    };
    const auto readRenderer = [&](pugi::xml_node element) {
      auto* renderer = reader.Make<PipelineRenderer>(element);
      if (!renderer) return;
      // Handed over before its fields are read, so that it has an owner if the reading throws.
      pipeline.TakeRenderer(renderer);
      readFields(element, *renderer, [&](pugi::xml_node part) {
        auto* feature = reader.Make<RenderFeature>(part);
        if (!feature) return;
        renderer->features.emplace_back(feature);
        readFields(part, *feature, {});
      });
    };
    reader.ReadFields(root, pipeline, {}, readRenderer);
    reader.JoinReferences([](const std::string&, const ClassInfo&) { return nullptr; });
  });
}

void PipelineSettings::AtDestruction() {
  for (const Ref<PipelineRenderer>& renderer : renderers) DestroyNow(renderer);
}

RenderTextureSize PipelineSettings::CurrentSize() const {
  RenderTextureSize size = RenderPipeline::CurrentSize();
  if (!limitsSize) return size;
  // Scales both sides by maximum / side. The side is a copy, so the height still uses the old
  // value after the width has changed. The product is 64 bits wide to avoid overflow, and 1 is the
  // least: 4000x2 capped at 1000 becomes 1000x1.
  const auto shrink = [&size](int32_t side, int32_t maximum) {
    if (maximum <= 0 || side <= maximum) return;
    size.width = std::max(1, static_cast<int32_t>(int64_t{size.width} * maximum / side));
    size.height = std::max(1, static_cast<int32_t>(int64_t{size.height} * maximum / side));
  };
  shrink(std::max(size.width, size.height), maximumSize);
  // Each cap works on the result of the one before. 1920x1080 with maximumSize 1280 becomes
  // 1280x720, and a maximumHeight of 360 then makes it 640x360.
  shrink(size.width, maximumWidth);
  shrink(size.height, maximumHeight);
  return size;
}

// The first renderer serves every camera.
PipelineRenderer* PipelineSettings::RendererOf(const Camera&) const {
  return renderers.empty() ? nullptr : renderers[0].Get();
}

}  // namespace Engine
