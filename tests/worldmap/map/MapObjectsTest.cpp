/*
 * Tests what scripts may do to objects on the world map: give them sprites and materials, lay
 * footprints, move and shake them, and fill slots with prefabs. The fixtures build the nodes, hand
 * them to the script as globals and call the Init functions first, since later calls look sprites
 * and pool up in what those stored. Results are read from the node tree and from the log, because
 * many failures are logged and not raised. The last tests cover slots whose prefabs are still
 * downloading and the queries about fog.
 */
#include <gmock/gmock.h>

#include "assets/TestContent.h"
#include "assets/resources/ResMgr.h"
#include "engine/animation/Animator.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/kit/KitRoot.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "support/GameWorld.h"
#include "ui/legacy/widgets/MVTabGroup.h"
#include "worldmap/effects/CameraEffects.h"
#include "worldmap/fog/WorldMapFogState.h"
#include "worldmap/map/MVMapUtil.h"
#include "worldmap/map/MarchMoveFootMaterials.h"

using Engine::LogType;
using Engine::Node;
using Engine::SpriteRenderer;
using Engine::Vector3;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// A world with two map sprites below the holder and an empty object to put them on. The members
// are made in order, so the world exists before its nodes, and the constructor's body runs once
// all are there.
class MapSpritesTest : public testing::Test {
 protected:
  MapSpritesTest() {
    AddSprite("grass")->GetNode().SetLocalPosition({1, 2, 3});
    // A hidden node, as sprites below inactive nodes have to be found too.
    AddSprite("worldmap_hive_line")->GetNode().SetActive(false);
    world.SetGlobal("holder", holder);
    world.SetGlobal("object", object);
    world.Run("MVMapUtil.InitMapUnder(holder) V = Engine.Vector3");
  }

  // 4 x 50 pixels of a texture that is 64 wide.
  SpriteRenderer* AddSprite(const std::string& name) {
    // The node's name differs from the sprite's, so a lookup by node name would find nothing.
    auto* renderer = world.Make("of " + name, holder)->Add<SpriteRenderer>();
    renderer->SetSprite(Engine::Sprite::Make(Engine::New<Engine::Texture2D>(64, 64), {0, 0, 4, 50}));
    renderer->GetSprite()->SetName(name);
    return renderer;
  }
  SpriteRenderer* AddPart(const std::string& name, Node* parent) {
    return world.Make(name, parent)->Add<SpriteRenderer>();
  }
  static std::string NameOf(const SpriteRenderer* part) {
    return part->GetSprite() ? part->GetSprite()->Name() : "none";
  }

  GameWorld world;
  Node* holder = world.Make("holder");
  Node* object = world.Make("object");
};

class FootprintsTest : public MapSpritesTest {
 protected:
  // The group's list decides which tab is shown, the short one first. Both nodes are already made
  // when this body runs, as member initialisers come before it.
  FootprintsTest() { object->Add<MVTabGroup>()->m_trans_list = {shortTab, longTab}; }

  // Lays a trail from the origin along x, so its length is also the x of its end.
  void Lay(float distance, float speed, float fade = 5) {
    MVMapUtil::SetMoveFootprint(*object, "grass", {}, {distance, 0, 0}, 30, distance, speed, fade);
  }

  Node *shortTab = world.Make("short_tab_status", object), *longTab = world.Make("long_tab_status", object);
  SpriteRenderer* whole = AddPart("footprint_sp", shortTab);
  SpriteRenderer *left = AddPart("left_sp", longTab), *right = AddPart("right_sp", longTab);
};

// Slots are filled from templates written to a folder of the test's own. Each template's root is
// named after its file, so the name of a slot's child tells which prefab it shows.
class MapSlotsTest : public testing::Test {
 protected:
  MapSlotsTest() {
    for (const std::string path : {"PrefabAction/walk", "PrefabAction/plain", "PrefabWild/wolf", "PrefabAnim/bird"}) {
      world.Write("resources/UI/Scene/WorldMap/" + path + ".template",
                  "<Node name=\"" + path.substr(path.find('/') + 1) + "\"/>");
    }
    Engine::Resources::SetFolder(world.folder / "resources");
    ResMgr::Init();
    world.SetGlobal("slot", slot);
    world.SetGlobal("pool", pool);
    world.Run(
        "calls = '' function Note(object) calls = calls .. object.name .. ' ' end MVMapUtil.InitPrefabRoot(pool)");
  }

  // What the slot shows after the call, and whom the callback got.
  std::string After(const std::string& call) {
    // The list of calls is emptied first and returned by the same script, so only callbacks made
    // during this call are counted.
    const std::string calls = world.Run("calls = '' " + call + " return calls");
    std::string shown;
    for (const Node* child : slot->Children()) shown += child->Name();
    return shown + ": " + calls;
  }

  GameWorld world;
  Node *slot = world.Make("slot", world.Make("map")), *pool = world.Make("pool");
};

}  // namespace

TEST_F(MapSpritesTest, ASpriteComesWithItsPositionAndUnknownNamesChangeNothing) {
  const SpriteRenderer* tile = AddPart("tile", object);
  world.Run("MVMapUtil.SetListMapSprite({object, object}, {'grass', 'grass'}, {'tile', 'lost'}, false)");
  world.Run("MVMapUtil.SetMapSprite(object, '0-00-10-5', 'tile') MVMapUtil.SetMapSprite(object, 'lava', 'tile')");
  EXPECT_EQ(NameOf(tile), "grass");
  EXPECT_EQ(tile->GetNode().LocalPosition(), Vector3(1, 2, 3));
  EXPECT_EQ(tile->GetNode().LocalScale(), Vector3(2, 2, 1));
  // The missing child and the unknown sprite are logged, and the other entries of the same list
  // are still carried out.
  EXPECT_THAT(world.log.Texts(LogType::Error), ElementsAre("get trans null:lost", "SetSprite Error name:lava"));

  // One name for two objects is refused, and the tile keeps its sprite.
  EXPECT_THAT(world.ErrorOf("MVMapUtil.SetListMapSprite({object, object}, {''}, {'tile', 'tile'}, true)"),
              HasSubstr("shorter"));
  EXPECT_EQ(NameOf(tile), "grass");
  // No sprite clears the tile and puts its scale back to one.
  world.Run("MVMapUtil.SetMapSpriteSize(object, nil, true, 'tile')");
  EXPECT_EQ(NameOf(tile), "none");
  EXPECT_EQ(tile->GetNode().LocalScale(), Vector3::One);
}

TEST_F(MapSpritesTest, TheTwoTablesAreApartAndEndWithAReload) {
  const SpriteRenderer* own = object->Add<SpriteRenderer>();
  AddSprite("sea");
  AddPart("bare", holder);
  world.Run("MVMapUtil.InitServerUnder(holder) MVMapUtil.SetServerSprite(object, 'sea')");
  // The map's table was filled before "sea" was added, so only the server's table knows it. After
  // UnInit the server's table has lost "grass" as well.
  world.Run("MVMapUtil.SetMapSprite(object, 'sea') MVMapUtil.UnInit() MVMapUtil.SetServerSprite(object, 'grass')");
  EXPECT_EQ(NameOf(own), "sea");
  EXPECT_THAT(world.log.Texts(LogType::Error),
              ElementsAre("srs[i].transform:bare", "SetSprite Error name:sea", "SetSprite Error name:grass"));
  AddSprite("sea");
  // A second sprite named "sea" makes the lookup by name ambiguous, so filling the table fails.
  EXPECT_THAT(world.ErrorOf("MVMapUtil.InitMapUnder(holder)"), HasSubstr("Two map sprites"));
}

TEST_F(MapSpritesTest, TheArrowChoosesTheSidesOfAHiveCell) {
  for (const char* side : {"top_root", "bottom_root", "left_root", "right_root"}) AddPart(side, object);
  std::vector<std::string> sides;
  for (int arrow = 0; arrow <= 9; ++arrow) {
    world.Run("MVMapUtil.SetHiveSp(object, '', " + std::to_string(arrow) + ")");
    sides.emplace_back();
    // The first letters of the sides that carry the line are collected in child order: top,
    // bottom, left, right. Arrow 3 thus gives "tr".
    for (const Node* side : object->Children()) {
      if (NameOf(side->Get<SpriteRenderer>()) == "worldmap_hive_line") sides.back() += side->Name()[0];
    }
  }
  // Arrows 1 to 4 choose a corner of two sides and 5 to 8 a single side, while 0 and 9 choose
  // none.
  EXPECT_THAT(sides, ElementsAre("", "tl", "br", "tr", "bl", "t", "r", "l", "b", ""));
  world.Run("MVMapUtil.SetListHiveSpWithNames({object}, {''}, {5}, {'grass'})");
  EXPECT_EQ(NameOf(object->Child(0)->Get<SpriteRenderer>()), "grass");
  // Unlike a map sprite, a hive sprite doesn't bring its position, or this would be (1, 2, 3).
  EXPECT_EQ(object->Child(0)->LocalPosition(), Vector3());
}

TEST_F(MapSpritesTest, MarchesShareAMaterialThatOutlivesItsHolderAndGrassFollowsTheKitRoot) {
  const Engine::Ref<Engine::Material> material = Engine::New<Engine::Material>();
  object->Add<SpriteRenderer>()->SetSharedMaterial(material);
  MVMapUtil::InitMapMarchMaterial(*object);
  // The object that gave the material is gone before the material is used, so it must be kept
  // apart from that object.
  Engine::DestroyNow(object);
  MVMapUtil::SetMapMarchMaterial(*holder);
  // The second child is the inactive one, which shows that hidden renderers are given the material
  // too.
  auto* hidden = holder->Child(1)->Get<SpriteRenderer>();
  ASSERT_TRUE(material && hidden->SharedMaterial() == material.Get());

  EXPECT_THAT(world.ErrorOf("MVMapUtil.SetLayerGrass(holder)"), HasSubstr("no KitRoot"));
  const auto* root = holder->Add<Engine::KitRoot>();
  MVMapUtil::SetLayerGrass(*holder);
  // The scale is half the root's height divided by the 64 pixels of the texture's width. A height
  // of 640 would give 640 / 2 / 64 = 5.
  EXPECT_FLOAT_EQ(hidden->SharedMaterial()->GetFloat("_TexScale"), static_cast<float>(root->ActiveHeight()) / 2 / 64);
  // The grass scale goes into a material of the renderer's own, so the one shared by the marches
  // stays unchanged.
  EXPECT_FALSE(material->IsSet("_TexScale"));
}

// With a fade of 5 at either end a trail needs a length of 10 to be split. At 9.9 it is one sprite
// in the middle, at 4.95, stretched by 9.9 / 4 for a sprite 4 wide.
TEST_F(FootprintsTest, ATrailIsOneSpriteUntilItHasRoomForBothFades) {
  Lay(9.9f, 2);
  EXPECT_TRUE(shortTab->IsActive() && !longTab->IsActive());
  EXPECT_EQ(whole->GetNode().LocalPosition(), Vector3(4.95f, 0, 0));
  EXPECT_EQ(whole->GetNode().LocalRotation(), Engine::Quaternion::FromEuler({90, 30, 0}));
  EXPECT_EQ(whole->GetNode().LocalScale(), Vector3(9.9f / 4, 1, 1));
  EXPECT_EQ(whole->SharedMaterial()->GetFloat("_Repeat"), 9.9f / 4);

  Lay(10, 2);
  EXPECT_TRUE(!shortTab->IsActive() && longTab->IsActive());
  // Each half is 5 long, so the centres lie at 2.5 and 7.5 and the scale is 5 / 4 = 1.25.
  EXPECT_EQ(left->GetNode().LocalPosition().x, 2.5f);
  EXPECT_EQ(right->GetNode().LocalPosition().x, 7.5f);
  EXPECT_EQ(right->GetNode().LocalScale().x, 1.25f);
  EXPECT_EQ(left->SharedMaterial()->GetFloat("_FadeDir"), 1);
  EXPECT_EQ(right->SharedMaterial()->GetFloat("_FadeDir"), 0);
  EXPECT_EQ(right->SharedMaterial()->GetFloat("_Speed"), 2);

  // No length and no fade still count as room for both fades, and the position has to stay a plain
  // zero.
  Lay(0, 2, 0);
  EXPECT_EQ(left->GetNode().LocalPosition(), Vector3());
}

TEST_F(FootprintsTest, TheUsualSpeedsTakePresetMaterials) {
  auto* presets = holder->Add<MarchMoveFootMaterials>();
  for (int i = 0; i < 6; ++i) presets->Materials.emplace_back(Engine::New<Engine::Material>());
  // A speed with a fraction finds a preset too. The sprite is then tiled to the length of the
  // trail instead of being stretched.
  Lay(8, -3.7f);
  EXPECT_EQ(whole->SharedMaterial(), presets->Materials[1].Get());
  EXPECT_EQ(whole->DrawMode(), Engine::SpriteDrawMode::Tiled);
  EXPECT_EQ(whole->Size(), (Engine::Vector2{8, 0.5f}));
  Lay(20, -1);
  // At speed -1 the two ends take different presets, as each fades the other way.
  EXPECT_EQ(left->SharedMaterial(), presets->Materials[4].Get());
  EXPECT_EQ(right->SharedMaterial(), presets->Materials[2].Get());
  EXPECT_EQ(presets->GetMoveFootMaterial(false, -1, 2), nullptr);
  EXPECT_EQ(presets->GetMoveFootMaterial(true, -2, 0), nullptr);
  // Only five materials are left, so the last preset is out of range and raises an error. The
  // speeds and parts without a preset above just give null.
  presets->Materials.pop_back();
  EXPECT_THROW(presets->GetMoveFootMaterial(false, -3, 1), Engine::RangeError);
}

// The last two arguments are the time left and the whole time. With 3 of 12 left the object starts
// at 8 * 9 / 12 = 6, and after another 1.5 seconds it is at 7.
TEST_F(MapSpritesTest, AMoveBeginsWhereItShouldBeByNow) {
  world.Run("MVMapUtil.SetActionMove(object, V(0, 0, 0), V(8, 0, 0), true, 3, 12)");
  EXPECT_EQ(object->LocalPosition().x, 6);
  world.Step(6, 0.25);
  EXPECT_FLOAT_EQ(object->LocalPosition().x, 7);
  // A whole time of 0 must not be divided by, and the object goes straight to the end.
  world.Run("MVMapUtil.SetActionMove(holder, V(0, 0, 0), V(8, 0, 0), true, 0, 0)");
  EXPECT_EQ(holder->LocalPosition().x, 8);
}

TEST_F(MapSpritesTest, ANewMoveEndsTheOneBefore) {
  world.Run("MVMapUtil.SetActionMove(object, V(0, 0, 0), V(8, 0, 0), true, 2, 2)");
  world.Step(2, 0.25);
  world.Run("MVMapUtil.SetActionMove(object, V(2, 0, 0), V(0, 0, 0), true, 0.5, 0.5)");
  // Two seconds are enough for both moves to finish, so a first move still running would have
  // pulled the object to 8.
  world.Step(8, 0.25);
  EXPECT_EQ(object->LocalPosition(), Vector3());
}

TEST_F(MapSpritesTest, ACameraShakesLongerThanAskedAndEndsWhereItWas) {
  object->Add<CameraShake>();
  world.Run("MVMapUtil.SetActionMove(object, V(0, 0, 0), V(8, 0, 0), false, 1, 1)");
  world.Run("MVMapUtil.ShakeCamera(object, 1, V(1, 1, 0), 10) MVMapUtil.ShakeCamera(holder, 1, V(1, 1, 0), 10)");
  // Eight frames are 2 seconds, twice the time asked for, and the camera still shakes. By 2.5
  // seconds it is back. The holder has no CameraShake, and asking it to shake does nothing.
  world.Step(8, 0.25);
  EXPECT_NE(object->LocalPosition(), Vector3());
  world.Step(2, 0.25);
  EXPECT_EQ(object->LocalPosition(), Vector3());
}

TEST_F(MapSlotsTest, AMonsterIdlesUnlessItsStatusIsKnown) {
  // A state that isn't expected comes first, so idling must have been chosen and can't be just the
  // state the animator starts in.
  world.Write("resources/monster.controller", R"(<AnimatorController><layers><Layer name="Base Layer"><states>
    <State name="other"/><State name="monster_idle"/><State name="monster_die"/></states></Layer></layers>
    </AnimatorController>)");
  world.Write("resources/monster.template", R"(<Node><Animator controller="monster"/></Node>)");
  Engine::Resources::SetFolder(world.folder / "resources");
  const auto* animator =
      Engine::Instantiate(*Engine::Resources::Load<Engine::Template>("monster"), slot)->Get<Engine::Animator>();
  // Status 7 has no state of its own and falls back to idling, even though the monster was dying
  // before.
  for (const auto& [status, state] : {std::pair(3, "monster_die"), {7, "monster_idle"}}) {
    MVMapUtil::SetMonsterStatus(*slot, status);
    world.Step();
    EXPECT_TRUE(animator->CurrentState().IsName(state)) << state;
  }
  EXPECT_THAT(world.log.Texts(), testing::Contains(testing::EndsWith(">play monster_die")));
}

// The calls build on each other, since every one finds what the last left in the slot. A name that
// can't be loaded falls back to the one given last, while an empty name clears the slot without a
// fallback or a callback.
TEST_F(MapSlotsTest, ASlotKeepsWhatIsWantedAndDestroysTheRest) {
  EXPECT_EQ(After("MVMapUtil.SetActionPrefab(slot, 'walk', Note, 'plain')"), "walk: walk ");
  const Engine::Ref<Node> first = slot->Child(0);
  EXPECT_EQ(After("MVMapUtil.SetActionPrefab(slot, 'walk', Note)"), "walk: walk ");
  // Asking for the same prefab keeps the object but still calls back.
  EXPECT_EQ(slot->Child(0), first.Get());
  EXPECT_EQ(After("MVMapUtil.SetActionPrefab(slot, 'lost', Note, 'plain')"), "plain: plain ");
  // The old object is first moved to the pool and destroyed only at the end of the frame, so it is
  // still there to look at.
  EXPECT_EQ(first->Parent(), pool);
  EXPECT_EQ(After("MVMapUtil.SetActionPrefab(slot, '', Note, 'plain')"), ": ");
  // The last argument can name the child that serves as the slot.
  EXPECT_EQ(After("MVMapUtil.SetWildPrefab(slot.parent, 'wolf', Note, 'slot')"), "wolf: wolf ");
  EXPECT_EQ(After("MVMapUtil.SetAnimPrefab(slot, 'bird')"), "bird: ");
  EXPECT_EQ(After("MVMapUtil.SetWildPrefab(slot, 'lost', Note)"), ": ");
  EXPECT_EQ(After("MVMapUtil.GetPrefab(slot, 'lost', Note, nil, 'wolf')"), "wolf(Clone): ");
  EXPECT_EQ(After("MVMapUtil.GetPrefab(slot, 'wolf', Note, nil, 'wolf')"), ": wolf ");
  world.Step();
  EXPECT_EQ(pool->ChildCount(), 0);
}

TEST_F(MapSlotsTest, WhatLeavesASlotIsOutOfSightAtOnce) {
  world.Run("MVSvrMapUtil.InitPrefabRoot(pool)");
  for (const std::string call : {"MVMapUtil.SetAnimPrefab(slot, ", "MVMapUtil.SetActionPrefab(slot, ",
                                 "MVSvrMapUtil.SetPrefab(slot, 'UI/Scene/WorldMap/PrefabWild/', "}) {
    // Each call needs a name from its own prefab folder.
    const std::string name = call.find("Anim") != call.npos     ? "'bird')"
                             : call.find("Action") != call.npos ? "'walk')"
                                                                : "'wolf')";
    world.Run(call + name);
    const Engine::Ref<Node> object = slot->Child(0);
    EXPECT_TRUE(object->IsActiveInHierarchy());
    world.Run(call + "'')");
    // There is no step in between, so an object waiting to be destroyed or used again can't be
    // seen for even one frame.
    EXPECT_FALSE(object->IsActiveInHierarchy()) << call;
  }
  for (const Node* child : pool->Children()) EXPECT_FALSE(child->IsActive()) << child->Name();
}

TEST_F(MapSlotsTest, TheServerMapUsesItsObjectsAgain) {
  world.Run("MVSvrMapUtil.InitPrefabRoot(pool) folder = 'UI/Scene/WorldMap/PrefabAction/'");
  EXPECT_EQ(After("MVSvrMapUtil.SetPrefab(slot, folder, 'walk')"), "walk: ");
  const Engine::Ref<Node> first = slot->Child(0);
  EXPECT_EQ(After("MVSvrMapUtil.SetPrefab(slot, folder, 'plain')"), "plain: ");
  // A frame passes to show that the object set aside is kept and not destroyed.
  world.Step();
  EXPECT_EQ(After("MVSvrMapUtil.SetPrefab(slot, folder, 'walk')"), "walk: ");
  EXPECT_EQ(slot->Child(0), first.Get());
  EXPECT_EQ(After("MVSvrMapUtil.SetPrefab(slot, folder, '')"), ": ");
  EXPECT_EQ(pool->ChildCount(), 4);  // a template and a free object of each name
}

// Every case makes its calls while nothing has been downloaded yet. What arrives later may only
// fill a slot that still wants it.
TEST(MapSlotDownloads, ASlotShowsOnlyWhatItWasGivenLast) {
  GameWorld world;
  TestContent content{world};
  for (const std::string name : {"wolf", "bear"}) {
    content.Serve(TestContent::TemplateAt("ui/UI/Scene/WorldMap/PrefabWild/" + name, "---.option"), "<Node/>");
  }
  content.Start();
  ResMgr::Init();
  const std::pair<const char*, const char*> cases[] = {{"Wild('wolf') Wild('bear')", "bear"},
                                                       {"Wild('wolf') Wild('wolf')", "wolf"},
                                                       {"Wild('wolf') Wild('')", ""},
                                                       {"Wild('wolf') MVMapUtil.GetPrefab(slot, 'lost')", ""},
                                                       {"Server('wolf') Server('bear')", "bear"},
                                                       {"Server('wolf') Server('wolf')", "wolf"},
                                                       {"Server('wolf') Server('')", ""}};
  world.SetGlobal("pool", world.Make("pool"));
  world.Run(R"(
    heard = {}
    function Note(object) heard[#heard + 1] = object.name end
    function Wild(name) MVMapUtil.SetWildPrefab(slot, name, Note) end
    function Server(name) MVSvrMapUtil.SetPrefab(slot, 'UI/Scene/WorldMap/PrefabWild/', name) end
    MVSvrMapUtil.InitPrefabRoot(pool))");
  std::vector<Node*> slots;
  // Each case has a slot of its own, so all downloads are under way together and finish at once.
  for (const auto& [calls, wanted] : cases) {
    world.SetGlobal("slot", slots.emplace_back(world.Make("slot")));
    world.Run(calls);
    ASSERT_EQ(slots.back()->ChildCount(), 0);
  }
  content.FinishDownloads();
  for (size_t i = 0; i < slots.size(); ++i) {
    std::string shown;
    for (const Node* child : slots[i]->Children()) shown += child->Name();
    EXPECT_EQ(shown, cases[i].second) << cases[i].first;
  }
  // Only the Wild calls pass a callback. The repeated request reports its wolf twice, and requests
  // that were replaced report nothing. Sorting makes the order of arrival irrelevant.
  EXPECT_EQ(world.Run("table.sort(heard) return table.concat(heard, ' ')"), "bear wolf wolf");
}

TEST(MapFogQueries, AnswerWithoutAFogInTheScene) {
  GameWorld world;
  WorldMapFogState::Instance()->Reset();
  // Clears the 3 x 3 cells from (4, 8) to (6, 10). Cell 5 gives 4 + 2 and 8 + 1, which is (6, 9).
  for (int32_t cell = 0; cell < 9; ++cell) WorldMapFogState::Instance()->SetCell(4 + cell % 3, 8 + cell / 3, false);
  // The middle of the cleared block is clear, while the swapped coordinates aren't, so x and y
  // can't be mixed up.
  EXPECT_EQ(world.Run("return MVMapUtil.IsFogClear(5, 9) and not MVMapUtil.IsFogClear(9, 5)"), "True");
  EXPECT_EQ(world.Run("return tostring(MVMapUtil.GetFogTypeList(5, 9)[1])"), "nil");
  EXPECT_EQ(world.Run("return MVMapUtil.GetFogTypeList(50, 50)[1]"), "Fog_down_left_corner");
}
