#include "engine/render/PipelineSettings.h"

#include <algorithm>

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

RenderTextureSize PipelineSettings::CurrentSize() const {
  RenderTextureSize size{Screen::current.width, Screen::current.height};
  const int32_t longer = std::max(size.width, size.height);
  if (limitsSize && maximumSize > 0 && longer > maximumSize) {
    size.width = std::max(1, static_cast<int32_t>(int64_t{size.width} * maximumSize / longer));
    size.height = std::max(1, static_cast<int32_t>(int64_t{size.height} * maximumSize / longer));
  }
  return size;
}

PipelineRenderer* PipelineSettings::RendererOf(const Camera&) const {
  return renderers.empty() ? nullptr : renderers[0].Get();
}

}  // namespace Engine
