/*
 * Cleans values from outside in place and keeps a list of service calls for whoever wants one.
 * CheckOutside walks a value by its runtime type, through fields, list items and dictionary
 * entries, and empties bad strings; shared records are not entered. Calls go to the current
 * ServiceRecord, under one mutex.
 */
#include "engine/phone/Service.h"

#include <atomic>
#include <mutex>

#include "engine/values/Characters.h"
#include "engine/values/ClassInfo.h"

namespace Engine {
namespace {

constexpr size_t kLongestText = 256 * 1024;

std::mutex recordMutex;
std::atomic<ServiceRecord*> record{nullptr};

bool IsSound(const std::string& text) {
  // RepairText leaves only valid text unchanged, and the cheap size test comes first.
  return text.size() <= kLongestText && text.find('\0') == text.npos && RepairText(text) == text;
}

void CheckEntries(const Type& type, void* place) {
  for (const Value& key : type.keys(place)) {
    const std::string* name = key.Find<std::string>();
    if (name && !IsSound(*name)) {
      // A bad key takes its whole entry with it, while a bad value under a good key is only
      // emptied.
      type.remove(place, key);
    } else {
      CheckOutside(*type.element, type.find(place, key));
    }
  }
}

}  // namespace

void CheckOutside(const Type& type, void* place) {
  if (type.kind == Type::Kind::Text && type.isPlain) {
    auto& text = *static_cast<std::string*>(place);
    if (!IsSound(text)) text.clear();
  } else if (type.kind == Type::Kind::Record && !type.isShared) {
    for (const FieldInfo& field : type.classInfo().Fields()) {
      if (field.isStored) CheckOutside(*field.type, field.PlaceIn(place));
    }
  } else if (type.kind == Type::Kind::List && type.at) {
    for (size_t i = 0; i < type.count(place); ++i) CheckOutside(*type.element, type.at(place, i));
  } else if (type.kind == Type::Kind::Dictionary) {
    CheckEntries(type, place);
  }
}

ServiceRecord::ServiceRecord() {
  record = this;
}
ServiceRecord::~ServiceRecord() {
  const std::lock_guard lock(recordMutex);
  record = nullptr;
}

bool ServiceRecord::IsWanted() {
  return record != nullptr;
}

std::vector<std::string> ServiceRecord::Take() {
  const std::lock_guard lock(recordMutex);
  // Leaves an empty list, so each call is handed out once.
  return std::exchange(m_calls, {});
}

void ServiceRecord::Note(std::string_view name, const std::vector<std::string>& arguments) {
  std::string line(name);
  for (const std::string& argument : arguments) {
    if (!argument.empty()) line += " " + argument;
  }
  const std::lock_guard lock(recordMutex);
  // Reads the pointer again under the lock, because the record may have gone since IsWanted was
  // asked.
  if (ServiceRecord* kept = record) kept->m_calls.push_back(std::move(line));
}

}  // namespace Engine
