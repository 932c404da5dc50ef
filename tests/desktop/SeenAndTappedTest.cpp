// Random scenes are drawn and tapped at random points: whoever's pixel is seen takes the tap.

#include <random>

#include "desktop/Scenes.h"
#include "desktop/drawing/GlDevice.h"
#include "desktop/window/GlWindow.h"
#include "engine/canvas/RectangleMask.h"
#include "engine/device/InputControl.h"
#include "engine/device/Screen.h"
#include "engine/kit/KitEventCamera.h"
#include "engine/kit/KitEvents.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitPicture.h"
#include "engine/physics/Collider.h"
#include "engine/pointer/PointerHandlers.h"
#include "engine/pointer/Receivers.h"
#include "engine/render/Gui.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using namespace Engine;

namespace {

// The screen and the cameras' view share this size, so that one world unit is one pixel where a
// camera covers the whole screen.
constexpr int32_t kSide = 64;
constexpr int32_t kKitLayers[] = {1, 2}, kSpriteLayers[] = {3, 4}, kCanvasLayers[] = {5, 6};
constexpr int32_t kFirstWorldLayer = 10;  // of canvases in the world, one for each camera

class ClickTracer : public Component, public PointerClickHandler {
 public:
  void OnPointerClick(PointerEvent&) override { World::Note(GetNode().Name()); }
};

// Builds cameras, canvases, panels and sprites with chances drawn from one seed. Each image,
// widget and sprite has a colour of its own, and its node is named after it; SeenAt turns a pixel
// back into the same name. The test draws its points from the same random numbers, through
// Between.
class RandomScene {
 public:
  explicit RandomScene(uint32_t seed);
  int Between(int low, int high) { return std::uniform_int_distribution(low, high)(m_random); }

 private:
  bool Chance(double share) { return std::bernoulli_distribution(share)(m_random); }
  template <class List>
  auto Any(const List& list) {
    // The list must not be empty: AddPanel looks first, and the constructor makes at least one
    // camera.
    return list[static_cast<size_t>(Between(0, static_cast<int>(std::size(list)) - 1))];
  }
  // No edge runs through the middle of a pixel.
  Rectangle AnyBox() {
    return {float(Between(-30, 10)) + 0.3f, float(Between(-30, 10)) + 0.3f, float(Between(8, 40)),
            float(Between(8, 40))};
  }

  // Its name tells its pixels.
  Colour NextColour() {
    // The 17th colour has red 1 * 16 + 8 = 24 and green 24, and is named 1,1. The 8 puts a channel
    // in the middle of its step of 16, so small rounding doesn't change the name. The blue of 200
    // tells it from the black background.
    ++m_colours;
    return Colour32(static_cast<uint8_t>(m_colours % 16 * 16 + 8), static_cast<uint8_t>(m_colours / 16 * 16 + 8), 200);
  }
  static std::string NameOf(const Colour& colour) {
    const Colour32 pixel(colour);
    return std::to_string(pixel.r / 16) + "," + std::to_string(pixel.g / 16);
  }

  void AddCamera(int index) {
    Node* node = World::Make("camera");
    node->SetPosition({0, 0, -100});
    auto* camera = node->Add<Camera>();
    camera->isOrthographic = true;
    camera->orthographicSize = kSide / 2;
    camera->depth = static_cast<float>(Between(0, 2));
    camera->background = Colour::Black;
    camera->clear = Chance(0.3) ? CameraClear::Colour : CameraClear::Depth;
    if (Chance(0.3)) camera->rectangle = {0.25f, 0, 0.75f, 0.5f};
    if (Chance(0.1)) camera->SetTarget(New<RenderTexture>(RenderTextureSize{kSide, kSide}));
    if (Chance(0.1)) camera->SetEnabled(false);
    if (Chance(0.4)) camera->renderType = CameraRenderType::Overlay;
    // The first bit is the layer of this camera's own world canvases; the others are each added
    // with a chance of 0.7, as a bool shifted to its layer.
    camera->cullingMask = 1 << (kFirstWorldLayer + index);
    for (const auto& layers : {kKitLayers, kSpriteLayers, kCanvasLayers}) {
      for (int i = 0; i < 2; ++i) camera->cullingMask |= Chance(0.7) << layers[i];
    }
    // Sprites and panel widgets both have colliders. The two masks share them out by layer, the
    // sprites to this camera and the widgets to its KitEventCamera.
    camera->eventMask = 1 << kSpriteLayers[0] | 1 << kSpriteLayers[1];
    node->Add<ColliderReceiver>();
    node->Add<KitEventCamera>()->eventMask = 1 << kKitLayers[0] | 1 << kKitLayers[1];
    m_cameras.push_back(camera);
  }

  void AddCanvas() {
    Node* node = World::Make("canvas");
    auto* canvas = node->Add<Canvas>();
    const auto camera = static_cast<size_t>(Between(0, static_cast<int>(m_cameras.size()) - 1));
    const bool isInWorld = Chance(0.3);
    // A canvas in the world goes on the layer that its camera alone draws.
    node->SetLayer(isInWorld ? kFirstWorldLayer + static_cast<int>(camera) : Any(kCanvasLayers));
    if (isInWorld || Chance(0.8)) canvas->SetCamera(m_cameras[camera]);
    canvas->SetMode(isInWorld ? CanvasMode::InWorld : CanvasMode::BeforeCamera);
    Sort(*canvas);
    node->Add<CanvasReceiver>();
    AddImages(node);

    Node* inner = World::Make("inner canvas", node);
    inner->SetLayer(Chance(0.8) ? node->Layer() : Any(kCanvasLayers));
    auto* own = inner->Add<Canvas>();
    own->SetOwnSorting(Chance(0.7));
    Sort(*own);
    inner->Add<CanvasReceiver>();
    AddImages(inner);
    if (Chance(0.1)) canvas->SetEnabled(false);
  }

  // There are few values, so ties are common, and drawing and tapping must settle them alike.
  template <class Thing>
  void Sort(Thing& thing) {
    thing.SetSortingLayer(Between(0, 1));
    thing.SetSortingOrder(Between(0, 2));
  }

  void AddImages(Node* parent) {
    if (Chance(0.3)) {
      parent = World::Make("mask", parent);
      parent->Rect()->SetSize({30, 20});
      parent->SetLocalEuler({0, 0, Chance(0.5) ? 0.0f : 30.0f});
      parent->Add<RectangleMask>();
    }
    for (int i = 0; i < 2; ++i) {
      const Colour colour = NextColour();
      const Rectangle box = AnyBox();
      Node* node = World::Make(NameOf(colour), parent);
      node->Add<Image>()->SetColour(colour);
      node->Rect()->SetSize(box.Size());
      node->SetLocalPosition(box.Centre());
      // A turned image can have edges anywhere, also through the middle of a pixel; SeenAt passes
      // over such places.
      if (Chance(0.3)) node->SetLocalEuler({0, 0, 40});
      node->Add<ClickTracer>();
    }
  }

  Node* MakeArea(const Colour& colour, Node* parent) {
    Node* node = World::Make(NameOf(colour), parent);
    const Rectangle box = AnyBox();
    node->SetLocalPosition({box.Centre().x, box.Centre().y, 0});
    node->Add<BoxCollider>()->SetSize({box.width, box.height, 0});
    return node;
  }

  void AddPanel() {
    Node* node = World::Make("panel", m_panels.empty() || Chance(0.5) ? nullptr : Any(m_panels));
    node->SetLayer(Any(kKitLayers));
    auto* panel = node->Add<KitPanel>();
    panel->SetDepth(Between(0, 1));
    Sort(*panel);
    if (Chance(0.3)) {
      panel->SetClipping(KitClipping::Hard);
      panel->SetBaseRegion({float(Between(-10, 10)) + 0.3f, 0.3f, 30, 30});
    }
    m_panels.push_back(node);
    for (int i = 0; i < 3; ++i) {
      const Colour colour = NextColour();
      Node* widget = MakeArea(colour, node);
      widget->SetLayer(Any(kKitLayers));
      const Vector3 size = widget->Get<BoxCollider>()->Size();
      auto* picture = widget->Add<KitTexture>();
      picture->SetTexture(White());
      picture->SetColour(colour);
      picture->SetSize(static_cast<int32_t>(size.x), static_cast<int32_t>(size.y));
      picture->SetDepth(Between(0, 2));
      KitEventRelay::Of(*widget).listeners.click.Add([](Node* clicked) { World::Note(clicked->Name()); });
    }
  }

  void AddSprite() {
    const Colour colour = NextColour();
    Node* node = MakeArea(colour, nullptr);
    node->SetLayer(Any(kSpriteLayers));
    node->Translate({0, 0, static_cast<float>(Between(0, 2))});
    const Vector3 size = node->Get<BoxCollider>()->Size();
    auto* sprite = node->Add<SpriteRenderer>();
    sprite->SetSprite(Sprite::Make(White(), {0, 0, 1, 1}, {0.5f, 0.5f}, 1));
    sprite->colour = colour;
    // The scale applies to the collider as well, so its size goes back to 1; left as it was, a box
    // 20 wide would take taps across 400.
    node->SetLocalScale({size.x, size.y, 1});
    node->Get<BoxCollider>()->SetSize({1, 1, 0});
    Sort(*sprite);
    // The renderer and the collider are switched separately; a hidden sprite with its collider on
    // could still take taps.
    if (Chance(0.1)) sprite->SetVisible(false), node->Get<BoxCollider>()->SetEnabled(false);
    node->Add<ClickTracer>();
  }

  static Texture2D* White() {
    auto* texture = New<Texture2D>(1, 1);
    texture->SetPixel(0, 0, Colour::White);
    return texture;
  }

  std::mt19937 m_random;
  int m_colours = 0;
  std::vector<Camera*> m_cameras;
  std::vector<Node*> m_panels;
};

// Cameras come first, because the canvases pick theirs from m_cameras. Overlays are handed out
// once all cameras exist: the one that gets an overlay may itself be an overlay, or even the same
// camera, and about one in five is left without.
RandomScene::RandomScene(uint32_t seed) : m_random(seed) {
  const int cameras = Between(1, 4);
  for (int i = 0; i < cameras; ++i) AddCamera(i);
  for (Camera* camera : m_cameras) {
    if (camera->renderType == CameraRenderType::Overlay && Chance(0.8)) Any(m_cameras)->overlays.emplace_back(camera);
  }
  for (int i = 0; i < 4; ++i) AddCanvas();
  for (int i = 0; i < 3; ++i) AddPanel();
  for (int i = 0; i < 6; ++i) AddSprite();
}

// The name of what shows the pixels around a point; nothing at an edge.
std::optional<std::string> SeenAt(const std::vector<Colour32>& pixels, int x, int y) {
  const auto at = [&](int column, int row) { return pixels[static_cast<size_t>(row * kSide + column)]; };
  const Colour32 middle = at(x, y);
  // Reads one pixel beyond x and y on each side, so both must be from 1 to kSide - 2, as the test
  // picks them.
  for (int row = y - 1; row <= y + 1; ++row) {
    for (int column = x - 1; column <= x + 1; ++column) {
      if (at(column, row) != middle) return {};
    }
  }
  // An empty name means the background, which is not the same as the nothing returned at an edge:
  // here the test does tap, and expects no one to answer.
  if (middle.b == 0) return "";
  return std::to_string(middle.r / 16) + "," + std::to_string(middle.g / 16);
}

TEST(SeenAndTapped, WhoeversPixelIsSeenTakesTheTap) {
  Desktop::GlWindow window{Desktop::GlWindow::Kind::OffScreen};
  int taps = 0;
  for (uint32_t seed = 0; seed < 100; ++seed) {
    World world;
    Screen::current.width = Screen::current.height = kSide;
    RandomScene scene(seed);
    world.Step(2);
    const std::vector<Colour32> pixels = window.Device().ReadScreen();
    for (int i = 0; i < 12; ++i) {
      const int x = scene.Between(1, kSide - 2), y = scene.Between(1, kSide - 2);
      const std::optional<std::string> seen = SeenAt(pixels, x, y);
      if (!seen) continue;
      // Press and release come in separate frames, both at the pixel's centre, so together they
      // make one click.
      for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
        InputControl::SetTouch(0, phase, {static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f});
        world.Step();
      }
      // One name if something is seen, and none for the background. The trace must match exactly,
      // so a second receiver of the same tap fails the test too.
      const std::vector<std::string> expected(seen->empty() ? 0 : 1, *seen);
      ASSERT_EQ(world.TakeTrace(), expected) << "seed " << seed << ", at " << x << ", " << y;
      taps += !seen->empty();
    }
  }
  // Of the 1200 points, more than 300 must have shown something and been tapped, or the scenes
  // would be too empty to prove much.
  EXPECT_GT(taps, 300);
}

}  // namespace
