#include "engine/content/Resources.h"
#include "engine/render/GuiControl.h"
#include "engine/script/ScriptFixture.h"
#include "support/Repository.h"
#include "support/World.h"

namespace Engine {
namespace {

class RenderScriptTest : public ScriptTest {
 protected:
  RenderScriptTest() {
    Resources::SetFolder(InRepository("content/resources"));
    world.Make("thing");
  }
  World world;
};

TEST_F(RenderScriptTest, ReachesMaterialsAndBlocks) {
  EXPECT_EQ(Run(R"(
    local node = Engine.Scene.Find("thing")
    local renderer = node:AddComponent("MeshRenderer")
    local shared = Engine.Material(Engine.Shader.Find("Sprites-Default"))
    renderer.sharedMaterial = shared
    local block = renderer.block
    block:SetFloat("_AlphaCof", 0.5)
    renderer.block = block
    renderer.material:SetColour("_Color", Engine.Colour(1, 0, 0, 1))
    Engine.ShaderGlobals.values:SetFloat("_offset", 0.25)
    return table.concat({renderer.block:GetFloat("_AlphaCof"), shared.colour.g, renderer.material.colour.g,
                         Engine.ShaderGlobals.values:GetFloat(Engine.ShaderGlobals.IdOf("_offset"))}, " "))"),
            "0.5 1.0 0.0 0.25");
}

TEST_F(RenderScriptTest, ReachesCamerasAndTextures) {
  EXPECT_EQ(Run(R"(
    local camera = Engine.Scene.Find("thing"):AddComponent("Camera")
    local point = camera:WorldToScreen(Engine.Vector3(0, 0, 5))
    local texture = Engine.Texture2D(2, 2)
    texture:SetPixel(0, 0, Engine.Colour(0, 1, 0, 1))
    texture:Upload()
    Engine.SceneSettings.fog = true
    return table.concat({point.x, point.z, texture:GetPixel(0, 0).g, texture.uploads,
                         tostring(Engine.SceneSettings.fog)}, " "))"),
            "640.0 5.0 1.0 1 true");
}

TEST_F(RenderScriptTest, ShowsWindowsOfControls) {
  const char* show = R"(
    local place = Engine.Gui.Window(Engine.Rectangle(10, 10, 200, 100), "tools", function()
      scrolled = Engine.Gui.BeginScroll(Engine.Rectangle(0, 20, 200, 50), scrolled or Engine.Vector2(0, 0))
      isPressed = Engine.Gui.Button("run")
      Engine.Gui.EndScroll()
    end)
    return tostring(isPressed) .. place.x)";
  EXPECT_EQ(Run(show), "false10.0");
  ASSERT_TRUE(GuiControl::Click("run"));
  world.Step();
  EXPECT_EQ(Run(show), "true10.0");
}

}  // namespace
}  // namespace Engine
