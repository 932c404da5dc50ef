/*
 * Lists the members of the battle records for the engine, by pointers to them. Nested records have
 * a Describe of their own and are reached through the member that holds them. GameMaxHero with its
 * nested records and SkillEffectCobra go through DescribeLoosely, which also lets an empty object
 * stand for a list; CardSkillCobra and BattleConstCobra call DescribeFields directly and do
 * without that. A member added to a record has to be added to its list here too.
 */
#include "data/tables/BattleRecords.h"

#include "engine/values/Fields.h"

namespace {

// Scripts cannot tell an empty list from an empty object. In these tables one stands for the other.
template <auto... Members, class Record>
void DescribeLoosely(Engine::TypeInfo<Record>& type) {
  // Runs once per member, in the order of the template arguments, through the fold below.
  const auto describe = [&]<auto Member>() {
    // One field at a time, because EmptyObjectIsList names no member: only the order of the calls
    // ties it to the field just described.
    Engine::DescribeFields<Member>(type);
    // Having clear() is what counts as being a list. Of GameMaxHero::A, a1 is a number and is
    // passed over, while a2 is a vector and gets the mark. For a9, a list of lists, only the outer
    // type is tested.
    if constexpr (requires(Record record) { (record.*Member).clear(); }) type.EmptyObjectIsList();
  };
  (describe.template operator()<Members>(), ...);
}

}  // namespace

// Both members are records without clear(), so neither gets the mark; the lists inside them get it
// in their own Describe.
void GameMaxHero::Describe(Engine::TypeInfo<GameMaxHero>& type) {
  DescribeLoosely<&GameMaxHero::a, &GameMaxHero::rpg>(type);
}
void GameMaxHero::A::Describe(Engine::TypeInfo<A>& type) {
  DescribeLoosely<&A::a1, &A::a2, &A::a3, &A::a4, &A::a5, &A::a6, &A::a7, &A::a8, &A::a9, &A::a10, &A::a11, &A::a12,
                  &A::a13, &A::a14, &A::a15, &A::a16, &A::a17, &A::a18, &A::a19, &A::a20, &A::a21, &A::a22, &A::a23>(
      type);
}
void GameMaxHero::Rpg::Describe(Engine::TypeInfo<Rpg>& type) {
  DescribeLoosely<&Rpg::a, &Rpg::initial_sequence, &Rpg::cooldown_init, &Rpg::cooldown>(type);
}
// All forty members are numbers, so this has the same effect as DescribeFields.
void GameMaxHero::Rpg::RpgA::Describe(Engine::TypeInfo<RpgA>& type) {
  DescribeLoosely<&RpgA::a1, &RpgA::a2, &RpgA::a3, &RpgA::a4, &RpgA::a5, &RpgA::a6, &RpgA::a7, &RpgA::a8, &RpgA::a9,
                  &RpgA::a10, &RpgA::a11, &RpgA::a12, &RpgA::a13, &RpgA::a14, &RpgA::a15, &RpgA::a16, &RpgA::a17,
                  &RpgA::a18, &RpgA::a19, &RpgA::a20, &RpgA::a21, &RpgA::a22, &RpgA::a23, &RpgA::a24, &RpgA::a25,
                  &RpgA::a26, &RpgA::a27, &RpgA::a28, &RpgA::a29, &RpgA::a30, &RpgA::a31, &RpgA::a32, &RpgA::a33,
                  &RpgA::a34, &RpgA::a35, &RpgA::a36, &RpgA::a37, &RpgA::a38, &RpgA::a39, &RpgA::a40>(type);
}
void GameMaxHero::Rpg::InitialSequence::Describe(Engine::TypeInfo<InitialSequence>& type) {
  DescribeLoosely<&InitialSequence::a, &InitialSequence::b>(type);
}
void SkillEffectCobra::Describe(Engine::TypeInfo<SkillEffectCobra>& type) {
  DescribeLoosely<&SkillEffectCobra::a, &SkillEffectCobra::icon>(type);
}
void CardSkillCobra::Describe(Engine::TypeInfo<CardSkillCobra>& type) {
  Engine::DescribeFields<&CardSkillCobra::combo, &CardSkillCobra::a, &CardSkillCobra::u, &CardSkillCobra::p,
                         &CardSkillCobra::n>(type);
}
void CardSkillCobra::SkillEffect::Describe(Engine::TypeInfo<SkillEffect>& type) {
  Engine::DescribeFields<&SkillEffect::t, &SkillEffect::d, &SkillEffect::e>(type);
}
void CardSkillCobra::SkillEffect::SkillEffectD::Describe(Engine::TypeInfo<SkillEffectD>& type) {
  Engine::DescribeFields<&SkillEffectD::a0, &SkillEffectD::a1, &SkillEffectD::a2, &SkillEffectD::a3, &SkillEffectD::a4>(
      type);
}
void BattleConstCobra::Describe(Engine::TypeInfo<BattleConstCobra>& type) {
  Engine::DescribeFields<&BattleConstCobra::a0, &BattleConstCobra::a1, &BattleConstCobra::a2, &BattleConstCobra::a3,
                         &BattleConstCobra::a5, &BattleConstCobra::a6, &BattleConstCobra::a7, &BattleConstCobra::a8,
                         &BattleConstCobra::a9, &BattleConstCobra::a10, &BattleConstCobra::a11, &BattleConstCobra::a12,
                         &BattleConstCobra::a13, &BattleConstCobra::a14, &BattleConstCobra::a15>(type);
}
