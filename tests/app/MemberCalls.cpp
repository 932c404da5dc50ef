/*
 * Turns the reflected constructors, fields and methods of a class into Lua chunks that use them
 * wrongly, and runs chunks in a script state of its own. Of() only composes text; the names this
 * text relies on, such as Class, Sample and Show, are set by the MemberCalls constructor. When a
 * chunk runs, Sample may run further chunks to get an object, which can ask for samples in turn,
 * and m_beingMade ends that recursion. Evaluate turns script errors into a null Value, which sends
 * the search on to the next source.
 */
#include "app/MemberCalls.h"

#include <algorithm>
#include <map>

#include "engine/scene/Component.h"
#include "engine/scene/ObjectMemory.h"
#include "engine/scene/Scene.h"
#include "engine/values/Callback.h"
#include "engine/values/TypeInfo.h"

using Engine::ClassInfo;
using Engine::ClassOf;
using Engine::ClassRegistry;
using Engine::FieldInfo;
using Engine::MethodInfo;
using Engine::Type;
using Engine::Value;

namespace {

// Between them the last two are of a wrong type for every parameter that has a type.
constexpr const char* kWrongArguments[] = {"nil", "destroyed", "{}", "'wrong'"};

// The text goes in unescaped, so it must hold no single quote, backslash or line break.
std::string LuaText(std::string_view text) {
  return "'" + std::string(text) + "'";
}
std::string ClassTable(const ClassInfo& info) {
  return "Class" + LuaText(info.FullName());
}
std::string SampleObject(const ClassInfo& info) {
  return "Sample" + LuaText(info.FullName());
}

// Gives a Lua expression rather than a value, and calls itself for the element of a list: a list
// of booleans becomes {true}.
std::string PlausibleValue(const Type& type) {
  using Kind = Type::Kind;
  switch (type.kind) {
    case Kind::Bool:
      return "true";
    case Kind::Text:
    case Kind::Bytes:
      return "'a'";
    case Kind::Enumeration:
      return type.enumInfo().Members().empty() ? "0" : std::to_string(type.enumInfo().Members().front().number);
    case Kind::Vector2:
    case Kind::Vector3:
      return "Engine.Vector3.one";
    case Kind::Vector4:
      return "Engine.Vector4(1, 1, 1, 1)";
    case Kind::Quaternion:
      return "Engine.Quaternion.AngleAxis(90, Engine.Vector3.up)";
    case Kind::Colour:
      return "Engine.Colour(1, 1, 1, 1)";
    case Kind::Object:
    case Kind::Record:
      return type.classInfo ? SampleObject(type.classInfo()) : "nil";
    case Kind::List:
      return "{" + (type.element ? PlausibleValue(*type.element) : "") + "}";
    case Kind::Dictionary:
    case Kind::Table:
    case Kind::ScriptTable:
      return "{}";
    case Kind::Function:
    case Kind::Listeners:
      return "function() end";
    default:
      return "1";
  }
}

std::vector<std::string> PlausibleArguments(const MethodInfo& method) {
  if (method.isRaw) return {"1", "1"};
  std::vector<std::string> arguments;
  for (const Engine::ParameterInfo& parameter : method.parameters) arguments.push_back(PlausibleValue(*parameter.type));
  return arguments;
}

std::string CallOf(const std::string& function, const std::vector<std::string>& arguments) {
  std::string list;
  for (const std::string& argument : arguments) list += (list.empty() ? "" : ", ") + argument;
  return function + "(" + list + ")";
}

// Without a name the class table itself is called, as for a constructor in ObjectSources().
// Brackets, unlike a dot, also take a name that is a Lua keyword, as in Class'A'['end'].
std::string FunctionOf(const ClassInfo& info, const MethodInfo& method) {
  return method.name.empty() ? ClassTable(info) : ClassTable(info) + "[" + LuaText(method.name) + "]";
}

// The results are turned into text, which is where a dangling one shows.
std::vector<std::string> WrongCalls(const ClassInfo& info, const MethodInfo& method) {
  std::vector<std::string> plausible = PlausibleArguments(method);
  if (!method.isStatic) plausible.insert(plausible.begin(), SampleObject(info));
  std::vector<std::string> chunks;
  const auto add = [&](const std::vector<std::string>& arguments) {
    const std::string chunk = "Show(" + CallOf(FunctionOf(info, method), arguments) + ")";
    // Chunks can coincide: a method without parameters gives the same text with and without its
    // arguments, and {} is both plausible and wrong for a table.
    if (std::ranges::count(chunks, chunk) == 0) chunks.push_back(chunk);
  };
  add(plausible);
  // The bool counts as 0 or 1: a static function is called with nothing, another method with its
  // receiver alone.
  add({plausible.begin(), plausible.begin() + !method.isStatic});
  // The receiver has its turn too. An instance method with one boolean has 2 positions times 4
  // wrong values, so 8 chunks on top of the 2 above.
  for (size_t i = 0; i < plausible.size(); ++i) {
    for (const char* wrong : kWrongArguments) {
      std::vector<std::string> arguments = plausible;
      arguments[i] = wrong;
      add(arguments);
    }
  }
  return chunks;
}

// An object that is its own argument, and may contain itself from then on, is then used.
std::vector<std::string> CallsWithItself(const ClassInfo& info, const MethodInfo& method) {
  std::vector<std::string> chunks;
  if (method.isStatic || method.isRaw || method.name.empty()) return chunks;
  std::string uses;
  for (const MethodInfo& other : info.Methods()) {
    const bool isPlain = !other.isStatic && !other.isRaw && !other.isHidden && other.parameters.empty();
    if (isPlain && !other.name.starts_with("__")) uses += " pcall(o[" + LuaText(other.name) + "], o)";
  }
  std::vector<std::string> arguments = PlausibleArguments(method);
  arguments.insert(arguments.begin(), "o");
  for (size_t i = 0; i < method.parameters.size(); ++i) {
    const Type::Kind kind = method.parameters[i].type->kind;
    if (kind != Type::Kind::Object && kind != Type::Kind::Record) continue;
    const std::string plausible = std::exchange(arguments[i + 1], "o");
    // Lua needs no separator here, since a name after a finished expression starts a new
    // statement. The call itself has no pcall: if it raises, the uses after it do not run.
    chunks.push_back("local o = " + SampleObject(info) + " " + CallOf(FunctionOf(info, method), arguments) + uses);
    arguments[i + 1] = plausible;
  }
  return chunks;
}

std::vector<std::string> WrongWrites(const ClassInfo& info, const FieldInfo& field) {
  const std::string owner = "local o = " + (field.isStatic ? ClassTable(info) : SampleObject(info));
  const std::string member = "o[" + LuaText(field.name) + "]";
  std::vector<std::string> chunks = {owner + " Show(" + member + ")"};
  const bool isContainer = field.type->kind == Type::Kind::List || field.type->kind == Type::Kind::Dictionary;
  // The container is read before ChangeLeftover destroys its owner. The owner of a static field is
  // the class table, which is no object to destroy.
  if (isContainer && !field.isStatic) chunks.push_back(owner + " ChangeLeftover(o, " + member + ")");
  if (field.isReadOnly) return chunks;
  for (const std::string wrong : kWrongArguments) {
    // For a static, this goes into a pcall, so that the old value is put back even when the write
    // raises.
    const std::string write = member + " = " + wrong + " Show(" + member + ")";
    // A static gets its value back, so that the members after it still have a game to work on.
    chunks.push_back(field.isStatic ? owner + " local old = " + member + " pcall(function() " + write + " end) " +
                                          member + " = old"
                                    : owner + " " + write);
  }
  return chunks;
}

bool IsOfBase(const ClassInfo& info, const FieldInfo& field) {
  return std::ranges::any_of(info.Bases(), [&](const ClassInfo::Base& base) {
    const FieldInfo* inherited = base.info->FindField(field.name);
    return inherited && inherited->type == field.type && inherited->read.function == field.read.function;
  });
}

// A virtual method counts as the class's own, since the class may override it.
bool IsOfBase(const ClassInfo& info, const MethodInfo& method) {
  // In the Itanium C++ ABI a pointer to a virtual member function starts with a vtable offset,
  // plus one on x86-64, where another starts with the address of its code. The third slot of 8
  // bytes gives 17, for example, and 4096 leaves room for 512 slots while staying below real code
  // addresses.
  const bool isVirtual = !method.isStatic && reinterpret_cast<uintptr_t>(method.operation.function[0]) < 4096;
  return !isVirtual && std::ranges::any_of(info.Bases(), [&](const ClassInfo::Base& base) {
    // A base that the registry does not find hides nothing: methods that come from it are listed
    // with this class.
    return ClassRegistry::Instance().Find(*base.info->type) &&
           std::ranges::any_of(base.info->FindMethods(method.name), [&](const MethodInfo& inherited) {
             return inherited.operation.function == method.operation.function;
           });
  });
}

// The expressions by which a script gets an object of each class: constructors, then static fields and functions.
const std::multimap<const ClassInfo*, std::string>& ObjectSources() {
  // Built at the first call and then kept, so classes registered later are missing. A multimap
  // keeps equal keys in order of insertion, which is why constructors have a loop of their own
  // ahead of the rest.
  static const auto sources = [] {
    std::multimap<const ClassInfo*, std::string> sources;
    const auto classes = ClassRegistry::Instance().Classes();
    for (const ClassInfo* info : classes) {
      for (const MethodInfo& constructor : info->Constructors()) {
        sources.emplace(info, CallOf(ClassTable(*info), PlausibleArguments(constructor)));
      }
    }
    for (const ClassInfo* info : classes) {
      for (const FieldInfo& field : info->Fields()) {
        if (!field.isStatic || !field.type->classInfo) continue;
        sources.emplace(&field.type->classInfo(), ClassTable(*info) + "[" + LuaText(field.name) + "]");
      }
      for (const MethodInfo& method : info->Methods()) {
        if (!method.isStatic || !method.result->classInfo) continue;
        sources.emplace(&method.result->classInfo(), CallOf(FunctionOf(*info, method), PlausibleArguments(method)));
      }
    }
    return sources;
  }();
  return sources;
}

Engine::Node* SampleNode() {
  // The second node below is named 'a', the same text that PlausibleValue passes for strings, so
  // that a lookup by name has something to match.
  Engine::Node* node = Engine::Node::Make("sample");
  Engine::Node::Make("a", node);
  return node;
}

}  // namespace

std::vector<MemberCalls::Member> MemberCalls::Of(const ClassInfo& info) {
  const std::string name(info.FullName());
  std::vector<Member> members;
  for (const MethodInfo& constructor : info.Constructors())
    members.push_back({name + "()", WrongCalls(info, constructor)});
  for (const FieldInfo& field : info.Fields()) {
    if (!field.isHidden && !IsOfBase(info, field))
      members.push_back({name + "." + field.name, WrongWrites(info, field)});
  }
  for (const MethodInfo& method : info.Methods()) {
    if (method.isHidden || IsOfBase(info, method)) continue;
    members.push_back({name + "." + method.name, WrongCalls(info, method)});
    std::ranges::copy(CallsWithItself(info, method), std::back_inserter(members.back().chunks));
  }
  return members;
}

MemberCalls::MemberCalls() {
  using Lookup = Engine::Callback<Value(std::string)>;
  const auto set = [&](const char* name, Lookup lookup) {
    m_scripts->SetGlobal(name, Engine::Conversion<Lookup>::To(lookup));
  };
  set("Class", [](const std::string& name) {
    return Engine::Conversion<const ClassInfo*>::To(ClassRegistry::Instance().Find(name));
  });
  set("Sample", [this](const std::string& name) {
    const ClassInfo* info = ClassRegistry::Instance().Find(name);
    return info ? Sample(*info) : Value();
  });
  // Runs at once through the call at the end, and errors in it are not dropped. Show counts with
  // select('#') so that a nil among the results does not end the loop, and the extra parentheses
  // cut the list from select down to one value.
  m_scripts->Load(R"(
    destroyed = Engine.Scene.MakeNode('destroyed')
    Engine.Scene.DestroyNow(destroyed)
    function Show(...) for i = 1, select('#', ...) do tostring((select(i, ...))) end end
    -- Changes a list or table whose object was destroyed.
    function ChangeLeftover(owner, container)
      pcall(Engine.Scene.DestroyNow, owner)
      for _, name in ipairs{'Add', 'Insert', 'Set', 'Remove', 'RemoveAt', 'Clear', 'IndexOf', 'Contains'} do
        pcall(function() container[name](container, 0, nil) end)
        pcall(function() container[name](container, nil) end)
      end
      pcall(function() container[0] = nil end)
      Show(container.Count)
    end
  )",
                  "walk")();
}

// The Sample callback uses m_beingMade, which is declared after m_scripts and so destroyed before
// it. Closing here comes ahead of both.
MemberCalls::~MemberCalls() {
  m_scripts->Close();
}

Value MemberCalls::Evaluate(const std::string& chunk) {
  // Outside of the try: a chunk that is no Lua would test nothing.
  const Engine::ScriptFunction function = m_scripts->Load(chunk, "walk");
  try {
    return function();
  } catch (const Engine::Error&) {
    return {};
  }
}

Value MemberCalls::Sample(const ClassInfo& info) {
  if (&info == &ClassOf<Engine::Node>() || &info == &ClassOf<Engine::Object>()) return SampleNode();
  if (&info == &ClassOf<ClassInfo>()) return Engine::Conversion<const ClassInfo*>::To(&ClassOf<Engine::Node>());
  // A class that is already being made gives null. If the one constructor of A takes an A, its
  // chunk calls Sample'A' again, gets nil here and passes that on, instead of recursing without
  // end.
  if (!m_beingMade.insert(&info).second) return {};
  Value sample = MakeAsScriptsDo(info);
  // An object of a derived class serves as well, which is how a class that cannot be created
  // itself gets a sample.
  for (const ClassInfo* derived : ClassRegistry::Instance().Classes()) {
    if (sample.IsNull() && derived->Is(info)) sample = Sample(*derived);
  }
  if (sample.IsNull()) sample = MakeByDefault(info);
  m_beingMade.erase(&info);
  return sample;
}

Value MemberCalls::MakeAsScriptsDo(const ClassInfo& info) {
  if (info.Is(ClassOf<Engine::Component>()) && info.create) {
    return Evaluate("return Sample'Engine.Node':AddComponent" + LuaText(info.FullName()));
  }
  const auto [first, end] = ObjectSources().equal_range(&info);
  for (auto source = first; source != end; ++source) {
    if (const Value made = Evaluate("return " + source->second); !made.IsNull()) return made;
  }
  return {};
}

// For what scripts get only from a file, a callback or another object.
Value MemberCalls::MakeByDefault(const ClassInfo& info) {
  for (Engine::Object* living : Engine::ObjectMemory::All()) {
    if (living->Class().Is(info)) return living;
  }
  if (!info.create || info.Is(ClassOf<Engine::Component>())) return {};
  if (info.asObject) return info.asObject(info.create());
  // A member belongs to its enumeration, so scripts never own one and would not free it.
  if (&info == &ClassOf<Engine::EnumMember>()) return {};
  // create() hands over an untyped pointer, so the record must carry the matching destroy as its
  // deleter.
  return Engine::Record{&info, std::shared_ptr<void>(info.create(), info.destroy)};
}
