// What scripts meet of the device, by name.

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/device/Input.h"
#include "engine/device/Screen.h"
#include "engine/device/SystemLanguage.h"
#include "engine/device/module.h"
#include "engine/values/ClassInfo.h"
#include "support/World.h"

using namespace Engine;

namespace {

TEST(DeviceDescription, ReachesTheRecordThatIsInUse) {
  World world;
  ClassRegistry registry;
  DescribeDevice(registry);
  const FieldInfo* width = registry.Find("Engine.Screen")->FindField("width");
  ASSERT_NE(width, nullptr);
  // The whole record is replaced after the field was looked up. The field belongs to no object,
  // hence the null, and its place must lie in the current record for the 800 to be found.
  Screen::current = {.width = 800};
  EXPECT_EQ(*static_cast<int32_t*>(width->PlaceIn(nullptr)), 800);
}

TEST(DeviceDescription, NamesMembersOfEnumerations) {
  // Names are looked up by number here, so a member that is renumbered or renamed breaks its pair.
  EXPECT_EQ(EnumOf<SystemLanguage>().NameOf(41), "ChineseTraditional");
  EXPECT_EQ(NameOf(SystemLanguage::English), "English");
  EXPECT_EQ(EnumOf<Key>().NameOf(323), "MouseLeft");
  EXPECT_EQ(EnumOf<TextureCopy>().NameOf(8), "TextureToRT");
  EXPECT_EQ(EnumOf<TextureSizes>().NameOf(1), "Restricted");
}

}  // namespace
