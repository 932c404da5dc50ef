#include "desktop/drawing/RendererBatches.h"

#include <algorithm>

#include "desktop/drawing/StripBatches.h"
#include "engine/canvas/PictureMesh.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/RenderPass.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/Node.h"
#include "engine/values/Rectangles.h"

namespace Desktop {
namespace {

using Engine::Vector3;

void AddSprite(const Engine::SpriteRenderer& renderer, Look look, Engine::MeshBuilder& mesh, BatchList& list) {
  const Engine::Sprite* sprite = renderer.GetSprite();
  look.texture = sprite ? sprite->GetTexture() : nullptr;
  if (!look.texture) return;
  const Engine::Rectangle box = Engine::AroundPivot(renderer.Size(), sprite->Pivot());
  const Engine::Vector4 outer = sprite->OuterCoordinates();
  const Engine::Matrix4& toWorld = renderer.GetNode().WorldMatrix();
  const Vector3 flip(renderer.flipX ? -1.0f : 1.0f, renderer.flipY ? -1.0f : 1.0f, 1);
  if (renderer.DrawMode() == Engine::SpriteDrawMode::Simple) {
    std::array<Vector3, 4> corners;
    std::ranges::transform(Engine::CornersOf(box), corners.begin(),
                           [&](Vector3 corner) { return ToWorld(toWorld, Vector3::Scale(corner, flip)); });
    return list.AddQuad(look, corners, renderer.colour,
                        Engine::Rectangle::FromMinMax({outer.x, outer.y}, {outer.z, outer.w}));
  }
  mesh.Clear();
  Engine::PictureMesh{.rectangle = box,
                      .colour = renderer.colour,
                      .outer = outer,
                      .inner = sprite->InnerCoordinates(),
                      .border = sprite->Border() * (1 / sprite->PixelsPerUnit())}
      .Build(mesh);
  list.AddMesh(look, mesh, toWorld * Engine::Matrix4::Transform({}, {}, flip));
}

void AddParticles(const Engine::ParticleRenderer& renderer, const Engine::Node& camera, const Look& look,
                  BatchList& list) {
  const Engine::Node& node = renderer.GetNode();
  const auto* system = node.Get<Engine::ParticleSystem>();
  if (!system) return;
  const float scale = node.Scale().x;
  const Vector3 cameraRight = camera.Right(), cameraUp = camera.Up(), view = camera.Forward();
  for (const Engine::Particle& particle : system->Particles()) {
    const float size = particle.size * scale;
    Vector3 right = cameraRight * (size / 2), up = cameraUp * (size / 2);
    if (const Vector3 velocity = node.DirectionToWorld(particle.velocity);
        renderer.isStretched && velocity != Vector3()) {
      right = velocity.Normalized() * ((size * renderer.lengthScale + velocity.Length() * renderer.velocityScale) / 2);
      up = Vector3::Cross(view, velocity).Normalized() * (size / 2);
    }
    const Vector3 middle = node.ToWorld(particle.position);
    list.AddQuad(look, {middle - right - up, middle - right + up, middle + right + up, middle + right - up},
                 particle.colour);
  }
}

Look LookOf(const Engine::Renderer& renderer, const Engine::Material* material) {
  const Engine::Shader* shader = material->GetShader();
  return {.material = material,
          .block = renderer.HasBlock() ? &renderer.Block() : nullptr,
          .pass = shader ? std::max(0, shader->FindPass("UniversalForward")) : 0,
          .isOpaque = material->RenderQueue() <= Engine::RenderQueueRange::kLastOpaque};
}

}  // namespace

void RendererBatches::Add(Engine::Renderer& renderer, const Engine::Camera& camera, const Engine::Material* replacement,
                          BatchList& list) {
  if (replacement || !renderer.SharedMaterial()) {
    return AddShape(renderer, camera, LookOf(renderer, replacement ? replacement : renderer.DrawnMaterial()), list);
  }
  for (const Engine::Material* material : renderer.SharedMaterials()) {
    if (material) AddShape(renderer, camera, LookOf(renderer, material), list);
  }
}

void RendererBatches::AddShape(Engine::Renderer& renderer, const Engine::Camera& camera, Look look, BatchList& list) {
  if (const auto* sprite = dynamic_cast<const Engine::SpriteRenderer*>(&renderer)) {  // first, as most are sprites
    AddSprite(*sprite, look, m_spriteMesh, list);
  } else if (const auto* mesh = dynamic_cast<const Engine::MeshRenderer*>(&renderer)) {
    if (mesh->SharedMesh()) list.AddStored(look, *mesh->SharedMesh(), renderer.GetNode().WorldMatrix());
  } else if (const auto* particles = dynamic_cast<const Engine::ParticleRenderer*>(&renderer)) {
    AddParticles(*particles, camera.GetNode(), look, list);
  } else if (auto* strip = dynamic_cast<Engine::StripRenderer*>(&renderer)) {
    m_points.clear();
    const auto* line = dynamic_cast<const Engine::LineRenderer*>(strip);
    if (line) CollectPoints(*line);
    if (const auto* trail = dynamic_cast<const Engine::TrailRenderer*>(strip)) {
      for (const Engine::TrailRenderer::Point& point : trail->Path()) m_points.push_back(point.position);
    }
    AddStrip(*strip, m_points, line && line->isClosed, camera.GetNode().Forward(), look, list);
  }
}

void RendererBatches::CollectPoints(const Engine::LineRenderer& line) {
  for (const Vector3 point : line.Points())
    m_points.push_back(line.usesWorldSpace ? point : line.GetNode().ToWorld(point));
  if (line.isClosed && !m_points.empty()) m_points.push_back(m_points.front());
}

}  // namespace Desktop
