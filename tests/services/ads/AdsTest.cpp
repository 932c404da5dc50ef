/*
 * Runs the advertisement manager, its adapter and the mediation scripts against fakes whose loads
 * and results the tests decide. MakeManager wraps ad-making functions in generators, installs the
 * manager as the shared instance and lets its script callbacks leave notes. PromptAd answers a
 * load at once, while AdNetwork waits for the test to fill it. Callbacks can reach the notes some
 * frames later, so tests step the world before they read them.
 */
#include <gmock/gmock.h>

#include <thread>

#include "engine/device/Clock.h"
#include "engine/phone/AdMediation.h"
#include "engine/scene/Scene.h"
#include "engine/script/ScriptState.h"
#include "engine/values/TypeInfo.h"
#include "services/ServiceWorld.h"
#include "services/ads/AdvertisementUtils.h"
#include "services/ads/SingletonAdvertisementAdapter.h"
#include "services/ads/VideoAdvertisementManager.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// Ends its load inside the call.
struct PromptAd : InvalidAdvertisement {
  using InvalidAdvertisement::CallOnAdvertisementClickListener;
  using InvalidAdvertisement::CallOnAdvertisementPerformCompletedListener;

  void Load() override { isLoaded ? CallOnLoadSuccessfullyListener() : CallOnLoadFailedListener("no fill"); }
  // Shows nothing: a test raises the click and completed listeners itself.
  void Show() override {}
  bool IsLoaded() override { return isLoaded; }
  int64_t GetInvalidTime() const override { return expiry; }

  bool isLoaded = false;
  int64_t expiry = -1;
};

// Stands for one network shared by several ads. It answers no load by itself, and one fill is good
// for one show.
struct AdNetwork : SingletonAdvertisementAdapter {
  void Load(const std::string& id) override { World::Note("load " + id); }
  void Show(const std::string& id) override {
    World::Note("show " + id);
    hasAd = false;
  }
  bool IsLoaded(const std::string&) override { return hasAd; }
  void Fill() {
    // Set before the report, so a listener that asks IsLoaded is told true.
    hasAd = true;
    OnLoadSuccessfully("place");
  }

  bool hasAd = false;
};

// These ads share one placement, so a single answer of the adapter can concern several of them.
struct NetworkAd : SingletonAdvertisement {
  explicit NetworkAd(std::shared_ptr<AdNetwork> network)
      : SingletonAdvertisement("place"), network(std::move(network)) {}
  std::string GetName() const override { return "network"; }
  std::shared_ptr<SingletonAdvertisementAdapter> GetAdapter() override { return network; }

  std::shared_ptr<AdNetwork> network;
};

// Leaves the choice of ad to a function, so a test can put failing, loading and network ads behind
// the same manager code.
struct MakingGenerator : BaseVideoAdvertisementGenerator {
  using Make = std::function<std::shared_ptr<IVideoAdvertisement>()>;

  explicit MakingGenerator(Make make) : BaseVideoAdvertisementGenerator("place", ""), make(std::move(make)) {}
  std::shared_ptr<IVideoAdvertisement> Generate() override { return make(); }
  std::string GetTestPlacementId(const std::string& id) const override { return id; }
  bool IsDefine() const override { return true; }

  Make make;
};

struct AdsTest : testing::Test {
  AdsTest() {
    // A new helper posts its work to the next frame. It is made here and given a frame of zero
    // seconds, so that later loads run inside the call while the clock still reads 0.
    AdvertisementUtils::GetHelper();
    world.Step(1, 0);
  }

  MakingGenerator::Make Prompt(bool loads, std::optional<int64_t> lifetime = {}) {
    return [=, this] {
      const auto ad = std::make_shared<PromptAd>();
      ad->isLoaded = loads;
      // Counted from the moment of making, so a replacement gets a whole lifetime of its own.
      if (lifetime) ad->expiry = Engine::Clock::UtcMilliseconds() + *lifetime;
      made.push_back(ad);
      madeAt.push_back(Engine::Clock::Time());
      return ad;
    };
  }
  // The scripts' "ads", whose callbacks all leave notes.
  void MakeManager(const std::vector<MakingGenerator::Make>& makers, int32_t cacheCount) {
    std::vector<VideoAdvertisementManager::Generator> generators;
    // The place in the list is the priority: the first maker has priority 0.
    for (const auto& make : makers) generators.push_back(std::make_shared<MakingGenerator>(make));
    VideoAdvertisementManager::Instance() =
        std::make_shared<VideoAdvertisementManager>(generators, nullptr, cacheCount);
    world.Run(R"(ads = VideoAdvertisementManager.Instance
                 local function noting(name) return function(...) note(name, ...) end end
                 ads:SetOnLoadAdvertisementFailedListener(noting('failed'))
                    :SetOnNoAdvertisementAvailableListener(noting('none'))
                    :SetOnLoadAdvertisementSuccessfullyListener(noting('loaded'))
                    :SetOnAdvertisementPerformCompleteListener(noting('completed'))
                    :SetOnAdvertisementPerformFailedListener(noting('broke'))
                    :SetOnAdvertisementClickListener(noting('clicked')))");
  }
  std::vector<std::string> NotesAfter(const std::string& script) {
    world.Run(script);
    // Two frames of 0.25 seconds, enough for the callbacks to arrive.
    world.StepFor(0.5);
    return world.TakeNotes();
  }

  ServiceWorld world;
  // Weak, so expired() tells a test whether anything still holds the ad.
  std::vector<std::weak_ptr<PromptAd>> made;
  std::vector<float> madeAt;
  std::shared_ptr<AdNetwork> network = std::make_shared<AdNetwork>();
};

// EnableRetry gives three early retries, with waits growing by 10000 ms to 10, 20 and 30 seconds,
// and then two with waits of 60000 ms. From 0 that puts the retries at 10, 30, 60, 120 and 180.
// The first number of a failed note is the retries left, so it runs from 5 down to 0.
TEST_F(AdsTest, FailedPassesAreRetriedOnTheirSchedule) {
  MakeManager({Prompt(false)}, 0);
  world.Run("ads:EnableRetry(2, 60000, 3, 10000):Load(true)");
  world.StepFor(0.25);
  EXPECT_THAT(world.TakeNotes(), IsEmpty());
  world.StepFor(0.25);
  EXPECT_THAT(world.TakeNotes(), ElementsAre("failed 5 true 0 no fill"));
  world.StepFor(400);
  EXPECT_THAT(madeAt, ElementsAre(0, 10, 30, 60, 120, 180));
  EXPECT_EQ(world.TakeNotes().back(), "failed 0 true 0 no fill");
  // The load makes the seventh ad inside the call, but Stop comes before the failure is delivered,
  // so neither a note nor a retry follows.
  world.Run("ads:Load(true) ads:Stop()");
  world.StepFor(20);
  EXPECT_THAT(madeAt, SizeIs(7));
  EXPECT_THAT(world.TakeNotes(), IsEmpty());
}

TEST_F(AdsTest, TheWaterfallFallsThroughAndRefillsAfterAShow) {
  MakeManager({Prompt(false), Prompt(true)}, 0);
  EXPECT_THAT(NotesAfter("ads:Load(false)"), ElementsAre("failed 0 false 0 no fill", "loaded 1 1"));
  EXPECT_THAT(NotesAfter("ads:DisableGeneratorByPriority(0) note(ads:GetCurrentLoadedAdvertisementPriority(), "
                         "ads:Show(), ads:Show())"),
              ElementsAre("1 true false", "none"));
  const std::shared_ptr<PromptAd> shown = made.back().lock();
  // A click from another thread is delivered in a frame, and the step puts its note ahead of the
  // later ones.
  std::thread([&] { shown->CallOnAdvertisementClickListener(); }).join();
  world.Step();
  shown->CallOnAdvertisementPerformCompletedListener();
  shown->CallOnAdvertisementPerformCompletedListener();
  EXPECT_THAT(NotesAfter(""), ElementsAre("clicked 1", "loaded 1 1", "completed 1"));
  // Two ads from the first pass and one refill: priority 0 is disabled by then, and the second
  // completion brings neither a note nor another ad.
  EXPECT_THAT(made, SizeIs(3));
}

TEST_F(AdsTest, AShownAdvertisementOutlivesAStop) {
  MakeManager({Prompt(true)}, 0);
  world.Run("ads:Load(false) ads:Show() ads:Stop() ads:Load(false)");
  // Something still has to own the ad after Stop, and the lock below relies on it.
  ASSERT_FALSE(made[0].expired());
  made[0].lock()->CallOnAdvertisementPerformCompletedListener();
  EXPECT_EQ(world.Run("return ads:Show()"), "True");
}

TEST_F(AdsTest, AStoppedManagerLoadsNothing) {
  MakeManager({Prompt(true)}, 0);
  world.Run("ads:Load(false) ads:Show() ads:Stop()");
  // With no load after Stop, the completion brings no refill, unlike in the waterfall test.
  made[0].lock()->CallOnAdvertisementPerformCompletedListener();
  EXPECT_THAT(made, SizeIs(1));
  EXPECT_EQ(world.Run("ads:Load(false) return ads:Show()"), "True");
}

// The ad lives 610 seconds and is replaced after 10, when 600 seconds are left. The replacement,
// made at 10, would have its turn at 20, but the test stops at 15.
TEST_F(AdsTest, AnAdvertisementIsReplacedBeforeItExpires) {
  MakeManager({Prompt(true, 610'000)}, 0);
  world.Run("ads:Load(false)");
  world.StepFor(15);
  EXPECT_THAT(madeAt, ElementsAre(0, 10));
  EXPECT_TRUE(made[0].expired());
  // The stock now holds an ad that denies being loaded. The first question gets false, and a
  // replacement is there for the second, with no frame between them.
  made[1].lock()->isLoaded = false;
  EXPECT_EQ(world.Run("return tostring(ads:IsLoaded()) .. tostring(ads:IsLoaded())"), "falsetrue");
}

TEST_F(AdsTest, ASingletonFillsTheStockAndLoadsWaitForTheShow) {
  MakeManager({[this] { return std::make_shared<NetworkAd>(network); }}, 2);
  world.Run("ads:Load(false)");
  network->Fill();
  // One fill serves the whole stock: with a cache count of 2 the note reports 3, where a count of
  // 0 gave 1.
  EXPECT_THAT(NotesAfter(""), ElementsAre("loaded 3 0"));
  EXPECT_THAT(NotesAfter("ads:Show() ads:Load(false)"), ElementsAre("none"));
  network->OnAdvertisementClicked("place");
  // There is one load in the trace, the first: the load asked for after the show has not reached
  // the network yet.
  EXPECT_THAT(world.TakeTrace(), ElementsAre("load place", "show place"));
  network->OnAdvertisementPerformFailed("place", "broken");
  EXPECT_THAT(world.TakeTrace(), SizeIs(1));  // the refill after the result
  EXPECT_THAT(NotesAfter(""), ElementsAre("clicked 0", "broke 0"));
  EXPECT_THAT(world.TakeTrace(), ElementsAre("load place"));  // the one that waited
  network->Fill();
  network->hasAd = false;
  network->OnAdvertisementInvalid("place");
  EXPECT_EQ(world.Run("return ads:IsLoaded()"), "False");
}

TEST_F(AdsTest, TheAdapterTellsEachRequestOfItsPlacement) {
  const auto request = [&](std::string name) {
    const auto ad = std::make_shared<NetworkAd>(network);
    ad->SetListener(IVideoAdvertisement::Event::LoadSucceeded, [name](auto, auto) { World::Note(name + " loaded"); });
    ad->SetListener(IVideoAdvertisement::Event::PerformFailed, [name](auto, auto) { World::Note(name + " broke"); });
    ad->Load();
    return ad;
  };
  const auto first = request("first"), second = request("second");
  // The returned ad is let go at once, and the fill below leaves no note for it.
  request("dropped");
  world.TakeTrace();
  network->Fill();
  const auto third = request("third");
  first->Show();
  second->Show();
  // The newest waiting request hears of the fill first. The third comes when the network is
  // already filled, so it is answered without another load. Showing the second ad tells the first,
  // which had no result yet, that it broke.
  EXPECT_THAT(world.TakeTrace(),
              ElementsAre("second loaded", "first loaded", "third loaded", "show place", "first broke", "show place"));
}

// The pass runs off the end of the generator list: the third value is 2 for two generators and 1
// for one.
TEST_F(AdsTest, ScriptsBuildManagersOfTheGeneratorsThatNeverLoad) {
  EXPECT_THAT(NotesAfter(R"(google = GoogleVideoAdvertisementGenerator('a', 'i'):SetTestDeviceId('d')
                            local facebook = FacebookVideoAdvertisementGenerator('a', 'i', nil):SetAsTest()
                            note(facebook:GetPlacementId())
                            two = VideoAdvertisementManager({google, facebook}, nil, -3):SetOnLoadAdvertisementFailedListener(note)
                            one = VideoAdvertisementManager(google, nil, 0):SetOnLoadAdvertisementFailedListener(note)
                            two:Load(true) one:Load(true))"),
              ElementsAre("VID_HD_16_9_15S_APP_INSTALL#a", HasSubstr("0 true 2 can not load next"),
                          HasSubstr("0 true 1 can not")));
  EXPECT_THAT(world.ErrorOf("GoogleVideoAdvertisementGenerator('', 'i')"),
              HasSubstr("the placement ids is null or empty"));
  EXPECT_NE(world.ErrorOf("VideoAdvertisementManager({google, nil, google}, nil, 0)"), "");
  // The manager that was refused left no helper behind; these two belong to one and two.
  EXPECT_EQ(World::CountOf<VideoAdvertisementManager::HelpBehavior>(), 2);
  // Lua finds an object with a finalizer dead in one collection and frees it in a later one, hence
  // the two calls. The failure of this load is still waiting when its manager goes, so it leaves
  // no note.
  EXPECT_THAT(NotesAfter("one:Load(true) one, two = nil collectgarbage() collectgarbage()"), IsEmpty());
  EXPECT_EQ(World::CountOf<VideoAdvertisementManager::HelpBehavior>(), 0);
}

TEST_F(AdsTest, ANewHelperPostsAndADeadScriptIsSkipped) {
  // The next use makes a new helper that has had no frame yet, so the load waits for the step.
  Engine::DestroyNow(&AdvertisementUtils::GetHelper());
  MakeManager({Prompt(true)}, 0);
  EXPECT_EQ(world.Run("ads:Load(false) return ads:IsLoaded()"), "False");
  world.Step();
  EXPECT_EQ(world.Run("return ads:IsLoaded()"), "True");
  world.Scripts().Close();
  world.StepFor(1);
  EXPECT_THAT(world.log.Texts(Engine::LogType::Warning), testing::Contains(HasSubstr("lua state is destroyed")));
}

TEST_F(AdsTest, MediationAnswersEachInitOnce) {
  Engine::AdMediation& service = Engine::AdMediation::Current();
  Engine::ServiceRecord record;
  // LoadInterstitial comes before the start, and the record shows no service call for it.
  world.Run("MaxSDKUtil.LoadInterstitial() MaxSDKUtil.Init(function() note('a') end, {key = 'value'})");
  EXPECT_THAT(record.Take(), ElementsAre(HasSubstr("setKey"), "AdMediation.setCreativeDebugger False",
                                         "AdMediation.setExtraParameter key value", "AdMediation.initialise"));
  world.Run("MaxSDKUtil.Init(function() note('b') end)");
  service.isInitialised = [] { return true; };
  // Two signals, yet the waiting callbacks a and b are noted once each. The third Init comes after
  // them and is still answered.
  service.initialised();
  service.initialised();
  world.Run(
      "MaxSDKUtil.Init(function() note('c') end) MaxSDKUtil.ShowInterstitialAd(function() note('not ready') end)");
  world.Step();
  EXPECT_THAT(world.StepsOf(6), ElementsAre("0", "0", "100", "100", "200"));

  // The callback of a closed script state has to make way for the new one: the count stays at 1,
  // and the call reaches the new listener.
  const auto earlier = Engine::ScriptState::Make();
  earlier->Run("MaxSDKUtil.SetInterstitialAdCallback(nil, print, nil, nil)", "earlier");
  earlier->Close();
  world.Run("MaxSDKUtil.SetInterstitialAdCallback(nil, note, nil, nil)");
  EXPECT_EQ(service.interstitialLoadFailed.Count(), 1);
  service.interstitialLoadFailed("unit", 204);
  EXPECT_THAT(world.TakeNotes(), ElementsAre("a", "b", "c", "not ready", "unit 204"));
}

}  // namespace
