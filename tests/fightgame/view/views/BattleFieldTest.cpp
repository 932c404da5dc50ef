/*
 * Plays the line-up before a fight with simulated touches and checks where heroes and slot markers
 * end up. The fixture builds the field through scripts, places the heroes through BattleFieldMgr
 * and records the messages that the manager sends to the scripts. Touches are given in field
 * coordinates and projected through the scene camera, so they pass through the same picking as
 * real ones. Tests then compare positions, the manager's slots and the recorded trace.
 */
#include <array>

#include "ViewWorld.h"
#include "core/bus/MsgManager.h"
#include "engine/device/InputControl.h"
#include "engine/render/Camera.h"
#include "engine/values/Conversion.h"
#include "fightgame/view/camera/CameraMgr.h"
#include "fightgame/view/field/BattleFieldMgr.h"
#include "fightgame/view/field/FieldPointers.h"

namespace MavoGame {
namespace {

using Engine::TouchPhase;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Own slot n lies at (3n, 0, 0), the enemy's at (3n, 0, 5). Heroes stand on 2, 3 and 4.
class LineUpField : public ViewTest {
 protected:
  // The order matters: the slots must exist and the field must be known to the manager before
  // heroes are placed, and the camera must stand before a touch is projected.
  LineUpField() {
    world.Run(R"(own, enemy = {}, {}
                 for slot = 1, 5 do own[slot], enemy[slot] = V(3 * slot, 0, 0), V(3 * slot, 0, 5) end
                 field, manager = views:Create("MavoGame.CViewCardBattleField"), MavoGame.BattleFieldMgr.Instance
                 field:ShowPosition(own, enemy)
                 manager:SetBattleField(field)
                 camera:SetCameraPos(V(9, 0, 0), V(0, 15, -4)))");
    for (const int32_t slot : {2, 3, 4}) {
      heroes[slot] = Creature({3.0f * slot, 0, 0});
      Manager().InitBattleField(*heroes[slot], slot);
    }
    // Registered after the heroes are placed, so messages of the placing stay out of the trace.
    // The first 12 characters of the key are cut off, and a shorter key would make substr throw. A
    // message without text leaves a trailing space in its note.
    MsgManager::SetMsgToLuaCbk([](std::string key, std::string text) { World::Note(key.substr(12) + " " + text); });
    world.Run("manager:PrepareComplete()");
    world.Step();
  }

  static BattleFieldMgr& Manager() { return BattleFieldMgr::Required(); }
  void Touch(TouchPhase phase, float x, float z = 0, int32_t finger = 0) {
    const Engine::Vector2 pixel(CameraMgr::Required().GetSceneCamera()->WorldToScreen({x, 0, z}));
    Engine::InputControl::SetTouch(finger, phase, pixel);
    // One step per phase, so that no phase is overwritten by the next before it has been handled.
    world.Step();
  }
  void Tap(float x, float z) {
    Touch(TouchPhase::Began, x, z);
    Touch(TouchPhase::Ended, x, z);
  }
  void PickUp(float x) {
    Touch(TouchPhase::Began, x);
    Touch(TouchPhase::Moved, x + 0.3f);  // the drag begins here
  }
  // The index is the slot a hero started on, not the one it stands on now. Entries 0, 1 and 5 are
  // empty and must not be asked for.
  float XOf(int32_t hero) const { return heroes[hero]->GetObject()->Position().x; }

  std::array<std::shared_ptr<CViewCreature>, 6> heroes;
};

TEST_F(LineUpField, TapsReportOwnSlotsOnly) {
  Tap(3, 0);
  Tap(3, 5);
  Tap(9, 0);
  // Slot 1 reported its tap above without a hero on it. After the clearing the same tap must stay
  // silent.
  world.Run("manager:ClearBattleField()");
  Tap(3, 0);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("onclick_battlefield_pos 1", "onclick_battlefield_pos 3"));
}

TEST_F(LineUpField, ADraggedHeroSwapsWithTheOneBelowIt) {
  PickUp(6);
  Touch(TouchPhase::Moved, 9.3f);
  // Hovering already moves the hero below into the slot the dragged one came from.
  EXPECT_EQ(XOf(3), 6);
  // A second finger that drags across other slots must not disturb the running drag.
  Touch(TouchPhase::Began, 12, 0, 1);
  Touch(TouchPhase::Moved, 12.3f, 0, 1);
  Touch(TouchPhase::Ended, 15, 0, 1);
  // Moving on to slot 4 first sends hero 3 back to 9, and then hero 4 takes the free place at 6.
  Touch(TouchPhase::Moved, 12.5f);
  EXPECT_THAT((std::array{XOf(3), XOf(4)}), ElementsAre(9, 6));
  Touch(TouchPhase::Ended, 12.5f);
  // The dropped hero snaps to its slot at 12, not to the finger at 12.5. The trace shows one swap,
  // since hovering over slot 3 reported none.
  EXPECT_EQ(XOf(2), 12);
  EXPECT_EQ(Manager().SlotOf(*heroes[4]->GetObject()), 2);
  EXPECT_THAT(world.TakeTrace(),
              ElementsAre("battle_field_drag_begin ", R"(battle_field_swap {"index1":2,"index2":4})"));

  // The slot of the last drop must not count as the one below the next drag.
  PickUp(9);
  Touch(TouchPhase::Moved, 12.3f);
  EXPECT_EQ(XOf(2), 9);
  // At z = 3 the finger is off the own row, so the swap shown at slot 4 is undone and the drop
  // changes nothing.
  Touch(TouchPhase::Moved, 12.3f, 3);
  Touch(TouchPhase::Ended, 12.3f, 3);
  EXPECT_THAT((std::array{XOf(2), XOf(3)}), ElementsAre(12, 9));

  PickUp(9);
  // Slot 5 is empty, so the hero simply moves there, and its old slot loses its entry.
  Touch(TouchPhase::Moved, 15.3f);
  Touch(TouchPhase::Ended, 15.3f);
  EXPECT_THAT(world.TakeTrace(), testing::Contains(R"(battle_field_swap {"index1":3,"index2":5})"));
  EXPECT_FALSE(Manager().RuntimeTransDict.Contains(3));
}

TEST_F(LineUpField, AQualityMarkerStandsInForThePlainOne) {
  // Asking twice for the same marker must not create a second entity.
  world.Run("field:ShowPosQuality(true, 1, 1) field:ShowPosQuality(true, 1, 1)");
  FinishLoads();
  EXPECT_THAT(EntitiesOf(180101), SizeIs(1));
  Tap(3, 0);
  EXPECT_THAT(world.TakeTrace(), ElementsAre("onclick_battlefield_pos 1"));
  world.Run("field:HidePosQuality(true, 1) plain = MavoGame.EntityMgr.Instance:GetEnity(field.SelfPosEntityArray[1])");
  // The expression yields x only if the marker is active, so one comparison checks both. The
  // global "plain" is used again below.
  EXPECT_EQ(world.Run("return plain:GetActive() and plain:GetPos().x"), "3");

  // Showing the positions again with the sides exchanged moves the existing markers: slot 1 now
  // lies at z = 5, and there are still 10 plain ones, not 20.
  world.Run("field:ShowPosQuality(false, 5, 1) field:HideAllPosition() field:ShowPosition(enemy, own)");
  EXPECT_EQ(world.Run("return plain:GetActive() and plain:GetPos().z"), "5");
  EXPECT_THAT(EntitiesOf(180100), SizeIs(10));
  world.Run("field:Destroy()");
  // Destroying the field leaves only the three heroes.
  EXPECT_EQ(EntityMgr::Required().GetEntitysNum(), 3u);
}

TEST_F(LineUpField, MistakesChangeNothing) {
  // Hero 2 is used for calls with an occupied slot, a missing hero, slots outside 1 to 5 and a
  // list that is too short.
  world.SetGlobal("hero", Engine::RecordOf(heroes[2]));
  for (const char* mistake :
       {"manager:InitBattleField(hero, 3)", "manager:OnUpHero(nil, 1)", "manager:RemoveHero(hero, 0)",
        "field:ShowPosQuality(true, 6, 1)", "field:HidePosQuality(false, 0)", "field:ShowPosition(enemy, {V(0, 0, 0)})",
        "manager:SwapHero(hero, 1, nil, -1)"}) {
    EXPECT_NE(world.ErrorOf(mistake), "") << mistake;
  }
  EXPECT_THAT(Manager().InitTransList, SizeIs(3));
  EXPECT_EQ(Manager().SlotOf(*heroes[2]->GetObject()), 2);
  // The failed ShowPosition had a valid first list, so this marker would stand at z = 5 if the
  // lists weren't checked before anything moved.
  EXPECT_THAT(EntitiesOf(180100).at(0)->GetPos(), IsAt(3, 0, 0));

  // With nil for an empty slot's hero, the hero goes from 2 to 1 and on to 5. The call takes the
  // view as well as its scene node.
  world.Run("manager:SwapHero(hero, 1, nil, 2) manager:SwapHero(hero:GetObject(), 5, nil, 1)");
  EXPECT_EQ(Manager().SlotOf(*heroes[2]->GetObject()), 5);
  EXPECT_EQ(world.Run("return table.concat({manager:CheckIntersect(hero:GetObject(), 1)}, ' ')"), "5 2");
}

}  // namespace
}  // namespace MavoGame
