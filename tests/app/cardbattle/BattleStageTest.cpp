/*
 * Drives whole battles by the messages that scripts send and checks what the stage makes of them:
 * frame counts, refused actions, endings, avatars, entrances and bombs. Most tests load an input,
 * step until the logic reaches some state, and then compare scene nodes, recorded inputs or the
 * messages in heard. Play starts the battle at once, while Prepare leaves it waiting. Battle()
 * follows a pointer that is null after a release, so tests then ask CardView::Battle() instead.
 * The last test needs no battle and works on the chapter map.
 */
#include "app/cardbattle/RichBattle.h"
#include "cardbattle/buffs/core/BuffTypes.h"
#include "cardbattle/sim/unit/LogicBossBomb.h"
#include "cardbattle/view/stage/TestTools.h"
#include "engine/animation/Animator.h"
#include "engine/device/Clock.h"
#include "engine/device/InputControl.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/render/SceneSettings.h"
#include "engine/scene/Scene.h"
#include "framework/config/csv/ResourceList.h"
#include "framework/config/csv/ResourceTables.h"

namespace {

using BattleStage = BattleGame;
using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

TEST_F(BattleStage, RunsAsManyLogicFramesAsFit) {
  Play(Read("two_waves"));
  Send("set_btn_speed_up", R"({"speed_up":15000,"time_speed":1})");
  std::vector<int32_t> frames;
  for (int i = 0; i < 4; ++i) {
    const int32_t before = Battle().CurrentFrame();
    world.Step(1, 0.25);
    frames.push_back(Battle().CurrentFrame() - before);
  }
  EXPECT_THAT(frames, ElementsAre(23, 22, 23, 22));
  EXPECT_EQ(heard.at(0), "HeroBattleMain:action_set_count_down 89");
  EXPECT_THAT(heard, Contains(R"(HeroBattleMain:action_show_cur_wave {"cur_wave":1,"total_wave":2})"));
}

TEST_F(BattleStage, RefusesBadActionsAndChangesNothing) {
  Play(Read("duel"));
  EXPECT_THAT(Errors(), IsEmpty());
  // Each entry is wrong in its own way, such as a number for a boolean or a speed of zero, and
  // each has to log exactly one error, as the count below demands.
  const std::pair<const char*, const char*> actions[] = {{"set_auto_battle", "no json"},
                                                         {"set_auto_battle", R"({"is_auto_battle":1})"},
                                                         {"hero_click", "first"},
                                                         {"change_priority", R"({"1":"boss"})"},
                                                         {"set_btn_speed_up", R"({"speed_up":-1,"time_speed":1})"},
                                                         {"set_btn_speed_up", R"({"speed_up":0,"time_speed":1})"},
                                                         {"spawn_character", "["},
                                                         {"set_card_trans", ""},
                                                         {"init_battle", "{}"}};
  for (const auto& [action, text] : actions) Send(action, text);
  EXPECT_EQ(Errors().size(), std::size(actions));
  EXPECT_TRUE(Battle().m_player_inputs.Recorded().record_change_auto_battle_list.empty() &&
              Battle().m_time.GetCurTimeScale() == fp::_1);
  EXPECT_TRUE(Engine::SceneSettings::current.fog);

  Release();
  // Without a battle these have to be ignored. The text is a number, as hero_click takes, so its
  // form is no reason to refuse it.
  for (const char* action : {"start_battle", "skip_battle", "pause_game", "hero_click"}) Send(action, "0");
  Send("init_battle", "{}");
  EXPECT_EQ(CardView::Battle(), nullptr);
  EXPECT_FALSE(Engine::SceneSettings::current.fog);
}

TEST_F(BattleStage, ARefusedBattleLeavesNothingBehind) {
  const Input titans = Read("duel");
  titans->battle_type = static_cast<int32_t>(EnumRPGBattleType::ChampionTitan);  // whose table the sample lacks
  Prepare(titans);
  // The error has to name the table that is missing, so that one can tell why no battle came up.
  EXPECT_THAT(Errors(), Contains(testing::HasSubstr("game_titan_cobra")));
  EXPECT_EQ(CardView::Battle(), nullptr);
  // Clears the expected error, so that the last check speaks only for the second battle, which has
  // to run to its result as if nothing had happened.
  world.log.Clear();
  Play(Read("duel"));
  ASSERT_NE(CardView::Battle(), nullptr);
  StepToResult();
  EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(BattleStage, InputsWaitForTheStartAndASkipStartsTheBattle) {
  Prepare(Read("duel"));
  // Sent before the start, the wish is kept and not yet applied. The skip starts the battle, and
  // the record then shows the wish at frame 1.
  Send("set_auto_battle", R"({"is_auto_battle":true})");
  EXPECT_FALSE(Battle().m_is_auto_battle);
  Send("skip_battle");
  // No step lies between, so the whole battle has been worked out within the message.
  EXPECT_TRUE(Battle().m_battle_end);
  EXPECT_EQ(Battle().m_player_inputs.Recorded().record_change_auto_battle_list.at(0).frame, 1);
  StepToResult();
}

TEST_F(BattleStage, EachEndingHasItsMessages) {
  const std::string close = "HeroBattleMain:action_close", mask = "MaskMain:action_open",
                    finish = "RPGBattle:action_finish_battle";
  const std::pair<const char*, std::vector<std::string>> endings[] = {
      {"skip_battle", {close, mask, finish}}, {"end_battle", {close, finish}}, {"challenge_again", {finish}}};
  // Releases the battle from inside its own last message, as a script may do. Whatever runs after
  // that message must therefore no longer need the battle.
  answer = [&](const std::string& key) {
    if (key == finish) Send("release");
  };
  for (const auto& [action, messages] : endings) {
    Play(Read("duel"));
    world.Step(10, 0.05);
    // Drops the messages of the start and the first half second, so that only those of the ending
    // are compared, in their order.
    heard.clear();
    Send(action);
    StepToResult();
    EXPECT_EQ(heard, messages) << action;
    EXPECT_EQ(CardView::Battle(), nullptr);
  }
}

TEST_F(BattleStage, LaterWavesHaveHiddenModelsOfTheirOwnAndAvatarsRunBackwards) {
  Prepare(Read("two_waves"));
  // The first index is the wave and the second the unit in it, so these are the first enemies of
  // both waves.
  const Engine::Node* first = CardView::NodeOf(Battle().m_right_character[0][0]);
  const Engine::Node* second = CardView::NodeOf(Battle().m_right_character[1][0]);
  ASSERT_TRUE(first && second);
  EXPECT_TRUE(first->IsActive() && !second->IsActive());
  EXPECT_EQ(first->Name(), second->Name()) << "the second wave looks like the player's heroes";
  const Engine::Node* avatar = Engine::Scene::Find("[4]hero_detail_item");
  ASSERT_TRUE(avatar);
  // The avatar with the higher number has to stand further left.
  EXPECT_LT(avatar->Position().x, Engine::Scene::Find("[3]hero_detail_item")->Position().x);
}

// Two steps of a millisecond let the view catch up while the battle hardly moves, as they are far
// shorter than a logic frame of 1/60 s. A glow that was never loaded counts as dark. The hero must
// have an avatar, since it is used without a check.
bool Glows(World& world, int hero) {
  world.Step(2, 0.001);
  Engine::Node* avatar = Engine::Scene::Find("[" + std::to_string(hero) + "]hero_detail_item");
  Engine::Node* glow = avatar->Find("hero_root/eff_root/fx_ready(Clone)");
  return glow && glow->IsActive();
}

TEST_F(BattleStage, TheAvatarGlowsExactlyWhileTheHeroCouldCast) {
  const auto glows = [this] { return Glows(world, 1); };
  const auto changeEnergy = [](int32_t change) {
    Hero(1).AddEnergy(change, false, EnumEnergyChangeType::General, true);
  };
  Play(Read("two_waves"));
  // Waits until the hero is in the fight, so that energy is all he lacks.
  StepUntil([] { return Hero(1).CanCastUltimate() || Hero(1).m_cur_state == EnumCharacterState::Attack; });
  EXPECT_FALSE(glows());
  // Fills the energy to the brim. One point less must put the glow out and the same point must
  // light it again, which pins down the exact limit.
  changeEnergy(10000);
  EXPECT_TRUE(glows());
  changeEnergy(-1);
  EXPECT_FALSE(glows());
  changeEnergy(1);
  EXPECT_TRUE(glows());

  // The blow that ends the wave may fill the energy, too.
  changeEnergy(-1);
  // Walks over a copy, as a death may change the wave's own list. With the enemies gone, full
  // energy alone must not light the avatar.
  for (LogicCharacter* enemy : CharacterList(*Battle().m_cur_right_wave_character)) enemy->Die(nullptr);
  changeEnergy(1);
  EXPECT_FALSE(glows()) << "there is nobody to fight";
  // Becomes true once the next wave can be fought, and the glow has to return without any new
  // energy.
  StepUntil([] { return Hero(1).CanCastUltimate(); });
  EXPECT_TRUE(glows());
}

TEST_F(BattleStage, AStunnedHeroGlowsOnlyIfHisUltimateFreesHimFirst) {
  // Changes one skill in a copy of the sample's tables and hands all of them over again. This has
  // to happen before Play, so that the battle is set up with the changed skill.
  Lua(R"(local json = require("rapidjson")
         local file <close> = assert(io.open(Engine.Application.dataPath .. "/battle/tables.json"))
         local tables = json.decode(file:read("a"))
         local freeing = { 7, 6, 10000, 5, 0, 0, 0, 0, 0, 0, 0 }
         tables.game_card_skill_cobra["200201"].p = { t = 1, d = { a0 = 0 }, e = { freeing } }
         CardBattle.LoadTables(json.encode(tables)))");
  Play(Read("two_waves"));
  StepUntil([] { return Hero(1).m_cur_state == EnumCharacterState::Attack; });
  // Both heroes are filled, stunned and tapped alike, so only the changed skill tells them apart.
  // Hero 2 stays dark and his tap is not recorded, while hero 1 glows and his is the one cast in
  // the list.
  for (const int hero : {2, 1}) {
    Hero(hero).AddEnergy(10000, false, EnumEnergyChangeType::General, true);
    RichBattle::Give(EnumBSMBuffType::BSMBuffTypeDizzy, Hero(hero), Hero(hero));
    EXPECT_EQ(Glows(world, hero), hero == 1);
    Send("hero_click", std::to_string(hero));
  }
  const auto& casts = Battle().m_player_inputs.Recorded().record_cast_ultimate_skill_list;
  ASSERT_EQ(casts.size(), 1u);
  EXPECT_EQ(casts[0].card_id, 1);
}

TEST_F(BattleStage, ATapOnTheAvatarCastsTheUltimateInAFocus) {
  Play(Read("two_waves"));
  StepUntil([] { return Hero(1).m_cur_state == EnumCharacterState::Attack; });
  Hero(1).AddEnergy(10000, false, EnumEnergyChangeType::General, true);
  const Engine::Node* button = Engine::Scene::Find("[1]hero_detail_item")->Find("hero_root/icon_btn");
  // Goes from the button's place in the world to the pixel on the screen, so the tap takes the
  // same way as a finger's.
  const Engine::Vector2 place(Manager().HudCamera()->WorldToScreen(button->Position()));
  Engine::InputControl::SetTouch(0, Engine::TouchPhase::Began, place);
  Engine::InputControl::SetTouch(0, Engine::TouchPhase::Ended, place);
  world.Step(3);
  EXPECT_EQ(Battle().m_player_inputs.Recorded().record_cast_ultimate_skill_list.size(), 1u);
  // The focus stops the clock for the scene, yet the cast goes on: its bullet still has to appear,
  // and the clock has to run again in the end.
  EXPECT_EQ(Engine::Clock::TimeScale(), 0);
  StepUntil([] { return Engine::Scene::Find("ball"); }, 0.02);  // its bullet
  StepUntil([] { return Engine::Clock::TimeScale() == 1; });
  EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(BattleStage, ABossWaitsForItsEntranceAndATwinTakesTheBodysPlace) {
  const Input input = Read("duel");
  input->enemies[0].monster_list[0].is_boss = true;
  Prepare(input);
  const Engine::Node* body = CardView::NodeOf(Battle().m_right_character[0][0])->Find("Revise");
  // Before the start the boss is there but his body is hidden; the start of the battle brings it
  // out.
  EXPECT_FALSE(body->IsActive());
  world.Step();  // its renderers are collected while it is hidden
  Send("start_battle");
  world.Step(3);
  EXPECT_TRUE(body->IsActive());
  CardView::ViewOf(Battle().m_right_character[0][0])->Play(UnitCue::ShowLight);
  world.Step(3);
  // A red part above 1 can only come from the light, as it is brighter than a plain colour.
  EXPECT_GT(body->GetBelow<Engine::Renderer>()->OwnMaterial()->GetColour("_SkillStateLightCof").r, 1);

  Hero().m_card->m_twin_id = 2002;
  // The twin's model is loaded ahead and given two frames, so that it is ready when the cue swaps
  // the bodies.
  Manager().units.LoadSingleCharacter(Hero());
  world.Step(2);
  Hero().m_card->round_buff_impact.change_to_twin = true;
  View().Play(UnitCue::ChangeTwin);
  EXPECT_FALSE(View().GetNode().Find("Revise")->IsActive());
  // The old body is hidden by now, so the animator found below the view has to be the twin's,
  // already playing its skill.
  EXPECT_TRUE(View().GetNode().GetBelow<Engine::Animator>()->CurrentState().IsName("skill1"));
}

TEST_F(BattleStage, ABombHasAViewUntilItGoesOff) {
  const auto coin = MavoGame::ResourceList::GetResInfo(150001);
  // Lends the entry of an existing resource to another id, so that the bomb has a model to load.
  // It has to be there before the view is asked for.
  MavoGame::ResourceList::Table()->m_mapIDResInfo.Set(613020202, coin);
  Play(Read("stalemate"));
  auto* bomb = Battle().m_arena.New<LogicBossBomb>(&Battle());
  // The bomb needs its card before Init, and its view is loaded only after both. The arena made
  // it, so the test does not delete it.
  bomb->SetCard(Battle().AddCharacterObject(Hero().m_card));
  bomb->Init();
  Battle().View().LoadBomb(bomb);
  StepUntil([&] { return CardView::ViewOf(bomb); });
  bomb->Die(nullptr);
  // Checked without a step, so the view has to go within the death itself.
  EXPECT_EQ(World::CountOf<RPGBattleBossBomb>(), 0);
}

TEST_F(BattleStage, ADeveloperMakesHeroesImmortalAndForcesACast) {
  Play(Read("two_waves"));
  // Waits for the fight to begin, so that the forced cast meets a hero who is already acting.
  StepUntil([] { return Hero().m_cur_state == EnumCharacterState::Attack; });
  CardView::TestTools::SetAllCharacterInfiniteHP(true);
  CardView::TestTools::ForceCastSkill(9, 0, true);
  CardView::TestTools::ForceCastSkill(0, 0, true);
  EXPECT_EQ(Hero(4).m_card->m_real_cur_hp, 10000000);
  EXPECT_TRUE(Hero().m_in_active_skill_forpart);
}

TEST_F(BattleStage, TheChapterMapFollowsItsMessages) {
  // Loads the chapter's scene and puts a map below its root, under the plain name given in the
  // callback.
  Lua(R"(local root = ResMgr.LoadScene("UI/Scene/RPGSelectChapter/RpgSelectChapter_root", function() end)
         ResMgr.LoadPrefab("UI/Scene/RPGSelectChapter/RpgSelectChapter_map_1",
           function(_, map) map.name = "RpgSelectChapter_map_1" end, nil, root:Find("scene_root")))");
  const auto send = [](const char* json) { MsgManager::Broadcast("RPGSelectChapter:allAction", {{"str", json}}); };
  Engine::Node& root = *Engine::Scene::Find("scene_root")->Parent();
  // Switching the root off and on has to leave it listening, as all that follows reaches it by
  // messages.
  root.SetActive(false);
  root.SetActive(true);
  send(R"({"type":14,"nodeIndex":1,"isShow":true,"needAnim":false})");
  send(R"({"type":1,"chapter_id":1})");
  send(R"({"type":12,"nodeIndex":4,"isShow":true,"needAnim":false})");
  send(R"({"type":15,"nodeIndex":3,"isShow":true,"needAnim":false})");
  send(R"({"type":21,"nodeIndex":3,"star":4,"boss_id":1})");
  send(R"({"type":17,"target_pos":"1,2"})");
  send(R"({"type":10})");
  // Five of the seven messages above have to be logged as errors, and the last line of the test
  // makes sure that none of them threw.
  EXPECT_EQ(Errors().size(), 5u);

  send(R"({"type":2,"name":"lord"})");
  send(R"({"type":4,"target_pos":"2,0,5","next_pos":"3,0,5","needAnim":true})");
  send(R"({"type":12,"nodeIndex":1,"isShow":true,"needAnim":true})");
  world.Step(1, 0.1);
  ASSERT_TRUE(root.Find("model_root/hero_model_root/hero"));
  // A tenth of a second into the animation the hero is still high above the map. He ends at a
  // height of 0.2, as the check after the second move shows.
  EXPECT_NEAR(root.Find("model_root/hero_model_root/hero")->Position().y, 12.08, 1e-3);
  EXPECT_EQ(Engine::Scene::Find("opened_node_1")->ChildCount(), 1);
  // The same move without animation replaces the one that is under way. Four steps later the hero
  // must still be at the new place, so the old animation no longer moves him.
  send(R"({"type":4,"target_pos":"1,0,5","next_pos":"3,0,5","needAnim":false})");
  send(R"({"type":12,"nodeIndex":1,"isShow":true,"needAnim":true})");
  world.Step(4, 0.1);
  EXPECT_EQ(root.Find("model_root/hero_model_root/hero")->Position(), Engine::Vector3(1, 0.2f, 5));
  EXPECT_LT(Engine::Scene::Find("opened_node_1")->Position().y, 1);

  send(R"({"type":20})");
  send(R"({"type":2,"name":"lord"})");
  // Counts cannot be negative, so a sum of zero means that both are empty: the map is gone, and
  // the hero asked for after the clearing has not been added.
  EXPECT_EQ(root.Find("scene_root")->ChildCount() + root.Find("model_root/hero_model_root")->ChildCount(), 0);
  EXPECT_THAT(Exceptions(), IsEmpty());
}

}  // namespace
