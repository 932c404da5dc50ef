/*
 * Keeps the tables through which classes and enumerations are found by name or C++ type. Adding a
 * class leads to Insert, which checks it, records it, and then follows its bases and the types its
 * visible members name, inserting those as well. Methods added to a class later are remembered in
 * m_addedMethods, so they reach derived classes registered before or after. Conflicting names and
 * omitted bases end in an ArgumentError.
 */
#include <cxxabi.h>

#include <algorithm>
#include <utility>

#include "engine/values/CallStack.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Error.h"

namespace Engine {
namespace {

// The public bases that a class has in C++, direct and indirect, from the compiler's own type information. Only GCC's
// library declares it (clang uses that on a desktop, too); elsewhere a description isn't checked for omitted bases.
void CollectCppBases([[maybe_unused]] const std::type_info& type,
                     [[maybe_unused]] std::vector<const std::type_info*>& bases) {
#ifdef __GLIBCXX__
  const auto add = [&](const std::type_info& base) {
    bases.push_back(&base);
    CollectCppBases(base, bases);
  };
  // The ABI uses this kind for a class with a single public, non-virtual base, and the next one
  // for other inheritance, where each entry says whether it is public. A class without bases
  // matches neither, which ends the recursion.
  if (const auto* single = dynamic_cast<const abi::__si_class_type_info*>(&type)) add(*single->__base_type);
  if (const auto* multiple = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) {
    const abi::__base_class_type_info* first = multiple->__base_info;
    for (const abi::__base_class_type_info& base : std::span(first, multiple->__base_count)) {
      if (base.__is_public_p()) add(*base.__base_type);
    }
  }
#endif
}

bool NamesBase(const ClassInfo& info, const std::type_info& base) {
  return std::ranges::any_of(info.Bases(), [&](const ClassInfo::Base& named) {
    // Looks through the whole tree, so a base that is named only by another base counts as named.
    return *named.info->type == base || NamesBase(*named.info, base);
  });
}

[[noreturn]] void ThrowOmittedBase(const ClassInfo& derived, const ClassInfo& base) {
  throw ArgumentError("The description of " + std::string(derived.FullName()) + " lacks .Base<" +
                      std::string(base.FullName()) + ">()");
}

[[noreturn]] void ThrowNameTaken(std::string_view fullName) {
  throw ArgumentError("Two different types are registered as " + std::string(fullName));
}

// An instance of a template has no name that a script could write, unless its description gives it one.
bool HasScriptName(std::string_view fullName) {
  return fullName.find('<') == fullName.npos;
}

// "Engine::ControlEvent" of "Engine::ControlEvent<bool>"; empty for a class that is not a template instance.
std::string TemplateNameOf(const ClassInfo& info) {
  const std::string name = ReadableName(info.type->name());
  // A class nested in an instance, such as "A<int>::B", doesn't end with a bracket and so gives an
  // empty name.
  return name.ends_with('>') ? name.substr(0, name.find('<')) : "";
}

// Instances of one template may share the name that its description gives; the first one stands for all.
bool AreOfOneTemplate(const ClassInfo& a, const ClassInfo& b) {
  const std::string name = TemplateNameOf(a);
  // Without the test for empty, any two ordinary classes would pass as instances of one template.
  return !name.empty() && name == TemplateNameOf(b);
}

}  // namespace

ClassRegistry& ClassRegistry::Instance() {
  static ClassRegistry registry;
  return registry;
}

void ClassRegistry::Add(const ClassInfo& info) {
  Insert(info);
  // Happens even when Insert returned early because a member had already named the class. An
  // explicit Add thus lifts its short name above those in m_namedByMembers; of two added classes,
  // the first keeps it.
  m_byName.emplace(info.Name(), &info);
}

void ClassRegistry::Add(const EnumInfo& info) {
  const auto [entry, isNew] = m_enumerationsByName.emplace(info.FullName(), &info);
  // emplace returns the existing entry for a known name. Adding the same description again does
  // nothing; a different one is an error.
  if (entry->second != &info) ThrowNameTaken(info.FullName());
  if (isNew) m_enumerations.push_back(&info);
}

void ClassRegistry::Insert(const ClassInfo& info) {
  // Ends the recursion when classes name each other: the type is recorded below before its members
  // are followed.
  if (Find(*info.type)) return;
  const auto namesake = m_byFullName.find(info.FullName());
  if (namesake != m_byFullName.end() && !AreOfOneTemplate(info, *namesake->second)) ThrowNameTaken(info.FullName());
  // Both checks come before the tables are filled, so a rejected class can't be found afterwards.
  CheckBases(info);
  m_byType.emplace(*info.type, &info);
  // A further instance of one template is recorded by its type, but the full name and m_classes
  // keep the first.
  if (m_byFullName.emplace(info.FullName(), &info).second) m_classes.push_back(&info);
  m_namedByMembers.emplace(info.Name(), &info);
  // Must precede the loop over Methods(), since Apply replaces the vector that it walks.
  for (const AddedMethod& added : m_addedMethods) Apply(added, info);

  for (const ClassInfo::Base& base : info.Bases()) {
    // A base without a script name stays out of the registry, though Finish has already copied its
    // members into the derived class.
    if (HasScriptName(base.info->FullName())) Insert(*base.info);
  }
  for (const FieldInfo& field : info.Fields()) {
    if (!field.isHidden) AddNamedBy(*field.type);
  }
  for (const MethodInfo& method : info.Methods()) AddNamedBy(method);
  for (const MethodInfo& constructor : info.Constructors()) AddNamedBy(constructor);
}

// Either of the two may be registered first.
void ClassRegistry::CheckBases(const ClassInfo& info) {
  if (!info.isDescribed) return;
  if (const auto omitted = m_omittedBases.find(*info.type); omitted != m_omittedBases.end()) {
    ThrowOmittedBase(*omitted->second, info);
  }
  std::vector<const std::type_info*> bases;
  CollectCppBases(*info.type, bases);
  for (const std::type_info* base : bases) {
    if (NamesBase(info, *base)) continue;
    if (const ClassInfo* known = Find(*base); known && known->isDescribed) ThrowOmittedBase(info, *known);
    // The base may still be registered later. If Door omits Item and comes first, Item is noted
    // here and its own CheckBases throws; if Item comes first, Door throws above.
    m_omittedBases.emplace(*base, &info);
  }
}

void ClassRegistry::AddNamedBy(const Type& type) {
  if (type.classInfo && HasScriptName(type.classInfo().FullName())) Insert(type.classInfo());
  if (type.enumInfo && HasScriptName(type.enumInfo().FullName())) Add(type.enumInfo());
  if (type.key) AddNamedBy(*type.key);
  if (type.element) AddNamedBy(*type.element);
  // The signature is an array of pointers that a null one ends.
  for (const Type* const* named = type.signature; named && *named; ++named) AddNamedBy(**named);
}

void ClassRegistry::AddNamedBy(const MethodInfo& method) {
  if (method.isHidden) return;
  // A visible method must have its result type set, because the pointer is followed unchecked.
  AddNamedBy(*method.result);
  for (const ParameterInfo& parameter : method.parameters) AddNamedBy(*parameter.type);
}

void ClassRegistry::AddMethods(const ClassInfo& owner, std::span<const MethodInfo> methods) {
  Insert(owner);
  for (const MethodInfo& method : methods) {
    const AddedMethod& added = m_addedMethods.emplace_back(AddedMethod{&owner, method});
    for (const ClassInfo* info : m_classes) Apply(added, *info);
    // Follows the loop because it can insert classes and so grow m_classes. Those get the method
    // from Insert, as it is already in m_addedMethods.
    AddNamedBy(method);
  }
}

void ClassRegistry::Apply(const AddedMethod& added, const ClassInfo& info) {
  const auto isSame = [&](const MethodInfo& own) { return own.HasSameSignature(added.method); };
  // A class that has a method of the same signature, its own or inherited, keeps it.
  if (!info.Is(*added.owner) || std::ranges::any_of(info.FindMethods(added.method.name), isSame)) return;
  std::vector<MethodInfo> methods = info.m_methods;
  methods.push_back(added.method);
  // The owner isn't among its own bases, so FindBase would give null for it. For the others, Is
  // has just proved that the base exists.
  if (&info != added.owner) methods.back().baseOffset += info.FindBase(*added.owner)->offset;
  auto& changed = const_cast<ClassInfo&>(info);
  // Moving a vector keeps its buffer, so spans handed out earlier still point to the old methods.
  m_replacedMethods.push_back(std::exchange(changed.m_methods, std::move(methods)));
  // FindMethods would miss names if the new method stayed at the end.
  changed.SortMethods();
}

void ClassRegistry::ThrowTwoDescriptions(const ClassInfo& info) {
  throw ArgumentError("Describe of " + std::string(info.FullName()) + " must be declared beside the class");
}

const ClassInfo* ClassRegistry::Find(std::string_view name) const {
  if (const auto found = m_byFullName.find(name); found != m_byFullName.end()) return found->second;
  if (const auto found = m_byName.find(name); found != m_byName.end()) return found->second;
  const auto found = m_namedByMembers.find(name);
  return found == m_namedByMembers.end() ? nullptr : found->second;
}

const ClassInfo* ClassRegistry::Find(const std::type_info& type) const {
  const auto found = m_byType.find(type);
  return found == m_byType.end() ? nullptr : found->second;
}

const EnumInfo* ClassRegistry::FindEnumeration(std::string_view name) const {
  // Only full names match here; enumerations have no table of short names.
  const auto found = m_enumerationsByName.find(name);
  return found == m_enumerationsByName.end() ? nullptr : found->second;
}

}  // namespace Engine
