// A second version of the content is published while the game runs.

#include <gtest/gtest.h>

#include <filesystem>

#include "app/tour/SampleGame.h"
#include "app/tour/Tour.h"
#include "assets/update/AssetUpdateManager.h"
#include "engine/canvas/Image.h"
#include "engine/device/Files.h"
#include "engine/render/Shader.h"
#include "engine/render/Sprite.h"
#include "engine/values/Text.h"
#include "framework/config/show/PresentationTables.h"
#include "framework/runtime/FightTable.h"
#include "framework/runtime/entities/ShaderMgr.h"
#include "support/Repository.h"

namespace {

using Engine::Files;

// The path holds below both roots: the test reads the shader under content/packages and writes the
// changed copy at the same path under its own source folder.
constexpr const char* kShader = "fightgame/fightgame/shader/shader_rim.assetbundle/shader_rim.shader";

// What the player and the fight game get of the content.
struct Seen {
  std::string board, news;  // the texts of two windows; empty for one that doesn't exist
  bool hasBoardPicture;
  float iconWidth;
  int32_t shaderQueue;
  int32_t sound;  // the resource of a row of the sound table
};

class RunningUpdate : public testing::Test {
 protected:
  void Write(const std::string& path, const std::string& text) const {
    Files::CreateFolder(std::filesystem::path(sources / path).parent_path());
    Files::Write(sources / path, text);
  }
  // The text goes into the template as it is, so it must not hold quotes or angle brackets. Two
  // calls with the same name overwrite the window and differ in the label alone, which is how a
  // test tells the versions apart.
  void WriteWindow(const std::string& name, const std::string& text) const {
    const std::string folder = "ui/prefab/ui/ui_window/" + name + "_uiwindow.assetbundle/";
    Write(folder + name + "_uiwindow.template", R"(<Node size="400 200" layer="5"><Image sprite="board" />
      <Node name="label" size="300 60" layer="5"><Text font="fonts/DejaVuSans" text=")" +
                                                    text + R"(" /></Node></Node>)");
    Files::Copy(InRepository("content/resources/icon_gem.png"), sources / (folder + "board.png"));
  }

  static Engine::Sprite* SpriteOf(const char* path) {
    const Engine::Node* node = SampleGame::Shown(path);
    return node ? node->Get<Engine::Image>()->GetSprite() : nullptr;
  }
  // Home_uiwindow must be there, since the card with the icon is hung below it, as "picture", to
  // give SpriteOf a fixed path. Opening a window that isn't published yet fails inside the pcall
  // and leaves its label empty, as with News before the update.
  Seen Look() {
    SampleGame::Ask(R"(
      local Windows = require("Windows")
      for _, name in ipairs({ "Board", "News" }) do pcall(Windows.Open, name) end
      picture = Engine.Resources.Instantiate(Engine.Resources.Load("UI/Home/Card"), Engine.Scene.Find("Home_uiwindow"))
      picture.name = "picture"
      ResMgr.LoadUGUIIcon("icon_gold", picture:Find("icon")))");
    // GetShader gives null until the shader is loaded, and the result is dereferenced below.
    game.Until("the fight's shaders are loaded",
               [] { return MavoGame::ShaderMgr::Required().GetShader(MavoGame::eShaderRes::eRim) != nullptr; });
    const Engine::Sprite* icon = SpriteOf("Home_uiwindow/picture/icon");
    return {SampleGame::Label("Board_uiwindow/label"),
            SampleGame::Label("News_uiwindow/label"),
            SpriteOf("Board_uiwindow") != nullptr,
            icon ? icon->GetRectangle().width : 0,
            MavoGame::ShaderMgr::Required().GetShader(MavoGame::eShaderRes::eRim)->RenderQueue(),
            MavoGame::FightTable<MavoGame::CsvSoundCfg>(MavoGame::eAC_CsvSoundCfg)->GetData(400002)->ResourceID};
  }

  // Members are destroyed in reverse order, so the game has ended before the folders go that its
  // publisher names.
  TemporaryFolder sources, fight;
  SampleGame game;
  Tour tour{game};
};

TEST_F(RunningUpdate, IsTakenWholeByTheReloadToWhichThePlayerAgrees) {
  game.Publisher().sources.push_back(sources.Path());
  WriteWindow("Board", "Old");
  game.Publish();
  tour.AwaitHome();
  const Seen before = Look();
  EXPECT_EQ(before.board, "Old");
  EXPECT_EQ(before.news, "");
  EXPECT_TRUE(before.hasBoardPicture);
  EXPECT_EQ(before.iconWidth, 32);
  EXPECT_EQ(before.shaderQueue, 3000);
  EXPECT_EQ(before.sound, 400002);

  WriteWindow("Board", "New");
  WriteWindow("News", "Fresh");
  Files::CreateFolder(sources / "dyn_resource_icon/icon_gold.assetbundle");
  Files::Copy(InRepository("content/resources/texture/loading_logo_0.png"),
              sources / "dyn_resource_icon/icon_gold.assetbundle/icon_gold.png");
  const std::string shader = Files::ReadText(InRepository("content/packages/") + kShader);
  Write(kShader, Engine::Replace(shader, "queue 3000", "queue 3100"));
  // The table is changed in a copy, so the repository's own fight folder stays as it is.
  std::filesystem::copy(InRepository("content/fight"), fight.Path(), std::filesystem::copy_options::recursive);
  const std::string table = fight / "tables/CsvSoundCfg.csv";
  // Of the three values matched just the last one changes, so Look still finds row 400002 by its
  // key and then reads the resource 400001.
  Files::Write(table, Engine::Replace(Files::ReadText(table), "400002,4,400002,", "400002,4,400001,"));
  game.Publisher().fightFolder = fight.Path();
  game.Publisher().reloadsClients = true;
  game.Publish();
  game.Until(
      "the player is asked", [] { return SampleGame::Shown("Error_uiwindow/error_root") != nullptr; }, 90);
  tour.finger.Tap("Error_uiwindow/error_root/two_button_tab/right_btn");
  // Right after the tap the old home window may still be shown, and AwaitHome would be content
  // with it. Look would then see the old content.
  game.UntilShown("Loading_uiwindow");
  tour.AwaitHome();

  const Seen after = Look();
  EXPECT_EQ(after.board, "New");
  EXPECT_EQ(after.news, "Fresh");
  EXPECT_TRUE(after.hasBoardPicture);
  EXPECT_NE(after.iconWidth, before.iconWidth);
  EXPECT_EQ(after.shaderQueue, 3100);
  EXPECT_EQ(after.sound, 400001);
}

// Its package is listed, but the server has lost it. A player who has agreed to the reload must not wait for it for
// ever.
TEST_F(RunningUpdate, IsGivenUpForTheNextOneWhenItCannotBeFetched) {
  game.Publisher().sources.push_back(sources.Path());
  game.Publisher().reloadsClients = true;
  tour.AwaitHome();
  WriteWindow("Board", "Lost");
  game.Publish();
  // No frame is run between Publish and this loop, so the package is gone before the game can act
  // on the new version.
  const std::string packages = game.ServedContent() + "/ui";
  for (const std::string& file : Files::ListFiles(packages)) {
    if (file.starts_with("ui.1.zip")) Files::Delete(packages + "/" + file);
  }
  game.Until(
      "the player is asked", [] { return SampleGame::Shown("Error_uiwindow/error_root") != nullptr; }, 90);
  tour.finger.Tap("Error_uiwindow/error_root/two_button_tab/right_btn");
  // The next version is published after the fetch has failed, else the game might never meet the
  // missing package.
  game.Until("the package is refused", [] { return !AssetUpdateManager::RefusedFiles().empty(); });

  WriteWindow("Board", "New");
  game.Publish();
  // Nobody taps again: the game that has refused a package has to find the next version by itself
  // and come home with it.
  game.Until(
      "the game has the next version", [] { return SampleGame::Shown("Home_uiwindow") != nullptr; }, 90);
  SampleGame::Ask(R"(require("Windows").Open("Board"))");
  game.Step();
  EXPECT_EQ(SampleGame::Label("Board_uiwindow/label"), "New");
}

}  // namespace
