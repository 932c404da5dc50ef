#pragma once

#include <concepts>
#include <memory>
#include <utility>
#include <vector>

#include "engine/values/Conversion.h"

namespace MavoGame {

class FightStage;

// The base of all that belongs to a stage: things, AIs, the map, the managers. Inside the stage they know each other by
// plain pointers. Whoever keeps one from outside holds Share(part), which keeps the stage's memory too; a pointer that
// goes to a script is shared in this way by itself.
class StagePart {
 public:
  explicit StagePart(FightStage& stage) : m_stage(stage) {}
  StagePart(const StagePart&) = delete;
  StagePart& operator=(const StagePart&) = delete;

  FightStage& Stage() const { return m_stage; }
  std::shared_ptr<FightStage> SharedStage() const;
  // A script can hand in a part of an earlier stage, to which no pointer may be kept.
  bool IsOnSameStage(const StagePart& other) const { return &m_stage == &other.m_stage; }

 protected:
  ~StagePart() = default;

  FightStage& m_stage;
};

template <class Part>
std::shared_ptr<Part> Share(Part& part) {
  if constexpr (requires { part.shared_from_this(); }) {
    // Skill objects, impacts and groups may end before their stage.
    using Owners = std::pair<std::shared_ptr<FightStage>, std::shared_ptr<const void>>;
    return {std::make_shared<Owners>(part.SharedStage(), part.shared_from_this()), &part};
  } else {
    return {part.SharedStage(), &part};
  }
}

// A list that scripts may keep.
template <class Parts>
auto ShareAll(const Parts& parts) {
  std::vector<decltype(Share(**parts.begin()))> shared;
  for (const auto& part : parts) shared.push_back(Share(*part));
  return shared;
}

}  // namespace MavoGame

namespace Engine {

template <class Part>
requires std::derived_from<Part, MavoGame::StagePart>
struct Conversion<Part*> {
  using Plain = std::remove_const_t<Part>;
  using Shared = Conversion<std::shared_ptr<Plain>>;
  static constexpr Type::Kind kind = Type::Kind::Record;

  static const ClassInfo& Class() { return ClassOf<Plain>(); }
  static Value To(Part* part) { return part ? Shared::To(MavoGame::Share(*const_cast<Plain*>(part))) : Value(); }
  static Part* From(const Value& value) { return Shared::From(value).get(); }
  static constexpr void Fill(Type& type) {
    type.classInfo = &Class;
    type.isShared = true;
  }
};

}  // namespace Engine
