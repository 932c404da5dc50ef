#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/canvas/Canvas.h"
#include "engine/content/Resources.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/Font.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"
#include "ui/widgets/text/AtlasIndexAsset.h"
#include "ui/widgets/text/MVUIImgText.h"

// Labels in the test font at size 20: an ASCII character is 10 wide, any other one 20, and a line 20 high. Their pivot
// is the top left corner.
class TextWorld : public testing::Test {
 protected:
  TextWorld() {
    world.Write("resources/Faces.emoji",
                "frame 1f600 0.25 0 0.5 1\n"
                "frame 2764 0.5 0 0.75 1 offset -0.1 0.1 0 0\n");
    canvas->Add<Engine::Canvas>();
  }

  MVUIImgText* MakeLabel(Engine::Vector2 size = {200, 40}) {
    auto* label = world.Make("label", canvas)->Add<MVUIImgText>();
    label->Rect().SetPivot({0, 1});
    label->Rect().SetSize(size);
    label->SetFont(Engine::Font::TestFont());
    label->SetFontSize(20);
    return label;
  }

  MVUIImgText* MakeEmojiLabel(Engine::Vector2 size = {200, 40}) {
    MVUIImgText* label = MakeLabel(size);
    label->EnableEmoji = true;
    label->imgAsset = Engine::Resources::Load<AtlasIndexAsset>("Faces");
    label->CreateRenderImage();
    return label;
  }

  // The box of a quad of the mesh; one below 0 counts from the end.
  static Engine::Rectangle QuadOf(const Engine::Graphic& graphic, int32_t quad) {
    const Engine::MeshBuilder& mesh = graphic.GetMesh();
    const int32_t first = quad * 4 + (quad < 0 ? mesh.VertexCount() : 0);
    return Engine::Rectangle::FromMinMax(Engine::Vector2(mesh.Vertex(first + 3).position),
                                         Engine::Vector2(mesh.Vertex(first + 1).position));
  }

  std::vector<std::string> Errors() const { return world.log.Texts(Engine::LogType::Error); }

  GameWorld world;
  Engine::Node* canvas = world.Make("canvas");
};

namespace Engine {
inline void PrintTo(const Rectangle& box, std::ostream* out) {
  *out << box.x << " " << box.y << " " << box.width << " " << box.height;
}
}  // namespace Engine
