/*
 * Finds the comment, the parameter names and the written type of a member that the registry knows,
 * by following its rows back to C++ declarations. OfField and OfMethod choose rows by the script's
 * name and pass their expressions to Resolve, which works with ResolveName, ResolveOperation and
 * ResolveLambda until declarations are found. Without a row they look for a declaration of that
 * name, then for a string in a table. The lookups call one another recursively and share the
 * counter m_depth as their limit. ArgumentsOf follows callback aliases instead.
 */
#include "app/reference/MemberSources.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <utility>

#include "engine/values/CallStack.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/DepthGuard.h"
#include "engine/values/Text.h"

namespace Reference {
namespace {

// Whether a C++ type, as it is written, may be the one that the registry knows. Only overloads need it.
bool MayBe(std::string_view written, const Engine::Type& type) {
  // Looks for parts of the text, so a match is a hint for choosing among overloads and no proof.
  const auto has = [&](std::initializer_list<std::string_view> words) {
    return std::ranges::any_of(words, [&](std::string_view word) { return written.find(word) != written.npos; });
  };
  using Kind = Engine::Type::Kind;
  switch (type.kind) {
    case Kind::Bool:
      return has({"bool", "Flag"});
    case Kind::Integer:
      // Text with "64" or "size_t" must go with a size of 8 bytes, and other text with a smaller
      // one: "int64_t" fits 8 and not 4, "uint32_t" the reverse.
      return has({"int", "size_t"}) && has({"64", "size_t"}) == (type.size == 8);
    case Kind::Float:
      return has({type.size == 8 ? "double" : "float"});
    case Kind::Text:
      return has({"string", "char"});
    case Kind::Enumeration:
      return has({type.enumInfo().Name()});
    case Kind::Object:
    case Kind::Record:
      return has({type.classInfo().Name()});
    case Kind::Vector2:
    case Kind::Vector3:
    case Kind::Vector4:
      return has({"Vector"});
    case Kind::Value:
      return has({"Value"});
    default:
      // For the remaining kinds it is enough that the text names no basic type.
      return !has({"bool", "int", "float", "string"});
  }
}

// How well a declaration fits; below 0 when the number of parameters differs.
int FitOf(const std::vector<Parameter>& parameters, const Engine::MethodInfo& method) {
  // A raw method may be declared with other parameters than the registry lists, so a different
  // number is neutral there and excludes nothing.
  if (parameters.size() != method.parameters.size()) return method.isRaw ? 0 : -100;
  int fit = 0;
  for (size_t i = 0; i < parameters.size(); ++i) {
    if (parameters[i].type.ends_with("...")) return -100;  // a wrapper's, which names nothing
    // Each type that may match adds 1, so the result lies between 0 and the number of parameters.
    fit += MayBe(parameters[i].type, *method.parameters[i].type);
  }
  return fit;
}

// The parts of "Engine::Pick<void(int)>(&Desk::Find)" or "&Desk::Find<int>" that name the function: Desk, Find.
std::vector<std::string> NameIn(const TokenRange& expression) {
  // Skips what stands in angle brackets and starts again at a round one. For the first example
  // "Engine" and "Pick" are collected, then dropped at "(", which leaves "Desk" and "Find".
  const SourceText& source = *expression.source;
  std::vector<std::string> parts;
  for (size_t at = expression.from; at < expression.to; ++at) {
    const Token& token = source.At(at);
    if (token.Is("<")) {
      at = source.Behind(at) - 1;
    } else if (token.Is("(")) {
      parts.clear();  // Pick<...>(this one)
    } else if (token.kind == Token::Kind::Word) {
      parts.emplace_back(token.text);
    }
  }
  return parts;
}

// The C++ name of a class, without template arguments and anonymous namespaces.
std::string CppNameOf(const Engine::ClassInfo& info) {
  return WithoutArguments(Engine::Replace(Engine::ReadableName(info.type->name()), "(anonymous namespace)::", ""));
}

}  // namespace

// The class and the rows are looked up with m_name, so the header must declare m_name before them:
// members are initialized in the order of their declaration. The class can be null when the
// sources don't declare it.
MemberSources::MemberSources(const Declarations& declarations, const Descriptions& descriptions,
                             const Engine::ClassInfo& info)
    : m_declarations(declarations),
      m_descriptions(descriptions),
      m_name(CppNameOf(info)),
      m_class(declarations.FindClass(m_name)),
      m_rows(descriptions.RowsOf(m_name)) {}

// A row with the exact name wins. Otherwise a row whose name is computed counts if it has the
// beginning: "Get" + something stands for "GetWidth". An empty name finds the rows of
// constructors. The pointers lead into m_rows.
std::vector<const Row*> MemberSources::RowsNamed(std::string_view name) const {
  std::vector<const Row*> rows;
  for (const Row& row : m_rows) {
    if (row.name == name) rows.push_back(&row);
  }
  if (!rows.empty()) return rows;
  for (const Row& row : m_rows) {
    if (row.isBeginning && name.starts_with(row.name)) rows.push_back(&row);
  }
  return rows;
}

// The fields of a class, which stand for the parameters of a constructor that it doesn't declare.
std::vector<Parameter> MemberSources::Fields() const {
  // Keeps the order of declaration, since the fields are matched to the constructor's parameters
  // by position. Those of base classes are not included.
  std::vector<Parameter> fields;
  for (const auto& declared : m_declarations.All()) {
    if (declared->kind == Declaration::Kind::Variable && declared->scope == m_name)
      fields.push_back({declared->type.Text(), declared->name, {}});
  }
  return fields;
}

// The comment of a declaration. A private field without one has that of its accessor,
// `bool IsOn() const { return m_isOn; }`, and an override that of the method that it overrides.
std::string MemberSources::CommentOf(const Declaration& declared) const {
  if (!declared.comment.empty()) return declared.comment;
  if (declared.kind == Declaration::Kind::Variable) {
    for (const auto& accessor : m_declarations.All()) {
      if (accessor->scope != declared.scope || accessor->kind != Declaration::Kind::Function) continue;
      if (accessor->comment.empty() || !accessor->parameters.empty() || accessor->body.IsEmpty()) continue;
      // The body must begin with exactly "return", the field's name and ";". A getter that
      // computes something may mean something else, so its comment isn't taken.
      const size_t at = accessor->body.from;
      const SourceText& source = *accessor->body.source;
      if (source.At(at).Is("return") && source.At(at + 1).Is(declared.name) && source.At(at + 2).Is(";"))
        return accessor->comment;
    }
    return {};
  }
  // Only functions get here. The search goes through the bases as they are written, each looked up
  // from the scope of its owner.
  const ClassDeclaration* owner = m_declarations.FindClass(declared.scope);
  for (size_t i = 0; owner && i < owner->bases.size(); ++i) {
    const ClassDeclaration* parent = m_declarations.FindClass(owner->bases[i], owner->name);
    // A base whose name leads back to the class itself would make the search run in a circle.
    if (!parent || parent == owner) continue;
    for (const Declaration* overridden : DeclaredIn(parent->name, declared.name)) {
      // The number of parameters tells overloads apart; their types are not compared. If the
      // overridden method has no comment either, the call of CommentOf continues with its bases.
      if (overridden->parameters.size() != declared.parameters.size()) continue;
      if (std::string comment = CommentOf(*overridden); !comment.empty()) return comment;
    }
  }
  return {};
}

// The declarations of a member in a class, or in the nearest of its bases that has it.
std::vector<const Declaration*> MemberSources::DeclaredIn(std::string_view cppClass, std::string_view name) const {
  // A declaration in the class hides those of its bases, as in C++. Otherwise the bases are
  // searched in their order, each with its own bases, and the first that has the name ends the
  // search.
  std::vector<const Declaration*> found;
  if (m_depth == kMaxDepth) return found;
  const Engine::DepthGuard guard(m_depth);
  for (const Declaration* declaration : m_declarations.Named(name)) {
    if (declaration->scope == cppClass) found.push_back(declaration);
  }
  const ClassDeclaration* declared = m_declarations.FindClass(cppClass);
  if (!found.empty() || !declared) return found;
  for (const std::string& base : declared->bases) {
    const ClassDeclaration* parent = m_declarations.FindClass(base, declared->name);
    if (parent && parent != declared) found = DeclaredIn(parent->name, name);
    if (!found.empty()) break;
  }
  return found;
}

// What a qualifier stands for in a row: an alias of the function or the file, or a class. Empty for the parameter of a
// template that describes many classes.
std::string MemberSources::MeaningOf(const std::string& qualifier, const Row& row) const {
  const SourceText& source = *row.body.source;
  // An alias in the function itself comes first, then a class seen from the described one, then an
  // alias of the file.
  for (size_t at = row.body.from; at < row.body.to; ++at) {
    if (!source.At(at).Is("using") || !source.At(at + 1).Is(qualifier) || !source.At(at + 2).Is("=")) continue;
    const std::string meaning = WithoutArguments(source.Text(at + 3, source.EndOfStatement(at + 3)));
    // An alias can lead to another one, so its meaning is looked up again. Once the template
    // arguments are removed it can equal its own name, as in using List = List<int>, and looking
    // it up again would not end.
    return meaning == qualifier ? meaning : MeaningOf(meaning, row);
  }
  if (const ClassDeclaration* found = m_declarations.FindClass(qualifier, m_name)) return found->name;
  for (const Declaration* alias : m_declarations.Named(LastName(qualifier))) {
    if (alias->kind != Declaration::Kind::Alias || alias->source != &source) continue;
    const std::string meaning = WithoutArguments(alias->type.Text());
    if (const ClassDeclaration* found = m_declarations.FindClass(meaning, alias->scope)) return found->name;
  }
  return {};
}

std::vector<MemberSources::Found> MemberSources::ResolveLambda(const SourceText& source, size_t at) const {
  // Steps over the capture list. A lambda without a parameter list still gives one empty entry, so
  // that the member has a candidate.
  const size_t open = source.Behind(at);
  if (!source.At(open).Is("(")) return {Found()};
  // Read as the declaration of a function, which is what the lambda becomes.
  return {{{}, Declarations::ParametersAt(source, open)}};
}

// An operation of the UI facades: At<Work>, On<Work> and their like say where the node and the path stand.
std::vector<MemberSources::Found> MemberSources::ResolveOperation(const Declaration& operation, const Row& row) const {
  const SourceText& source = *operation.source;
  for (size_t at = operation.type.from; at < operation.type.to; ++at) {
    const Token& kind = source.At(at);
    const bool isAt = kind.Is("At") || kind.Is("AtFirst"), isOn = kind.Is("On") || kind.Is("OnFirst");
    if (!source.At(at + 1).Is("<") || !(isAt || isOn || kind.Is("From"))) continue;
    // Finds the end of the first template argument, the work. Nested brackets are stepped over, so
    // a comma within them doesn't end it.
    size_t end = at + 2;
    while (end < operation.type.to && !source.At(end).Is(",") && !source.At(end).Is(">"))
      end = source.At(end).Is("<") || source.At(end).Is("(") ? source.Behind(end) : end + 1;
    std::vector<Found> works = Resolve({&source, at + 2, end}, row);
    const bool isMethod = source.At(at + 2).Is("&");
    for (Found& work : works) {
      if (!operation.comment.empty()) work.comment = operation.comment;
      std::vector<Parameter>& values = work.parameters;
      // A work that is no pointer to a member is a function whose first parameter is not passed
      // on, so it is dropped before the others are put in place.
      if (!isMethod && !values.empty()) values.erase(values.begin());
      const Parameter node{"Node*", isOn ? "node" : "root", ""}, path{"std::string_view", "path", ""};
      // The order follows the wrapper. For a work with the parameter `value`, At gives (value,
      // root, path), On gives (node, value) and From gives (root, path, value).
      if (isAt) {
        values.insert(values.end(), {node, path});
      } else if (isOn) {
        values.insert(values.begin(), node);
      } else {
        values.insert(values.begin(), {node, path});
      }
    }
    return works;
  }
  // Another name for an operation.
  const bool isAlias = operation.kind == Declaration::Kind::Alias;
  const TokenRange& meaning = isAlias ? operation.type : operation.value;
  std::vector<Found> others;
  // The value of a variable is followed only if its type is written as auto. Another variable,
  // such as a field, contributes its comment alone here.
  if (isAlias || operation.type.Text().ends_with("auto")) {
    // Looking up a declaration that names just itself would lead back to it, so that case takes
    // the functions of the global scope directly.
    if (NameIn(meaning) != std::vector{operation.name}) {
      others = Resolve(meaning, row);
    } else {  // using ::Find;
      for (const Declaration* function : m_declarations.Named(operation.name)) {
        if (function->scope.empty()) others.push_back({function->comment, function->parameters});
      }
    }
  }
  for (Found& other : others) {
    // The comment at the alias or variable is closer to the description than that of what it
    // stands for, so it wins.
    if (!operation.comment.empty()) other.comment = operation.comment;
  }
  // Keeps one entry even if nothing is resolved, so that the comment isn't lost.
  if (others.empty()) others.push_back({operation.comment, {}});
  return others;
}

// Four attempts, from strict to loose, each made only if the ones before found nothing: the exact
// scope, the class that the qualifier stands for with its bases, the described class, and a scope
// that ends with the qualifier. By the last one "Desk" finds what "Engine::Desk" declares.
std::vector<const Declaration*> MemberSources::DeclaredAs(const std::string& qualifier, const std::string& name,
                                                          const Row& row) const {
  std::vector<const Declaration*> declared;
  const auto take = [&](const auto& isIn) {
    for (const Declaration* declaration : m_declarations.Named(name)) {
      if (isIn(declaration->scope)) declared.push_back(declaration);
    }
  };
  take([&](const std::string& scope) { return scope == qualifier; });
  const std::string owner = declared.empty() ? MeaningOf(qualifier, row) : "";
  if (declared.empty() && !owner.empty()) declared = DeclaredIn(owner, name);
  if (declared.empty()) declared = DeclaredIn(m_name, name);
  if (declared.empty()) take([&](const std::string& scope) { return scope.ends_with("::" + qualifier); });
  return declared;
}

// What a name without its scope can mean in a file: something of that file, else of a header that it includes. Members
// of classes need their class.
std::vector<const Declaration*> MemberSources::Visible(std::string_view name, const SourceText& file) const {
  std::vector<const Declaration*> declared = m_declarations.Named(name);
  const auto isLocal = [&](const Declaration* declaration) { return declaration->source == &file; };
  const bool hasLocal = std::ranges::any_of(declared, isLocal);
  std::erase_if(declared, [&](const Declaration* declaration) {
    // What the file declares itself stays, even members of classes. Anything else goes as soon as
    // the file has one of its own.
    if (isLocal(declaration)) return false;
    return hasLocal || !file.Includes(declaration->source->Path()) || m_declarations.FindClass(declaration->scope);
  });
  return declared;
}

std::vector<MemberSources::Found> MemberSources::ResolveName(std::vector<std::string> parts, const SourceText& file,
                                                             const Row& row) const {
  // Aliases and initial values can refer to each other, so the depth is limited. At the limit the
  // name counts as unknown.
  if (parts.empty() || m_depth == kMaxDepth) return {};
  const Engine::DepthGuard guard(m_depth);
  const std::string name = parts.back();
  parts.pop_back();
  std::vector<const Declaration*> declared;
  if (parts.empty()) {
    // A lambda of the function itself, a function of its file, or one of a header.
    const SourceText& source = *row.body.source;
    for (size_t at = row.body.from; at < row.body.to; ++at) {
      // Looks for the place where the body gives the name a value. Other uses, which have no "="
      // behind the name, are passed over.
      if (!source.At(at).Is(name)) continue;
      size_t sign = at + 1;
      // In `void (Desk::*find)(int) const = ...` a ")" follows the name. This steps over the
      // parameter list behind it, and the next line over const, to reach the "=".
      if (source.At(sign).Is(")")) sign = source.Behind(sign + 1);  // a pointer to a method
      while (source.At(sign).Is("const")) ++sign;
      if (!source.At(sign).Is("=")) continue;
      return Resolve({&source, sign + 1, source.EndOfStatement(sign + 1)}, row);
    }
    // A class may leave its own name out.
    declared = DeclaredIn(m_name, name);
    if (declared.empty()) declared = Visible(name, file);
  } else {
    declared = DeclaredAs(Engine::Join(parts, "::"), name, row);
  }

  std::vector<Found> found;
  for (const Declaration* declaration : declared) {
    if (declaration->kind != Declaration::Kind::Function) {
      for (Found& operation : ResolveOperation(*declaration, row)) found.push_back(std::move(operation));
      if (found.back().comment.empty()) found.back().comment = CommentOf(*declaration);
      if (found.back().type.empty())
        found.back().type = declaration->type.Text(), found.back().scope = declaration->scope;
    } else {
      // A function leaves the type empty. Resolve relies on this to tell functions from fields.
      found.push_back({CommentOf(*declaration), declaration->parameters, {}, declaration->scope});
    }
  }
  return found;
}

// Gives what an expression of a row can mean, as a list, because a name may have overloads. The
// plus signs skipped at the start are those that turn a lambda into a function pointer.
std::vector<MemberSources::Found> MemberSources::Resolve(const TokenRange& expression, const Row& row) const {
  size_t at = expression.from;
  const SourceText& source = *expression.source;
  while (source.At(at).Is("+")) ++at;
  if (source.At(at).Is("[")) return ResolveLambda(source, at);
  // A wrapper has what it wraps among its template arguments: &Logged<&Desk::Find>::Call.
  std::vector<Found> found;
  for (; at < expression.to; ++at) {
    // The "&" at the very start belongs to the expression itself. Those further on mark what is
    // wrapped.
    if (!source.At(at).Is("&") || at == expression.from) continue;
    size_t end = at + 1;
    while (end < expression.to && (source.At(end).kind == Token::Kind::Word || source.At(end).Is("::"))) ++end;
    for (Found& wrapped : ResolveName(NameIn({&source, at, end}), source, row)) found.push_back(std::move(wrapped));
    at = end - 1;
  }
  // A wrapped function already has the parameters and the comment, so the wrapper's own name is
  // not looked up. In &Logged<&Desk::Find>::Call the result is that of Find.
  if (std::ranges::any_of(found, [](const Found& wrapped) { return wrapped.type.empty(); })) return found;
  std::vector<Found> named = ResolveName(NameIn(expression), source, row);
  if (found.empty()) return named;
  // Set<&Desk::width> has the parameters of Set, and the comment of the field.
  for (Found& wrapper : named) wrapper.comment = found.front().comment;
  // The wrapper comes first, with its parameters, and the field follows with its type. OfField
  // takes the first type that isn't empty, so it still gets the field's.
  named.insert(named.end(), found.begin(), found.end());
  return named;
}

// Goes through the rows until one yields a comment. A comment above the row comes first, unless
// several members share it, then that of a declaration. The type and its scope are taken together
// from the same entry.
MemberSource MemberSources::OfField(std::string_view name) const {
  MemberSource source;
  for (const Row* row : RowsNamed(name)) {
    source.isFound = true;
    if (!row->isOneOfMany) source.comment = row->comment;
    for (const TokenRange& expression : row->expressions) {
      for (const Found& found : Resolve(expression, *row)) {
        if (source.comment.empty()) source.comment = found.comment;
        if (source.type.empty()) source.type = found.type, source.scope = found.scope;
      }
    }
    if (!source.comment.empty()) break;
  }
  if (source.isFound) return source;
  // Without a row, the first declaration in the class or its bases is enough.
  for (const Declaration* declared : DeclaredIn(m_name, name))
    return {declared->comment, {}, declared->type.Text(), declared->scope, true};
  return InTable(name);
}

// Members that are described in a loop have their names in a table, whose row may have a comment.
MemberSource MemberSources::InTable(std::string_view name) const {
  if (!m_class) return {};
  // The first folder of the path; the search starts at 1 so that a leading slash doesn't end it:
  // "/engine/ui/Desk.h" gives "/engine". Strings elsewhere may be the same word with another
  // meaning, so they don't count.
  const std::string folder = m_class->source->Path().substr(0, m_class->source->Path().find('/', 1));
  for (const auto& [source, line] : m_descriptions.TextsNamed(name)) {
    if (source->Path().starts_with(folder)) return {source->CommentOf(line, line), {}, {}, {}, true};
  }
  return {};
}

// Whether a function that is no method of the class gets the object as its first parameter: Desk&, or Kind& in a
// template.
bool MemberSources::TakesObject(const Found& function) const {
  if (function.parameters.empty()) return false;
  std::string_view type = function.parameters[0].type;
  if (type.starts_with("const ")) type.remove_prefix(6);
  // The type must be a reference and begin with a capital letter: "const Desk&" passes once const
  // is removed, "std::string&" and "int" don't.
  const bool isOfClass = type.ends_with('&') && type[0] >= 'A' && type[0] <= 'Z';
  // A function whose scope is a class has its object already, so its first parameter is an
  // ordinary one.
  return isOfClass && (function.scope.empty() || !m_declarations.FindClass(function.scope));
}

// Rates the candidates of the matching rows and keeps the best. `place` is the position at which
// this overload is expected among the rows of its name, and it decides between candidates whose
// types fit equally well.
MemberSource MemberSources::OfMethod(const Engine::MethodInfo& method, size_t place) const {
  MemberSource best;
  int bestFit = std::numeric_limits<int>::min();
  const std::vector<const Row*> rows = RowsNamed(method.name);
  for (size_t i = 0; i < rows.size(); ++i) {
    std::vector<Found> candidates;
    for (const TokenRange& expression : rows[i]->expressions) {
      for (Found& found : Resolve(expression, *rows[i])) candidates.push_back(std::move(found));
    }
    // A constructor is declared under the last part of the class name. If there is none, and the
    // row's expressions give nothing either, the fields stand for its parameters.
    if (rows[i]->name.empty()) {
      for (const Declaration* declared : DeclaredIn(m_name, LastName(m_name)))
        candidates.push_back({declared->comment, declared->parameters, {}, declared->scope});
      if (candidates.empty()) candidates.push_back({{}, Fields(), {}, m_name});
    }
    // An empty candidate lets the comment of the row count even if nothing was resolved.
    if (candidates.empty()) candidates.emplace_back();
    for (Found& candidate : candidates) {
      // The registry's list is compared without the object, so it must go before the numbers of
      // parameters are compared.
      if (!method.isStatic && TakesObject(candidate)) candidate.parameters.erase(candidate.parameters.begin());
      const int fitOfParameters = FitOf(candidate.parameters, method);
      if (fitOfParameters < 0) candidate.parameters.clear();  // the comment still counts
      // One more matching type outweighs up to nine rows of distance: two matches one row away
      // give 19, one match at the expected place gives 10.
      const int fit = fitOfParameters * 10 - std::abs(static_cast<int>(i) - static_cast<int>(place));
      // With equal fit a later candidate wins only if it has a comment and the best one so far has
      // none.
      if (fit < bestFit || (fit == bestFit && (!best.comment.empty() || candidate.comment.empty()))) continue;
      bestFit = fit;
      // What stands above the row is written for scripts and comes before the comment of the
      // declaration, unless it is shared by several members.
      best.comment = rows[i]->comment.empty() || rows[i]->isOneOfMany ? candidate.comment : rows[i]->comment;
      best.parameters = std::move(candidate.parameters);
      best.scope = std::move(candidate.scope);
    }
  }
  best.isFound = !rows.empty();
  if (rows.empty()) {
    // Described under a name that the code computes: the member may still be declared under it.
    for (const Declaration* declared : DeclaredIn(m_name, method.name)) {
      if (declared->kind == Declaration::Kind::Function)
        best = {declared->comment, declared->parameters, {}, declared->scope, true};
    }
    // The last resort is a table that holds the name as a string.
    if (!best.isFound) best = InTable(method.name);
  }
  // The result has one name for each parameter of the registry or none at all, so that names can
  // be matched by position.
  if (best.parameters.size() != method.parameters.size()) best.parameters.clear();
  return best;
}

std::vector<std::string> MemberSources::ArgumentsOf(const std::string& callback, const std::string& scope) const {
  std::vector<std::string> names;
  if (m_depth == kMaxDepth) return names;
  const Engine::DepthGuard guard(m_depth);
  if (callback.find("Callback<") != std::string::npos) {
    // The type is read as a small source of its own. In "Callback<void(int count)>" the first
    // round bracket opens the parameters, which gives "count". The names are strings of their own
    // and outlast this source.
    const SourceText source("", callback);
    size_t open = 0;
    while (source.At(open).kind != Token::Kind::End && !source.At(open).Is("(")) ++open;
    if (!source.At(open).Is("(")) return names;
    for (Parameter& parameter : Declarations::ParametersAt(source, open)) names.push_back(std::move(parameter.name));
    return names;
  }
  std::string plain = WithoutArguments(callback);
  while (plain.ends_with('&')) plain.pop_back();
  if (plain.starts_with("const")) plain.erase(0, 5);
  const Declaration* meant = nullptr;
  for (const Declaration* alias : m_declarations.Named(LastName(plain))) {
    if (alias->kind != Declaration::Kind::Alias) continue;
    // The "::" in front lets the comparison below match whole parts: "Done" fits "::Engine::Done"
    // but not "::Engine::UnDone".
    const std::string fullName = "::" + alias->scope + "::" + alias->name;
    const bool isNear = scope.starts_with(alias->scope) || m_name.starts_with(alias->scope);
    // The first alias is kept as a fallback. A later one replaces it if it fits better: a plain
    // name needs an alias whose scope begins the given scope or that of the class, a qualified
    // name one whose full name ends with it.
    if (!meant || (plain.find(':') == plain.npos ? isNear : fullName.ends_with("::" + plain))) meant = alias;
  }
  // An alias may stand for another alias, which is then looked up from the scope that declares it.
  // If no alias is found, the names stay empty.
  return meant ? ArgumentsOf(meant->type.Text(), meant->scope) : names;
}

}  // namespace Reference
