/*
 * Plays the same hundred frames twice for each listed buff kind, once shown and once hidden, and
 * compares the hashes of the battle state frame by frame. The view answers with nonsense, so a
 * kind that lets an answer of the picture into its rules gives different hashes.
 */
#include "cardbattle/buffs/timed/TimedBattle.h"
#include "cardbattle/sim/battle/StateHash.h"

namespace {

struct TimedKinds : TimedBattle {};

}  // namespace

TEST_F(TimedKinds, PicturesChangeNoBattle) {
  RecordingView view;
  const auto play = [this](int32_t effect_id, bool is_shown) {
    Prepare(is_shown);
    SetFactors({10000, 5000, 3000, 2000, 10000, 1, 1});
    calculator->targets = {Left(1), Right(1)};
    for (LogicCharacter* unit : {holder, giver}) unit->m_card->m_cur_energy = 900;
    BSMBuffBase* buff = GiveTicking(effect_id, 3000, 300, 30, 1);
    std::vector<uint64_t> hashes;
    for (int frame = 0; frame < 100; ++frame) {
      // The buff would last 300 frames. Taking it away at frame 90 puts its end into the
      // comparison too, with ten frames for any after-effects.
      if (frame == 90) Remove(buff);
      Step();
      hashes.push_back(HashState(*battle));
    }
    return hashes;
  };
  for (const int32_t effect_id :
       {3,   4,   9,   17,  20,  54,  64,  70,  71,  72,  92,  95,  97,  110, 113, 136, 161,  167,  177,
        194, 196, 197, 201, 203, 211, 212, 214, 217, 220, 221, 222, 223, 225, 228, 232, 236,  237,  240,
        241, 246, 248, 259, 264, 265, 272, 273, 305, 307, 308, 309, 312, 317, 318, 328, 338,  344,  351,
        356, 357, 360, 361, 368, 374, 375, 376, 377, 379, 382, 383, 391, 397, 411, 430, 1004, 1005, 9901}) {
    EXPECT_EQ(play(effect_id, true), play(effect_id, false)) << effect_id;
  }
}
