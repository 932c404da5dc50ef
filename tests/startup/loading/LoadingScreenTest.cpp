/*
 * Opens the loading window through its message and checks the bar, the labels, the background, the
 * tips and the effects. Progress comes either from the view's own routine or from the download
 * sizes that UpdateFlow counts. The bar's value is static in LoadingView, so it carries over from
 * one phase to the next and has to be held against going back.
 */
#include <gmock/gmock.h>

#include <memory>
#include <set>
#include <string>

#include "assets/update/UpdateFlow.h"
#include "core/settings/Const.h"
#include "engine/canvas/Image.h"
#include "engine/device/Screen.h"
#include "engine/scene/Scene.h"
#include "startup/WindowTest.h"
#include "startup/loading/LoadingCtl.h"
#include "startup/loading/LoadingView.h"

using testing::ElementsAre;

namespace {

class LoadingScreen : public WindowTest {
 protected:
  LoadingView& Make() {
    // The message creates the window, so Root() has something to return only after it.
    MsgManager::Broadcast("Loading:action_anim_event");
    return *screen.Root()->Get<LoadingView>();
  }
  float Bar() { return MVUIUtils::GetSlider(&screen["loading_progress_bar"]); }

  const NativeWindow screen{"Loading"};
};

TEST_F(LoadingScreen, TheBarFillsToItsLimitAndNeverGoesBack) {
  LoadingView& view = Make();
  view.StartRoutine(view.view_open({{"progress", 0.2}, {"max_progress", 0.3f}, {"rate", 0.7}}));
  world.Step(5);
  // Five frames bring the bar from 0.2 to 0.27, and fifty more would take it past the limit, where
  // it has to stop at exactly 0.3.
  EXPECT_NEAR(Bar(), 0.27, 1e-4);
  world.Step(50);
  EXPECT_EQ(Bar(), 0.3f);
  // A later phase that starts at 0 and ends at 0.2 lies below what was reached, so the value stays
  // at 0.3. Opening twice must also leave a single child in the thumb.
  view.StartRoutine(view.view_open({{"progress", 0}, {"max_progress", 0.2}, {"rate", 1}}));
  world.Step(50);
  EXPECT_EQ(LoadingView::s_ProgressValue, 0.3f);
  EXPECT_FALSE(screen.Shows("loading_lb"));
  EXPECT_EQ(screen["thumb"].ChildCount(), 1);
  EXPECT_EQ(CountErrors("misses"), 0);
}

TEST_F(LoadingScreen, ADownloadPhaseShowsItsShare) {
  Assets::UpdateFlow& flow = Assets::UpdateFlow::Current();
  const auto queue = [&](const std::string& name, int32_t size) {
    const auto file = std::make_shared<AssetInfo>();
    file->m_pkg_name = "notices";
    file->m_asset_name = file->m_asset_key = name;
    file->m_size = size;
    flow.TryDownLoadAsset(file, 1, false, true);
    return file;
  };
  const auto finish = [&](const AssetInfoPtr& file) {
    flow.m_downloaded_info_list.push_back({file});
    flow.ProcessAssetsFileInfoUpdate();
  };
  // Both files are queued before one is finished, so the total is complete: 786,432 of 3,145,728
  // bytes are 25%. In a phase from 0.3 to 0.4 the bar stands at 0.3 + 0.25 * 0.1 = 0.325.
  queue("rest", 3145728 - 786432);
  finish(queue("quarter", 786432));
  Make();
  Send("Loading:action_check_progress", {{"cur_min_progress", 0.3}, {"cur_max_progress", 0.4}, {"lb_id", 62079}});
  EXPECT_FLOAT_EQ(Bar(), 0.325f);
  EXPECT_EQ(screen.Text("loading_lb"), "Loading 25.00%");

  Const::IS_RELEASE = false;
  // The count starts again and none of the new file is loaded yet, but the label keeps its 25%
  // rather than fall to zero. With IS_RELEASE off it also shows the sizes.
  flow.InitDownLoadSize();  // fewer bytes than before
  const AssetInfoPtr whole = queue("whole", 3145728);
  world.Step(4);
  EXPECT_EQ(screen.Text("loading_lb"), "Loading 25.00%   0.75MB/3.00MB");
  EXPECT_FALSE(LoadingCtl::m_download_finish);
  finish(whole);
  world.Step(7);
  EXPECT_EQ(Bar(), 0.4f);
  EXPECT_TRUE(LoadingCtl::m_download_finish);
}

TEST_F(LoadingScreen, LargeAndMissingSizesGiveAPercentage) {
  LoadingView& view = Make();
  // A hundred times the loaded size is about 10^11, too much for 32 bits, so the percentage must
  // not be worked out in that type.
  view.view_check_progress({{"loaded_size", 1'000'000'001}, {"total_size", 2'000'000'002}});
  EXPECT_EQ(screen.Text("loading_lb"), "50.00%");
  // Without a total the share is zero, not a division by zero.
  view.view_check_progress({{"loaded_size", 5}});
  EXPECT_EQ(screen.Text("loading_lb"), "0.00%");
}

TEST_F(LoadingScreen, NobodyWaitsForAViewThatIsGone) {
  LoadingView& view = Make();
  auto& controller = *screen.Root()->Get<LoadingCtl>();
  const Engine::RoutineHandle wait = controller.StartRoutine(controller.WaitProgress(1));
  world.Step(3);
  EXPECT_TRUE(wait.IsRunning());
  // The controller itself lives on. Its wait has to notice that the view is gone and end, because
  // the progress it waits for can no longer come.
  Engine::DestroyNow(&view);
  world.Step();
  EXPECT_FALSE(wait.IsRunning());
}

TEST_F(LoadingScreen, TheBackgroundCoversOtherScreensAndTheLogoFallsBack) {
  ConfigUtil::ModifyField(ConfigType::LanguageId, 3);
  Engine::Screen::current.width = 1024;
  Engine::Screen::current.height = 768;
  Make();
  // The factor is (1334 / 750) / (1024 / 768) = 1.334: the narrower screen needs the background
  // enlarged to stay covered.
  EXPECT_NEAR(screen["window_bg_root"].LocalScale().x, 1.334, 1e-4);
  EXPECT_TRUE(screen["logo_icon"].Get<Engine::Image>()->GetSprite());
  EXPECT_NE(screen.Text("info_lb"), "");

  // The window is removed so that Make builds it again for the new size. At 2:1 the screen is
  // wider than the picture, so the root keeps its scale and the icon is stretched by 2 / (1334 /
  // 750) = 1500 / 1334.
  MVUIManager::RemoveWindow("Loading_uiwindow");
  Engine::Screen::current.width = 768 * 2;
  Make();
  EXPECT_EQ(screen["window_bg_root"].LocalScale().x, 1);
  EXPECT_NEAR(screen["bg_icon_1"].LocalScale().y, 1500.0 / 1334, 1e-4);
}

TEST_F(LoadingScreen, TheLastOfSeveralTipsIsNeverDrawn) {
  const auto drawn = [&](std::string_view file) {
    world.Write("resources/Config/doc_loading_english.json", file);
    std::set<std::string> tips;
    // With two tips to draw from evenly, sixty draws make it practically certain that both turn
    // up. The file is rewritten for each list, so the tips have to be read anew.
    for (int i = 0; i < 60; ++i) tips.insert(LoadingView::GetRandomLoginLoadingDesc().value_or("none"));
    return tips;
  };
  EXPECT_THAT(drawn(R"({"1": {"name": "a"}, "2": {"name": "b"}, "3": {"name": "c"}})"), ElementsAre("a", "b"));
  EXPECT_THAT(drawn(R"({"1": {"name": "a"}})"), ElementsAre("a"));
  // These files parse to no usable tip, or do not parse at all. The function then returns no value
  // instead of an empty text.
  for (const char* file : {"{}", "[1, 2]", "{broken", R"({"7": 1, "8": 2})", R"({"1": {"name": 4}})"}) {
    EXPECT_THAT(drawn(file), ElementsAre("none")) << file;
  }
}

TEST_F(LoadingScreen, EffectsAreMadeOnceAndAMissingOneIsNamed) {
  world.Write("resources/animation/Eff_UI_LoadingLogo_b.template", R"(<Node name="shine"/>)");
  // The folder is set again now that the new template lies in it.
  Engine::Resources::SetFolder(world.folder / "resources");
  LoadingView& view = Make();
  const int parts = screen["body"].ChildCount();
  // The second call must not add another effect, so the body gains one child, which sits at index
  // `parts`. The loading effect has no file, and that gives one error with its name.
  for (int i = 0; i < 2; ++i) view.PlayLogoEffect();
  view.PlayLoadingEffect();
  world.Step(4);
  ASSERT_EQ(screen["body"].ChildCount(), parts + 1);
  EXPECT_EQ(screen["body"].Child(parts)->Layer(), 5);
  EXPECT_NEAR(screen["body"].Child(parts)->Position().y, screen["logo_icon"].Position().y, 1e-4);
  EXPECT_EQ(CountErrors("animation/Eff_loading"), 1);
}

}  // namespace
