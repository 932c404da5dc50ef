// What only some skills, buffs and kinds of battle show, each in a running battle.

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "app/cardbattle/RichBattle.h"
#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/buffs/core/BuffTypes.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/view/effects/RpgBattleEffectPool.h"
#include "cardbattle/view/unit/RPGBattleHudTextCtl.h"
#include "engine/canvas/Image.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawing.h"
#include "engine/render/EffectRenderers.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/values/RecordJson.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"
#include "framework/runtime/entities/EntityMgr.h"
#include "ui/widgets/bars/MVUIProgressBar.h"

namespace {

using Engine::Node;
using Engine::Vector3;
using testing::IsEmpty;

// Checks in the destructor that no exception was logged, so each test has this check without
// asking for it.
struct BattlePictures : RichBattle {
  ~BattlePictures() override { EXPECT_THAT(Exceptions(), IsEmpty()); }

  // Two heroes and three enemies in a row, all in range of each other and harmless.
  static Input Ranks() {
    const Input input = Read("stalemate");
    // Duplicates the last unit of a side and puts it one step further on. The two enemy copies
    // thus stand at x + 1 and x + 2, since the second is made from the first.
    const auto copy = [](std::vector<RPGBattleDataStruct>& side, Vector3 step) {
      RPGBattleDataStruct next = side.back();
      ++next.m_pos;
      // Reads from right to left: the start moves by the step, then the place to walk to is set to
      // the same point, so nobody has to walk.
      next.findTargetPos = next.init_pos += step;
      side.push_back(next);
    };
    copy(input->players, {0, 0, 2});
    for (int i = 0; i < 2; ++i) copy(input->enemies[0].monster_list, {1, 0, 0});
    input->players[1].a[0] = 2003;
    return input;
  }

  // Of the first hero's normal attack; nobody else shows anything.
  void UseAction(const std::string& action) {
    // The action is pasted in as it stands, so it may be several objects with commas between them,
    // as the laser's test passes. The entry 0-0 has no effect of its own to show.
    UseText("skill_show",
            R"({"skill_show_list": [{"id": "0-0", "action_list": [{"trigger_time": 5000, "action_type": 3}]},
      {"id": "2001-0", "action_list": [)" +
                action + "]}]}");
  }

  // "fx_shot" is what lasts, "fx_hit" what passes in half a second.
  void UseBuffEffects(const std::vector<std::string>& lasting, const std::vector<std::string>& passing = {}) {
    std::string list;
    for (const std::string& id : lasting)
      list += R"(,{"id":")" + id + R"(","fileName":"sample/fx_shot","duration":-1})";
    for (const std::string& id : passing)
      list += R"(,{"id":")" + id + R"(","fileName":"sample/fx_hit","duration":5000})";
    // Every entry begins with a comma and substr drops the first one. With both lists empty it
    // would throw, so at least one id is needed.
    UseText("buff_effect", R"({"buff_effect_list":[)" + list.substr(1) + "]}");
  }

  // Leaves an "fx_shot" in the pool, for the test to add the parts that the next effect needs.
  Node& StockShot(std::string_view path = "") {
    // Loading takes some frames, hence the wait for the node. Once returned, the node stays in the
    // pool, and the next effect of that name picks it up together with the parts added here.
    const CardView::HeldEffect effect = RpgBattleEffectPool::LoadEffect("fx_shot", Manager().GetNode());
    StepUntil([&] { return effect.GetNode(); });
    Node* part = effect.GetNode();
    effect.Return();
    // Builds one node inside the other and returns the innermost: "Canvas/Image" gives Image below
    // Canvas. An empty path gives the effect's own node.
    for (const std::string_view name : Engine::Split(path, "/")) {
      if (!name.empty()) part = World::Make(name, part);
    }
    return *part;
  }

  // Compares only the beginning of a name, so a suffix such as "(Clone)" does no harm. An inactive
  // node hides its whole branch from the search, even children that are active themselves.
  static std::vector<Node*> Showing(std::string_view name) {
    std::vector<Node*> found;
    const auto visit = [&](const auto& self, Node* node) -> void {
      if (!node->IsActive()) return;
      if (node->Name().starts_with(name)) found.push_back(node);
      for (Node* child : node->Children()) self(self, child);
    };
    visit(visit, &Manager().GetNode());
    return found;
  }

  static LogicCharacter& Enemy(int index) { return *Battle().m_cur_right_wave_character->at(index); }
  static Vector3 ChestOf(const LogicCharacter& unit) { return CardView::ViewOf(&unit)->ChestTrans().Position(); }
  // Gives -1 when there is no such bar, so that tests can tell a missing bar from an empty one at
  // 0.
  static float FillOf(const char* bar) {
    const Node* node = Engine::Scene::Find(bar);
    return node ? node->Get<MVUIProgressBar>()->Value() : -1;
  }
  static void Wound(LogicCharacter& unit) { unit.DecreaseHP(800, &unit, EnumRPGBattleHudType::PhysicalDamage); }

  // Until a bullet has come that near.
  void WatchFlightTo(Vector3 place) {
    // Counts logic frames, 300 being five seconds at 60 a second, so a missing bullet fails below
    // with its place instead of running into the limit of StepUntil.
    const int32_t limit = Battle().CurrentFrame() + 300;
    const auto isNear = [&](const Node* shot) { return Vector3::Distance(shot->Position(), place) < 0.35f; };
    // Small steps are needed here: in a long one the bullet could jump across the 0.35 around the
    // place and never be seen near it.
    StepUntil([&] { return std::ranges::any_of(Showing("fx_shot"), isNear) || Battle().CurrentFrame() > limit; }, 0.02);
    EXPECT_LE(Battle().CurrentFrame(), limit) << "no bullet came to x = " << place.x;
  }
};

constexpr const char* kPlainHit = R"({"trigger_time":5000,"action_type":3})";
constexpr const char* kShotEffect =
    R"({"id":"shot","fileName":"sample/fx_shot","duration":-1,"loaded_location":1,"mount_point":"hit"})";

TEST_F(BattlePictures, ALaserJoinsAttackerAndTargetUntilItsCastEnds) {
  UseAction(std::string(R"({"trigger_time":1000,"action_type":4,"effect":)") + kShotEffect +
            R"(},{"trigger_time":4000,"action_type":3})");
  Prepare(Ranks());
  // The line is added to the pooled node before the start, so the laser finds it there and the
  // test can watch the very same one.
  const auto* line = StockShot().Add<Engine::LineRenderer>();
  Send("start_battle");
  StepUntil([&] { return line->IsActiveAndEnabled(); });
  EXPECT_THAT(line->Points(), testing::ElementsAre(ChestOf(Hero()), ChestOf(Enemy(0))));
  // A pointer of the test's own keeps the skill player alive, so it can still be asked after the
  // hero has let go of it.
  const std::shared_ptr<LogicSkillPlayer> cast = Hero().m_displayer;
  StepUntil([&] { return cast->HasLeft(); });
  EXPECT_FALSE(line->IsActiveAndEnabled());
}

// One ejection means two flights: the first bullet goes to the third enemy, and the second has to
// begin there and not at the hero.
TEST_F(BattlePictures, AHoppingBulletSetsOutFromWhereItHasLanded) {
  UseAction(std::string(
                R"({"trigger_time":1000,"action_type":2,"bullet":{"target_type":2,"cant_damage":true,"ejection_count":1,
    "bullet_fly_time":4000,"enemy_mount_point":"hit","bullet_effect":)") +
            kShotEffect + R"(}},{"trigger_time":8500,"action_type":3})");
  Prepare(Ranks());
  const Node* first = &StockShot();  // one that has to be loaded would set out late
  Send("start_battle");
  StepUntil([&] { return first->IsActive(); }, 0.02);
  const Vector3 landing = ChestOf(Enemy(2));
  // Waits for the moment when the first bullet is gone and another one shows. The hop uses a
  // second node, which the next line checks.
  StepUntil([&] { return !first->IsActive() && !Showing("fx_shot").empty(); }, 0.02);
  EXPECT_NE(Showing("fx_shot")[0], first);
  // The new bullet may have flown a little within the step that showed it, so half a unit is
  // allowed.
  EXPECT_LT(Vector3::Distance(Showing("fx_shot")[0]->Position(), landing), 0.5f);
  EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(BattlePictures, APenetratingBulletFliesThroughItsTargetAndComesBack) {
  UseAction(
      std::string(R"({"trigger_time":1000,"action_type":2,"bullet":{"target_type":1,"is_penetrate":1,"is_reentry":true,
    "routine_list":[1],"target_over_move_distance":20000,"penetratation_count":-1,"bullet_fly_time":8000,
    "enemy_mount_point":"hit","bullet_effect":)") +
      kShotEffect + "}}");
  Prepare(Ranks());
  StockShot();
  Send("start_battle");
  // The order is the proof: each wait begins where the last one ended, so the bullet has to pass
  // the first enemy, reach the third and only then come back to the hero.
  for (const LogicCharacter* unit : {&Enemy(0), &Enemy(2), &Hero()}) WatchFlightTo(ChestOf(*unit));
  EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(BattlePictures, ASheltersLinkLeadsToTheWeakestFriend) {
  UseAction(kPlainHit);
  UseBuffEffects({"9", "9-extra"});
  Prepare(Ranks());
  const auto* line = StockShot().Add<Engine::LineRenderer>();
  Send("start_battle");
  // The wound comes before the buff, so that the second hero is already the weakest when the
  // shelter looks for its friend.
  Wound(Hero(1));
  Give(EnumBSMBuffType::Shelter, Hero(), Hero());
  StepUntil([] { return Showing("fx_shot").size() == 3; });
  EXPECT_THAT(line->Points(), testing::ElementsAre(View(1).GetNode().Position(), View().GetNode().Position()));
  // No step follows, so the removal itself has to take all three effects away.
  BSMBuffUtil::RemoveBuffByType(&Hero(), EnumBSMBuffType::Shelter);
  EXPECT_THAT(Showing("fx_shot"), IsEmpty());
}

TEST_F(BattlePictures, TheBarsOfTotemImmunityAndShieldComeAndGoWithTheirBuffs) {
  UseAction(kPlainHit);
  UseBuffEffects({"97-extra"});
  Prepare(Ranks());
  // The pooled effect gets a child named m_time_bar before the totem takes it from the pool.
  StockShot("m_time_bar");
  Send("start_battle");
  for (const int32_t kind : {EnumBSMBuffType::SummonTotem, EnumBSMBuffType::ImmuneDamage}) {
    SCOPED_TRACE(kind);
    Give(kind, Hero(), Hero(1));
    // Ten steps of a sixth of a second make 1.67 s, when the bar has to be about half full.
    // Thirteen more bring it to 3.83 s, and by then buff and bar are gone.
    world.Step(10, 100 / 600.0);
    EXPECT_NEAR(FillOf("independent_progress_bar"), 0.5f, 0.06f);
    // Only the effect 97-extra is defined, and it belongs to the totem. The immunity has a bar but
    // no effect.
    EXPECT_EQ(Showing("fx_shot").size(), kind == EnumBSMBuffType::SummonTotem ? 1u : 0u);
    world.Step(13, 100 / 600.0);
    EXPECT_EQ(FillOf("independent_progress_bar"), -1);
  }
  Give(EnumBSMBuffType::UniversalShield, Hero(), Hero(1));
  world.Step(3);
  EXPECT_EQ(FillOf("general_shield_progress_bar"), 1);
  world.Step(20, 0.2);
  EXPECT_EQ(FillOf("general_shield_progress_bar"), -1);
  EXPECT_THAT(Errors(), IsEmpty());
}

// The counterpart of the test above: no buff effects are defined, so the totem gets no picture,
// and without one its bar must not appear either.
TEST_F(BattlePictures, ATotemWithoutAPictureHasNoBar) {
  UseAction(kPlainHit);
  Prepare(Ranks());
  Send("start_battle");
  Give(EnumBSMBuffType::SummonTotem, Hero(), Hero(1));
  world.Step(3);
  EXPECT_EQ(FillOf("independent_progress_bar"), -1);
}

TEST_F(BattlePictures, PackagesFlyToAFriendAndEndWithTheirBuff) {
  UseAction(kPlainHit);
  UseBuffEffects({"221", "221-cure", "305-pkg", "305-cure"}, {"221-pkg", "305-fly"});
  for (const int32_t kind : {EnumBSMBuffType::MerchantECure, EnumBSMBuffType::FullEnergyByThreshold}) {
    SCOPED_TRACE(kind);
    const Input input = Ranks();
    // Both values change together because Ranks keeps them equal; otherwise the hero would have
    // somewhere to walk to.
    input->players[1].init_pos.z = input->players[1].findTargetPos.z = 0.2f;
    Prepare(input);
    const Node& third = StockShot("low/packge_3/yinji_03/yinji_001/yinji_01_t");
    Send("start_battle");
    // Gives each of the two buffs a reason to act: the friend has lost health for the cure and has
    // little energy for the other.
    Wound(Hero(1));
    Hero(1).m_card->m_cur_energy = 500;
    Give(kind, Hero(), Hero(), kind == EnumBSMBuffType::MerchantECure ? 100000 : 500);
    EXPECT_TRUE(third.IsActiveInHierarchy());
    // Ten steps make 0.4 s, so the passing effect with its half second is still in flight. Six
    // more make 0.64 s, after which the lasting cure has to stand at the friend's place.
    world.Step(10, 0.04);
    ASSERT_THAT(Showing("fx_hit"), testing::SizeIs(1));
    EXPECT_GT(Showing("fx_hit")[0]->Position().y, 0.5f);  // on its way up to the chest
    world.Step(6, 0.04);
    EXPECT_TRUE(std::ranges::any_of(Showing("fx_shot"),
                                    [](const Node* cure) { return cure->Position() == View(1).GetNode().Position(); }));
    BSMBuffUtil::RemoveBuffByType(&Hero(), kind);
    EXPECT_FALSE(third.IsActiveInHierarchy());
    // Closes the battle so that the second kind can be set up afresh in the same test.
    Release();
  }
}

TEST_F(BattlePictures, ACloakFadesAndTheGaugeCountsWeaknesses) {
  UseAction(kPlainHit);
  UseBuffEffects({"252"});
  Prepare(Ranks());
  const auto* gauge = StockShot("Canvas/Image").Add<Engine::Image>();
  Send("start_battle");
  const Engine::Material* skin = View().GetNode().GetBelow<Engine::Renderer>()->OwnMaterial();
  Give(EnumBSMBuffType::Cloaking, Hero(), Hero());
  // After 0.3 s the alpha has to be down at 0.3, and after twelve more steps, at 0.9 s, it is back
  // at 1.
  world.Step(6, 0.05);
  EXPECT_FLOAT_EQ(skin->GetFloat("_AlphaCof"), 0.3f);
  world.Step(12, 0.05);
  EXPECT_FLOAT_EQ(skin->GetFloat("_AlphaCof"), 1);

  // With at most four weaknesses allowed, the one given next fills a quarter of the gauge: 1 / 4 =
  // 0.25.
  Hero().m_card->round_buff_impact.buff_max_count_dict.Set(EnumBSMBuffType::Weakness, 4);
  Give(EnumBSMBuffType::Weakness, Hero(), Enemy(0));
  EXPECT_TRUE(gauge->IsActiveAndEnabled());
  EXPECT_FLOAT_EQ(gauge->FillAmount(), 0.25f);
  BSMBuffUtil::RemoveBuffByType(&Enemy(0), EnumBSMBuffType::Weakness);
  EXPECT_FALSE(gauge->IsActiveAndEnabled());
}

TEST_F(BattlePictures, AnOnHookBattleNeedsNoScreenTakesSpawnedEnemiesAndRunsForAWeek) {
  const Input input = Read("duel");
  Prepare(input);  // for the scene and its camera
  Release();
  world.Step();
  // Does by hand what the set-up script would do: loads a model for each side below its root and
  // passes them on. The message follows right after the loop, so both callbacks must have filled
  // their lists by then.
  Lua(R"(local lists = {}
         for _, side in ipairs({"self", "enemy"}) do
           lists[side .. "_pos_list"], lists[side .. "_entity_handle_list"] = {1}, {0}
           ResMgr.LoadRPGModel("card_1", function(_, model) lists[side .. "_trans_list"] = {model} end, nil,
             Engine.Scene.Find(side == "self" and "left_root" or "right_root"))
         end
         MVUtil.BroadcastMsgToNativeWithParam("RPGBattle:action_set_card_trans", lists))");
  input->battle_type = static_cast<int32_t>(EnumRPGBattleType::OnHook);
  // Sent directly instead of through Prepare, and only after the models are known, since the
  // battle takes its views from them.
  Send("init_battle", Engine::ToJson(*input));
  ASSERT_THAT(Errors(), IsEmpty());
  Send("start_battle");
  StepUntil([] { return Enemy(0).m_card->is_dead; }, 0.1);

  auto& entities = MavoGame::EntityMgr::Required();
  auto knight = std::make_shared<MavoGame::EntityBaseInfo>();
  knight->m_resID = 100001;
  RPGBattleSpawnCharacter spawn{false, input->enemies[0].monster_list[0]};
  spawn.entity_handle_id = entities.CreateEntity(MavoGame::eEntityType::eBattleEntity, knight, nullptr);
  spawn.monster.init_pos = {3, 0, 1};
  // The entity's object is loaded over some frames, and the spawned unit needs it for its view.
  StepUntil([&] { return entities.Find(spawn.entity_handle_id)->GetObject(); });
  Send("spawn_character", Engine::ToJson(spawn));
  // A spawned unit is added at the end of the wave, so back() is the new one.
  const RPGBattleCharacter* view = CardView::ViewOf(Battle().m_cur_right_wave_character->back());
  ASSERT_TRUE(view);
  EXPECT_EQ(view->GetNode().Position(), Vector3(3, 0, 1));
  // A shield makes a text float up over the unit, which gives the checks below something to look
  // for in the camera's range.
  Give(EnumBSMBuffType::UniversalShield, Hero(), view->GetLogicCharacter(), 10);
  StepUntil([&] { return view->texts.DamageHUDText()->CountOnLayer(1) > 0; }, 0.1);
  const Engine::Camera* camera = Manager().HudCamera();
  EXPECT_EQ(std::ranges::count(Engine::Drawing::Order(), camera), 1);
  const Engine::Vector3 text = camera->WorldToScreen(view->texts.DamageHUDText()->GetNode().Position());
  EXPECT_TRUE(text.z > camera->nearPlane && text.z < camera->farPlane) << "the floating texts are out of view";
  EXPECT_FALSE(view->bars.HasBarRoot() || View().bars.HasBarRoot());
  StepUntil([&] { return !entities.Find(spawn.entity_handle_id); }, 0.25);  // some time after its death

  const Engine::Node& heroes = *Engine::Scene::Find("left_root");
  for (int i = 0; i < 30; ++i) Give(EnumBSMBuffType::Clone, Hero(), Hero(), 1);
  // With thirty clones there are at least 31 children. The wait below ends at exactly 21, so ten
  // or more have to leave again.
  EXPECT_GT(heroes.ChildCount(), 30);
  StepUntil([&] { return heroes.ChildCount() == 21; }, 0.25);  // the oldest clones have left

  Send("pause_game");
  // A week is 604800 s, where a float moves in steps of 1/16 s, coarser than a frame of 1/60 s.
  // The second that follows has to give about 60 frames, neither fewer from lost precision nor
  // more to catch up.
  Manager().driver.Advance(7 * 24 * 3600);
  Send("restart_game");
  const int32_t before = Battle().CurrentFrame();
  world.Step(1, 1);
  EXPECT_NEAR(Battle().CurrentFrame() - before, 60, 1);
  EXPECT_FALSE(Battle().m_battle_end);
  Send("release");
  EXPECT_EQ(World::CountOf<RPGBattleCharacter>(), 0);
  // Only the address is compared, so the camera itself need not exist any more.
  EXPECT_EQ(std::ranges::count(Engine::Drawing::Order(), camera), 0);
  EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(BattlePictures, AHuntReportsItsHarmAndShowsNoBarOverThePrey) {
  const Input input = Read("duel");
  input->battle_type = static_cast<int32_t>(EnumRPGBattleType::AllianceHunt);
  Play(input);
  // The hero starts with 1000 health, so this waits for the first blow he takes. The harm of 100
  // must have been reported by then.
  StepUntil([] { return Hero().m_card->m_real_cur_hp < 1000; });
  EXPECT_THAT(heard, testing::Contains("RPGBattle:action_update_alliance_hunt_total_harm 100"));
  world.Step(5);
  // Bars that are switched off are left out. Of the two that remain, the hero's comes first and
  // shows its health, the prey's does not.
  std::vector<bool> shown;
  for (Node* bars : Engine::Scene::Find("content_root")->Children()) {
    if (bars->IsActive()) shown.push_back(bars->Find("health_root")->IsActive());
  }
  EXPECT_THAT(shown, testing::ElementsAre(true, false));
}

}  // namespace
