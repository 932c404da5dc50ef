/*
 * Plain records whose nesting follows that of the JSON: an object is a struct held by value, an
 * array a vector, and an array of arrays a vector of vectors. The defaults come from the
 * initializers, so a member that is missing cannot be told from one that was sent as 0 or as an
 * empty list. Copying a record copies all lists in it.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "engine/values/TypeInfoFwd.h"

// Rows of the battle tables that the scripts hand over as JSON. The names are those of the JSON members; a member that
// a row lacks reads as 0 or as an empty list.

struct GameMaxHero {
  struct A {
    int32_t a1 = 0;
    std::vector<int32_t> a2;
    int32_t a3 = 0, a4 = 0, a5 = 0;
    std::vector<int32_t> a6, a7;
    int32_t a8 = 0;
    // With [[1, 2], [3]] this has two entries, the first with two numbers and the second with one;
    // the inner lists need not be equally long.
    std::vector<std::vector<int32_t>> a9;
    int32_t a10 = 0, a11 = 0, a12 = 0, a13 = 0;
    std::vector<std::vector<int32_t>> a14;
    int32_t a15 = 0, a16 = 0;
    std::vector<int32_t> a17;
    int32_t a18 = 0;
    std::vector<int32_t> a19, a20, a21;
    int32_t a22 = 0, a23 = 0;

    static void Describe(Engine::TypeInfo<A>& type);
  };
  struct Rpg {
    struct RpgA {
      int32_t a1 = 0, a2 = 0, a3 = 0, a4 = 0, a5 = 0, a6 = 0, a7 = 0, a8 = 0, a9 = 0, a10 = 0;
      int32_t a11 = 0, a12 = 0, a13 = 0, a14 = 0, a15 = 0, a16 = 0, a17 = 0, a18 = 0, a19 = 0, a20 = 0;
      int32_t a21 = 0, a22 = 0, a23 = 0, a24 = 0, a25 = 0, a26 = 0, a27 = 0, a28 = 0, a29 = 0, a30 = 0;
      int32_t a31 = 0, a32 = 0, a33 = 0, a34 = 0, a35 = 0, a36 = 0, a37 = 0, a38 = 0, a39 = 0, a40 = 0;

      static void Describe(Engine::TypeInfo<RpgA>& type);
    };
    struct InitialSequence {
      // Nothing here ties the lengths of the two lists together, so each has to be indexed by its
      // own size.
      std::vector<int32_t> a, b;

      static void Describe(Engine::TypeInfo<InitialSequence>& type);
    };
    RpgA a;
    InitialSequence initial_sequence;
    std::vector<int32_t> cooldown_init, cooldown;

    static void Describe(Engine::TypeInfo<Rpg>& type);
  };
  A a;
  Rpg rpg;

  static void Describe(Engine::TypeInfo<GameMaxHero>& type);
};

struct SkillEffectCobra {
  std::vector<int32_t> a, icon;

  static void Describe(Engine::TypeInfo<SkillEffectCobra>& type);
};

struct CardSkillCobra {
  // Defined ahead of the members because p holds one by value, which needs the complete type. The
  // same type serves the single p and the list n.
  struct SkillEffect {
    struct SkillEffectD {
      int32_t a0 = 0;
      std::vector<std::vector<int32_t>> a1;
      int32_t a2 = 0, a3 = 0, a4 = 0;

      static void Describe(Engine::TypeInfo<SkillEffectD>& type);
    };
    int32_t t = 0;
    SkillEffectD d;
    std::vector<std::vector<int32_t>> e;

    static void Describe(Engine::TypeInfo<SkillEffect>& type);
  };
  int32_t combo = 0;
  std::vector<int32_t> a;
  std::vector<std::vector<int32_t>> u;
  SkillEffect p;
  std::vector<SkillEffect> n;

  static void Describe(Engine::TypeInfo<CardSkillCobra>& type);
};

// The names go from a3 straight to a5, here and in Describe, so a member's position is not its
// number.
struct BattleConstCobra {
  int32_t a0 = 0, a1 = 0, a2 = 0, a3 = 0;
  std::vector<int32_t> a5, a6;
  int32_t a7 = 0, a8 = 0, a9 = 0;
  std::vector<std::vector<int32_t>> a10, a11;
  std::vector<int32_t> a12;
  int32_t a13 = 0;
  std::vector<int32_t> a14;
  std::vector<std::vector<int32_t>> a15;

  static void Describe(Engine::TypeInfo<BattleConstCobra>& type);
};
