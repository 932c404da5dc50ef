/*
 * Checks a pool that releases whole bundles, oldest use first, once it holds too many objects. The
 * fixture registers each object under the bundle named by its first letter, and a listener writes
 * every released path into deleted, so a single text shows what went and in which order. Nodes
 * added with AddTrans count as users of a bundle and can hold it back.
 */
#include "assets/pools/ObjectPoolPro.h"

#include <map>

#include "assets/TestContent.h"
#include "core/settings/Const.h"
#include "engine/content/BasicAssets.h"

namespace {

class ObjectPoolProTest : public testing::Test {
 protected:
  ObjectPoolProTest() {
    pool.OnObjectDeleted.Add([this](std::string path) { deleted += path + " "; });
  }
  // "a1" comes from the bundle "a".
  void Add(std::initializer_list<std::string> objects) {
    for (const std::string& object : objects) {
      pool.UpdateAbObjHash(object.substr(0, 1), object);
      pool.AddObject(object, Engine::New<Engine::TextAsset>());
    }
  }

  GameWorld world;
  // The 4 is the size above which the pool releases, and the 1 is the minimum that it keeps.
  ObjectPoolPro pool{"Test", "ui", 4, true, 1};
  std::string deleted;
};

TEST_F(ObjectPoolProTest, ReleasesTheLeastRecentlyUsedBundlesThatNobodyShows) {
  Add({"a1", "a2", "b1", "c1"});
  Engine::Node* instance = world.Make("instance");
  pool.AddTrans("A", instance);
  // The fifth object exceeds the size of 4. Bundle "a" is the oldest but has an active instance,
  // registered as "A", so "b" goes in its place.
  Add({"d1"});
  EXPECT_EQ(ObjectPoolPro::CheckCanRemoveCount, 3);
  EXPECT_EQ(deleted, "b1 ");
  pool.ClearAllUnusedObj();
  EXPECT_EQ(deleted, "b1 c1 d1 ");
  EXPECT_EQ(pool.GetUsedSize(), 2);

  instance->SetActive(false);
  pool.ClearAllUnusedObj();  // it is at its minimum
  // ClearObj spares a listed bundle. UnInit below does not, and it also dooms the instance.
  pool.AddWhiteList("a");
  pool.ClearObj();
  EXPECT_EQ(pool.GetUsedSize(), 2);
  pool.UnInit();
  EXPECT_EQ(deleted, "b1 c1 d1 a1 a2 ");
  EXPECT_EQ(instance->Tag(), Const::TagToDestroyed);
  EXPECT_TRUE(Engine::IsDoomed(*instance));
}

TEST_F(ObjectPoolProTest, ChecksItsSizeOnlyOnceItsPeriodHasPassed) {
  // Six objects may exceed the limit of 4 because the check is not yet due. At the seventh, three
  // must go; FindObject has just renewed "a1", so they are "b1", "c1" and "d1".
  pool.m_update_rate = 7;
  Add({"a1", "b1", "c1", "d1", "e1", "f1"});
  EXPECT_EQ(deleted, "");
  pool.FindObject("a1");
  Add({"g1"});
  EXPECT_EQ(deleted, "b1 c1 d1 ");
}

TEST_F(ObjectPoolProTest, ListenersMayFailAndAddWhileItReleases) {
  // This listener sits between the recording one and the one that adds, so both must run in spite
  // of its exception.
  pool.OnObjectDeleted.Add([](std::string) { throw Engine::ArgumentError("listener"); });
  pool.OnObjectDeleted.Add([this](std::string path) {
    // "a2" is added again while its own bundle is being released, and that new object has to
    // survive.
    if (path == "a1") Add({"a2"});
  });
  Add({"a1", "a2", "b1"});
  pool.DeleteObj("a", false);
  EXPECT_EQ(deleted, "a1 a2 ");
  EXPECT_TRUE(pool.ContainsObj("a2"));
}

TEST_F(ObjectPoolProTest, UsersLeaveOnceForEachTimeThatTheyCame) {
  Add({"a1"});
  std::string users;
  // The hook serves as a window on the user list. Its false keeps the bundle in the pool for the
  // next step.
  pool.check_can_remove = [&](const std::string&, const ObjectPoolPro::Instances& nodes) {
    users.clear();
    for (const Engine::Node* node : nodes) users += node->Name();
    return false;
  };
  std::map<char, Engine::Node*> nodes;
  for (const char name : {'x', 'y', 'z'}) nodes[name] = world.Make(std::string(1, name));
  for (const char name : {'x', 'y', 'z', 'x'}) pool.AddTrans("a", nodes[name]);
  // Starting from x, y, z, x, the removal of y leaves "xzx", and a second removal changes nothing.
  // Since x came twice, it takes two removals to leave.
  const std::pair<char, const char*> steps[] = {{'y', "xzx"}, {'y', "xzx"}, {'z', "xx"}, {'x', "x"}, {'x', ""}};
  for (const auto& [name, left] : steps) {
    pool.RemoveTrans("a", nodes[name]);
    pool.CanRemove("a");
    EXPECT_EQ(users, left);
  }
  pool.AddTrans("a", nodes['y']);
  pool.CanRemove("a");
  EXPECT_EQ(users, "y");
}

TEST_F(ObjectPoolProTest, InstanceListsDropTheDestroyedAndShowInTheReport) {
  Add({"a1"});
  pool.AddTrans("a", world.Make("stays"));
  for (int count = 0; count < 1001; ++count) {
    Engine::Node* instance = world.Make("goes");
    pool.AddTrans("a", instance);
    Engine::DestroyNow(instance);
  }
  // Of 1002 nodes added, the report counts two: the living one and a destroyed one that has not
  // been swept out yet. Without the sweeping the list would grow with each short-lived instance.
  EXPECT_EQ(
      pool.Report(),
      "\n池子名:Test\n\tprefab名字:a1\n存储的transform数量:Test\n\ttrans名字: a 数量为: 2\nAssetBundle列表:Test\n");
}

}  // namespace
