/*
 * Builds the member table of an enumeration and answers lookups by name and number. The
 * constructor reads batches of compiler-printed names, then runs describe, whose names replace
 * those already set. Members stay sorted by number, which the binary searches rely on. A number
 * without a member gets one on demand in a shared map behind a lock.
 */
#include "engine/values/EnumInfo.h"

#include <algorithm>
#include <map>
#include <mutex>

#include "engine/values/Names.h"

namespace Engine {
namespace {

// Guards the unnamed members that are created on demand. Enumerations may be read on any thread.
std::mutex unknownMutex;
// Nothing is erased here, and a map's nodes don't move when others are added, so the references
// that At returns stay valid.
std::map<std::pair<const EnumInfo*, int64_t>, EnumMember> unknownMembers;

bool IsBefore(const EnumMember& member, int64_t number) {
  return member.number < number;
}

}  // namespace

EnumInfo::EnumInfo(std::string_view cppName, std::span<const Names> names, void (*describe)(EnumInfo&)) {
  Rename(ScriptName(cppName));
  for (const Names& some : names) AddNames(some);
  describe(*this);
}

void EnumInfo::AddNames(const Names& names) {
  std::string_view rest = names.text;
  // The number advances for unnamed pieces too: "N::Kind::Null, (N::Kind)1, N::Kind::Text" from 0
  // gives 0 Null and 2 Text. A number already present keeps its first name, since the flags start
  // at 128, which the consecutive batches may have reached.
  for (int64_t number = names.first; !rest.empty(); names.areFlags ? number *= 2 : ++number) {
    const size_t end = std::min(rest.find(", "), rest.size());
    const std::string_view name = rest.substr(0, end);
    if (IsEnumerator(name) && !Find(number)) SetName(number, name.substr(name.rfind(':') + 1));
    rest.remove_prefix(std::min(end + 2, rest.size()));
  }
}

void EnumInfo::SetName(int64_t number, std::string_view name) {
  const auto place = std::lower_bound(m_members.begin(), m_members.end(), number, IsBefore);
  if (place != m_members.end() && place->number == number) {
    place->name = name;
  } else {
    m_members.insert(place, {this, std::string(name), number});
  }
}

void EnumInfo::Rename(std::string_view fullName) {
  m_fullName = fullName;
  m_name = ShortName(fullName);
}

const EnumMember* EnumInfo::Find(std::string_view name) const {
  const auto found = std::find_if(m_members.begin(), m_members.end(), [&](const Member& m) { return m.name == name; });
  return found == m_members.end() ? nullptr : &*found;
}

const EnumMember* EnumInfo::Find(int64_t number) const {
  const auto place = std::lower_bound(m_members.begin(), m_members.end(), number, IsBefore);
  return place != m_members.end() && place->number == number ? &*place : nullptr;
}

const EnumMember& EnumInfo::At(int64_t number) const {
  if (const Member* member = Find(number)) return *member;
  const std::lock_guard lock(unknownMutex);
  return unknownMembers.try_emplace({this, number}, Member{this, std::to_string(number), number}).first->second;
}

std::string EnumInfo::NameOf(int64_t number) const {
  const Member* member = Find(number);
  return member ? member->name : std::to_string(number);
}

}  // namespace Engine
