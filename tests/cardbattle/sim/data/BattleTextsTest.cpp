/*
 * Tests how the battle's text files become configuration, skill shows, animation times and sounds.
 * A host made for the tests supplies the texts by name, either at once or later when a test hands
 * them out. The models keep what they read in static state, so each test sets its texts, reloads
 * and then asks. On its end the host unplugs itself and reloads, so that nothing of its texts
 * reaches the next test.
 */
#include <gtest/gtest.h>

#include <map>

#include "cardbattle/sim/BattleHost.h"
#include "cardbattle/sim/data/BattleConfig.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "support/LogCapture.h"
#include "support/ScopedPort.h"

namespace {

using Shows = RPGBattleSkillShowModel;

// Texts that a test gives; those asked for later wait until it hands them out.
class TestTexts : public BattleHost {
 public:
  ~TestTexts() override {
    // Unplugging must come before the reloads: as a member, plug would otherwise be destroyed only
    // after this body, and the reloads would fetch the test's texts once more.
    plug.reset();  // the texts are read again without this host
    RPGBattleConfig::ReloadConfig();
    Shows::ReloadData();
  }

  std::optional<std::string> ReadText(std::string_view name) override {
    const auto text = texts.find(std::string(name));
    return text == texts.end() ? std::nullopt : std::optional(text->second);
  }
  void ReadTextLater(std::string_view name, TextReceiver receive) override {
    // Only the name is kept with the receiver; the text is looked up at the hand-out, so a test
    // may still change it in between.
    waiting.emplace_back(std::string(name), std::move(receive));
  }
  void HandOut() {
    // The list is emptied before the first receiver runs, so a receiver that asks for another text
    // adds to a fresh list and does not disturb the loop. A name without a text hands out nullopt.
    for (const auto& [name, receive] : std::exchange(waiting, {})) receive(ReadText(name));
  }

  std::map<std::string, std::string> texts;
  std::vector<std::pair<std::string, TextReceiver>> waiting;
  // Declared last, so that texts and waiting exist before the host can be asked; optional, so that
  // the destructor can end it early.
  std::optional<ScopedPort<BattleHost>> plug{std::in_place, this};
};

}  // namespace

TEST(BattleConfig, NumbersAreConvertedAsTheirMembersWant) {
  TestTexts host;
  // The member's type decides: fixed-point members take ten-thousandths, so 15000 is 1.5, while
  // integer members such as adjust_times_limit keep the 2 as it is. Ids written as numbers become
  // strings where the member is a set of strings.
  host.texts["rpg_battle_config"] = R"({"version":3,"battle_end_last_most_time":20,
      "battle_map":{"unit_length":15000,"unit_width":3,"move_spped":-5000,"adjust_times_limit":2,
        "boss_appear_pos":[10000,-5000],"left_initial_position":[{"x":10000,"y":20000}],
        "avatar_skill_cast":"cast","foreign_land_master__waves_reference_centre_points":[20000]},
      "attack":{"skillInterruptedByDead":[1001,2002],"cannot_stop_skill_list":[7],"openSkillFaceDir":true,
        "hudConfig":{"hudLayer":[1],"layerStartPosOffset":[{"list":[5000]}]}}})";
  const RPGBattleConfigData& config = RPGBattleConfig::ReloadConfig();
  const RPGBattleMapData& map = config.battle_map;
  EXPECT_EQ(config.battle_end_last_most_time, 20);
  EXPECT_EQ(map.unit_length, fp(3) / fp(2));
  // 3 / 10000 * 65536 = 19.66 is cut to 19 raw units.
  EXPECT_EQ(map.unit_width.RawLong(), 19);
  EXPECT_EQ(map.move_spped, -fp::half);
  EXPECT_EQ(map.adjust_times_limit, 2);
  EXPECT_EQ(map.boss_appear_pos, (std::vector<fp>{fp(1), -fp::half}));
  EXPECT_EQ(map.left_initial_position, std::vector{RPGBattleArmyPos(1, 2)});
  EXPECT_EQ(map.GetWavesReferenceCentrePoints(EnumMapType::ForeignLandMaster), std::vector{fp(2)});
  EXPECT_EQ(config.attack.skillInterruptedByDead, (std::unordered_set<std::string>{"1001", "2002"}));
  EXPECT_EQ(config.attack.cannot_stop_skill_list, std::vector{7});
  EXPECT_EQ(config.attack.hudConfig.layerStartPosOffset.at(0).list.at(0), fp::half);
  EXPECT_EQ(RPGBattleConfig::GetAvatarEffectName(EnumAvatarEffectType::Cast), "cast");
}

TEST(SkillShow, RecordsKnowTheirDefaults) {
  TestTexts host;
  host.texts["skill_show"] = R"({"version":2,"skill_show_list":[
      {"id":"101-2","action_list":[{"trigger_time":5000,"action_type":5,"bump":{}},
                                   {"action_type":2,"bullet":{"bullet_effect":{"fileName":"fire"}}}]},
      {"id":"101-2-1","action_list":[]},{"id":"101-2","action_list":[]}]})";
  // Has to listen before the reload, as the repeated id is reported when the shows are read.
  LogCapture log;
  Shows::ReloadData();
  const auto show = Shows::GetRPGBattleSkillShowById("101-2");
  ASSERT_TRUE(show);
  ASSERT_EQ(show->action_list.size(), 2u);  // the first of two shows with one id
  EXPECT_EQ(log.Texts(Engine::LogType::Error).size(), 1u);
  const RPGBattleEffectAction& bump = show->action_list[0];
  EXPECT_EQ(bump.FixTriggerTime(), fp::half);
  // An empty object still creates the record with its defaults, -1 and true here, whereas a member
  // that the text lacks stays unset, like bullet two lines below.
  EXPECT_EQ(bump.bump->bumpedDistance, -1);
  EXPECT_TRUE(bump.bump->doDamage);
  EXPECT_FALSE(bump.bullet);
  EXPECT_TRUE(show->action_list[1].bullet->bullet_effect->need_to_delete);

  EXPECT_EQ(Shows::GetSkillComboShowId(101, 2, 0), "101-2");
  EXPECT_EQ(Shows::GetSkillComboShowId(101, 2, 1), "101-2-1");
  // No show has the id 101-2-5, so the combo falls back to the show of the skill without a combo.
  EXPECT_EQ(Shows::GetSkillComboShowId(101, 2, 5), "101-2");
  EXPECT_EQ(Shows::GetSkillShowVersion(), 2);
}

TEST(SkillShow, AQuestionDoesNotWaitForATextThatComesLater) {
  TestTexts host;
  host.texts["skill_show"] = R"({"version":1})";
  // Requests the texts through ReadTextLater, which only puts them on the waiting list here.
  Shows::InitData();
  // The text is still waiting, so the question reads it at once through ReadText. From then on
  // this version counts, and the later delivery of version 2 must not replace it in the middle of
  // a battle.
  EXPECT_EQ(Shows::GetSkillShowVersion(), 1);
  host.texts["skill_show"] = R"({"version":2})";
  host.texts["buff_effect"] = R"({"version":5})";
  host.HandOut();
  EXPECT_EQ(Shows::GetSkillShowVersion(), 1);  // the battle has begun with it
  // Nobody asked for the buff effects before the hand-out, so the text that came late is the one
  // in use.
  EXPECT_EQ(Shows::GetBuffEffectVersion(), 5);
  // A text that cannot be parsed does not leave the former data in place: the version falls to 0,
  // and no show is found.
  host.texts["skill_show"] = "{broken";
  Shows::ReloadData();
  host.HandOut();
  EXPECT_EQ(Shows::GetSkillShowVersion(), 0);
  EXPECT_FALSE(Shows::GetRPGBattleSkillShowById("0-0"));
}

TEST(SkillShow, TimesOfSkills) {
  TestTexts host;
  host.texts["skill_animation_time"] = R"({"c":[{"id":101,"s1":[3000,12000],"s2":[3000],"die":[10000,20000],
      "anim_length_list":[{"name":"run","length":5000}]}],"t":[{"id":301,"s0":[5000,6000]}]})";
  Shows::ReloadData();
  LogCapture log;
  // The first number of an entry is the end of the forepart and the second the whole length. The
  // expected values are divided in fixed point too, so that they carry the same rounding.
  EXPECT_EQ(Shows::GetSkillForpartEndTime(101, false, "1"), fp(3000) / fp(10000));
  EXPECT_EQ(Shows::GetAnimationTime(101, false, "1"), fp(12000) / fp(10000));
  // Trigger -1 stands for dying and reads the entry die, whose second number 20000 gives 2.
  EXPECT_EQ(Shows::GetAnimationTime(101, false, "-1"), fp(2));
  // s2 has no second number. The answer is -1 without a message, as the empty log below confirms,
  // while an unknown animation name gives 0.
  EXPECT_EQ(Shows::GetAnimationTime(101, false, "2"), fp::minus_one);
  EXPECT_EQ(Shows::GetAnimatonLength(101, "run"), fp::half);
  EXPECT_EQ(Shows::GetAnimatonLength(101, "fly"), fp::_0);
  EXPECT_TRUE(log.Texts().empty());
  // A forepart that is not found gives -1 as well, but with an error that names unit and trigger.
  // Unit 301 gets the same for trigger 0, although its row has an s0.
  EXPECT_EQ(Shows::GetSkillForpartEndTime(101, false, "1_2"), fp::minus_one);
  EXPECT_EQ(Shows::GetSkillForpartEndTime(301, true, "0"), fp::minus_one);
  EXPECT_TRUE(log.Has(Engine::LogType::Error,
                      "skill_animation_time.txt: No Forepart End Time!. type_id: 101. skill_trigger: 1_2"));
  EXPECT_TRUE(log.Has(Engine::LogType::Error, "No Forepart End Time!. type_id: 301. skill_trigger: 0"));
}

TEST(SkillShow, SoundsOfBuffsForSomeCardsOrAny) {
  TestTexts host;
  host.texts["rpg_battle_music"] = R"({"music_config":{"max_die_music":3},
      "titan_music_list":[{"card_id":301,"skill":[{"id":"301-1","hit":"clang"}]}],
      "buff_music_list":[{"buff_id":61,"custom":[{"id":0,"start":"any"},{"id":7,"start":"seven"}]},
                         {"buff_id":62,"custom":[{"id":7}]},{"buff_id":63}]})";
  Shows::ReloadData();
  // A sound for the very card goes before the one with id 0, which serves any card.
  EXPECT_EQ(Shows::GetBuffMusicById(7, 61)->start, "seven");
  EXPECT_EQ(Shows::GetBuffMusicById(8, 61)->start, "any");
  // Buff 62 has sounds for card 7 alone, yet card 8 still gets a record that can be read. Only a
  // buff without a custom list, or one that is not listed, gives nothing.
  EXPECT_EQ(Shows::GetBuffMusicById(8, 62)->start, "");
  EXPECT_FALSE(Shows::GetBuffMusicById(7, 63));
  EXPECT_FALSE(Shows::GetBuffMusicById(7, 64));
  EXPECT_EQ(Shows::GetSkillMusicById(301, "301-1", true)->hit, "clang");
  // Titans have a list of their own, so the same ids find nothing when asked for as a hero's.
  EXPECT_FALSE(Shows::GetSkillMusicById(301, "301-1", false));
  EXPECT_EQ(Shows::GetMusicConfig().max_die_music, 3);
}
