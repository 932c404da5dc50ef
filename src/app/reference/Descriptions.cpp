/*
 * Finds the places in the C++ tokens that describe a class to scripts. The constructor collects
 * roots, which are the bodies of describing functions and lambdas, and an index of the string
 * literals. RowsOf then picks the roots of one class, and AddRows walks their tokens, turns calls
 * into rows and descends into functions that describe members for their caller. Ranges and places
 * point into the sources, and the declarations are held by reference, so both must outlive the
 * object.
 */
#include "app/reference/Descriptions.h"

#include <algorithm>
#include <utility>

namespace Reference {
namespace {

// Splits at the commas that stand outside of brackets: "&Desk::width, Pick<int, int>(f)" gives two
// ranges. A "<" counts as a bracket only behind a word. Nothing is added for an empty list or
// behind a trailing comma.
std::vector<TokenRange> SplitArguments(const SourceText& source, size_t from, size_t to) {
  std::vector<TokenRange> arguments;
  size_t start = from;
  for (size_t at = from; at < to;) {
    if (source.At(at).Is(",")) {
      arguments.push_back({&source, start, at});
      start = ++at;
    } else {
      const bool isOpening = source.At(at).Is("(") || source.At(at).Is("[") || source.At(at).Is("{") ||
                             (source.At(at).Is("<") && at > from && source.At(at - 1).kind == Token::Kind::Word);
      at = isOpening ? source.Behind(at) : at + 1;
    }
  }
  if (start < to) arguments.push_back({&source, start, to});
  return arguments;
}

// "&Desk::width" names the member "width".
std::string_view MemberNamed(const TokenRange& expression) {
  // The expression must have at least one token, because its last one is read. One that ends in a
  // bracket, such as a call, gives no name.
  const SourceText& source = *expression.source;
  const bool isPointer = source.At(expression.from).Is("&") && source.At(expression.to - 1).kind == Token::Kind::Word;
  return isPointer ? source.At(expression.to - 1).text : std::string_view();
}

// The rows of one call: `name` is the index of what is called, with template arguments or without.
std::vector<Row> RowsOfCall(const SourceText& source, size_t name, const TokenRange& body) {
  std::vector<TokenRange> expressions;
  size_t open = name + 1;
  if (source.At(open).Is("<")) {
    const size_t behind = source.Behind(open);
    if (behind > open + 1) expressions = SplitArguments(source, open + 1, behind - 1);
    open = behind;
  }
  // A name with template arguments but no call, such as a type, makes no row.
  if (!source.At(open).Is("(")) return {};
  const std::vector<TokenRange> arguments = SplitArguments(source, open + 1, source.Behind(open) - 1);

  Row row;
  row.body = body;
  row.comment = source.CommentAbove(source.At(name).line);
  const std::string_view called = source.At(name).text;
  // The name stays empty, which marks the row as a constructor's. The template arguments are what
  // it is made of.
  if (called == "Constructor" || called == "Maker") {
    row.expressions = std::move(expressions);
    return {row};
  }
  std::vector<Row> rows;
  // Each string among the arguments makes a row of its own. Its index is kept, so that DescribedAs
  // can find the parameter through which the called function receives the name.
  for (size_t i = 0; i < arguments.size(); ++i) {
    const Token& first = source.At(arguments[i].from);
    if (first.kind != Token::Kind::String) continue;
    row.name = first.text;
    row.argument = i;
    row.isBeginning = source.At(arguments[i].from + 1).Is("+");
    row.expressions = expressions;
    // Without template arguments, what follows the name is the member: .Raw("Add", Add) gets the
    // expression Add.
    if (expressions.empty() && i + 1 < arguments.size()) row.expressions = {arguments[i + 1]};
    rows.push_back(row);
  }
  if (!rows.empty()) return rows;
  // Without a string the members name themselves: DescribeFields<&Desk::width,
  // &Desk::height>(type) gives the rows "width" and "height". The comment above belongs to both,
  // so it is marked as shared.
  row.isOneOfMany = expressions.size() > 1;
  for (const TokenRange& expression : expressions) {
    row.name = MemberNamed(expression);
    row.expressions = {expression};
    if (!row.name.empty()) rows.push_back(row);
  }
  return rows;
}

// What a function describes under the name that its caller gives it as an argument: type.Method<Expression>(name).
std::vector<TokenRange> DescribedAs(const Declaration& function, size_t argument) {
  const TokenRange& body = function.body;
  const SourceText& source = *body.source;
  std::vector<TokenRange> expressions;
  for (size_t at = body.from; at < body.to; ++at) {
    const Token& called = source.At(at);
    if (!source.At(at + 1).Is("<") || !(called.Is("Method") || called.Is("Extension") || called.Is("Property") ||
                                        called.Is("ExtensionProperty") || called.Is("Field") || called.Is("State")))
      continue;
    const size_t open = source.Behind(at + 1);
    // The call counts if its first argument is the parameter that received the name. The index may
    // lie beyond the parameters, as when the function has default values or is another overload,
    // hence the check of the range.
    if (source.At(open).Is("(") && argument < function.parameters.size() &&
        source.At(open + 1).Is(function.parameters[argument].name))
      std::ranges::move(SplitArguments(source, at + 2, open - 1), std::back_inserter(expressions));
    at = open;
  }
  return expressions;
}

}  // namespace

// The last part of a name can be shared by several classes, so this decides whether the root
// really belongs to the class. A lambda, or a function with a longer name than Describe, may stand
// in another namespace, so there a matching end is enough.
bool Descriptions::Root::IsOf(std::string_view cppClass) const {
  if (described == cppClass || scope == cppClass) return true;
  if (!function || function->name != "Describe") return cppClass.ends_with("::" + described);
  // Tries the scopes from the inside out, as C++ looks names up. With the scope "A::B" and the
  // described name "Desk" these are "A::B::Desk" and "A::Desk".
  for (std::string_view outer = scope; !outer.empty();) {
    if (cppClass == std::string(outer) + "::" + described) return true;
    const size_t colon = outer.rfind("::");
    outer = outer.substr(0, colon == outer.npos ? 0 : colon);
  }
  return false;
}

Descriptions::Descriptions(const Declarations& declarations, const std::vector<const SourceText*>& sources)
    : m_declarations(declarations) {
  for (const auto& function : declarations.All()) {
    if (function->body.IsEmpty() || function->parameters.size() != 1) continue;
    const std::string& type = function->parameters[0].type;
    const size_t open = type.find("TypeInfo<");
    // Others may describe a class for ClassRegistry::Extend.
    if (function->name != "Describe" && (open == type.npos || !function->name.starts_with("Describe"))) continue;
    std::string described(LastName(function->scope));  // where an alias stands for the parameter's type
    // The 9 is the length of "TypeInfo<": from "TypeInfo<Desk>&" this cuts "Desk". The search for
    // the last ">" keeps nested arguments together until WithoutArguments removes them.
    if (open != type.npos) described = WithoutArguments(type.substr(open + 9, type.rfind('>') - open - 9));
    m_roots.emplace(LastName(described), Root{described, function->scope, function.get(), function->body});
  }
  // Equal keys of a multimap keep the order of insertion, so the rows of functions come before
  // those of lambdas.
  for (const SourceText* source : sources) FindRoots(*source);
}

// Lambdas that take a description: registry.Extend<Desk>([](TypeInfo<Desk>& type) { ... });
void Descriptions::FindRoots(const SourceText& source) {
  const std::vector<Token>& tokens = source.Tokens();
  for (size_t at = 0; at < tokens.size(); ++at) {
    // Every string is indexed, not just those in descriptions, because names may also come from
    // tables.
    if (tokens[at].kind == Token::Kind::String) m_texts[tokens[at].text].push_back({&source, tokens[at].line});
    if (!tokens[at].Is("TypeInfo") || !source.At(at + 1).Is("<")) continue;
    const size_t behind = source.Behind(at + 1);
    // Goes back at most four tokens to the bracket of the parameter list, which leaves room for
    // "const Engine::" in front of TypeInfo.
    size_t open = at;
    while (open > 0 && !source.At(open).Is("(") && at - open < 4) --open;
    // The "]" ends the capture list. Behind the template arguments this expects a reference sign,
    // a name, ")" and "{", so the lambda must have this one named parameter and no return type.
    if (open == 0 || !source.At(open - 1).Is("]") || !source.At(behind + 2).Is(")") || !source.At(behind + 3).Is("{"))
      continue;
    const std::string described = WithoutArguments(source.Text(at + 2, behind - 1));
    m_roots.emplace(LastName(described),
                    Root{described, {}, nullptr, {&source, behind + 4, source.Behind(behind + 3) - 1}});
  }
}

const std::vector<Descriptions::Place>& Descriptions::TextsNamed(std::string_view text) const {
  // A text that isn't found gives this shared empty list, so the returned reference stays valid
  // after the call.
  static const std::vector<Place> none;
  const auto found = m_texts.find(text);
  return found == m_texts.end() ? none : found->second;
}

// Whether a function describes members for whoever calls it.
bool Descriptions::Describes(const Declaration& function) const {
  if (function.kind != Declaration::Kind::Function || function.body.IsEmpty()) return false;
  return std::ranges::any_of(function.parameters, [&](const Parameter& parameter) {
    if (parameter.type.find("TypeInfo<") != std::string::npos || parameter.type.starts_with("ScriptOperations"))
      return true;
    // The parameter's type may be an alias of a TypeInfo. It is looked up by its last part, in
    // whatever scope it is declared.
    std::string plain = WithoutArguments(parameter.type);
    while (plain.ends_with('&')) plain.pop_back();
    return std::ranges::any_of(m_declarations.Named(LastName(plain)), [](const Declaration* alias) {
      return alias->kind == Declaration::Kind::Alias && alias->type.Text().find("TypeInfo<") != std::string::npos;
    });
  });
}

std::vector<const Declaration*> Descriptions::Called(const SourceText& caller, std::string_view name) const {
  std::vector<const Declaration*> called = m_declarations.Named(name);
  const auto isOther = [&](const Declaration* function) { return function->source != &caller; };
  // A function of the caller's own file hides those of the same name elsewhere. This comes before
  // the check of what they describe, so a local one hides the others even if it describes nothing.
  if (!std::ranges::all_of(called, isOther)) std::erase_if(called, isOther);
  // Describe functions are roots of their own classes. Following a call to one would mix the rows
  // of another class into these.
  std::erase_if(called, [&](const Declaration* function) { return name == "Describe" || !Describes(*function); });
  return called;
}

// Adds the rows of a body and of the functions that it calls. A function enters `seen` before its
// body is read, which ends recursion and keeps its rows from being added twice.
void Descriptions::AddRows(std::vector<Row>& rows, const TokenRange& body, std::set<const Declaration*>& seen) const {
  const SourceText& source = *body.source;
  for (size_t at = body.from; at < body.to; ++at) {
    if (source.At(at).kind != Token::Kind::Word) continue;
    const bool isCall = source.At(at + 1).Is("(") || source.At(at + 1).Is("<");
    if (!isCall) continue;
    std::vector<Row> found = RowsOfCall(source, at, body);
    for (const Declaration* function : Called(source, source.At(at).text)) {
      // This happens for functions already seen too, because each call may pass another name.
      for (Row& row : found)
        std::ranges::move(DescribedAs(*function, row.argument), std::back_inserter(row.expressions));
      if (seen.insert(function).second) AddRows(rows, function->body, seen);
    }
    std::ranges::move(found, std::back_inserter(rows));
    // Continues behind the template arguments, so that names within them are not read as calls.
    // The loop adds the one that is subtracted here.
    if (source.At(at + 1).Is("<")) at = source.Behind(at + 1) - 1;
  }
}

std::vector<Row> Descriptions::RowsOf(std::string_view cppClass) const {
  std::vector<Row> rows;
  // Shared by the roots, so a helper that two of them call gives its rows once.
  std::set<const Declaration*> seen;
  const auto [first, last] = m_roots.equal_range(std::string(LastName(cppClass)));
  for (auto root = first; root != last; ++root) {
    const Root& found = root->second;
    if (found.IsOf(cppClass) && (!found.function || seen.insert(found.function).second))
      AddRows(rows, found.body, seen);
  }
  return rows;
}

}  // namespace Reference
