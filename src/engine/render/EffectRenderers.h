#pragma once

#include <cstdint>
#include <deque>
#include <vector>

#include "engine/render/Gradient.h"
#include "engine/render/Renderer.h"

namespace Engine {

// What lines and trails have in common: how wide they are, and their colour from beginning to end.
class StripRenderer : public Renderer {
 public:
  static void Describe(TypeInfo<StripRenderer>& type);

  float widthMultiplier = 1;
  const Gradient& GetGradient() const { return m_gradient; }
  void SetGradient(const Gradient& gradient) { m_gradient = gradient; }
  Colour StartColour() const { return m_gradient.At(0); }
  Colour EndColour() const { return m_gradient.At(1); }
  // Shortcuts for a simple gradient.
  void SetStartColour(const Colour& colour) { m_gradient = Gradient(colour, EndColour()); }
  void SetEndColour(const Colour& colour) { m_gradient = Gradient(StartColour(), colour); }

 protected:
  Bounds WithWidth(Bounds bounds) const;

 private:
  Gradient m_gradient;
};

// Shows a line through points.
class LineRenderer final : public StripRenderer {
 public:
  static void Describe(TypeInfo<LineRenderer>& type);

  // How many points the line has.
  int32_t PointCount() const { return static_cast<int32_t>(m_points.size()); }
  void SetPointCount(int32_t count);
  // The point at an index from 0. One that isn't there is an error.
  Vector3 GetPoint(int32_t index) const;
  // Moves the point at an index from 0. One that isn't there is an error.
  void SetPoint(int32_t index, Vector3 point);
  // The points of the line, in their order.
  const std::vector<Vector3>& Points() const { return m_points; }
  void SetPoints(std::vector<Vector3> points);
  // The points of the line, in their order. Scripts may keep the list, and change single points in it at any time.
  std::vector<Vector3>& SharedPoints();
  // The indices of the points that drawing needs; see LineBends.h.
  const std::vector<uint32_t>& Bends() const;

  // The points lie in the world, and not in the node's own space.
  bool usesWorldSpace = true;
  // The last point is joined to the first.
  bool isClosed = false;
  // The line is a strip on the ground, and doesn't turn to the camera. Whoever draws on the map sets it.
  bool liesOnGround = false;
  Bounds WorldBounds() const override;
  Bounds LocalBounds() const override;

 private:
  size_t Place(int32_t index) const;
  std::vector<Vector3> m_points;
  mutable std::vector<uint32_t> m_bends;
  mutable bool m_hasBends = false;
  // Only points that scripts have got are compared with those that the bends were found for: a full map has millions.
  bool m_arePointsShared = false;
  mutable std::vector<Vector3> m_knownPoints;
};

// A trail behind a moving node. It is recorded whenever a camera draws the node's layer, in view or not.
class TrailRenderer final : public StripRenderer {
 public:
  static void Describe(TypeInfo<TrailRenderer>& type);

  float time = 5;  // seconds until a part of it is gone
  void Clear();
  int32_t Clears() const { return m_clears; }

  struct Point {
    Vector3 position;  // in the world
    double time;       // when the node was there
  };
  // Up to now, the newest first.
  const std::deque<Point>& Path() const;
  Bounds WorldBounds() const override;
  void OnDisabled() override;

 private:
  mutable std::deque<Point> m_path;
  int32_t m_clears = 0;
};

// Shows the particles of a system. Stretched ones grow along their velocity.
class ParticleRenderer final : public Renderer {
 public:
  static void Describe(TypeInfo<ParticleRenderer>& type);

  bool isStretched = false;
  float lengthScale = 2, velocityScale = 0, cameraVelocityScale = 0;
  Bounds WorldBounds() const override;
};

}  // namespace Engine
