#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/values/Vectors.h"

namespace Engine {
class Material;
class Mesh;
class MeshBuilder;
class Node;
class PropertyValues;
class Texture;
}  // namespace Engine

namespace Desktop {

struct Vertex {
  Engine::Vector3 position;  // in the world
  Engine::Vector2 texture;
  Engine::Colour32 colour;
};

// A rectangle outside of which nothing is drawn, in the space of a canvas or a kit panel.
struct Clip {
  const Engine::Node* space = nullptr;  // null clips nothing
  Engine::Rectangle rectangle{};
  Engine::Vector2 softness{};  // the width of the fading edge
  bool operator==(const Clip&) const = default;
};

// All that a draw call needs beside its vertices. The pointers are good until the frame ends.
struct Look {
  const Engine::Texture* texture = nullptr;  // null is the material's, else white
  const Engine::Material* material = nullptr;
  const Engine::PropertyValues* block = nullptr;  // lies over the material's values
  Clip clip{};
  int32_t pass = 0;
  bool isOpaque = false;  // writes depth, and does not blend
  bool isLines = false;   // two indices are a line, instead of three a triangle
  bool operator==(const Look&) const = default;
};

struct Batch {
  Look look;
  uint32_t firstIndex = 0, indexCount = 0;
  // A mesh of the game is drawn whole, from a copy that the graphics card keeps.
  const Engine::Mesh* mesh = nullptr;
  Engine::Matrix4 toWorld;  // of the mesh
};

// What is to be drawn, in order, as plain arrays that know no graphics library. Neighbours with the same look share a
// batch. The list keeps its memory when it is cleared.
class BatchList {
 public:
  static constexpr int32_t kQuadIndices[] = {0, 1, 2, 2, 3, 0};

  void Clear();

  // Adds so many vertices, for the caller to fill in. The indices count from the first of them.
  std::span<Vertex> Add(const Look& look, size_t vertexCount, std::span<const int32_t> indices);
  void AddMesh(const Look& look, const Engine::MeshBuilder& mesh, const Engine::Matrix4& toWorld, float alpha = 1);
  void AddStored(const Look& look, const Engine::Mesh& mesh, const Engine::Matrix4& toWorld);
  // The corners in the order of Engine::CornersOf, with a part of the texture between them.
  void AddQuad(const Look& look, const std::array<Engine::Vector3, 4>& corners, Engine::Colour32 colour,
               const Engine::Rectangle& part = {0, 0, 1, 1});
  void AddRectangle(const Look& look, const Engine::Rectangle& rectangle, const Engine::Matrix4& toWorld,
                    Engine::Colour32 colour);

  std::span<const Vertex> Vertices() const { return {m_vertices.data(), m_vertexCount}; }
  std::span<const uint32_t> Indices() const { return {m_indices.data(), m_indexCount}; }
  std::span<const Batch> Batches() const { return m_batches; }

 private:
  // They only grow, so that no frame pays for initialising what it then overwrites.
  std::vector<Vertex> m_vertices;
  std::vector<uint32_t> m_indices;
  size_t m_vertexCount = 0, m_indexCount = 0;
  std::vector<Batch> m_batches;
};

// Matrix4::Point without the perspective division, which a node's matrix never needs.
inline Engine::Vector3 ToWorld(const Engine::Matrix4& matrix, Engine::Vector3 point) {
  const auto row = [&](const std::array<float, 4>& m) {
    return m[0] * point.x + m[1] * point.y + m[2] * point.z + m[3];
  };
  return {row(matrix.m[0]), row(matrix.m[1]), row(matrix.m[2])};
}

}  // namespace Desktop
