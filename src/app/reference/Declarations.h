#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "app/reference/SourceText.h"

namespace Reference {

// A range of tokens of one file.
struct TokenRange {
  const SourceText* source = nullptr;
  size_t from = 0, to = 0;

  bool IsEmpty() const { return from == to; }
  std::string Text() const { return source ? source->Text(from, to) : std::string(); }
};

struct Parameter {
  std::string type, name, defaultValue;
};

// A function, a variable or an alias, as one place of the sources declares it.
struct Declaration {
  enum class Kind { Function, Variable, Alias };
  Kind kind = Kind::Function;
  std::string scope;  // "Engine::Node": namespaces and classes, without template arguments
  std::string name;
  std::vector<Parameter> parameters;
  TokenRange type;   // of a variable or a result; what an alias or a using-declaration stands for
  TokenRange value;  // of a variable
  TokenRange body;
  std::string comment;
  const SourceText* source = nullptr;
};

struct ClassDeclaration {
  std::string name;  // with its scope
  std::string comment;
  const SourceText* source = nullptr;
  std::vector<std::string> bases;              // as they are written, without template arguments
  std::map<std::string, std::string> members;  // of an enumeration: their comments
};

// "Engine::Motion<Family>" without its template arguments.
std::string WithoutArguments(std::string_view name);
// What follows the last "::".
std::string_view LastName(std::string_view name);

// What the C++ sources declare. It knows declarations by their shape, not by their meaning: enough for the sources of
// this program, which the compiler has accepted.
class Declarations {
 public:
  void Read(const SourceText& source);
  // Those between the bracket at `open` and its end.
  static std::vector<Parameter> ParametersAt(const SourceText& source, size_t open);

  // All of that name, in the order of the files.
  const std::vector<const Declaration*>& Named(std::string_view name) const;
  // The class or enumeration that a name means in a scope.
  const ClassDeclaration* FindClass(std::string_view name, std::string_view scope = {}) const;
  // The only one with this last part of its name, or null.
  const ClassDeclaration* FindOnly(std::string_view lastName) const;
  const std::vector<std::unique_ptr<Declaration>>& All() const { return m_all; }

 private:
  friend class DeclarationReader;

  std::vector<std::unique_ptr<Declaration>> m_all;
  std::map<std::string, std::vector<const Declaration*>, std::less<>> m_byName;
  std::map<std::string, ClassDeclaration, std::less<>> m_classes;
};

}  // namespace Reference
