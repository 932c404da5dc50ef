/*
 * Draws a frame: orders the cameras, runs each one's passes around the scene's things, then
 * applies picture effects and tells listeners. RunFrame walks the cameras, and Render does the
 * work for a single one, between BeginCamera and EndCamera of the device. The passes used are
 * collected in ThisFrame, so that their frame cleanup runs once after all cameras, or straight
 * away for a camera that is rendered outside RunFrame. Copy and Read go to the device at once and
 * leave a record when recording is on.
 */
#include "engine/render/Drawing.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/device/Guarded.h"
#include "engine/render/PipelineSettings.h"
#include "engine/render/RenderDevice.h"
#include "engine/render/RenderRecord.h"
#include "engine/render/Renderer.h"
#include "engine/render/ShownList.h"
#include "engine/scene/FrameLoop.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"

namespace Engine {
namespace {

// A pass that a camera of this frame was drawn with. Neither of them is freed before the frame ends.
struct UsedPass {
  RenderPass* pass;
  RenderingData data;
};

constexpr int32_t kScreenDepthBits = 24;

bool g_isTelling = false;  // a camera event is being raised
bool g_isInFrame = false;  // all cameras are being drawn
uint32_t g_frames = 1;     // in which there was a camera
struct DrawingState {
  std::vector<UsedPass> used;
};
DrawingState& ThisFrame() {
  return FreshState<DrawingState>();
}

void CleanUpFrame() {
  // The list is emptied before the loop, so a pass that is noted during the cleanup goes into a
  // new list and doesn't disturb this one.
  for (const UsedPass& used : std::exchange(ThisFrame().used, {})) {
    CommandBuffer buffer;
    used.pass->CleanUpFrame(buffer);
    RenderContext(used.data).Execute(buffer);
  }
}

void Tell(const Listeners<Camera*>& listeners, Camera& camera) {
  // A camera that a listener renders raises no events of its own, which keeps listeners from
  // calling themselves without end. The destructor below resets the flag even when a listener
  // throws.
  if (g_isTelling) return;
  struct Telling {
    Telling() { g_isTelling = true; }
    ~Telling() { g_isTelling = false; }
  } telling;
  listeners(&camera);
}

// The passes in their order, with the scene's opaque and transparent things at their points between them.
void ExecuteAroundScene(const PassQueue& queue, const RenderingData& camera) {
  const ShownList shown(camera.camera);
  for (const auto& [place, drawable] : shown.All()) {
    if (place.kind == DrawPlace::Kind::Renderer) static_cast<Renderer*>(drawable)->NoteSeen();
  }
  const RenderingData data{camera.camera, camera.targetSize, &shown};
  RenderContext context(data);
  auto next = queue.Passes().begin();
  // The three calls share `next`, so each goes on where the last one stopped; this needs a queue
  // that is sorted by event. A pass at exactly kAfterOpaques isn't below that limit, so it runs
  // after the opaque things.
  const auto executeBefore = [&](int64_t event) {
    while (next != queue.Passes().end() && (*next)->event < event) (*next++)->Execute(context, data);
  };
  executeBefore(RenderPass::kAfterOpaques);
  if (queue.drawsScene) RenderDevice::Current().DrawOpaque(data);
  executeBefore(RenderPass::kAfterTransparents);
  if (queue.drawsScene) RenderDevice::Current().DrawTransparent(data);
  executeBefore(INT64_MAX);
}

void RunPasses(const RenderingData& data) {
  const RenderPipeline* pipeline = RenderPipeline::Current();
  // Without a renderer no passes are queued, but the scene's things can still be drawn.
  PipelineRenderer* renderer = pipeline && data.camera.hasPipelineData ? pipeline->RendererOf(data.camera) : nullptr;
  PassQueue queue;
  if (renderer) renderer->SetUp(queue, data);
  queue.Sort();
  RenderContext context(data);
  // All passes are set up before the first one executes, and cleaned up after the last one has.
  for (RenderPass* pass : queue.Passes()) {
    CommandBuffer before;
    pass->SetUpCamera(before, data);
    context.Execute(before);
  }
  ExecuteAroundScene(queue, data);
  for (RenderPass* pass : queue.Passes()) {
    CommandBuffer after;
    pass->CleanUpCamera(after);
    context.Execute(after);
    // A pass may serve several cameras in a frame. It is noted once, with the data of the first,
    // so its frame cleanup runs once.
    if (std::ranges::find(ThisFrame().used, pass, &UsedPass::pass) == ThisFrame().used.end())
      ThisFrame().used.push_back({pass, data});
  }
  if (!g_isInFrame) CleanUpFrame();
}

void ChangePicture(const RenderingData& data) {
  std::vector<PictureEffect*> effects;
  data.camera.GetNode().GetAll(effects);
  for (PictureEffect* effect : effects) {
    // The interface isn't a Component, so the cast goes across to the object's component side.
    if (!dynamic_cast<Component*>(effect)->IsActiveAndEnabled()) continue;
    // The effect gets a copy, so that it can read the picture while it writes to the target.
    const Ref<RenderTexture> source = RenderTexture::TakeTemporary(data.targetSize);
    RenderDevice::Current().Copy(nullptr, source, nullptr, 0);
    effect->OnPicture(*source, data.camera.Target());
    RenderTexture::ReleaseTemporary(source);
  }
}

void TellNode(Camera& camera) {
  std::vector<CameraListener*> listeners;
  camera.GetNode().GetAll(listeners);
  for (CameraListener* listener : listeners) {
    if (dynamic_cast<Component*>(listener)->IsActiveAndEnabled()) listener->OnCameraRendered(camera);
  }
}

struct OrderedCamera {
  Ref<Camera> camera, base;  // the base is the camera itself, or what it lies over
};

std::vector<OrderedCamera> OrderWithBases() {
  std::vector<OrderedCamera> order;
  // Overlays are listed only behind their bases. If A has the overlays B and C, and D has none,
  // the result is A, B, C, D with the bases A, A, A, D.
  for (Camera* camera : Camera::All()) {
    if (camera->renderType == CameraRenderType::Overlay) continue;
    order.push_back({camera, camera});
    for (Camera* overlay : camera->overlays) {
      if (overlay) order.push_back({overlay, camera});
    }
  }
  return order;
}

}  // namespace

void Drawing::Join() {
  FrameLoop::Set(FrameTask::Drawing, RunFrame);
}

std::vector<Camera*> Drawing::Order() {
  std::vector<Camera*> order;
  for (const OrderedCamera& ordered : OrderWithBases()) order.push_back(ordered.camera);
  return order;
}

uint32_t Drawing::FrameCount() {
  return g_frames;
}

void Drawing::RunFrame() {
  g_isInFrame = true;
  RenderDevice::Current().BeginFrame();
  const std::vector<OrderedCamera> order = OrderWithBases();
  // The count starts at 1, so it is 2 while the first frame with a camera is drawn.
  if (!order.empty()) ++g_frames;
  for (const auto& [camera, base] : order) {
    // One camera's listeners may destroy another, and an error in one doesn't keep the others from rendering.
    if (!camera || !camera->IsActiveAndEnabled()) continue;
    // Set only for this one drawing, since an overlay may lie over several bases in a frame. The
    // camera may be gone afterwards, so it is checked again before the reset.
    camera->m_drawnOver = base;
    Guarded([&] { camera->Render(); });
    if (camera) camera->m_drawnOver = nullptr;
  }
  g_isInFrame = false;
  CleanUpFrame();
  RenderDevice::Current().EndFrame();
}

void Drawing::Render(Camera& camera) {
  // Becomes null when a listener destroys the camera, which the plain reference couldn't tell.
  const Ref<Camera> living = &camera;
  Tell(Camera::BeginRendering(), camera);
  if (!living) return;
  const RenderTexture* target = camera.Target();
  RenderTextureSize size = target ? target->Size() : RenderTextureSize{.depthBits = kScreenDepthBits};
  // Width and height come from the pipeline even when there is a target; only the other settings
  // are the target's. A width of 0.4 pixels rounds to 0 and is raised to 1.
  const Vector2 pixels = RenderPipeline::RenderedPixels(camera).Size();
  size.width = std::max(1, static_cast<int32_t>(std::lround(pixels.x)));
  size.height = std::max(1, static_cast<int32_t>(std::lround(pixels.y)));
  const RenderingData data{camera, size};
  RenderDevice::Current().BeginCamera(data);
  // Ends the camera on every way out, also when something below throws. Otherwise it runs last,
  // after the listeners of FinishedRendering.
  struct Ending {
    ~Ending() { RenderDevice::Current().EndCamera(); }
  } ending;
  RunPasses(data);
  ChangePicture(data);
  TellNode(camera);
  if (living) Tell(Camera::FinishedRendering(), camera);
}

bool Drawing::Read(RenderTexture& source, Texture2D& target) {
  const bool wasRead = RenderDevice::Current().Read(source, target);
  // The record is made whether or not the device could read anything.
  if (!RenderRecord::IsOn()) return wasRead;
  RenderCommand command;
  command.kind = RenderCommand::Kind::Read;
  command.source = &source;
  command.target = &target;
  command.size = source.Size();
  RenderRecord::Add({command, {}, {}});
  return wasRead;
}

void Drawing::Copy(Texture* source, RenderTexture* target, Material* material, int32_t pass) {
  RenderDevice::Current().Copy(source, target, material, pass);
  if (!RenderRecord::IsOn()) return;
  // The kind is already Copy by default. Without a target the size keeps its default, too.
  RenderCommand command;
  command.source = source;
  command.target = target;
  command.material = material;
  command.pass = pass;
  if (target) command.size = target->Size();
  RenderRecord::Add({command, {}, {}});
}

}  // namespace Engine
