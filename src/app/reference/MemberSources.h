#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "app/reference/Declarations.h"
#include "app/reference/Descriptions.h"

namespace Engine {
class ClassInfo;
struct MethodInfo;
}  // namespace Engine

namespace Reference {

// What the sources say of a member that the registry only knows by name and types.
struct MemberSource {
  std::string comment;
  std::vector<Parameter> parameters;  // in C++; none when the count didn't fit
  std::string type;                   // of a field, as C++ writes it
  std::string scope;                  // in which the types have their meaning
  bool isFound = false;
};

// Finds the C++ behind the members of one class.
class MemberSources {
 public:
  MemberSources(const Declarations& declarations, const Descriptions& descriptions, const Engine::ClassInfo& info);

  const ClassDeclaration* Class() const { return m_class; }
  MemberSource OfField(std::string_view name) const;
  // `place` counts the overloads of one name, and the constructors.
  MemberSource OfMethod(const Engine::MethodInfo& method, size_t place) const;
  // The names of what a callback gets: "row" and "index" of Callback<void(Node* row, int32_t index)>. Its type may be
  // an alias.
  std::vector<std::string> ArgumentsOf(const std::string& callback, const std::string& scope) const;

 private:
  struct Found {
    std::string comment;
    std::vector<Parameter> parameters;
    std::string type = {}, scope = {};
  };

  std::vector<const Row*> RowsNamed(std::string_view name) const;
  std::vector<Found> Resolve(const TokenRange& expression, const Row& row) const;
  std::vector<Found> ResolveLambda(const SourceText& source, size_t at) const;
  // `file` is the one that names it, in a row of a function that may stand elsewhere.
  std::vector<Found> ResolveName(std::vector<std::string> parts, const SourceText& file, const Row& row) const;
  std::vector<Found> ResolveOperation(const Declaration& operation, const Row& row) const;
  std::string MeaningOf(const std::string& qualifier, const Row& row) const;
  std::vector<const Declaration*> DeclaredAs(const std::string& qualifier, const std::string& name,
                                             const Row& row) const;
  std::vector<const Declaration*> DeclaredIn(std::string_view cppClass, std::string_view name) const;
  std::vector<const Declaration*> Visible(std::string_view name, const SourceText& file) const;

  bool TakesObject(const Found& function) const;
  std::vector<Parameter> Fields() const;
  std::string CommentOf(const Declaration& declared) const;
  MemberSource InTable(std::string_view name) const;

  // Names are matched loosely, so that two aliases or two classes may seem to stand for each other.
  static constexpr int kMaxDepth = 10;
  mutable int m_depth = 0;

  const Declarations& m_declarations;
  const Descriptions& m_descriptions;
  std::string m_name;  // in C++
  const ClassDeclaration* m_class;
  std::vector<Row> m_rows;
};

}  // namespace Reference
