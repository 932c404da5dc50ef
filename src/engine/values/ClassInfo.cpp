/*
 * Builds class descriptions and answers lookups in them. A ClassBuilder collects bases, fields,
 * methods and constructors in one ClassInfo; Finish then merges in what the bases offer, sorts the
 * methods and moves the result out. Bases must be finished before they are added, because their
 * lists are copied. SetDefaults applies to the method or constructor added last, so it has to
 * follow that one directly.
 */
#include "engine/values/ClassInfo.h"

#include <algorithm>
#include <atomic>
#include <tuple>

#include "engine/values/Names.h"
#include "engine/values/TypeInfo.h"

namespace Engine {

// "A::B<C::D>" becomes "A.B<C::D>".
std::string ScriptName(std::string_view cppName) {
  std::string name;
  int depth = 0;  // of template brackets, which keep their colons
  for (size_t i = 0; i < cppName.size(); ++i) {
    const char c = cppName[i];
    if (c == '<') ++depth;
    if (c == '>') --depth;
    if (depth == 0 && cppName.substr(i).starts_with("::")) {
      name += '.';
      ++i;
    } else {
      name += c;
    }
  }
  // Classes of tests have no namespace that anybody could name. GCC and clang write that differently.
  for (const std::string_view unnamed : {"{anonymous}.", "(anonymous namespace)."}) {
    for (size_t at = name.find(unnamed); at != name.npos; at = name.find(unnamed)) name.erase(at, unnamed.size());
  }
  return name;
}

std::string_view ShortName(std::string_view fullName) {
  // Dots inside template arguments don't separate the name: "A.B<C.D>" gives "B<C.D>". The result
  // points into the argument.
  const size_t bracket = std::min(fullName.find('<'), fullName.size());
  const size_t dot = fullName.substr(0, bracket).rfind('.');
  return dot == fullName.npos ? fullName : fullName.substr(dot + 1);
}

bool MethodInfo::RefusesNil(size_t index) const {
  // Defaults belong to the last parameters, so with three parameters and one default, index 2
  // accepts nil. There must not be more defaults than parameters, or the unsigned difference
  // wraps.
  if (allowsNil || index >= parameters.size() - defaults.size()) return false;
  return parameters[index].type->isOwner && !parameters[index].isOut;
}

bool MethodInfo::HasSameSignature(const MethodInfo& other) const {
  const auto isSame = [](const ParameterInfo& a, const ParameterInfo& b) {
    return a.type == b.type && a.isOut == b.isOut;
  };
  return name == other.name && std::ranges::equal(parameters, other.parameters, isSame);
}

// Within one name, static overloads come after instance ones, and hidden ones last.
void ClassInfo::SortMethods() {
  // The sort must be stable: Finish appends inherited overloads after the class's own, and equal
  // keys keep that order. FindMethods needs the names sorted.
  std::stable_sort(m_methods.begin(), m_methods.end(), [](const MethodInfo& a, const MethodInfo& b) {
    return std::tie(a.name, a.isHidden, a.isStatic) < std::tie(b.name, b.isHidden, b.isStatic);
  });
}

const ClassInfo::Base* ClassInfo::FindBase(const ClassInfo& base) const {
  for (const Base& candidate : m_allBases) {
    // When a base is reached on two paths, the one added first decides the offset.
    if (candidate.info == &base) return &candidate;
  }
  return nullptr;
}

void* ClassInfo::Cast(void* object, const ClassInfo& base) const {
  if (this == &base || !object) return object;
  const Base* found = FindBase(base);
  return found ? static_cast<char*>(object) + found->offset : nullptr;
}

const FieldInfo* ClassInfo::FindField(std::string_view name) const {
  for (const FieldInfo& field : m_fields) {
    if (field.name == name) return &field;
  }
  return nullptr;
}

// The binary search relies on SortMethods. An unknown name gives an empty span.
std::span<const MethodInfo> ClassInfo::FindMethods(std::string_view name) const {
  const auto first =
      std::lower_bound(m_methods.begin(), m_methods.end(), name,
                       [](const MethodInfo& method, std::string_view name) { return method.name < name; });
  auto end = first;
  while (end != m_methods.end() && end->name == name) ++end;
  return {first, end};
}

ClassBuilder::ClassBuilder(std::string_view cppName) {
  Rename(ScriptName(cppName));
}

void ClassBuilder::Rename(std::string_view fullName) {
  m_info.m_fullName = fullName;
  m_info.m_name = ShortName(fullName);
}

void ClassBuilder::AddBase(const ClassInfo& info, int32_t offset) {
  m_info.m_bases.push_back({&info, offset});
  m_info.m_allBases.push_back({&info, offset});
  // Offsets add up along the path: a base at 16 whose own base lies at 8 puts that one at 24.
  for (const ClassInfo::Base& base : info.m_allBases) m_info.m_allBases.push_back({base.info, base.offset + offset});
}

void ClassBuilder::AddField(FieldInfo field) {
  m_info.m_fields.push_back(std::move(field));
  // This points into the vector, so it holds only until the next field is added.
  m_isLastHidden = &m_info.m_fields.back().isHidden;
}

MethodInfo& ClassBuilder::AddMethod(std::string_view name, const BoundFunction& operation,
                                    const FunctionSignature& signature, bool isStatic) {
  MethodInfo& method = m_info.m_methods.emplace_back();
  method.name = name;
  Fill(method, operation, signature, isStatic);
  return method;
}

void ClassBuilder::AddConstructor(const BoundFunction& operation, const FunctionSignature& signature) {
  Fill(m_info.m_constructors.emplace_back(), operation, signature, true);
}

// Expects a fresh record, since `inputs` and `outs` accumulate. For parameters in, out, in, `outs`
// becomes binary 010 and `inputs` 2. The mask has room for 64 parameters.
void ClassBuilder::Fill(MethodInfo& method, const BoundFunction& operation, const FunctionSignature& signature,
                        bool isStatic) {
  method.operation = operation;
  method.parameters = signature.parameters;
  method.result = signature.result;
  method.isRoutine = signature.isRoutine;
  method.isStatic = isStatic;
  for (size_t i = 0; i < method.parameters.size(); ++i) {
    if (method.parameters[i].isOut) {
      method.outs |= uint64_t{1} << i;
    } else {
      ++method.inputs;
    }
  }
  m_last = &method;
  m_isLastHidden = &method.isHidden;
}

void ClassBuilder::SetDefaults(std::vector<Value> values) {
  m_last->defaults = std::move(values);
}

// A member that the class describes itself hides the same one of a base; a base's other overloads are added to its own.
void ClassBuilder::JoinBase(const ClassInfo::Base& base) {
  std::vector<FieldInfo>& fields = m_info.m_fields;
  // Only members present before this base joined can hide its fields. Those include fields from
  // bases joined earlier, so the first base wins a shared name.
  const auto own = fields.size();
  for (FieldInfo field : base.info->Fields()) {
    if (std::any_of(fields.begin(), fields.begin() + own, [&](const FieldInfo& f) { return f.name == field.name; })) {
      continue;
    }
    field.baseOffset += base.offset;
    fields.push_back(std::move(field));
  }
  std::vector<MethodInfo>& methods = m_info.m_methods;
  const auto ownMethods = methods.size();
  for (MethodInfo method : base.info->Methods()) {
    // Computed anew for each method, because push_back may reallocate the vector.
    const auto end = methods.begin() + ownMethods;
    if (std::any_of(methods.begin(), end, [&](const MethodInfo& m) { return m.HasSameSignature(method); })) continue;
    // `method` is a copy, so the base's own description keeps its offset.
    method.baseOffset += base.offset;
    methods.push_back(std::move(method));
  }
}

ClassInfo ClassBuilder::Finish() {
  static std::atomic<int32_t> count = 0;
  // The atomic counter gives distinct numbers even when threads finish descriptions at the same
  // time.
  m_info.m_number = count++;
  const size_t own = m_info.m_fields.size();
  for (const ClassInfo::Base& base : m_info.m_bases) JoinBase(base);
  // JoinBase needs the class's own fields in front to compare against, while Fields() promises
  // those of the bases first. Own a, b and inherited c, d become c, d, a, b.
  std::rotate(m_info.m_fields.begin(), m_info.m_fields.begin() + own, m_info.m_fields.end());
  m_info.SortMethods();
  for (const ClassInfo::Base& base : m_info.m_bases) {
    // The function takes the object's pointer without adjusting it, so only a base at offset 0 can
    // lend its own.
    if (!m_info.text && base.offset == 0) m_info.text = base.info->text;
  }
  return std::move(m_info);
}

}  // namespace Engine
