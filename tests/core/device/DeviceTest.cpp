#include <gmock/gmock.h>

#include "core/cipher/Digests.h"
#include "core/device/DeviceIdentity.h"
#include "core/device/DeviceManager.h"
#include "core/device/DeviceProfile.h"
#include "core/device/DeviceTexts.h"
#include "core/device/LevelFollowers.h"
#include "core/device/PostProcessingManager.h"
#include "core/device/RequestParameters.h"
#include "core/device/ScreenFit.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "engine/device/Application.h"
#include "engine/device/Clock.h"
#include "engine/device/Device.h"
#include "engine/device/Preferences.h"
#include "engine/device/Screen.h"
#include "engine/phone/JavaControl.h"
#include "engine/render/Camera.h"
#include "engine/render/PropertyValues.h"
#include "engine/values/Error.h"
#include "engine/values/TypeInfo.h"
#include "support/GameWorld.h"

using Engine::Device;
using Engine::Screen;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class DeviceTest : public testing::Test, DeviceIdentity, RequestParameters, LevelFollowers {
 protected:
  std::string GetIdfa() override { return idfa; }
  void UpdateStaticParamJson(std::string_view key, std::string_view value) override {
    World::Note(std::string(key) + " = " + std::string(value));
  }
  void InitResourceLevel() override { World::Note("resources"); }

  GameWorld world;
  std::string idfa;
  ScopedPort<DeviceIdentity> deviceIdentityPlug{this};
  ScopedPort<RequestParameters> requestParametersPlug{this};
  ScopedPort<LevelFollowers> levelFollowersPlug{this};
};

TEST_F(DeviceTest, LevelsComeFromTheSettings) {
  ConfigUtil::Init();
  for (const auto& [stored, level] : {std::pair(-1, 2), std::pair(1, 1), std::pair(7, 7)}) {
    ConfigUtil::ModifyField(ConfigType::DeviceType, stored);
    DeviceManager::SetDeviceLevel();
    EXPECT_EQ(DeviceManager::GetDeviceLevel(), level);
  }
  EXPECT_FALSE(DeviceManager::IsHighLevel());
  const auto hasSimpleShaders = [] { return Engine::ShaderGlobals::Switches().Has("_LOWDEVICE_ON"); };
  DeviceManager::ResetDeviceLevel(1);
  EXPECT_TRUE(DeviceManager::IsMediumLevel());
  EXPECT_TRUE(hasSimpleShaders());
  EXPECT_THAT(world.TakeTrace(), ElementsAre("resources"));
  DeviceManager::ResetDeviceLevel(2);
  EXPECT_FALSE(hasSimpleShaders());
}

class PlainFeature final : public Engine::RenderFeature {
 public:
  void AddPasses(Engine::PassQueue&, const Engine::RenderingData&) override {}
};

class PipelineTest : public DeviceTest {
 protected:
  PipelineTest() {
    renderer->features = {Engine::New<PlainFeature>(), xRay};
    xRay->SetName("RenderXray");
    pipeline->TakeRenderer(renderer);
    Use(pipeline);
  }
  ~PipelineTest() override {
    Use(nullptr);
    DestroyNow(pipeline);
  }
  static void Use(Engine::RenderPipeline* current) {
    Engine::RenderPipeline::SetCurrent(current);
    PostProcessingManager::Init();
    DeviceManager::Init();
  }

  Engine::PipelineSettings* pipeline = Engine::New<Engine::PipelineSettings>();
  Engine::PipelineRenderer* renderer = Engine::New<Engine::PipelineRenderer>();
  PlainFeature* xRay = Engine::New<PlainFeature>();
};

TEST_F(PipelineTest, LevelsCapThePicture) {
  Screen::current.width = 2560;
  Screen::current.height = 1440;
  const auto size = [this] { return std::pair(pipeline->CurrentWidth(), pipeline->CurrentHeight()); };
  EXPECT_EQ(size(), std::pair(2560, 1440));
  for (const auto& [level, expected] : {std::pair(0, std::pair(1280, 720)), std::pair(2, std::pair(1920, 1080)),
                                        std::pair(1, std::pair(1280, 720)), std::pair(7, std::pair(1920, 1080))}) {
    DeviceManager::ResetDeviceLevel(level);
    EXPECT_EQ(size(), expected) << level;
  }
  DeviceManager::ResetRenderScale(0, 0);
  EXPECT_EQ(size(), std::pair(1920, 1080));
  DeviceManager::ResetRenderScale(640, 0);
  EXPECT_EQ(pipeline->maximumHeight, 0);
  EXPECT_EQ(size(), std::pair(640, 360));
}

TEST_F(PipelineTest, OnlyStrongDevicesHaveExpensiveEffects) {
  EXPECT_FALSE(xRay->isActive);
  EXPECT_TRUE(renderer->features[0]->isActive);
  for (const auto& [level, isOn] : {std::pair(2, true), std::pair(1, false), std::pair(0, false)}) {
    DeviceManager::ResetDeviceLevel(level);
    PostProcessingManager::SetXRay(true);
    PostProcessingManager::SetOpaqueTexture(true);
    EXPECT_EQ(xRay->isActive, isOn) << level;
    EXPECT_EQ(pipeline->hasOpaqueTexture, isOn) << level;
  }
  PostProcessingManager::SetMainLightMode(1);
  EXPECT_EQ(pipeline->mainLightMode, Engine::MainLightMode::PerVertex);
}

TEST_F(PipelineTest, WithoutAPipelineNothingIsSwitched) {
  Use(nullptr);
  DeviceManager::ResetDeviceLevel(1);
  DeviceManager::ResetRenderScale(10, 10);
  PostProcessingManager::SetOpaqueTexture(true);
  PostProcessingManager::SetMainLightMode(0);
  EXPECT_FALSE(pipeline->limitsSize);
  EXPECT_EQ(pipeline->mainLightMode, Engine::MainLightMode::PerPixel);
}

TEST_F(DeviceTest, AForcedLevelHoldsFromTheNextStart) {
  ConfigUtil::Init();
  DeviceManager::SetDeviceLevel();
  Const::DEVICE_TYPE_DEBUG = 1;
  DeviceManager::SetFakeDeviceLevel();
  EXPECT_EQ(ConfigUtil::GetIntField(ConfigType::DeviceType), -1);

  Const::IS_RELEASE = false;
  DeviceManager::SetFakeDeviceLevel();
  EXPECT_EQ(ConfigUtil::GetIntField(ConfigType::DeviceType), 1);
  EXPECT_EQ(ConfigUtil::GetIntField(ConfigType::DeviceConfigVersion), INT32_MAX);
  EXPECT_TRUE(DeviceManager::IsHighLevel());
  DeviceManager::SetDeviceLevel();
  EXPECT_TRUE(DeviceManager::IsMediumLevel());

  Const::DEVICE_TYPE_DEBUG = -2;
  DeviceManager::SetFakeDeviceLevel();
  EXPECT_EQ(ConfigUtil::GetIntField(ConfigType::DeviceConfigVersion), 0);
  EXPECT_EQ(Const::DEVICE_TYPE_DEBUG, -1);
  EXPECT_EQ(Engine::Preferences::GetInt("offline:device_type_debug_checkbox"), -1);
}

TEST_F(DeviceTest, TheDebugMenuHasTheLastWordOnFrames) {
  Const::FrameRate = 30;
  Const::IsSetFrameRateManually = true;
  DeviceManager::ResetFrameRate(45);
  EXPECT_EQ(Const::FrameRate, 30);
  Const::IsSetFrameRateManually = false;
  DeviceManager::ResetFrameRate(45);
  EXPECT_EQ(Engine::Clock::TargetFrameRate(), 45);
}

TEST_F(DeviceTest, ProfilesOfAndroidDevices) {
  struct Case {
    int32_t frequency, memory, graphics;
    std::string profile;
  };
  for (const Case& each :
       {Case{2201, 3001, 1024, "high"}, Case{2200, 3001, 1024, "medium"}, Case{2201, 3001, 1023, "low"},
        Case{1501, 2001, 1024, "medium"}, Case{1500, 2001, 1024, "low"}, Case{1501, 2000, 1024, "low"}}) {
    Device::current.processorFrequency = each.frequency;
    Device::current.memorySize = each.memory;
    Device::current.graphicsMemorySize = each.graphics;
    EXPECT_EQ(IsHighProfileDevice(), each.profile == "high");
    EXPECT_EQ(IsMediumProfileDevice(), each.profile == "medium");
    EXPECT_EQ(IsLowProfileDevice(), each.profile == "low");
  }
}

TEST_F(DeviceTest, ProfilesOfApplesModels) {
  Engine::Application::current.platform = Engine::Platform::Ios;
  for (const auto& [model, profile] :
       {std::pair("iPhone8,4", "low"), std::pair("iPhone9,1", "medium"), std::pair("iPhone12,1", "high"),
        std::pair("iPad6,11", "low"), std::pair("iPad7,5", "medium high"), std::pair("iPad8", "high"),
        std::pair("iPod9,1", "low"), std::pair("iPhone", "low"), std::pair("Watch5,1", "low")}) {
    Device::current.model = model;
    std::string found;
    if (IsLowProfileDevice()) found += "low ";
    if (IsMediumProfileDevice()) found += "medium ";
    if (IsHighProfileDevice()) found += "high ";
    EXPECT_EQ(found, std::string(profile) + " ") << model;
  }
}

TEST_F(DeviceTest, MemoryTiers) {
  for (const auto& [memory, tier] : {std::pair(2048, 0), std::pair(2049, 1), std::pair(3072, 1), std::pair(3073, 2)}) {
    Device::current.memorySize = memory;
    EXPECT_EQ(IsLowMemSizeDevice(), tier == 0);
    EXPECT_EQ(IsMidMemSizeDevice(), tier == 1);
    EXPECT_EQ(IsHighMemSizeDevice(), tier == 2);
  }
  EXPECT_TRUE(CheckAdCacheCount(0, 3073));
  EXPECT_FALSE(CheckAdCacheCount(9999, 3072));
}

TEST_F(DeviceTest, TextsForTheServer) {
  EXPECT_EQ(GetDevice(), "none");
  Device::current.model = "Phöne 5/x,2";
  Device::current.operatingSystem = "OS 10\n(b)";
  Device::current.graphicsName = "Mali(TM) G 71™";
  EXPECT_EQ(GetDevice(), "Ph%C3%B6ne_5%2Fx");
  EXPECT_EQ(GetOS(), "OS_10_%28b%29");
  EXPECT_EQ(DeviceManager::GetGPU(), "MaliG71");
  EXPECT_EQ(GetCPU(), "null_cpu");
  EXPECT_EQ(GetCPU(), "null_cpu");
  EXPECT_THAT(world.log.Texts(), ElementsAre("[GetCPU] succeed:null_cpu"));
  EXPECT_EQ(StringToUri("http://a.b/c d?e=f&g#é"), "http://a.b/c%20d?e=f&g#%C3%A9");
  EXPECT_EQ(UnescapeUrl(EscapeUrl("a+b %é/")), "a+b %é/");
  EXPECT_EQ(UnescapeUrl("50% %zz%4 %c3%a9%"), "50% %zz%4 é%");
}

TEST_F(DeviceTest, IdentifiersAreKeptUntilTheyChange) {
  Device::current.uniqueId = "device";
  EXPECT_EQ(GetDeviceId(), "device");
  EXPECT_EQ(GetRealAdvertiseId(), "");
  idfa = "advert";
  EXPECT_EQ(GetDeviceId(), "device");
  EXPECT_EQ(GetRealAdvertiseId(), "");
  CleanCacheIdfa();
  EXPECT_EQ(GetRealAdvertiseId(), "advert");
  EXPECT_THAT(world.TakeTrace(), ElementsAre("real_idfa = advert"));
}

TEST_F(DeviceTest, TheNotchIsMeasuredOnce) {
  Screen::current = {.width = 1080,
                     .height = 2400,
                     .safeArea = {0, 0, 1080, 2310},
                     .orientation = Engine::ScreenOrientation::Portrait};
  EXPECT_EQ(GetAndroidAdaptHeight(), 90);
  EXPECT_EQ(GetAdaptHeight(1334), 50);
  Screen::current.safeArea.height = 2400;
  EXPECT_EQ(GetAndroidAdaptHeight(), 90);
}

TEST_F(DeviceTest, OlderAndroidHasNoNotch) {
  Screen::current.safeArea = {40, 0, 1240, 720};
  Device::current.androidSdkLevel = 27;
  EXPECT_EQ(GetAndroidAdaptHeight(), 0);
}

TEST_F(DeviceTest, WhoAsksForTheAndroidLevelHearsOfAFailure) {
  EXPECT_EQ(GetAndroidSdkLevel(), 30);
  Engine::JavaControl::RemoveClass("android.os.Build$VERSION");
  EXPECT_THROW(GetAndroidSdkLevel(), Engine::JavaError);
}

TEST_F(DeviceTest, ProportionsOfScreens) {
  Const::IS_IPAD = false;
  const auto isIpad = [](int32_t width, int32_t height) {
    Screen::current.width = width;
    Screen::current.height = height;
    return IsIpad();
  };
  EXPECT_TRUE(isIpad(1536, 2048));
  EXPECT_FALSE(isIpad(1080, 2400));
  EXPECT_FALSE(isIpad(1200, 1800));
  EXPECT_TRUE(isIpad(2400, 1080));
  EXPECT_TRUE(IsHighScreen());
  Const::IS_IPAD = true;
  EXPECT_TRUE(isIpad(1200, 1800));
  EXPECT_FALSE(IsHighScreen());
}

TEST_F(DeviceTest, ASecondBlurEndsTheFirst) {
  const auto note = [](int32_t index, bool isDone) {
    World::Note(std::to_string(index) + (isDone ? " done" : " not"));
  };
  auto* first = World::Make("first")->Add<Engine::Camera>();
  auto* second = World::Make("second")->Add<Engine::Camera>();
  PostProcessingManager::StartGrabKawasePic({first}, 1, note);
  PostProcessingManager::StartGrabKawasePic({second}, 2, note);
  PostProcessingManager::StopGrabKawasePic(1);
  EXPECT_TRUE(PostProcessingManager::CameraNeedGrab(first));
  EXPECT_TRUE(PostProcessingManager::CameraNeedGrab(second));
  PostProcessingManager::FinishGrabKawasePic();
  EXPECT_THAT(world.TakeTrace(), ElementsAre("1 not", "2 done"));
  EXPECT_FALSE(PostProcessingManager::OpenKawaseGrab);
  EXPECT_FALSE(PostProcessingManager::CameraNeedGrab(first));
}

TEST_F(DeviceTest, DigestsOfFiles) {
  world.Write("a.txt", "abc");
  EXPECT_EQ(GetFileMd5(world.folder / "a.txt"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(GetMd5("abc"), "900150983cd24fb0d6963f7d28e17f72");
  for (const std::string path : {world.folder / "none", world.folder.Path()}) {
    EXPECT_THROW(GetFileMd5(path), Engine::InputOutputError);
  }
}

}  // namespace
