/*
 * Turns one renderer, as a camera sees it, into entries of a BatchList. Add picks the materials
 * and the shader pass for each, and AddShape then adds the renderer's shape once for each of them.
 * Sprites and particles become quads or small meshes, stored meshes go in with their matrix, and
 * lines and trails are first reduced to points and then drawn as strips. The mesh and point
 * members are working memory that later shapes overwrite, so one object can't serve two threads at
 * once.
 */
#include "desktop/drawing/RendererBatches.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <span>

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

using Engine::Vector2;
using Engine::Vector3;
using Engine::Vector4;

// Repeats a picture in the size of a tile, from the lower left corner on. What doesn't fit is cut off.
void AddTiles(Engine::PictureMesh picture, Vector2 tile, Engine::MeshBuilder& mesh) {
  const Engine::Rectangle whole = picture.rectangle;
  const Vector4 outer = picture.outer;
  // The small deduction keeps rounding errors from adding a sliver: a size of 3.0004 tiles gives 3
  // and not 4.
  const auto countTiles = [](float size, float ofTile) { return std::ceil(size / ofTile - 1e-3f); };
  const float columns = countTiles(whole.width, tile.x), rows = countTiles(whole.height, tile.y);
  constexpr float kMostTiles = 10'000;  // smaller ones can't be told apart
  // Written as a negation so that NaN, as from 0 / 0 with an empty tile, also ends here. The
  // picture is then stretched once over the whole rectangle.
  if (!(columns * rows <= kMostTiles)) return picture.Build(mesh);
  for (float row = 0; row < rows; ++row) {
    for (float column = 0; column < columns; ++column) {
      const Vector2 offset(column * tile.x, row * tile.y);
      const Vector2 size(std::min(tile.x, whole.width - offset.x), std::min(tile.y, whole.height - offset.y));
      picture.rectangle = {whole.x + offset.x, whole.y + offset.y, size.x, size.y};
      // A cut tile shows only its share of the texture. With a width of 2.5 and tiles of 1, the
      // third column is 0.5 wide, so coordinates from 0.2 to 0.6 end at 0.4.
      picture.outer.z = outer.x + (outer.z - outer.x) * size.x / tile.x;
      picture.outer.w = outer.y + (outer.w - outer.y) * size.y / tile.y;
      picture.Build(mesh);
    }
  }
}

void AddSprite(const Engine::SpriteRenderer& renderer, Look look, Engine::MeshBuilder& mesh, BatchList& list) {
  const Engine::Sprite* sprite = renderer.GetSprite();
  look.texture = sprite ? sprite->GetTexture() : nullptr;
  if (!look.texture) return;
  const Engine::Rectangle box = Engine::AroundPivot(renderer.Size(), sprite->Pivot());
  const Engine::Vector4 outer = sprite->OuterCoordinates();
  const Engine::Matrix4& toWorld = renderer.GetNode().WorldMatrix();
  // The box lies around the pivot at the origin, so a negative scale mirrors the sprite about its
  // pivot. Both ways below must apply it before the world matrix.
  const Vector3 flip(renderer.flipX ? -1.0f : 1.0f, renderer.flipY ? -1.0f : 1.0f, 1);
  if (renderer.DrawMode() == Engine::SpriteDrawMode::Simple) {
    std::array<Vector3, 4> corners;
    std::ranges::transform(Engine::CornersOf(box), corners.begin(),
                           [&](Vector3 corner) { return ToWorld(toWorld, Vector3::Scale(corner, flip)); });
    // The common case needs no mesh: one quad with its corners already in the world.
    return list.AddQuad(look, corners, renderer.colour,
                        Engine::Rectangle::FromMinMax({outer.x, outer.y}, {outer.z, outer.w}));
  }
  mesh.Clear();
  // Borders and tiles are measured in pixels, the box in units. At 100 pixels per unit, a border
  // of 20 pixels becomes 0.2.
  const float unitsPerPixel = 1 / sprite->PixelsPerUnit();
  Engine::PictureMesh picture{.rectangle = box, .colour = renderer.colour, .outer = outer};
  if (renderer.DrawMode() == Engine::SpriteDrawMode::Tiled) {
    AddTiles(picture, sprite->GetRectangle().Size() * unitsPerPixel, mesh);
  } else {
    picture.inner = sprite->InnerCoordinates();
    picture.border = sprite->Border() * unitsPerPixel;
    picture.Build(mesh);
  }
  list.AddMesh(look, mesh, toWorld * Engine::Matrix4::Transform({}, {}, flip));
}

void AddParticles(const Engine::ParticleRenderer& renderer, const Engine::Node& camera, const Look& look,
                  BatchList& list) {
  const Engine::Node& node = renderer.GetNode();
  const auto* system = node.Get<Engine::ParticleSystem>();
  if (!system) return;
  // Only the x scale counts, so particles keep their proportions under an uneven scale.
  const float scale = node.Scale().x;
  const Vector3 cameraRight = camera.Right(), cameraUp = camera.Up(), view = camera.Forward();
  for (const Engine::Particle& particle : system->Particles()) {
    const float size = particle.size * scale;
    // Half extents along the camera's axes, so that the quad faces the camera.
    Vector3 right = cameraRight * (size / 2), up = cameraUp * (size / 2);
    if (const Vector3 velocity = node.DirectionToWorld(particle.velocity);
        renderer.isStretched && velocity != Vector3()) {
      // The length grows with speed: size 0.2, length scale 2, speed 3 and velocity scale 0.1 give
      // 0.4 + 0.3 = 0.7, half of it to each side. A particle at rest has no direction and keeps
      // the square from above.
      right = velocity.Normalized() * ((size * renderer.lengthScale + velocity.Length() * renderer.velocityScale) / 2);
      // Perpendicular to both the view and the flight, which turns the stretched quad's broad side
      // to the camera.
      up = Vector3::Cross(view, velocity).Normalized() * (size / 2);
    }
    const Vector3 middle = node.ToWorld(particle.position);
    list.AddQuad(look, {middle - right - up, middle - right + up, middle + right + up, middle + right - up},
                 particle.colour);
  }
}

// Gives the direction from which a strip is seen, which comes before the camera's for lines on the
// ground: they lie flat as if seen from above. A perspective camera gives its position instead,
// since the direction differs from point to point. Trails pass null for the line.
StripView ViewOf(const Engine::LineRenderer* line, const Engine::Camera& camera) {
  if (line && line->liesOnGround) return {.direction = -Vector3::Up};
  if (camera.isOrthographic) return {.direction = camera.GetNode().Forward()};
  return {.eye = camera.GetNode().Position()};
}

constexpr std::string_view kOrdinaryModes[] = {"UniversalForward", "SRPDefaultUnlit"};

// The index of the shader's pass for one of these light modes, or for none the ordinary pass. A special pass without a
// fragment function has none: it needs more than this device does, as planar shadows need moved vertices.
std::optional<int32_t> FindPass(const Engine::Shader* shader, std::span<const std::string> lightModes) {
  // A shader that lacks the named pass, for which FindPass is negative, uses its first one.
  const int32_t ordinary = shader ? std::max(0, shader->FindPass(kOrdinaryModes[0])) : 0;
  if (!shader || lightModes.empty()) return ordinary;
  for (const std::string& mode : lightModes) {
    // The order of the modes decides: a special mode before an ordinary one wins if the shader has
    // it, and one after it is never tried.
    if (std::ranges::count(kOrdinaryModes, mode)) return ordinary;
    const int32_t pass = shader->FindPass(mode);
    if (pass >= 0 && !shader->Passes()[pass].fragment.empty()) return pass;
  }
  return std::nullopt;
}

Look LookOf(const Engine::Renderer& renderer, const Engine::Material* material, int32_t pass) {
  // The look only points to the material and the renderer's block, so both must outlive its use.
  // The material must not be null.
  return {.material = material,
          .block = renderer.HasBlock() ? &renderer.Block() : nullptr,
          .pass = pass,
          .isOpaque = material->RenderQueue() <= Engine::RenderQueueRange::kLastOpaque};
}

}  // namespace

void RendererBatches::Add(Engine::Renderer& renderer, const Engine::Camera& camera, const Engine::DrawSettings* wanted,
                          BatchList& list) {
  const Engine::Material* replacement = wanted ? wanted->overrideMaterial.Get() : nullptr;
  const auto add = [&](const Engine::Material& material) {
    // An override material is drawn with its ordinary pass, so the wanted tags count only without
    // one.
    const bool isSpecial = wanted && !replacement;
    const auto pass = FindPass(material.GetShader(), isSpecial ? wanted->shaderTags : std::span<const std::string>());
    if (pass) AddShape(renderer, camera, LookOf(renderer, &material, *pass), list);
  };
  // An override stands for all materials of the renderer, so the shape is added at most once.
  // DrawnMaterial() steps in when the renderer has no shared material.
  if (replacement || !renderer.SharedMaterial()) return add(replacement ? *replacement : *renderer.DrawnMaterial());
  for (const Engine::Material* material : renderer.SharedMaterials()) {
    if (material) add(*material);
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
    // Both CollectPoints append, and the one for trails also takes its index from the number of
    // points, so the list must start empty.
    m_points.clear();
    const auto* line = dynamic_cast<const Engine::LineRenderer*>(strip);
    if (line) CollectPoints(*line);
    if (const auto* trail = dynamic_cast<const Engine::TrailRenderer*>(strip)) CollectPoints(*trail);
    AddStrip(*strip, m_points, line && line->isClosed, ViewOf(line, camera), look, list);
  }
}

// Routes have thousands of points on straight lines. Only the bends are drawn, and the points beside which the colour's
// course changes.
void RendererBatches::CollectPoints(const Engine::LineRenderer& line) {
  const std::vector<Vector3>& points = line.Points();
  if (points.empty()) return;
  // A closed line has one more segment, back to its start: 4 points make 4 segments, or 3 when
  // open.
  const auto segments = static_cast<float>(points.size() - (line.isClosed ? 0 : 1));
  m_usedPoints = line.Bends();
  const auto useNeighboursOf = [&](float place) {
    // With 11 points on an open line, a key at 0.35 falls at 3.5, so points 3 and 4 are kept. A
    // key at 1 gives 10 and 11, of which 11 is dropped as there is no such point.
    const float before = std::floor(std::clamp(place, 0.0f, 1.0f) * segments);
    for (const float index : {before, before + 1}) {
      if (index < static_cast<float>(points.size())) m_usedPoints.push_back(static_cast<uint32_t>(index));
    }
  };
  for (const Engine::ColourKey& key : line.GetGradient().ColourKeys()) useNeighboursOf(key.time);
  for (const Engine::AlphaKey& key : line.GetGradient().AlphaKeys()) useNeighboursOf(key.time);
  // Bends and keys can name the same point, and unique removes only neighbours. The strip also
  // needs the points in the order of the line.
  std::ranges::sort(m_usedPoints);
  m_usedPoints.erase(std::ranges::unique(m_usedPoints).begin(), m_usedPoints.end());

  const auto worldPoint = [&](size_t index) {
    return line.usesWorldSpace ? points[index] : line.GetNode().ToWorld(points[index]);
  };
  // The place along the gradient comes from the index in the full line, so leaving points out
  // doesn't shift the colours. A single open point has no segments and gets 0 instead of a
  // division by zero.
  for (const uint32_t index : m_usedPoints)
    m_points.push_back({worldPoint(index), segments > 0 ? static_cast<float>(index) / segments : 0});
  // The first point comes again with place 1, so that the last segment runs to the gradient's end
  // and not back to 0.
  if (line.isClosed) m_points.push_back({worldPoint(0), 1});
}

void RendererBatches::CollectPoints(const Engine::TrailRenderer& trail) {
  const auto& path = trail.Path();
  // Taking at least 2 keeps an empty path from wrapping below zero and a single point from
  // dividing by zero. Five points get the places 0, 0.25, 0.5, 0.75 and 1, by count and not by
  // distance.
  const auto segments = static_cast<float>(std::max<size_t>(path.size(), 2) - 1);
  for (const Engine::TrailRenderer::Point& point : path)
    m_points.push_back({point.position, static_cast<float>(m_points.size()) / segments});
}

}  // namespace Desktop
