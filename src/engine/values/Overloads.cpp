/*
 * Scores how well the arguments of a call fit one overload after another and returns the one with
 * the lowest score. Choose gets each score from MisfitOfOverload, which pairs parameters with
 * arguments and adds up what MisfitOf says of the pairs. MisfitOf branches on the kind of the
 * argument and leaves integers, floats, objects and script tables to helpers. One kMisfit spoils a
 * sum, because the penalties aren't negative and Choose takes only sums below kMisfit.
 */
#include <algorithm>

#include "engine/values/Call.h"

// Overloads are chosen by the number of arguments, then by their kinds, then by the order of description: the one with
// the smallest sum of penalties is called, the first of equals.
namespace Engine {
namespace {

using Kind = Type::Kind;

// The weights are compared as sums: an integer given to a text parameter costs 6 and to a Value
// parameter 3, so the overload with the Value wins.
constexpr int kExact = 0, kGood = 1, kFair = 2, kAny = 3, kPoor = 6;
constexpr int kSurplus = 64;  // for each argument that no parameter takes
constexpr int kMisfit = Call::kMisfit;

// Relies on the order of Type::Kind: Object and the kinds declared after it take nil. Records are
// decided first, since one that isn't shared lies in place and can't be null.
bool IsNullable(const Type& wanted) {
  if (wanted.kind == Kind::Record) return wanted.isShared;
  return wanted.kind >= Kind::Object || wanted.kind == Kind::Text || wanted.kind == Kind::Bytes;
}

int MisfitOfInteger(const GivenArgument& given, const Type& wanted) {
  if (wanted.kind != Kind::Integer)
    return wanted.kind == Kind::Float ? kFair : wanted.kind == Kind::Text ? kPoor : kMisfit;
  if (wanted.size < 8) {
    // A signed type of 1 byte has 7 bits, so -128 to 127 fit; an unsigned one has 8, so 0 to 255.
    // Types of 8 bytes stay out of this, as the shift would overflow int64.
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
      // The integer member must be set for a whole float too. 3.0 that isn't wide costs 2 for an
      // int32 and 3 for an int64, so a float parameter, at most 1, is preferred.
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
  // Base classes cost the same however distant they are; between two of them the order of
  // description decides.
  return given.classInfo == &info ? kExact : given.classInfo->Is(info) ? kGood : kMisfit;
}

std::string NameOfArgument(const GivenArgument& given) {
  if (given.kind == Kind::Void) return "nil";
  if (given.enumInfo) return std::string(given.enumInfo->FullName());
  return given.classInfo ? std::string(given.classInfo->FullName()) : KindName(given.kind);
}

}  // namespace

int MisfitOf(const GivenArgument& given, const Type& wanted) {
  if (wanted.kind == Kind::Value) return kAny;
  // Stands before the switch, so that nil is accepted here even where IsNullable would refuse it.
  if (wanted.takesNumber && (given.kind == Kind::Void || given.kind == Kind::Integer || given.kind == Kind::Float)) {
    return kAny;
  }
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
      // Vector2 and Vector3 convert to each other: z is 0, or dropped.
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

int Call::MisfitOfOverload(const MethodInfo& overload, bool mayDropArguments) const {
  // One bit for each out parameter that the call passes nothing for. With an input and an out
  // parameter, one argument skips the out parameter, while two arguments fill both places.
  const uint64_t leftOut = m_count <= overload.inputs ? overload.outs : 0;
  // Defaults belong to the last parameters: with 5 parameters and 2 defaults, those at 3 and 4 may
  // be missing.
  const size_t firstDefault = overload.parameters.size() - overload.defaults.size();
  int misfit = 0;
  size_t position = 0;
  for (size_t i = 0; i < overload.parameters.size(); ++i) {
    if (leftOut >> i & 1) continue;
    const ParameterInfo& parameter = overload.parameters[i];
    if (position < m_count) {
      // The argument of an out parameter may be anything, and nil stands for what may be left out.
      const GivenArgument given = Look(position);
      const bool isNil = given.kind == Kind::Void;
      if (isNil && overload.RefusesNil(i)) return kMisfit;
      const bool isLeftOut = isNil && (parameter.isOptional || i >= firstDefault);
      if (!parameter.isOut && !isLeftOut) misfit += MisfitOf(given, *parameter.type);
    } else if (i < firstDefault && !parameter.isOptional && !parameter.isOut) {
      return kMisfit;
    }
    // Counts on past the last argument, so afterwards a position below m_count means that
    // arguments are left over.
    ++position;
  }
  if (position >= m_count) return misfit;
  // Two surplus arguments add 128, so an overload that takes them at small penalties goes first.
  return mayDropArguments ? misfit + static_cast<int>(m_count - position) * kSurplus : kMisfit;
}

const MethodInfo& Call::Choose(std::span<const MethodInfo> overloads) {
  // Surplus arguments are dropped, as among scripts, but only by the longest overloads: a shorter one would hide a
  // mistake in the call of a longer one.
  size_t longest = 0;
  for (const MethodInfo& overload : overloads) longest = std::max(longest, overload.parameters.size());
  const MethodInfo* best = nullptr;
  int least = kMisfit;
  for (const MethodInfo& overload : overloads) {
    const int misfit = MisfitOfOverload(overload, overload.isRaw || overload.parameters.size() == longest);
    // Skipping equal sums keeps the first of equals, and a sum of kMisfit or more is never chosen.
    if (misfit >= least) continue;
    least = misfit;
    best = &overload;
    if (misfit == 0) break;
  }
  if (best) return *best;
  std::string given;
  for (size_t i = 0; i < m_count; ++i) given += (i ? ", " : "") + NameOfArgument(Look(i));
  // The span must not be empty, as the name for the message comes from its first overload.
  const std::string& name = overloads.front().name;
  throw ArgumentError("no overload of " + (name.empty() ? "the constructor" : name) + " takes (" + given + ")");
}

}  // namespace Engine
