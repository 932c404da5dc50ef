#pragma once

#include <cstdint>
#include <vector>

#include "engine/pointer/PointerEvent.h"
#include "engine/render/Drawable.h"

namespace Engine {

class Collider;
struct RayHit;

// Something under a point of the screen that takes taps.
struct ScreenHit : PointerHit {
  // Whose events it hears. A node can be there for both.
  enum class Taker : uint8_t { Pointers, Kit };
  Taker taker = Taker::Pointers;
  Ref<Collider> collider;  // none for graphics
  DrawPlace place;

  static ScreenHit From(const RayHit& met, const Camera& camera, Vector2 screenPoint);
};

// A component beside a camera that lets taps reach colliders in the camera's view.
class CameraReceiver {
 public:
  virtual ~CameraReceiver() = default;
  virtual void AddHits(const CameraView& view, Vector2 screenPoint, std::vector<ScreenHit>& hits) const = 0;

  // Of something that shows nothing: it lies behind all that the camera shows.
  static constexpr DrawPlace kWithoutPicture{.layer = INT32_MIN};
};

// Finds what takes a tap, whichever way it is drawn and whoever handles its events. The cameras are asked in the
// opposite order of drawing, and each gives its things from front to back, by the places that they are drawn at. What
// isn't drawn takes no tap: what its camera doesn't show, what lies in a texture, and all behind a camera that clears
// the picture. Click zones without a picture are the exception. A control of Gui hides all else.
class ScreenHits {
 public:
  // Front first.
  static std::vector<ScreenHit> At(Vector2 screenPoint);
  // The same for a pointer of this frame, as it was when somebody first asked: what a handler closes must not uncover
  // something for the next system that looks at the same press.
  static const std::vector<ScreenHit>& Under(int32_t pointerId, Vector2 screenPoint);
  // Those of one taker, up to the first thing that only another one hears of.
  static std::vector<ScreenHit> Of(ScreenHit::Taker taker, const std::vector<ScreenHit>& hits);
};

}  // namespace Engine
