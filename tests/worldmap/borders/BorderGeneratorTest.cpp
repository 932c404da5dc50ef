/*
 * Drives the territory border generator through scripts and checks what it draws. Send passes
 * blocks as parallel lists, and Shown steps the world and describes the active items under
 * item_root by colour and shape. The base view draws lines, the other look draws mesh bands.
 * Background work runs inline unless a test turns that off, so the number of frames stepped is
 * part of what is checked. The last test covers the item pool by itself.
 */
#include <gmock/gmock.h>

#include "engine/render/EffectRenderers.h"
#include "engine/render/Mesh.h"
#include "engine/values/HtmlColour.h"
#include "worldmap/MapWorld.h"
#include "worldmap/borders/AllianceTerritoryBorderGenerator.h"

namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

struct Borders : testing::Test {
  MapWorld world;
  Engine::Node* root = nullptr;

  Borders() {
    // The generator must exist first, since the scripts reach it as `it`; a later Add makes Send
    // talk to the new one. A block given as {5, 5} is filled up to alliance A, sequence 1, type 2.
    // Scattered places blocks two apart, n = 1 at (2, 0) and n = 100 at (0, 2), so none touch and
    // each has a loop of its own.
    Add();
    // Blocks are {x, y, alliance, sequence, display type}. Alliance A is red, and B, which a float can't tell from it,
    // blue.
    world.Run(R"(A, B = 9007199254740992, 9007199254740993
      function Send(operation, blocks, ...)
        local lists = {{}, {}, {}, {}, {}}
        for n, block in ipairs(blocks) do
          for i, default in ipairs{0, 0, A, 1, 2} do lists[i][n] = block[i] or default end
        end
        it[operation](it, 0, 0, lists[1], lists[2], lists[3], lists[4], lists[5], {A, B}, {"#FF0000FF", "#0000FFFF"}, ...)
      end
      function Scattered(count)
        local blocks = {}
        for n = 1, count do blocks[n] = {n % 100 * 2, n // 100 * 2} end
        return blocks
      end)");
  }

  Engine::Node* Add() {
    Engine::Node *node = world.Make("borders"), *pool = world.Make("item_pool", node);
    root = world.Make("item_root", node);
    for (const char* name : {"ALLIANCE_TERRITORY_BORDER", "alliance_territory_invalid_border"}) {
      Engine::Node* item = world.MakeShown(name, pool);
      item->Add<Engine::LineRenderer>()->SetSharedMaterial(&MapWorld::MaterialOf(item));
    }
    world.AddTo<AllianceTerritoryBorderGenerator>(node, [](auto& made) { made.BlockItemSize = 300; });
    return node;
  }

  // For each item its colour and what it shows.
  std::vector<std::string> Shown(int frames = 1) {
    world.Step(frames);
    std::vector<std::string> items;
    for (Engine::Node* item : root->Children()) {
      if (!item->IsActiveInHierarchy()) continue;
      std::string& text = items.emplace_back(Engine::ToHtmlColour(MapWorld::MaterialOf(item).MainColour()));
      const Engine::Mesh* mesh = item->Get<Engine::MeshRenderer>()->SharedMesh();
      if (const int points = item->Get<Engine::LineRenderer>()->PointCount()) text += " line " + std::to_string(points);
      if (mesh && mesh->VertexCount()) text += " band " + std::to_string(mesh->VertexCount());
      if (item->Name() != "alliance_territory_border") text += " invalid";
    }
    return items;
  }
  const std::vector<Engine::Vector3>& PointsOf(int item) {
    return root->Child(item)->Get<Engine::LineRenderer>()->Points();
  }
};

TEST_F(Borders, TheHoleIsDrawnFirst) {
  world.Run(R"(it.IsBaseView, it.LineWidth = true, 0.25
               Send("SetData", {{10, 5}, {11, 5}, {12, 5}, {10, 6}, {12, 6}, {10, 7}, {11, 7}, {12, 7}}))");
  ASSERT_THAT(Shown(), ElementsAre("FF0000 line 4", "FF0000 line 4"));
  // The hole's corner (12, 7) times 0.3 is (3.6, 2.1), and the outer corner (10, 8) is (3, 2.4).
  // The outline lists the outer loop first, so the items come in reverse.
  EXPECT_EQ(PointsOf(0)[0], Engine::Vector3(3.6f, 0, 2.1f));
  EXPECT_EQ(PointsOf(1)[0], Engine::Vector3(3, 0, 2.4f));
  EXPECT_EQ(root->Child(0)->Get<Engine::LineRenderer>()->widthMultiplier, 0.25f);
  world.Run("Send('SetData', {})");
  EXPECT_THAT(Shown(), IsEmpty());
}

TEST_F(Borders, EachLookShowsItsOwnLatestResultOnItemsThatTheyShare) {
  // All five blocks lie side by side, but alliance or type differs between neighbours, so each
  // keeps its own loop. Items come last block first. Types 1 and 3 use the invalid item, and the
  // bands leave them out.
  world.Run("it.IsBaseView = true Send('SetData', {{0, 0}, {1, 0, A, 1, 1}, {2, 0, B, 1, 3}, {3, 0, 0}, {4, 0, B}})");
  world.Run("it:SetLineWidth(0.1, 0, 0)");
  const auto lines =
      ElementsAre("0000FF line 4", "FFFFFF line 4", "0000FF line 4 invalid", "FFFFFF line 4 invalid", "FF0000 line 4");
  EXPECT_THAT(Shown(3), lines);
  world.Run("it.IsBaseView = false");
  EXPECT_THAT(Shown(), ElementsAre("0000FF band 14", "FFFFFF band 14", "FF0000 band 14"));
  const int meshes = World::CountOf<Engine::Mesh>();
  world.Run("it.IsBaseView = true Send('SetIncData', {})");
  EXPECT_THAT(Shown(), lines);
  world.Run("it.IsBaseView = false it:SetLineWidth(0.2, 0, 0)");
  world.Step();
  EXPECT_EQ(World::CountOf<Engine::Mesh>(), meshes);
  Engine::DestroyNow(root->Parent());
  EXPECT_EQ(World::CountOf<Engine::Mesh>(), 0);
}

TEST_F(Borders, UpdatesRunInOrderAndOnlyHigherSequencesCount) {
  // (0, 0) stays with A, because sequence 5 isn't higher than 5. The x list without a y list
  // removes nothing, so (5, 5) stands; (1, 0) merges with (0, 0), which leaves two loops.
  world.Run("Send('SetIncData', {{0, 0, A, 5}, {5, 5}}) Send('SetIncData', {{0, 0, B, 5}, {1, 0}}, {5}, nil)");
  EXPECT_THAT(Shown(2), ElementsAre("FF0000 band 14", "FF0000 band 14"));
  EXPECT_THAT(world.ErrorOf("Send('SetIncData', {{9, 9}}, {5, 0}, {5})"), HasSubstr("parallel"));
  world.Run("it:SetIncData(0, 0, {}, {}, {}, {}, {}, {A}, {'#00FF00FF'})");
  EXPECT_THAT(Shown(2), ElementsAre("FF0000 band 14", "FF0000 band 14")) << "a colour alone draws nothing anew";
  // Removal comes before adding: once (5, 5) is gone, even sequence 0 gets in.
  world.Run("Send('SetIncData', {{0, 0, B, 6}, {5, 5, B, 0}}, {5}, {5})");
  EXPECT_THAT(Shown(), ElementsAre("FF0000 band 14", "0000FF band 14", "0000FF band 14"));

  world.Run("Send('SetIncData', {{20, 20}}) Send('SetIncData', {{30, 30}}) Send('SetData', {{7, 7, B}})");
  EXPECT_THAT(Shown(4), ElementsAre("0000FF band 14"));
}

TEST_F(Borders, TheEarlierBuildingKeepsSharedBlocks) {
  // Sizes 3 and 2 both cover 3 by 3 blocks, so the areas share (11, 6). Of 20 and 10 the lower
  // counts as earlier: B keeps its square with 4 corners, and A loses a corner block and has 6.
  world.Run(R"(it.IsBaseView = true Send("SetData", {{50, 50}})
               it:SetBuildingData(0, 0, {10, 12}, {5, 7}, {3, 2}, {A, B}, {1, 1}, {20, 10}, {2, 2}, {A, B}, {"red", "blue"}))");
  EXPECT_THAT(Shown(), ElementsAre("FF0000 line 6", "0000FF line 4"));
  world.Run("it:SetBuildingData(0, 0, {}, {}, {}, {}, {}, {}, {}, {}, {})");
  EXPECT_THAT(Shown(), IsEmpty());
}

TEST_F(Borders, AWidthReplacesTheOneThatWouldRunNext) {
  const auto widthsShown = [&](const char* calls) {
    world.Run(calls);
    std::vector<int> widths;
    for (int frame = 0; frame < 4; ++frame) {
      world.Step();
      widths.push_back(static_cast<int>(root->Child(0)->Get<Engine::MeshRenderer>()->SharedMesh()->Vertices()[1].x));
    }
    return widths;
  };
  world.Run("Send('SetData', {{0, 0}})");
  // 1 is already running, so 2 waits, 3 replaces it and 4 replaces 3.
  EXPECT_THAT(widthsShown("for width = 1, 4 do it:SetLineWidth(width, 0, 0) end"), ElementsAre(1, 4, 4, 4));
  // The block update is next in line when 6 and 7 arrive, so neither replaces anything. The second
  // frame goes to the update and still shows 5.
  EXPECT_THAT(
      widthsShown("it:SetLineWidth(5, 0, 0) Send('SetIncData', {}) it:SetLineWidth(6, 0, 0) it:SetLineWidth(7, 0, 0)"),
      ElementsAre(5, 5, 6, 7));
}

TEST_F(Borders, AHundredLoopsAreDrawnInAFrameAndTheStoreTellsWhenItOutgrowsItsSize) {
  // 250 loops need three frames: 100, 200, 250. Changing the look midway leaves the drawing under
  // way as it is, so it ends in bands.
  world.Run("Send('SetData', Scattered(250))");
  EXPECT_EQ(Shown().size(), 100u);
  world.Run("it.IsBaseView = true");
  EXPECT_EQ(Shown().size(), 200u);
  EXPECT_THAT(Shown(), testing::AllOf(testing::SizeIs(250), testing::Each("FF0000 band 14")));
  EXPECT_THAT(world.log.Texts(), IsEmpty());

  world.Run("Send('SetIncData', Scattered(320)) Send('SetIncData', Scattered(330))");
  EXPECT_EQ(Shown(2).size(), 250u);
  EXPECT_EQ(Shown(4).size(), 320u);
  EXPECT_EQ(Shown(4).size(), 330u);
  EXPECT_EQ(root->Parent()->Find("item_pool")->ChildCount(), 102);  // the templates and the free copies
  EXPECT_THAT(world.log.Texts(), ElementsAre("-------- Item not full, check the item size"));
}

TEST_F(Borders, OldOnesStandUntilTheNewOnesAreCompleteEvenInAZoom) {
  world.Run("Send('SetData', Scattered(250))");
  EXPECT_EQ(Shown(3).size(), 250u);
  float width = 0;
  for (int frame = 1; frame <= 10; ++frame) {
    // Each width arrives before 250 loops can be drawn in their three frames. The count shows that
    // the old items stand meanwhile, and the width at the end shows that drawings still get
    // finished instead of starting over each time.
    world.Run("it:SetLineWidth(" + std::to_string(frame) + ", 0, 0)");
    EXPECT_EQ(Shown().size(), 250u) << frame;
    width = root->Child(0)->Get<Engine::MeshRenderer>()->SharedMesh()->Vertices()[1].x;
  }
  EXPECT_GT(width, 4);
}

TEST_F(Borders, MayBeReplacedAndDestroyedWhileWorkersCompute) {
  Engine::WorkControl::SetWorkersInline(false);
  // Odd rounds wait for the result, in which the full data has replaced the scattered blocks. Even
  // rounds destroy the generator while workers may still compute for it.
  for (int round = 0; round < 20; ++round) {
    Engine::Node* node = Add();
    world.Run(
        "Send('SetIncData', Scattered(200)) it:SetLineWidth(1, 0, 0) Send('SetData', {{1, 1}}) Send('SetIncData', {{3, "
        "3, B}})");
    if (round % 2) {
      Engine::WorkControl::WaitForWorkers();
      EXPECT_THAT(Shown(), ElementsAre("0000FF band 14", "FF0000 band 14"));
    }
    Engine::DestroyNow(node);
  }
  Engine::WorkControl::WaitForWorkers();
  world.Step();
  EXPECT_THAT(world.log.Texts(), IsEmpty());
}

TEST(MapItemPool, KeepsABoundedListOfEachNameWithoutRepeats) {
  MapWorld world;
  Engine::Node* tree = world.MakeShown("Tree", world.MakeShown("root"));
  world.Make("leaf", tree)->SetActive(false);
  tree->SetLocalScale({2, 2, 2});
  // The true passed for b also switches on its inactive leaf. Items handed back twice count once;
  // c comes last and is destroyed by the next frame, while a and b stay.
  EXPECT_EQ(world.ErrorOf(R"(
    pool = MapItemPool() pool:Init(root, 5, 2)
    assert(not Tree.active and pool:HasItem("TREE") and pool:GetItem("Rock", false) == nil)
    a, b, c = pool:GetItem("tree", false), pool:GetItem("TREE", true), pool:GetItem("tree", false)
    assert(a.active and a.parent == root and a.localScale.x == 1 and b.name == "TREE")
    assert(b:Find("leaf").active and not a:Find("leaf").active)
    a.name = "tree[3]"
    for _, item in ipairs{a, a, Tree, b, b, c} do pool:AddItem(item) end
    assert(a.name == "tree"))"),
            "");
  world.Step();
  // b and Tree are destroyed without the pool being told, so GetItem has to pass over them and
  // hand out a, with its position set back to 0.
  EXPECT_EQ(world.ErrorOf(R"(
    assert(c.isDestroyed and not b.isDestroyed)
    pool:SetOtherPosition(1, 2, 3) pool:SetOtherDeactive()
    assert(a.position.z == 3 and Tree.position.z == 3 and not a.active)
    Engine.Scene.DestroyNow(b) Engine.Scene.DestroyNow(Tree)
    assert(pool:GetItem("tree", false) == a and a.position.z == 0 and not pool:HasItem("tree"))
    pool:AddTempItem(a) assert(pool:HasItem("tree"))
    pool:TransHasDestroyed("map/things/tree") assert(not pool:HasItem("tree")))"),
            "");
  EXPECT_THAT(world.log.Texts(), ElementsAre("[Error, GetItem !m_item_dict.ContainsKey:rock"));
}

}  // namespace
