#include "engine/values/Call.h"

// Forms of one name are told apart by the number of arguments, then by their kinds, then by the order of description:
// the form with the smallest sum of penalties is called, the first one of equals.
namespace Engine {
namespace {

using Kind = Type::Kind;

constexpr int kExact = 0, kGood = 1, kFair = 2, kAny = 3, kPoor = 6;
constexpr int kSurplus = 64;  // for each argument that no parameter takes
constexpr int kMisfit = Call::kMisfit;

bool IsNullable(const Type& wanted) {
  if (wanted.kind == Kind::Record) return wanted.isShared;
  return wanted.kind >= Kind::Object || wanted.kind == Kind::Text || wanted.kind == Kind::Bytes;
}

int MisfitOfInteger(const GivenArgument& given, const Type& wanted) {
  if (wanted.kind != Kind::Integer)
    return wanted.kind == Kind::Float ? kFair : wanted.kind == Kind::Text ? kPoor : kMisfit;
  if (wanted.size < 8) {
    const int bits = wanted.size * 8 - (wanted.isSigned ? 1 : 0);
    const int64_t least = wanted.isSigned ? -(int64_t{1} << bits) : 0;
    if (given.integer < least || given.integer >= int64_t{1} << bits) return kMisfit;
  }
  return given.isWide || wanted.size == 4 ? kExact : kGood;
}

int MisfitOfFloat(const GivenArgument& given, const Type& wanted) {
  switch (wanted.kind) {
    case Kind::Float:
      return given.isWide || wanted.size == 4 ? kExact : kGood;
    case Kind::Integer:
      return given.isWhole ? kFair + MisfitOfInteger(given, wanted) : kMisfit;
    case Kind::Text:
      return kPoor;
    default:
      return kMisfit;
  }
}

int MisfitOfTable(const GivenArgument& given, const Type& wanted) {
  switch (wanted.kind) {
    case Kind::ScriptTable:
      return kExact;
    case Kind::List:
      return given.isSequence ? kExact : kFair;
    case Kind::Dictionary:
    case Kind::Table:
      return given.isSequence ? kFair : kExact;
    case Kind::Record:
      return kFair;
    default:
      return kMisfit;
  }
}

int MisfitOfObject(const GivenArgument& given, const Type& wanted) {
  if (wanted.kind != Kind::Object && wanted.kind != Kind::Record) return kMisfit;
  if (!given.classInfo) return kExact;  // an object that was destroyed: null
  const ClassInfo& info = wanted.classInfo();
  return given.classInfo == &info ? kExact : given.classInfo->Is(info) ? kGood : kMisfit;
}

}  // namespace

int MisfitOf(const GivenArgument& given, const Type& wanted) {
  if (wanted.kind == Kind::Value) return kAny;
  switch (given.kind) {
    case Kind::Void:
      return IsNullable(wanted) ? kExact : kMisfit;
    case Kind::Integer:
      // Where only an enumeration fits, an integer is taken.
      return wanted.kind == Kind::Enumeration ? kPoor : MisfitOfInteger(given, wanted);
    case Kind::Float:
      return MisfitOfFloat(given, wanted);
    case Kind::Enumeration:
      if (wanted.kind == Kind::Enumeration) return given.enumInfo == &wanted.enumInfo() ? kExact : kMisfit;
      return wanted.kind == Kind::Integer ? kFair : wanted.kind == Kind::Float ? kPoor : kMisfit;
    case Kind::Text:
      return wanted.kind == Kind::Text ? kExact : wanted.kind == Kind::Bytes ? kGood : kMisfit;
    case Kind::Bytes:
      return wanted.kind == Kind::Bytes ? kExact : wanted.kind == Kind::Text ? kGood : kMisfit;
    case Kind::Vector2:
    case Kind::Vector3:
      // Either stands for the other: z is 0, or dropped.
      return wanted.kind == given.kind                                      ? kExact
             : wanted.kind == Kind::Vector2 || wanted.kind == Kind::Vector3 ? kFair
                                                                            : kMisfit;
    case Kind::Table:
    case Kind::Dictionary:
      return wanted.kind == given.kind                                       ? kExact
             : wanted.kind == Kind::Table || wanted.kind == Kind::Dictionary ? kGood
                                                                             : kMisfit;
    case Kind::Object:
    case Kind::Record:
      return MisfitOfObject(given, wanted);
    case Kind::ScriptTable:
      return MisfitOfTable(given, wanted);
    default:
      return wanted.kind == given.kind ? kExact : kMisfit;
  }
}

int Call::MisfitOfForm(const MethodInfo& form) const {
  const uint64_t leftOut = m_count <= form.inputs ? form.outs : 0;
  const size_t firstDefault = form.parameters.size() - form.defaults.size();
  int misfit = 0;
  size_t place = 0;
  for (size_t i = 0; i < form.parameters.size(); ++i) {
    if (leftOut >> i & 1) continue;
    const ParameterInfo& parameter = form.parameters[i];
    if (place < m_count) {
      // What stands in the place of an out value may be anything, and nil stands for what may be left out.
      const GivenArgument given = Look(place);
      const bool isLeftOut = given.kind == Kind::Void && (parameter.isOptional || i >= firstDefault);
      if (!parameter.isOut && !isLeftOut) misfit += MisfitOf(given, *parameter.type);
    } else if (i < firstDefault && !parameter.isOptional && !parameter.isOut) {
      misfit += kMisfit;
    }
    ++place;
  }
  // Surplus arguments are dropped, as scripts do among themselves, but a form that takes them all comes first.
  return misfit + static_cast<int>(place < m_count ? (m_count - place) * kSurplus : 0);
}

const MethodInfo& Call::Choose(std::span<const MethodInfo> forms) {
  const MethodInfo* best = nullptr;
  int least = kMisfit;
  for (const MethodInfo& form : forms) {
    const int misfit = MisfitOfForm(form);
    if (misfit >= least) continue;
    least = misfit;
    best = &form;
    if (misfit == 0) break;
  }
  if (!best) throw ArgumentError("no form of " + forms.front().name + " takes these arguments");
  return *best;
}

}  // namespace Engine
