/*
 * Covers small helpers of the fight code that share no state with each other: resource folders per
 * platform, hiding nodes, questions about animator states, bit and array operations, and number
 * texts. The folder test sets the fields of the current Application and reads the paths built from
 * them. The animator test writes a controller file into the folder of its World and loads it from
 * there, so it runs through the real loading code.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "base/runtime/AnimatorHelper.h"
#include "base/runtime/FightGameExtension.h"
#include "base/runtime/GlobleConfig.h"
#include "base/runtime/OverrideFunction.h"
#include "base/runtime/Shortcuts.h"
#include "engine/animation/Animator.h"
#include "engine/animation/AnimatorController.h"
#include "engine/animation/module.h"
#include "engine/content/Resources.h"
#include "engine/content/module.h"
#include "engine/device/Application.h"
#include "engine/device/Files.h"
#include "engine/values/TypeInfo.h"
#include "support/World.h"

using Engine::Platform;
using MavoGame::GlobleConfig;
using MavoGame::OverrideFunction;
using MavoGame::Shortcuts;
using testing::ElementsAre;

namespace {

TEST(GlobleConfig, FoldersOfEachPlatform) {
  World world;
  Engine::Application& application = Engine::Application::current;
  application.dataPath = "/data";
  application.streamingAssetsPath = "jar:file:///app.zip!/assets";
  application.persistentDataPath = "/own";
  const struct {
    Platform platform;
    const char *streaming, *persistent, *file;
  } cases[] = {
      {Platform::Desktop, "file:///data/StreamingAssets/pc/", "file:///data/../AssetsResources/pc/",
       "/data/../AssetsResources/pc/"},
      {Platform::Ios, "file:///data/Raw/iOS/", "file:///own/ios/", "/own/ios/"},
      {Platform::Android, "jar:file:///app.zip!/assets/android/", "file:///own/android/", "/own/android/"},
  };
  for (const auto& [platform, streaming, persistent, file] : cases) {
    application.platform = platform;
    EXPECT_EQ(GlobleConfig::GetStreamingPath(), streaming);
    EXPECT_EQ(GlobleConfig::GetPersistentPath(), persistent);
    EXPECT_EQ(GlobleConfig::GetPersistentPath_File(), file);
  }
  EXPECT_EQ(GlobleConfig::GetFileServerPath(), "http://:/pc/");
  MavoGame::ExportDefine::SetPreFix("android");
  // The last part stays pc although the platform is Android by now and the prefix has just been
  // changed.
  EXPECT_EQ(GlobleConfig::GetFileServerPath(), "http://:/pc/");
  // The prefix is static, so it is set back for the tests that follow.
  MavoGame::ExportDefine::SetPreFix("pc");
}

TEST(OverrideFunction, HidesByScale) {
  World world;
  Engine::Node* node = world.Make("hero");
  node->SetActive(false);
  // Hiding a node that is already inactive leaves it inactive; showing it below has to activate
  // it.
  OverrideFunction::SetActiveNew(node, false);
  EXPECT_FALSE(node->IsActive());
  OverrideFunction::SetActiveNew(node, true);
  EXPECT_TRUE(node->IsActive());
  EXPECT_TRUE(OverrideFunction::ActiveSelfNew(node));
  OverrideFunction::SetActiveNew(node->Add<HookTracer>(), false);
  // The node stays active, so its components are not switched off; ActiveSelfNew is the call that
  // tells whether it is hidden.
  EXPECT_TRUE(node->IsActive());
  EXPECT_FALSE(OverrideFunction::ActiveSelfNew(node));
  // The cast selects the overload for components, which must put up with null.
  OverrideFunction::SetActiveNew(static_cast<Engine::Component*>(nullptr), true);
}

TEST(AnimatorHelper, TellsWhichStateIsOver) {
  World world;
  // The content and animation classes are registered before the controller is read from its file.
  Engine::DescribeContent(Engine::ClassRegistry::Instance());
  Engine::DescribeAnimation(Engine::ClassRegistry::Instance());
  Engine::Files::Write(world.folder / "hero.controller", R"(
      <AnimatorController>
        <parameters><Parameter name="go"/></parameters>
        <layers><Layer name="Base Layer">
          <states><State name="Hit" length="1"/><State name="Idle" length="1"/></states>
          <transitions><Transition from="Hit" to="Idle" when="go" duration="0.5"/></transitions>
        </Layer></layers>
      </AnimatorController>)");
  Engine::Resources::SetFolder(world.folder.Path());
  auto* animator = world.Make("hero")->Add<Engine::Animator>();
  // Loaded by its name without the extension, from the folder set just before.
  animator->SetController(Engine::Resources::Load<Engine::AnimatorController>("hero"));

  using MavoGame::AnimatorHelper;
  EXPECT_TRUE(AnimatorHelper::HasAnimState(animator, "Idle", 0));
  // An unknown state and a layer that does not exist both give false instead of an error.
  EXPECT_FALSE(AnimatorHelper::HasAnimState(animator, "Run", 0) || AnimatorHelper::HasAnimState(animator, "Idle", 1));
  EXPECT_FALSE(AnimatorHelper::HasAnimState(nullptr, "Idle", 0));
  // The animator begins in Hit, the first state of the file, and one matching name in the list is
  // enough.
  EXPECT_TRUE(AnimatorHelper::IsStateNames(animator->CurrentState(), std::vector<std::string>{"Run", "Hit"}));

  animator->Advance(0.99f);
  EXPECT_FALSE(AnimatorHelper::IsAnimOver(animator, "Hit", 0));
  animator->Advance(0.005f);
  // A state counts as over slightly before its end: at 0.995 of its length, but not yet at 0.99.
  EXPECT_TRUE(AnimatorHelper::IsAnimOver(animator, "Hit", 0));
  // The question is tied to the current state, so Idle is not over while Hit is playing.
  EXPECT_FALSE(AnimatorHelper::IsAnimOver(animator, "Idle", 0));
  animator->SetTrigger("go");
  animator->Advance(0.1f);
  // 0.1 seconds into the transition of 0.5, Hit is past its end but no longer counts as over.
  EXPECT_FALSE(AnimatorHelper::IsAnimOver(animator, "Hit", 0));
}

TEST(Shortcuts, BitsAndMoves) {
  uint64_t wide = 0;
  // The bit number wraps at the width of the type: 65 is bit 1 of 64, giving the value 2, and 33
  // below is bit 1 of 32.
  Shortcuts::SetBitTrue(wide, 65);
  EXPECT_EQ(wide, 2u);
  EXPECT_TRUE(Shortcuts::GetBit(wide, 1));
  uint32_t narrow = 3;
  Shortcuts::SetBitFalse(narrow, 33);
  EXPECT_EQ(narrow, 1u);
  std::vector<int> array{1, 2, 3, 4, 5};
  // Moves places 0 to 2 one to the right; the range ends before 3. The place left behind keeps its
  // old value, so 1 appears twice.
  Shortcuts::Shift(array, 0, 3, 1);
  EXPECT_THAT(array, ElementsAre(1, 1, 2, 3, 5));
  // Places 2 to 4 hold 2, 3, 5 and go to the front. Source and target overlap, so the copy must
  // not overwrite what it still has to read.
  Shortcuts::Shift(array, 2, 5, -2);
  EXPECT_THAT(array, ElementsAre(2, 3, 5, 3, 5));
  // Place 4 would go to 5, behind the end; in the next line place 0 would go to -1.
  EXPECT_THROW(Shortcuts::Shift(array, 2, 5, 1), Engine::RangeError);
  EXPECT_THROW(Shortcuts::Shift(array, 0, 2, -1), Engine::RangeError);
}

TEST(FightGameExtension, Texts) {
  using MavoGame::FightGameExtension;
  EXPECT_EQ(FightGameExtension::ToIntString(true), "1");
  EXPECT_EQ(FightGameExtension::ToArrayString(std::vector<int>{1, -2, 3}, "|"), "1|-2|3");
  // The separator stands only between entries, so an empty list gives an empty text.
  EXPECT_EQ(FightGameExtension::ToArrayString({}, "|"), "");
}

}  // namespace
