#include "engine/content/FieldCopy.h"

#include <memory>

#include "engine/values/ClassInfo.h"
#include "engine/values/DepthGuard.h"
#include "engine/values/Value.h"

namespace Engine {
namespace {

// Maps the slot of each original to its copy: an array with an entry for each slot, all empty between two copies. A
// hash table would take most of the time of copying a window.
std::vector<Object*> g_copyOfSlot;

// How the fields of a class are copied, worked out at the first copy.
struct FieldPlan {
  ptrdiff_t offset;
  const Type* type;
  bool isDirect;  // it contains no reference or shared record
};
using ClassPlan = std::vector<FieldPlan>;

bool IsDirect(const Type& type, int depth = 0);

bool HasStoredFields(const ClassInfo& info) {
  for (const FieldInfo& field : info.Fields()) {
    if (field.isStored) return true;
  }
  return false;
}

bool IsDirect(const Type& type, int depth) {
  constexpr int kDeepest = 8;  // a record may hold a list of its own kind
  if (depth > kDeepest) return false;
  switch (type.kind) {
    case Type::Kind::Object:
      return false;
    case Type::Kind::Record:
      // A record without stored fields can only be copied as a whole.
      return !type.isShared && !HasStoredFields(type.classInfo());
    case Type::Kind::List:
    case Type::Kind::Dictionary:
      return !type.element || IsDirect(*type.element, depth + 1);
    default:
      return true;
  }
}

ClassPlan MakePlan(const ClassInfo& info) {
  // Any address gives a field's offset; it is never dereferenced.
  char* const probe = reinterpret_cast<char*>(uintptr_t{4096});
  ClassPlan plan;
  for (const FieldInfo& field : info.Fields()) {
    if (!field.isStored || !field.type->copy) continue;
    plan.push_back({static_cast<char*>(field.PlaceIn(probe)) - probe, field.type, IsDirect(*field.type)});
  }
  return plan;
}

const ClassPlan& PlanOf(const ClassInfo& info) {
  static std::vector<std::unique_ptr<const ClassPlan>> plans;  // by class number
  const size_t number = info.Number();
  if (number >= plans.size()) plans.resize(number + 1);
  if (!plans[number]) plans[number] = std::make_unique<const ClassPlan>(MakePlan(info));
  return *plans[number];
}

void CopyRecord(const ClassInfo& info, void* to, void* from, const CopiedObjects& copied);

// Limits the recursion for shared records that form a cycle.
int g_sharingDepth = 0;

// A shared record is cloned for the copy, unless the new object already points to it, as with a class's default.
void CopyShared(const Type& type, void* to, void* from, const CopiedObjects& copied) {
  const Value original = type.read(from);
  if (original == type.read(to)) return;
  const Record* record = original.Find<Record>();
  const bool canCopy = record && record->type->create && record->type->destroy;
  if (!canCopy || g_sharingDepth == DepthGuard::kMaxDepth) return type.copy(to, from);
  const std::shared_ptr<void> fresh(record->type->create(), record->type->destroy);
  const DepthGuard guard(g_sharingDepth);
  CopyRecord(*record->type, fresh.get(), record->object.get(), copied);
  type.write(to, Record{record->type, fresh});
}

void CopyPlace(const Type& type, void* to, void* from, const CopiedObjects& copied) {
  switch (type.kind) {
    case Type::Kind::Object: {
      type.copy(to, from);
      Object* object = type.read(from).AsObject();
      Object* joined = copied.Follow(object);
      if (joined != object) type.write(to, Ref<Object>(joined));
      break;
    }
    case Type::Kind::Record:
      if (type.isShared) {
        CopyShared(type, to, from, copied);
      } else {
        CopyRecord(type.classInfo(), to, from, copied);
      }
      break;
    case Type::Kind::List: {
      const size_t count = type.count(from);
      type.resize(to, count);
      for (size_t i = 0; i < count; ++i) CopyPlace(*type.element, type.at(to, i), type.at(from, i), copied);
      break;
    }
    case Type::Kind::Dictionary:
      type.copy(to, from);  // the same keys in the same slots
      for (const Value& key : type.keys(from)) {
        CopyPlace(*type.element, type.find(to, key), type.find(from, key), copied);
      }
      break;
    default:
      type.copy(to, from);
  }
}

void CopyRecord(const ClassInfo& info, void* to, void* from, const CopiedObjects& copied) {
  for (const FieldPlan& field : PlanOf(info)) {
    void* const target = static_cast<char*>(to) + field.offset;
    void* const source = static_cast<char*>(from) + field.offset;
    if (field.isDirect) {
      field.type->copy(target, source);
    } else {
      CopyPlace(*field.type, target, source, copied);
    }
  }
}

}  // namespace

CopiedObjects::~CopiedObjects() {
  for (size_t i = m_pairs.size(); i-- > 0;) g_copyOfSlot[m_pairs[i].original->Slot()] = m_pairs[i].outer;
}

void CopiedObjects::Add(const Object& original, Object& copy) {
  const size_t slot = original.Slot();
  if (slot >= g_copyOfSlot.size()) g_copyOfSlot.resize(slot + slot / 2 + 1);
  m_pairs.push_back({&original, &copy, g_copyOfSlot[slot]});
  g_copyOfSlot[slot] = &copy;
}

Object* CopiedObjects::Follow(Object* object) const {
  if (!object || object->Slot() >= g_copyOfSlot.size()) return object;
  Object* const copy = g_copyOfSlot[object->Slot()];
  return copy ? copy : object;
}

void CopyFields(const Object& from, Object& to, const CopiedObjects& copied) {
  const ClassInfo& info = from.Class();
  if (PlanOf(info).empty()) return;  // most of what is copied are nodes
  CopyRecord(info, info.fromObject(&to), info.fromObject(const_cast<Object*>(&from)), copied);
}

}  // namespace Engine
