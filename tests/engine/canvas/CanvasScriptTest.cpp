/*
 * Reads a canvas from a template and changes it from a script, checking that the script's changes
 * give notice and reach the mesh. The script sees new values at once, but the mesh follows only
 * with the next world step.
 */
#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Template.h"
#include "engine/content/TemplateFormat.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/script/ScriptFixture.h"
#include "support/World.h"

namespace Engine {
namespace {

class CanvasScriptTest : public ScriptTest {
 protected:
  World world;
};

TEST_F(CanvasScriptTest, TemplatesAndScriptsReachWhatACanvasShows) {
  // The template refers to no assets, so the lookup it is given may always fail.
  const auto findNothing = [](std::string_view, const ClassInfo&) -> Asset* { return nullptr; };
  const Template* shop = ReadTemplate(R"(<Node name="shop" size="400 300">
    <Canvas ownSorting="true" sortingOrder="20" />
    <Node name="bar" place="0 -10" size="100 20">
      <Image colour="#FF0000FF" kind="Filled" fillMethod="Horizontal" fillAmount="0.25" />
      <Outline distance="2 2" />
    </Node>
  </Node>)",
                                      "shop", findNothing);
  auto* bar = Instantiate(*shop)->GetBelow<Image>();
  world.Step();
  // The image's quad becomes 6 vertices once an effect works on it, and the outline adds four
  // copies: 5 * 6 = 30.
  EXPECT_EQ(bar->GetMesh().VertexCount(), 30);
  EXPECT_EQ(Canvas::Of(bar->GetNode())->SortingOrder(), 20);

  // Scripts go the way that tells the canvas.
  EXPECT_EQ(Run(R"(
    bar = Engine.Scene.Find("shop(Clone)/bar")
    local rect, image = bar:GetComponent("RectTransform"), bar:GetComponent("Graphic")
    notices = 0
    image.geometryChanged:Add(function() notices = notices + 1 end)
    rect.sizeDelta = Engine.Vector2(200, 20)
    rect.anchoredPosition = rect.anchoredPosition + Engine.Vector2(5, 0)
    image.fillAmount = 2
    image.colour = Engine.Colour(0, 0, 1)
    return rect.rect.width .. " " .. rect.offsetMin.x .. " " .. image.fillAmount .. " " .. notices .. " " ..
      rect:GetWorldCorners()[1].x .. " " .. tostring(image.canvas == bar:GetComponent("Canvas"))
  )"),
            "200.0 -95.0 1.0 3 -95.0 false");
  world.Step();
  // The outline's copies come first, so the image's own vertices start at 4 * 6 = 24.
  EXPECT_EQ(bar->GetMesh().Vertex(24).colour, Colour32(0, 0, 255));
  EXPECT_EQ(Run("bar = Engine.Scene.MakeNode('plain') return bar.anchoredPosition"),
            "Test:1: \"plain\" has no rectangle");
}

}  // namespace
}  // namespace Engine
