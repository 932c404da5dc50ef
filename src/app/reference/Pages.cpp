/*
 * Builds the script reference by pairing each class and enumeration in the engine's registry with
 * the C++ text that declares it. MakePages has a PageMaker read the sources once and then calls
 * Add for one type after another, which appends one page per call. For classes, the registry
 * decides which members are listed and what types they have, while MemberSources supplies comments
 * and C++ parameter names; the PageOf overloads merge the two. A class member without a match in
 * the sources still gets its entry, and its name also goes into Pages::missing.
 */
#include "app/reference/Pages.h"

#include <algorithm>
#include <memory>
#include <utility>

#include "app/reference/Comments.h"
#include "app/reference/MemberSources.h"
#include "app/reference/ScriptTypes.h"
#include "engine/device/Files.h"
#include "engine/script/Collections.h"
#include "engine/script/Listing.h"
#include "engine/values/Text.h"
#include "engine/values/TypeInfo.h"

namespace Reference {
namespace {

// "ui/Panel.h" gives "ui"; a path without a slash gives an empty string.
std::string FolderOf(const SourceText& source) {
  const size_t slash = source.Path().rfind('/');
  return slash == std::string::npos ? "" : source.Path().substr(0, slash);
}

std::string LuaText(const Engine::Value& value, const Engine::Type& type) {
  using Kind = Engine::Type::Kind;
  // Null has to be settled first: the cases below would otherwise prefix or quote its text like
  // that of a real value.
  if (value.IsNull()) return "nil";
  const std::string text = value.Text();
  switch (type.kind) {
    case Kind::Enumeration:
      // The number is turned back into the enumerator's name, so that 1 may read "Engine.Axis.Y".
      // A value without an integer form keeps its own text.
      return value.AsInt64() ? GivenType(type) + "." + type.enumInfo().NameOf(*value.AsInt64()) : text;
    case Kind::Vector2:
    case Kind::Vector3:
    case Kind::Vector4:
    case Kind::Quaternion:
      return GivenType(type) + text;
    case Kind::Float:
      // Lua has no literal for infinity. Only the word is replaced, so a sign survives:
      // "-Infinity" becomes "-math.huge".
      return text.ends_with("Infinity") ? Engine::Replace(text, "Infinity", "math.huge") : text;
    default:
      // From here the value's content decides, not the declared type, so a string is quoted even
      // where the parameter's kind is not Text.
      if (value.Find<std::string>()) return "\"" + text + "\"";
      if (const bool* flag = value.Find<bool>()) return *flag ? "true" : "false";
      return text;
  }
}

PageMember PageOf(const Engine::FieldInfo& field, const MemberSource& source, const MemberSources& sources) {
  PageMember member;
  member.name = field.name;
  member.comment = ForScripts(source.comment);
  // The scope goes along because the C++ type of a callback may be an alias that has its meaning
  // only there.
  member.type = field.type->kind == Engine::Type::Kind::Function
                    ? CallbackType(*field.type, sources.ArgumentsOf(source.type, source.scope))
                    : ReturnedType(*field.type);
  member.isStatic = field.isStatic;
  member.isReadOnly = field.isReadOnly;
  return member;
}

// Makes a name that Lua accepts and that `taken` doesn't hold yet. Numbers start at 2 and follow
// the wanted name: a second "node" becomes "node2", a third "node3".
std::string FreeName(const std::string& wanted, const std::vector<PageParameter>& taken) {
  std::string name = LuaName(wanted);
  for (int number = 2; std::ranges::find(taken, name, &PageParameter::name) != taken.end(); ++number)
    name = wanted + std::to_string(number);
  return name;
}

// Judges by the kind of the type whether nil may stand for the argument. Only for records does the
// method have a say: they must be shared, and the method must not refuse nil at this index.
bool TakesNil(const Engine::MethodInfo& method, size_t index) {
  const Engine::Type& type = *method.parameters[index].type;
  using Kind = Engine::Type::Kind;
  switch (type.kind) {
    case Kind::Text:
    case Kind::Object:
    case Kind::List:
    case Kind::Dictionary:
    case Kind::Table:
    case Kind::Function:
    case Kind::ScriptTable:
      return true;
    case Kind::Record:
      return type.isShared && !method.RefusesNil(index);
    default:
      return false;
  }
}

// Walks the registry's parameters and looks up each one's C++ name under the same index, so both
// lists must count out parameters too.
PageMember PageOf(const Engine::MethodInfo& method, const MemberSource& source, const MemberSources& sources) {
  PageMember member;
  member.kind = PageMember::Kind::Method;
  member.name = method.name;
  member.comment = ForScripts(source.comment);
  member.isStatic = method.isStatic;
  member.isVariadic = method.isRaw;
  // A raw method reads its arguments itself, so the entry promises no parameters and a single
  // result of any type.
  if (method.isRaw) {
    member.results.push_back({"", "any"});
    return member;
  }
  if (method.result->kind != Engine::Type::Kind::Void) member.results.push_back({"", ReturnedType(*method.result)});
  // Defaults belong to the last parameters: with four parameters and one default, firstDefault is
  // 3, and parameter 3 takes defaults[0].
  const size_t firstDefault = method.parameters.size() - method.defaults.size();
  for (size_t i = 0; i < method.parameters.size(); ++i) {
    const Engine::ParameterInfo& info = method.parameters[i];
    std::string name = i < source.parameters.size() ? source.parameters[i].name : "";
    // The sources may know no parameters at all, or leave one unnamed; a name made from the type
    // fills the gap.
    if (name.empty()) name = NameAfterType(*info.type);
    // Out parameters become results, listed after the return value. The index still moves past
    // them, which keeps it in step with the source's parameters and the defaults.
    if (info.isOut) {
      member.results.push_back({name, ReturnedType(*info.type)});
      continue;
    }
    std::string type = GivenType(*info.type);
    if (info.type->kind == Engine::Type::Kind::Function && i < source.parameters.size())
      type = CallbackType(*info.type, sources.ArgumentsOf(source.parameters[i].type, source.scope));
    PageParameter parameter{FreeName(name, member.parameters),
                            type,
                            "",
                            info.isOptional,
                            TakesNil(method, i),
                            info.type->kind == Engine::Type::Kind::Enumeration};
    if (i >= firstDefault) {
      parameter.isOptional = true;
      parameter.defaultValue = LuaText(method.defaults[i - firstDefault], *info.type);
    }
    // The comment speaks of the parameter under its C++ name.
    if (parameter.name != name)
      member.comment = Engine::Replace(member.comment, "`" + name + "`", "`" + parameter.name + "`");
    member.parameters.push_back(std::move(parameter));
  }
  return member;
}

// Keeps the parsed sources alive while pages are made. Both Add overloads are const and change
// only the Pages they are given.
class PageMaker {
 public:
  explicit PageMaker(const std::string& folder)
      : m_sources(ReadAll(folder)), m_descriptions(m_declarations, m_pointers) {}

  void Add(Pages& pages, const Engine::ClassInfo& info, bool isGlobal = true) const {
    const MemberSources sources(m_declarations, m_descriptions, info);
    Page page;
    page.name = info.FullName();
    page.isGlobal = isGlobal;
    if (sources.Class()) {
      page.comment = ForScripts(sources.Class()->comment);
      page.folder = FolderOf(*sources.Class()->source);
    }
    for (const Engine::ClassInfo::Base& base : info.Bases()) page.bases.emplace_back(base.info->FullName());

    const auto add = [&](PageMember member, bool isFound) {
      if (!isFound) pages.missing.push_back(page.name + "." + member.name);
      page.members.push_back(std::move(member));
    };
    // Constructors are told apart by position alone, so `place` counts them in the registry's
    // order.
    size_t place = 0;
    for (const Engine::MethodInfo& constructor : info.Constructors()) {
      const MemberSource source = sources.OfMethod(constructor, place++);
      PageMember member = PageOf(constructor, source, sources);
      member.kind = PageMember::Kind::Constructor;
      add(std::move(member), source.isFound);
    }
    for (const Engine::FieldInfo* field : Engine::ListedFields(info)) {
      const MemberSource source = sources.OfField(field->name);
      add(PageOf(*field, source, sources), source.isFound);
    }
    std::string_view last;
    for (const Engine::MethodInfo* method : Engine::ListedMethods(info)) {
      // Counts the overloads of one name: Add, Add, Clear get the places 0, 1, 0. This relies on
      // ListedMethods putting equal names next to each other, as a different name in between
      // restarts the count.
      place = method->name == last ? place + 1 : 0;
      last = method->name;
      const MemberSource source = sources.OfMethod(*method, place);
      add(PageOf(*method, source, sources), source.isFound);
    }
    // Moves static members to the end, but keeps constructors in front even if they are marked
    // static. The partition must be stable so that fields stay before methods in both halves.
    std::ranges::stable_partition(page.members, [](const PageMember& member) {
      return member.kind == PageMember::Kind::Constructor || !member.isStatic;
    });
    pages.all.push_back(std::move(page));
  }

  // Names and numbers come from the registry, so the page is complete even without a declaration;
  // it then lacks comments and a folder. Nothing is added to Pages::missing here.
  void Add(Pages& pages, const Engine::EnumInfo& info) const {
    Page page;
    page.name = info.FullName();
    page.isEnumeration = true;
    // Script names are joined by dots and C++ names by colons: "Engine.Light.Mode" is looked up as
    // "Engine::Light::Mode".
    const ClassDeclaration* declared = m_declarations.FindClass(Engine::Replace(page.name, ".", "::"));
    if (!declared) declared = m_declarations.FindOnly(info.Name());  // scripts know it by another class's name
    if (declared) {
      page.comment = ForScripts(declared->comment);
      page.folder = FolderOf(*declared->source);
    }
    for (const Engine::EnumMember& enumerator : info.Members()) {
      PageMember member;
      member.name = enumerator.name;
      member.type = std::to_string(enumerator.number);
      member.isStatic = true;
      if (declared) {
        const auto comment = declared->members.find(enumerator.name);
        if (comment != declared->members.end()) member.comment = ForScripts(comment->second);
      }
      page.members.push_back(std::move(member));
    }
    pages.all.push_back(std::move(page));
  }

 private:
  // Besides returning the sources, this fills m_pointers and m_declarations, so it must run before
  // m_descriptions is built from them.
  std::vector<std::unique_ptr<SourceText>> ReadAll(const std::string& folder) {
    std::vector<std::unique_ptr<SourceText>> sources;
    // Headers first: what a member is declared as says more than its definition.
    for (const char* ending : {".h", ".cpp"}) {
      for (const std::string& path : Engine::Files::ListFilesBelow(folder)) {
        if (!path.ends_with(ending)) continue;
        // Each source is allocated on its own, so the plain pointers taken from it stay valid when
        // the vector grows or is moved.
        sources.push_back(std::make_unique<SourceText>(path, Engine::Files::ReadText(folder + "/" + path)));
        m_pointers.push_back(sources.back().get());
        m_declarations.Read(*sources.back());
      }
    }
    if (sources.empty()) throw Engine::FormatError("There are no C++ sources below \"" + folder + "\".");
    return sources;
  }

  // The order of these members matters, as they are constructed from top to bottom. ReadAll runs
  // while m_sources is initialized and writes to the two above it, which must exist by then;
  // m_descriptions needs the finished result and comes last.
  std::vector<const SourceText*> m_pointers;
  Declarations m_declarations;
  std::vector<std::unique_ptr<SourceText>> m_sources;
  Descriptions m_descriptions;
};

}  // namespace

Pages MakePages(const std::string& sourceFolder) {
  const PageMaker maker(sourceFolder);
  const Engine::ClassRegistry& registry = Engine::ClassRegistry::Instance();
  Pages pages;
  for (const Engine::ClassInfo* info : registry.Classes()) maker.Add(pages, *info);
  // What lists, tables and events come back as has no name that scripts could construct it by.
  maker.Add(pages, Engine::ClassOf<Engine::ListView>(), false);
  maker.Add(pages, Engine::ClassOf<Engine::DictionaryView>(), false);
  maker.Add(pages, Engine::ClassOf<Engine::EventView>(), false);
  for (const Engine::EnumInfo* info : registry.Enumerations()) maker.Add(pages, *info);
  // Classes, views and enumerations were added in separate groups; sorting merges them into one
  // order by name.
  std::ranges::sort(pages.all, {}, &Page::name);
  return pages;
}

}  // namespace Reference
