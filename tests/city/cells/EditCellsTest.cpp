/*
 * Drives the grid of edit cells through Lua, as scripts do, and reads the result back from the
 * mesh. ShownStatuses turns texture coordinates into one digit per tile, row by row, so a whole
 * grid is compared as a short string.
 */
#include <gtest/gtest.h>

#include "city/cells/CityCellMgr.h"
#include "city/cells/CityEditCell.h"
#include "engine/render/MeshRenderer.h"
#include "support/GameWorld.h"

namespace {

using City::CellMesh;

// The status of each tile as the renderer shows it.
std::string ShownStatuses(const Engine::MeshRenderer& renderer) {
  std::string statuses;
  const std::vector<Engine::Vector2>& uvs = renderer.SharedMesh()->TextureCoordinates();
  for (size_t corner = 0; corner < uvs.size(); corner += 4) {
    // Each tile has four corners, and its first one tells the status: x in the upper half counts 2
    // and y counts 1, so (1, 0) gives 2.
    statuses += static_cast<char>('0' + (uvs[corner].x > 0.5f) * 2 + (uvs[corner].y > 0.5f));
  }
  return statuses;
}

TEST(EditCells, TheManagerShowsWhatTheLastUpdateSaid) {
  GameWorld world;
  auto* renderer = world.Make("cell_item")->Add<Engine::MeshRenderer>();
  world.Run("cells = CityCellMgr.Instatnce cells:Init(3, 2)");
  EXPECT_EQ(renderer->SharedMesh()->Triangles().size(), 36u);
  // Vertex 17 is a corner of tile 4, in column 1 of row 1. The tile reaches 0.48 from its centre
  // at (1, 1).
  EXPECT_EQ(renderer->SharedMesh()->Vertices()[17], Engine::Vector3(0.52f, 0, 1.48f));

  // An id is x times 10000 plus y: 10001 is tile 1 + 1 * 3 = 4, and 20000 is tile 2. A key in the
  // second table counts even if its value is false, and it outranks the third table, so tile 0
  // shows 2.
  world.Run("valid = {[10001] = true, [0] = false} cells:UpdateEditCell(false, valid, {[0] = true, [20000] = true})");
  EXPECT_EQ(ShownStatuses(*renderer), "213121");
  world.Run("valid[0] = nil cells:UpdateEditCell(true, valid, {[20000] = true, [7] = true})");
  EXPECT_EQ(ShownStatuses(*renderer), "110121");
  EXPECT_EQ(world.log.Texts(Engine::LogType::Error), std::vector<std::string>{"不存在的节点:7"});

  world.Run("cells:SetVisiable(false) cells:SetEditCell() cells:SetVisiable(true)");
  EXPECT_EQ(ShownStatuses(*renderer), "111111");
  EXPECT_TRUE(renderer->GetNode().IsActive());
  // A negative x is written as 1000 plus its size, here 1003.
  EXPECT_EQ(world.Run("return cells:GetGridIdByCoord(-3, 5)"), "10030005");
  EXPECT_NE(world.ErrorOf("cells:Init(1001, 1)"), "");
}

TEST(EditCells, WithoutAHolderTheStatusesAreKept) {
  GameWorld world;
  world.SetGlobal("cell", world.Make("cell")->Add<CityCell>());
  world.Run("cell:Init(2, 2) CityCell.Instatnce:UpdateEditCell(false, {[1] = true}, {})");
  EXPECT_EQ(CityCellMgr::Instatnce()->m_cell_item_list.At(1), CityCellMgr::EnumCellStatus::Valid);
}

TEST(EditCells, APositionOutsideNeverLandsInAnotherRow) {
  GameWorld world;
  Engine::Node* node = world.Make("grid");
  auto* renderer = world.Make("mesh", node)->Add<Engine::MeshRenderer>();
  world.SetGlobal("grid", node->Add<CityEditCell>());
  world.Run("grid:InitEditCell(9, 9, 1, 1) grid:InitEditCell(2, 3, 1, 0.96)");
  // In a grid 2 wide, 10002 is tile 1 + 2 * 2 = 5. The next two ids have x = 2 and x = -1;
  // unchecked, they would land in tiles 2 and 1.
  world.Run("grid:UpdateUV({10002, 20000, 10010001, 0}, {2, 0, 0, -1})");
  EXPECT_EQ(ShownStatuses(*renderer), "311112");
  EXPECT_EQ(world.CountOf<Engine::Mesh>(), 1);
  EXPECT_EQ(CellMesh::GetColorByType(7), Engine::Colour(0.85f, 0.337f, 0.337f, 0.5f));
  EXPECT_NE(world.ErrorOf("grid:SetUvs(6, 1)"), "");
}

}  // namespace
