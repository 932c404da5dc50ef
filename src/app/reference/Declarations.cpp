/*
 * Finds the declarations in C++ sources that are already split into tokens, by looking at a few
 * symbols instead of parsing the whole language. Declarations::Read sends a DeclarationReader over
 * a source; ReadScope calls ReadDeclaration for one declaration after the other, which chooses a
 * reader by the first tokens. These readers take the index of a token and return the one behind
 * what they have read; namespaces and classes lead back to ReadScope with a longer scope name. The
 * results gather in Declarations, where the lookups at the end search them. They point to their
 * SourceText, which must therefore outlive them.
 */
#include "app/reference/Declarations.h"

#include <algorithm>
#include <utility>

#include "app/reference/Comments.h"

namespace Reference {

// The depth rises before the test and falls behind it, so both brackets are dropped with what they
// hold: "Map<int, A<B>>::Entry" becomes "Map::Entry". Spaces go too.
std::string WithoutArguments(std::string_view name) {
  std::string plain;
  int depth = 0;
  for (const char character : name) {
    depth += character == '<';
    if (!depth && character != ' ') plain += character;
    depth -= character == '>';
  }
  return plain;
}

std::string_view LastName(std::string_view name) {
  const size_t colon = name.rfind("::");
  return colon == name.npos ? name : name.substr(colon + 2);
}

// Walks over the declarations of one file.
class DeclarationReader {
 public:
  DeclarationReader(Declarations& target, const SourceText& source) : m_target(target), m_source(source) {}

  std::vector<Parameter> ReadParameters(size_t at, size_t end) const;

  // Reads until the bracket that closes the scope, and returns the index behind it.
  size_t ReadScope(size_t at, const std::string& scope) {
    while (m_source.At(at).kind != Token::Kind::End) {
      if (Is(at, "}")) return at + 1;
      // At least one token further, so that the loop ends even if a reader stays where it began.
      at = std::max(ReadDeclaration(at, scope), at + 1);
    }
    return at;
  }

 private:
  bool Is(size_t at, std::string_view text) const { return m_source.At(at).Is(text); }
  bool IsWord(size_t at) const { return m_source.At(at).kind == Token::Kind::Word; }
  bool IsOneOf(size_t at, std::initializer_list<std::string_view> words) const {
    return std::ranges::any_of(words, [&](std::string_view word) { return Is(at, word); });
  }
  // Without a scope or a name there is no "::" to add: what stands in an unnamed namespace belongs
  // to the scope around it.
  static std::string Inside(const std::string& scope, std::string_view name) {
    return scope.empty() || name.empty() ? scope + std::string(name) : scope + "::" + std::string(name);
  }

  // The index of the next of these symbols that stands in no brackets.
  size_t Next(size_t at, std::initializer_list<std::string_view> symbols) const {
    // The symbols are tested before brackets are skipped, so a "{" that is asked for is found and
    // not jumped over.
    while (m_source.At(at).kind != Token::Kind::End && !IsOneOf(at, symbols)) {
      // A "<" counts as a bracket only behind a name or "::".
      const bool isArguments = Is(at, "<") && at > 0 && (IsWord(at - 1) || Is(at - 1, "::"));
      at = isArguments || IsOneOf(at, {"(", "[", "{"}) ? m_source.Behind(at) : at + 1;
    }
    return at;
  }

  size_t ReadDeclaration(size_t at, const std::string& scope) {
    if (Is(at, ";")) return at + 1;
    if (IsOneOf(at, {"public", "private", "protected"}) && Is(at + 1, ":")) return at + 2;
    if (Is(at, "extern") && m_source.At(at + 1).kind == Token::Kind::String && Is(at + 2, "{"))
      return ReadScope(at + 3, scope);
    if (Is(at, "namespace") || (Is(at, "inline") && Is(at + 1, "namespace"))) return ReadNamespace(at, scope);
    if (IsOneOf(at, {"static_assert", "friend"})) return BehindStatement(at);

    // Stays at "template", if there is one, because the comment stands above that line and not
    // above the name.
    const size_t start = at;
    at = BehindTemplateHead(at);
    if (Is(at, "using")) return ReadAlias(start, at, scope);
    if (IsOneOf(at, {"class", "struct", "union", "enum"})) {
      // Only a "{" that comes before "(" and "=" opens a class. In "struct A Make() {" the "("
      // comes first, and it is read as a function.
      const size_t end = Next(at, {"{", ";", "(", "="});
      if (Is(end, "{")) return ReadClass(start, at, end, scope);
      if (Is(end, ";") && end - at < 4) return end + 1;  // a forward declaration
    }
    return ReadFunctionOrVariable(start, at, scope);
  }

  // A friend function that is defined in place ends with its body and needs no semicolon.
  size_t BehindStatement(size_t at) const {
    const size_t end = Next(at, {";", "{"});
    return Is(end, "{") ? m_source.Behind(end) : end + 1;
  }

  size_t BehindTemplateHead(size_t at) const {
    // A loop, since a member template that is defined outside its class template has two heads.
    while (Is(at, "template") && Is(at + 1, "<")) {
      at = m_source.Behind(at + 1);
      if (Is(at, "requires")) at = BehindConstraint(at + 1);
    }
    return at;
  }

  // Constraints are names and brackets, joined by "&&" and "||".
  size_t BehindConstraint(size_t at) const {
    // Each round reads one operand. "std::integral<T> && (N > 0)" takes two; the first token
    // behind an operand that joins nothing begins the declaration.
    for (;;) {
      while (Is(at, "!")) ++at;
      if (Is(at, "(")) {
        at = m_source.Behind(at);
      } else {
        while (IsWord(at) && Is(at + 1, "::")) at += 2;
        at = Is(at + 1, "<") ? m_source.Behind(at + 1) : at + 1;
      }
      if (!IsOneOf(at, {"&&", "||"})) return at;
      ++at;
    }
  }

  size_t ReadNamespace(size_t at, const std::string& scope) {
    const size_t end = Next(at, {"{", ";"});
    // "namespace A = B;" opens no scope.
    if (Is(end, ";")) return end + 1;
    std::string name;
    // Joins the tokens, so "namespace A::B" gives "A::B" in one step, and "inline" is left out.
    for (size_t i = at; i < end; ++i) {
      if (!IsOneOf(i, {"inline", "namespace"})) name += m_source.At(i).text;
    }
    return ReadScope(end + 1, Inside(scope, name));
  }

  size_t ReadAlias(size_t start, size_t at, const std::string& scope) {
    const size_t end = Next(at, {";"});
    const size_t sign = Next(at, {"=", ";"});
    const bool isAlias = Is(sign, "=");
    // The name follows "using" in "using A = B;", but is the last word in "using Base::Run;".
    Declaration alias = Begin(start, end, scope, m_source.At(isAlias ? at + 1 : end - 1).text);
    alias.kind = Declaration::Kind::Alias;
    alias.type = {&m_source, isAlias ? sign + 1 : at + 1, end};
    // "using namespace" names nothing new and is only passed over.
    if (!Is(at + 1, "namespace")) Add(std::move(alias));
    return end + 1;
  }

  // `start` is where the declaration begins with its template head, `at` is the keyword and `open`
  // the "{".
  size_t ReadClass(size_t start, size_t at, size_t open, const std::string& scope) {
    const bool isEnumeration = Is(at, "enum");
    at += isEnumeration && IsOneOf(at + 1, {"class", "struct"}) ? 2 : 1;
    while (Is(at, "[")) at = m_source.Behind(at);
    // Without bases the search ends at `open`, and `colon < open` is false below.
    const size_t colon = std::min(Next(at, {":", "{"}), open);
    size_t end = colon;
    if (end > at && Is(end - 1, "final")) --end;
    const std::string name = Inside(scope, WithoutArguments(m_source.Text(at, end)));

    ClassDeclaration found;
    found.name = name;
    found.comment = m_source.CommentOf(m_source.At(start).line, m_source.At(start).line);
    found.source = &m_source;
    // Tested first, because what follows the colon of an enumeration is its underlying type and no
    // base.
    if (isEnumeration) {
      ReadMembers(found, open + 1);
    } else if (colon < open) {
      ReadBases(found, colon + 1, open);
    }
    // A specialisation has the same name as its template once the arguments are gone, so it isn't
    // entered as a class. Its members are still read.
    const bool isSpecialisation = end > at && Is(end - 1, ">");
    if (!isSpecialisation) m_target.m_classes.emplace(name, std::move(found));

    // The members of an enumeration are already read, so its body is skipped; that of a class is a
    // scope with the name of the class.
    const size_t behind = isEnumeration ? m_source.Behind(open) : ReadScope(open + 1, name);
    if (IsWord(behind)) return ReadFunctionOrVariable(behind, behind, scope);  // struct { ... } m_member;
    return behind;
  }

  // "public Base<T>, Other" gives "Base" and "Other": access words and arguments are dropped, and
  // commas within the arguments don't divide.
  void ReadBases(ClassDeclaration& found, size_t at, size_t end) const {
    while (at < end) {
      const size_t comma = std::min(Next(at, {",", "{"}), end);
      while (IsOneOf(at, {"public", "private", "protected", "virtual"})) ++at;
      found.bases.push_back(WithoutArguments(m_source.Text(at, comma)));
      at = comma + 1;
    }
  }

  void ReadMembers(ClassDeclaration& found, size_t at) const {
    while (!Is(at, "}") && m_source.At(at).kind != Token::Kind::End) {
      const size_t comma = Next(at, {",", "}"});
      const int line = m_source.At(at).line;
      // On a line of several members, or with the enumeration's name, a comment is not that of one member.
      const bool isAlone = m_source.At(at - 1).line != line && m_source.At(comma + 1).line != line;
      found.members.emplace(m_source.At(at).text, isAlone ? m_source.CommentOf(line, line) : "");
      // Steps over a comma but stays on the "}", which ends the loop. So a comma behind the last
      // member adds no empty one.
      at = Is(comma, ",") ? comma + 1 : comma;
    }
  }

  // Fills in what all kinds of declarations share. The lines of `start` and `end` decide which
  // comment belongs to it.
  Declaration Begin(size_t start, size_t end, const std::string& scope, std::string_view name) const {
    Declaration declaration;
    declaration.scope = scope;
    declaration.name = name;
    declaration.source = &m_source;
    const int first = m_source.At(start).line, last = m_source.At(end).line;
    declaration.comment = m_source.CommentOf(first, last);
    // What stands above a line that has a comment of its own is about a group of lines.
    const std::string own = first == last ? m_source.CommentBehind(first) : "";
    if (!own.empty() && own != declaration.comment)
      declaration.comment = Sentence(declaration.comment) + "\n" + Sentence(own);
    return declaration;
  }

  void Add(Declaration declaration) {
    // Each declaration is allocated on its own, so the pointers in m_byName stay valid while m_all
    // grows. Overloads share one list, in the order of reading.
    m_target.m_all.push_back(std::make_unique<Declaration>(std::move(declaration)));
    const Declaration* added = m_target.m_all.back().get();
    m_target.m_byName[added->name].push_back(added);
  }

  // Walks on until a token shows what it is: a "(" directly behind a name means a function, while
  // a symbol such as ";" or "=" means a variable.
  size_t ReadFunctionOrVariable(size_t start, size_t at, const std::string& scope) {
    const size_t first = at;
    while (m_source.At(at).kind != Token::Kind::End) {
      if (Is(at, "operator")) {
        do ++at;
        while (!Is(at, "("));
        // In "operator()(int x)" the first pair of brackets belongs to the name; the parameters
        // open two tokens later.
        if (Is(at + 1, ")") && Is(at + 2, "(")) at += 2;
        return ReadFunction(start, first, at, scope);
      }
      if (Is(at, "(")) {
        // In "void (*callback)(int)" or "(A::*member)" the bracket holds a declarator and no
        // parameters.
        const bool isPointer = Is(at + 1, "*") || (Is(at + 2, "::") && Is(at + 3, "*"));
        if (!isPointer && IsWord(at - 1) && !IsOneOf(at - 1, {"decltype", "alignas", "noexcept", "explicit"}))
          return ReadFunction(start, first, at, scope);
        at = m_source.Behind(at);
      } else if (Is(at, "<") && at > first) {
        at = m_source.Behind(at);
      } else if (Is(at, "[") && Is(at + 1, "[")) {
        // An attribute. It must be tested before the single "[" of an array, which ends the walk.
        at = m_source.Behind(at);
      } else if (IsOneOf(at, {";", "=", "{", ",", "[", ":"})) {
        return ReadVariables(start, first, at, scope);
      } else if (Is(at, "}")) {
        // Not consumed: ReadScope needs the bracket to close its scope.
        return at;
      } else {
        ++at;
      }
    }
    return at;
  }

  // `at` is the symbol behind the first name. In "int32_t width, height;" it is the comma: the
  // type is the one token before "width", and both variables get it.
  size_t ReadVariables(size_t start, size_t first, size_t at, const std::string& scope) {
    const size_t end = Next(at, {";"});
    const TokenRange type = {&m_source, first, at > first ? at - 1 : first};
    size_t count = 1;
    // Counted ahead, because PartOf needs the total to divide the comment among the variables.
    for (size_t comma = Next(at, {",", ";"}); Is(comma, ","); comma = Next(comma + 1, {",", ";"})) ++count;
    for (size_t index = 0;; ++index) {
      if (at > first && IsWord(at - 1)) {
        Declaration variable = Begin(start, end, scope, m_source.At(at - 1).text);
        variable.comment = PartOf(variable.comment, index, count);
        variable.kind = Declaration::Kind::Variable;
        variable.type = type;
        if (Is(at, "=")) variable.value = {&m_source, at + 1, Next(at, {",", ";"})};
        Add(std::move(variable));
      }
      // Skips the initialiser with its brackets, so "a = F(1, 2), b" goes on at the comma before
      // "b".
      at = Next(at, {",", ";"});
      if (!Is(at, ",")) return end + 1;
      at = Next(at + 1, {";", "=", "{", ",", "["});
    }
  }

  // `open` is the bracket of the parameters; the name stands before it, perhaps behind its class.
  size_t ReadFunction(size_t start, size_t first, size_t open, const std::string& scope) {
    // Goes back over the symbols of an operator: for "operator==" the name is "operator".
    size_t name = open - 1;
    while (name > first && !IsWord(name)) --name;
    size_t head = name;
    // Moves `head` left over the classes before the name. For "void A<T>::Run(" it starts at
    // "Run", passes "::" and goes back through "<T>" to "A". The owner is then "A", and the type
    // is what stands before `head`, here "void".
    while (head > first + 1 && Is(head - 1, "::")) {
      head -= 2;
      for (int depth = Is(head, ">"); depth > 0;) {
        --head;
        depth += Is(head, ">") - Is(head, "<");
        if (!depth) --head;
      }
    }
    std::string owner = WithoutArguments(m_source.Text(head, name));
    if (owner.ends_with("::")) owner.resize(owner.size() - 2);

    const size_t close = m_source.Behind(open);
    const size_t body = BodyOf(close);
    // The last token of the function, either the "}" of its body or the semicolon.
    const size_t end = Is(body, "{") ? m_source.Behind(body) - 1 : body;
    Declaration function = Begin(start, end, Inside(scope, owner), m_source.At(name).text);
    function.parameters = ReadParameters(open + 1, close - 1);
    function.type = {&m_source, first, head};
    if (Is(body, "{")) function.body = {&m_source, body + 1, end};
    Add(std::move(function));
    return end + 1;
  }

  // The index of a function's body, or of the semicolon in place of one.
  size_t BodyOf(size_t at) const {
    at = Next(at, {"{", ";", ":"});
    while (IsOneOf(at, {":", ","})) {  // member initialisers
      // Goes from one initialiser to the next: in ": m_a(1), m_b{2} {" the braces of m_b are
      // skipped as its value, and only the last "{" is left as the body.
      at = Next(at + 1, {"(", "{"});
      at = m_source.Behind(at);
    }
    return at;
  }

  Declarations& m_target;
  const SourceText& m_source;
};

std::vector<Parameter> DeclarationReader::ReadParameters(size_t at, size_t end) const {
  std::vector<Parameter> parameters;
  while (at < end) {
    const size_t comma = std::min(Next(at, {","}), end);
    // In "int count = 3" this is the "=": the name stands before it, the type before the name and
    // the default value behind it. Without a default it is the end of the parameter.
    const size_t sign = std::min(Next(at, {"=", ","}), comma);
    size_t last = sign;
    // A name follows at least one other word, which is its type.
    const bool hasName = last > at + 1 && IsWord(last - 1) && !Is(last - 2, "::") &&
                         !IsOneOf(last - 1, {"const", "int", "char", "bool", "float", "double", "long"}) &&
                         !(last == at + 2 && Is(at, "const"));
    Parameter parameter;
    if (hasName) parameter.name = m_source.At(--last).text;
    parameter.type = m_source.Text(at, last);
    if (sign < comma) parameter.defaultValue = m_source.Text(sign + 1, comma);
    // "(void)" means no parameters.
    if (parameter.type != "void" || hasName) parameters.push_back(std::move(parameter));
    at = comma + 1;
  }
  return parameters;
}

void Declarations::Read(const SourceText& source) {
  DeclarationReader reader(*this, source);
  // ReadScope also returns at a "}" that closes nothing. The loop then goes on behind it, so the
  // rest of the file is still read.
  for (size_t at = 0; source.At(at).kind != Token::Kind::End;) at = reader.ReadScope(at, "");
}

// For a list whose opening bracket is at `open`. The empty Declarations only serves the
// constructor, as ReadParameters adds nothing to it.
std::vector<Parameter> Declarations::ParametersAt(const SourceText& source, size_t open) {
  Declarations none;
  return DeclarationReader(none, source).ReadParameters(open + 1, source.Behind(open) - 1);
}

const std::vector<const Declaration*>& Declarations::Named(std::string_view name) const {
  // Static, so that the returned reference stays valid when nothing is found.
  static const std::vector<const Declaration*> none;
  const auto found = m_byName.find(name);
  return found == m_byName.end() ? none : found->second;
}

// Searches from the inner scope outwards, as C++ does: "C" in "A::B" is tried as "A::B::C", "A::C"
// and "C". Bases aren't searched, and null means that none fits.
const ClassDeclaration* Declarations::FindClass(std::string_view name, std::string_view scope) const {
  for (;;) {
    const auto found =
        m_classes.find(scope.empty() ? std::string(name) : std::string(scope) + "::" + std::string(name));
    if (found != m_classes.end()) return &found->second;
    if (scope.empty()) return nullptr;
    const size_t colon = scope.rfind("::");
    scope = scope.substr(0, colon == scope.npos ? 0 : colon);
  }
}

// For a name whose scope isn't known. Null if no class has it or if several do, since the choice
// would be a guess.
const ClassDeclaration* Declarations::FindOnly(std::string_view lastName) const {
  const ClassDeclaration* only = nullptr;
  for (const auto& [name, declared] : m_classes) {
    if (LastName(name) != lastName) continue;
    if (only) return nullptr;
    only = &declared;
  }
  return only;
}

}  // namespace Reference
