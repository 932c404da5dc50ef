/*
 * Walks a JSON text once, event by event, alongside the description of its type, and reports
 * unknown members that nearly match a field missing from the same object. MemberCheck keeps a
 * stack of the open objects and arrays. A value first asks Next for its type, which also notes in
 * the parent what was found. Names are compared at the object's end, since only then is it certain
 * which fields are missing.
 */
#include "cardbattle/sim/data/MisspeltMembers.h"

#include <rapidjson/memorystream.h>

#include <algorithm>
#include <set>

#include "engine/values/Characters.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/ParseJson.h"
#include "engine/values/Text.h"

using Engine::FieldInfo;
using Engine::Type;

namespace {

// How many letters must be added, left out, replaced or swapped with the next one.
size_t CountSlips(std::string_view a, std::string_view b) {
  // slips[i][k] is the count for the first i letters of a and the first k of b. Against an empty
  // beginning each letter is one slip, hence i + k at the edges.
  std::vector<std::vector<size_t>> slips(a.size() + 1, std::vector<size_t>(b.size() + 1));
  for (size_t i = 0; i <= a.size(); ++i) {
    for (size_t k = 0; k <= b.size(); ++k) {
      if (i == 0 || k == 0) {
        slips[i][k] = i + k;
        continue;
      }
      const auto isSame = [&](size_t ofA, size_t ofB) { return a[ofA] == b[ofB]; };
      slips[i][k] = std::min({slips[i - 1][k] + 1, slips[i][k - 1] + 1, slips[i - 1][k - 1] + !isSame(i - 1, k - 1)});
      // Without this, two letters in reverse order would cost 2; "cooldwon" is thus 1 away from
      // "cooldown".
      const bool isSwapped = i > 1 && k > 1 && isSame(i - 1, k - 2) && isSame(i - 2, k - 1);
      if (isSwapped) slips[i][k] = std::min(slips[i][k], slips[i - 2][k - 2] + 1);
    }
  }
  return slips[a.size()][b.size()];
}

// One slip in four letters: "a1" and "a2" are two members. Case doesn't count.
bool IsMisspelling(std::string_view written, std::string_view meant) {
  // With the shorter name at eight letters or more two slips pass, at four to seven one, below
  // that only a difference in case. Lengths more than 2 apart can't pass, so no table is built for
  // them.
  const size_t length = std::min(written.size(), meant.size());
  return std::max(written.size(), meant.size()) <= length + 2 &&
         CountSlips(Engine::ToLower(written), Engine::ToLower(meant)) <= std::min<size_t>(length / 4, 2);
}

// Follows the text along the descriptions of its records.
class MemberCheck : public rapidjson::BaseReaderHandler<rapidjson::UTF8<>, MemberCheck> {
 public:
  explicit MemberCheck(const Type& root) : m_root(&root) {}

  bool Default() {  // a plain value
    Next();
    return true;
  }
  bool Key(const char* text, rapidjson::SizeType length, bool) {
    m_levels.back().key.assign(text, length);
    return true;
  }
  bool StartObject() { return Open(); }
  bool StartArray() { return Open(); }
  bool EndObject(rapidjson::SizeType) { return Close(); }
  bool EndArray(rapidjson::SizeType) { return Close(); }

  std::vector<std::string> found;

 private:
  // An object or array whose end has not come yet. Without a type nobody reads it.
  struct Level {
    const Type* type = nullptr;
    std::string key = {};
    size_t count = 0;
    std::vector<const FieldInfo*> present = {};
    std::vector<std::string> unknown = {};
  };

  const Type* Next() {
    if (m_levels.empty()) return m_root;
    Level& level = m_levels.back();
    ++level.count;
    // Parts without a type are still walked to keep the stack in step with the text, but no names
    // are noted, so Close has nothing to look up in them.
    if (!level.type) return nullptr;
    if (level.type->kind != Type::Kind::Record) return level.type->element;
    const FieldInfo* field = level.type->classInfo().FindField(level.key);
    field ? level.present.push_back(field) : level.unknown.push_back(level.key);
    return field ? field->type : nullptr;
  }

  bool Open() {
    // Next has to run before the push, as it counts this value in the parent's level.
    m_levels.push_back({Next()});
    return true;
  }
  bool Close() {
    // Taken off before Place is called, so that the place names this object and not something
    // inside it.
    const Level level = std::move(m_levels.back());
    m_levels.pop_back();
    for (const std::string& written : level.unknown) {
      for (const FieldInfo& field : level.type->classInfo().Fields()) {
        if (std::ranges::count(level.present, &field) || !IsMisspelling(written, field.name)) continue;
        if (!m_known.emplace(&field, written).second) continue;
        found.push_back(Place() + written + " is unknown, and " + field.name + " is missing");
      }
    }
    return true;
  }

  // "game_titan_cobra.list[0]."
  std::string Place() const {
    std::string place;
    for (const Level& level : m_levels) {
      // Next has already counted the current element, so the first one stands at count 1 and is
      // shown as [0].
      const bool isInList = level.key.empty();
      place += isInList ? "[" + std::to_string(level.count - 1) + "]" : (place.empty() ? "" : ".") + level.key;
    }
    return place.empty() ? "" : place + ".";
  }

  const Type* m_root;
  std::vector<Level> m_levels;
  std::set<std::pair<const FieldInfo*, std::string>> m_known;
};

}  // namespace

std::vector<std::string> FindMisspeltMembers(std::string_view text, const Type& type) {
  text = Engine::WithoutByteOrderMark(text);
  rapidjson::MemoryStream stream(text.data(), text.size());
  MemberCheck check(type);
  Engine::ParseJson(stream, check);
  return std::move(check.found);
}
